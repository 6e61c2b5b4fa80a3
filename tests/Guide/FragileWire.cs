/*
 * Listens on a loopback port, opens a connection to the server for each one taken in, and lets
 * Carry run one Copy for either direction. All connections draw on the same two byte budgets,
 * which can be set while data flows, hence the Interlocked calls.
 */
using System.Net;
using System.Net.Sockets;

namespace Lumavo.Tests;

/// <summary>Stands between the guide and its server, and breaks when it has carried so many bytes one way or the other.</summary>
internal sealed class FragileWire : IDisposable
{
    /// <summary>
    /// Port 0 lets the system choose a free one, which Address can name only after Start.
    /// </summary>
    private readonly TcpListener door = new(IPAddress.Loopback, 0);
    private readonly Uri server;
    private long answerBytesLeft = long.MaxValue, requestBytesLeft = long.MaxValue;

    public FragileWire(string server)
    {
        this.server = new(server);
        door.Start();
        _ = Task.Run(Accept);
    }

    public string Address => $"http://{door.LocalEndpoint}";

    public long AnswerBytesLeft { set => Interlocked.Exchange(ref answerBytesLeft, value); }

    public long RequestBytesLeft { set => Interlocked.Exchange(ref requestBytesLeft, value); }

    public void Mend() => AnswerBytesLeft = RequestBytesLeft = long.MaxValue;

    public void Dispose() => door.Dispose();

    /// <summary>
    /// Carry isn't awaited, so connections run side by side. Disposing the listener makes the
    /// waiting accept throw, which ends the loop.
    /// </summary>
    private async Task Accept()
    {
        try
        {
            while (true) _ = Carry(await door.AcceptTcpClientAsync());
        }
        catch (Exception end) when (end is SocketException or ObjectDisposedException) { }
    }

    private async Task Carry(TcpClient guide)
    {
        using var near = guide;
        using var far = new TcpClient();
        await far.ConnectAsync(server.Host, server.Port);
        // The first direction to end closes both sockets, so the other breaks off too.
        await Task.WhenAny(
            Copy(near.GetStream(), far.GetStream(), count => Interlocked.Add(ref requestBytesLeft, -count)),
            Copy(far.GetStream(), near.GetStream(), count => Interlocked.Add(ref answerBytesLeft, -count)));
    }

    /// <summary>
    /// The block that uses up the budget isn't passed on: with 600 left, 512 bytes go through and
    /// leave 88, the next 512 leave -424 and the copying ends.
    /// </summary>
    private static async Task Copy(NetworkStream from, NetworkStream to, Func<int, long> use)
    {
        byte[] some = new byte[512];
        while (await from.ReadAsync(some) is var count and > 0 && use(count) > 0) await to.WriteAsync(some.AsMemory(0, count));
    }
}
