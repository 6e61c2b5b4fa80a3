using System.Globalization;
using System.Net;
using LiteNetLib;

namespace Lumavo.Network;

/// <summary>What travels apart from each other between a device and the relay; the numbers are fixed.</summary>
public enum RelayChannel : byte { Messages = 0, LobbyRequests = 1, Commands = 2, GroupRequests = 3 }

/// <summary>
/// The program's one line to the relay, and the only class that knows the library behind it. As long as somebody holds it,
/// a lost line is laid again. It lives by the frames: who stands still for ten seconds is taken for gone.
/// </summary>
public sealed class RelayConnection : Component
{
    private const int ChannelCount = 24, Silence = 10000, BetweenKnocks = 250, Knocks = 20;
    private const double BetweenAttempts = 0.25, LongestFlush = 1;

    private readonly HashSet<object> holders = [];
    private NetManager? network;
    private NetPeer? relay;
    private double nextAttempt, lastTick;
    private bool isOpen;
    private string userId = "";

    /// <summary>The relay knows this device by a new id.</summary>
    public event Action? Connected;

    public event Action? Lost;

    /// <summary>The bytes hold only during the call.</summary>
    public event Action<RelayChannel, ArraySegment<byte>>? Received;

    public bool IsConnected => isOpen && relay is { ConnectionState: ConnectionState.Connected };

    /// <summary>As the relay knows this device; empty without a line.</summary>
    public string UserId => IsConnected ? userId : "";

    /// <summary>Milliseconds from here to the relay.</summary>
    public int Way => relay?.Ping ?? 0;

    public void Hold(object holder)
    {
        if (holders.Count == 0) nextAttempt = 0;
        holders.Add(holder);
    }

    /// <summary>The line closes when nobody needs it any more.</summary>
    public void Release(object holder) => holders.Remove(holder);

    /// <summary>Without a line it is dropped. What doesn't fit into one packet always goes reliably.</summary>
    public void Send(RelayChannel channel, ArraySegment<byte> message, PacketReliability reliability)
    {
        if (!IsConnected) return;
        var delivery = reliability switch
        {
            PacketReliability.ReliableOrdered => DeliveryMethod.ReliableOrdered,
            PacketReliability.ReliableUnordered => DeliveryMethod.ReliableUnordered,
            // The library delivers plain unreliable packets on channel 0, whatever they were sent on.
            _ => channel == RelayChannel.Messages ? DeliveryMethod.Unreliable : DeliveryMethod.Sequenced,
        };
        if (reliability == PacketReliability.UnreliableUnordered && message.Count > relay!.GetMaxSinglePacketSize(delivery)) delivery = DeliveryMethod.ReliableOrdered;
        relay!.Send(message.AsSpan(), (byte)channel, delivery);
    }

    /// <summary>Waits until the relay has all that was sent on that channel, but not for long.</summary>
    public async Task Flush(RelayChannel channel)
    {
        for (double end = Clock.RealTime + LongestFlush; Clock.RealTime < end && IsWaiting();) await Task.Yield();

        bool IsWaiting() => IsConnected
            && relay!.GetPacketsCountInReliableQueue((byte)channel, ordered: true)
                + relay.GetPacketsCountInReliableQueue((byte)channel, ordered: false) > 0;
    }

    protected override void OnUpdate()
    {
        if (holders.Count == 0) Close();
        else if (relay is null && Clock.RealTime >= nextAttempt) Open().Forget();
        network?.PollEvents();
    }

    /// <summary>After everybody had their say in this frame.</summary>
    protected override void OnLateUpdate()
    {
        double now = Clock.RealTime;
        network?.ManualUpdate((float)((now - lastTick) * 1000));
        lastTick = now;
    }

    /// <summary>Nobody is left to hear of it.</summary>
    protected override void OnDestroyed()
    {
        isOpen = false;
        Close();
    }

    private async Task Open()
    {
        nextAttempt = double.PositiveInfinity;
        if (RelayServer.Current is not { } server)
        {
            Log.Warning("No relay is set, so this device can't join a group.");
            return;
        }
        network ??= Listen();
        if (await Find(server.Host) is not { } address) nextAttempt = Clock.RealTime + BetweenAttempts;
        else if (network is not null) relay = network.Connect(new IPEndPoint(address, server.Port), server.Key);
    }

    private NetManager Listen()
    {
        var listener = new EventBasedNetListener();
        listener.PeerConnectedEvent += _ => Begin();
        listener.PeerDisconnectedEvent += (_, reason) => End(reason.Reason);
        listener.NetworkReceiveEvent += (_, reader, channel, _) => Received.Raise((RelayChannel)channel, reader.GetRemainingBytesSegment());
        var made = new NetManager(listener)
        {
            ChannelsCount = ChannelCount, DisconnectTimeout = Silence, ReconnectDelay = BetweenKnocks,
            MaxConnectAttempts = Knocks, AutoRecycle = true,
        };
        made.StartInManualMode(0);
        return made;
    }

    private static async Task<IPAddress?> Find(string host)
    {
        if (IPAddress.TryParse(host, out var address)) return address;
        try
        {
            return (await Work.Run(() => Dns.GetHostAddresses(host))).FirstOrDefault();
        }
        catch (System.Net.Sockets.SocketException)
        {
            return null;
        }
    }

    private void Begin()
    {
        isOpen = true;
        userId = relay!.RemoteId.ToString(CultureInfo.InvariantCulture);
        Logger.LogToUI(Logger.LogType.Logic, $"Connected to the relay as {UserId}");
        Connected.Raise();
    }

    /// <summary>The next attempt follows by itself.</summary>
    private void End(DisconnectReason reason)
    {
        Logger.LogToUI(Logger.LogType.Logic, reason == DisconnectReason.ConnectionRejected ? "The relay asks for another key" : $"No line to the relay: {reason}");
        relay = null;
        nextAttempt = Clock.RealTime + BetweenAttempts;
        TellLoss();
    }

    private void Close()
    {
        if (network is null) return;
        var closing = network;
        (network, relay) = (null, null);
        closing.Stop();
        TellLoss();
    }

    private void TellLoss()
    {
        if (!isOpen) return;
        isOpen = false;
        Lost.Raise();
    }
}
