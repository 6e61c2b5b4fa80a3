using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;

namespace Lumavo.Engine;

public enum Connection { None, Mobile, Local }

/// <summary>The device's way to the network.</summary>
public static class Network
{
    private const int DefaultPort = 443;
    private static readonly TimeSpan LongestEcho = TimeSpan.FromMinutes(1);

    private static CancellationTokenSource reachable = new();

    static Network() => Host.OnReset(() =>
    {
        IsOffline = false;
        Connection = Connection.Local;
        PingHandler = null;
    });

    /// <summary>The simulated switch; requests fail too, also those under way.</summary>
    public static bool IsOffline
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (value) reachable.Cancel();
            else reachable = new();
        }
    }

    public static Connection Connection { get => IsOffline ? Connection.None : field; set; } = Connection.Local;

    /// <summary>Replaces the real hosts in tests.</summary>
    public static Func<string, CancellationToken, Task<bool>>? PingHandler { get; set; }

    /// <summary>Cancelled when the device goes offline.</summary>
    internal static CancellationToken Reachable => reachable.Token;

    /// <summary>What is sent there never leaves this machine. A name that others give to it doesn't count.</summary>
    public static bool IsThisMachine(Uri address) =>
        address.IsLoopback
        || (IPAddress.TryParse(address.Host.Trim('[', ']'), out var wanted)
            && NetworkInterface.GetAllNetworkInterfaces().SelectMany(card => card.GetIPProperties().UnicastAddresses).Any(own => own.Address.Equals(wanted)));

    /// <summary>
    /// Whether the host ("example.org" or "example.org:8080") answers within the time; by ICMP or, where that isn't
    /// allowed, by a TCP connection. A stepped host asks nobody: there the device's own network decides.
    /// </summary>
    public static async Task<bool> Ping(string host, double timeout = 5)
    {
        if (Connection == Connection.None) return false;
        if (PingHandler is null && Host.IsStepped) return true;
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(Reachable);
        var ask = PingHandler ?? Reach;
        var answer = Work.Ask(() => ask(host, stop.Token));
        var limit = Clock.Delay(timeout, real: true, stop.Token);
        var first = await Task.WhenAny(answer, limit);
        stop.Cancel();
        return first == answer && !answer.IsCanceled && await answer;
    }

    // Both ways at once, since a filtered ICMP packet isn't refused but never answered.
    private static async Task<bool> Reach(string host, CancellationToken stop)
    {
        var (name, port) = Split(host);
        var answers = new List<Task<bool>> { Echo(name, stop), Connect(name, port, stop) };
        while (answers.Count > 0)
        {
            var answer = await Task.WhenAny(answers);
            if (await answer) return true;
            answers.Remove(answer);
        }
        return false;
    }

    private static async Task<bool> Echo(string name, CancellationToken stop)
    {
        try
        {
            using var ping = new Ping();
            var reply = await ping.SendPingAsync(name, LongestEcho, cancellationToken: stop);
            return reply.Status == IPStatus.Success;
        }
        catch (Exception refusal) when (refusal is PingException or PlatformNotSupportedException or OperationCanceledException)
        {
            return false;
        }
    }

    private static async Task<bool> Connect(string name, int port, CancellationToken stop)
    {
        try
        {
            using var client = new TcpClient();
            await client.ConnectAsync(name, port, stop);
            return true;
        }
        catch (Exception refusal) when (refusal is SocketException or OperationCanceledException)
        {
            return false;
        }
    }

    private static (string Name, int Port) Split(string host) =>
        Uri.TryCreate(host.Contains("://") ? host : "tcp://" + host, UriKind.Absolute, out var address)
            ? (address.DnsSafeHost, address.Port > 0 ? address.Port : DefaultPort)
            : (host, DefaultPort);
}
