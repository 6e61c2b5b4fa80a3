using System.Net;
using System.Text;
using LiteNetLib;

namespace Lumavo.Bench;

/// <summary>The yardstick for the relay: knows who is in which room, checks nothing, and passes everything on.</summary>
internal static class BareForwarder
{
    private const int IdAt = 1 + 4 + 36;

    private static readonly Dictionary<string, List<NetPeer>> Rooms = [];

    public static void Run()
    {
        var listener = new EventBasedNetListener();
        listener.ConnectionRequestEvent += request => request.Accept();
        listener.NetworkReceiveEvent += (peer, reader, channel, delivery) =>
        {
            if (channel == 0) Forward(peer, reader.GetRemainingBytesSpan(), delivery);
            else Enter(peer, reader.GetRemainingBytes());
        };
        var network = new NetManager(listener) { ChannelsCount = 24, UnsyncedEvents = true, AutoRecycle = true, UseNativeSockets = true, UpdateTime = 5 };
        network.Start(IPAddress.Loopback, IPAddress.IPv6Loopback, 0);
        Console.WriteLine($"127.0.0.1:{network.LocalPort}#");
        Console.ReadLine();
    }

    private static void Forward(NetPeer from, ReadOnlySpan<byte> message, DeliveryMethod delivery)
    {
        foreach (var other in (List<NetPeer>)from.Tag)
            if (other != from) other.Send(message, 0, delivery);
    }

    /// <summary>The last text of the request is the room's name; it comes back where a relay would tell the lobby's id.</summary>
    private static void Enter(NetPeer peer, byte[] request)
    {
        int appLength = BitConverter.ToInt32(request, IdAt);
        byte[] name = request[(IdAt + 4 + appLength)..];
        string room = Encoding.UTF8.GetString(name);
        lock (Rooms)
        {
            if (!Rooms.TryGetValue(room, out var members)) Rooms[room] = members = [];
            members.Add(peer);
            peer.Tag = members;
        }
        peer.Send([.. request[..IdAt], 1, .. name], 1, DeliveryMethod.ReliableOrdered);
    }
}
