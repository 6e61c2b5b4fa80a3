using System.Net;
using System.Net.Sockets;

namespace Lumavo.Group;

/// <summary>A way between one device and the relay on which packets are late or get lost. It can be cut and mended.</summary>
internal sealed class RoughLink : IDisposable
{
    private static readonly IPEndPoint AnyPort = new(IPAddress.Loopback, 0);

    private readonly Socket near = Open(), far = Open();
    private readonly int loss, delay;
    private IPEndPoint? device;

    /// <param name="loss">Packets of a hundred that get lost, each way.</param>
    /// <param name="delay">Milliseconds that each packet takes, each way.</param>
    public RoughLink(int relayPort, int loss, int delay)
    {
        (this.loss, this.delay) = (loss, delay);
        var relay = new IPEndPoint(IPAddress.Loopback, relayPort);
        Carry(near, far, from =>
        {
            device = from;
            return relay;
        });
        Carry(far, near, _ => device);
    }

    public int Port => ((IPEndPoint)near.LocalEndPoint!).Port;

    public bool IsCut { get; set; }

    public void Dispose()
    {
        near.Dispose();
        far.Dispose();
    }

    private static Socket Open()
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        socket.Bind(AnyPort);
        return socket;
    }

    private async void Carry(Socket from, Socket to, Func<IPEndPoint, IPEndPoint?> target)
    {
        var buffer = new byte[1 << 16];
        try
        {
            while (true)
            {
                var packet = await from.ReceiveFromAsync(buffer, AnyPort);
                if (target((IPEndPoint)packet.RemoteEndPoint) is not { } end || IsCut || Random.Shared.Next(100) < loss) continue;
                _ = Deliver(to, buffer[..packet.ReceivedBytes], end);
            }
        }
        catch (ObjectDisposedException) { }
        catch (SocketException) when (to.SafeHandle.IsClosed || from.SafeHandle.IsClosed) { }
    }

    private async Task Deliver(Socket to, byte[] packet, IPEndPoint end)
    {
        if (delay > 0) await Task.Delay(delay);
        if (!to.SafeHandle.IsClosed) await to.SendToAsync(packet, end);
    }
}
