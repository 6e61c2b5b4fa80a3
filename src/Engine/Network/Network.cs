namespace Lumavo.Engine;

public enum Connection { None, Mobile, Local }

/// <summary>The device's way to the network.</summary>
public static class Network
{
    static Network() => Host.OnReset(() =>
    {
        IsOffline = false;
        Connection = Connection.Local;
    });

    /// <summary>The simulated switch; requests fail too.</summary>
    public static bool IsOffline { get; set; }

    public static Connection Connection { get => IsOffline ? Connection.None : field; set; } = Connection.Local;

    /// <summary>Whether the host answers within the time; by ICMP or, where that isn't allowed, by a TCP connection.</summary>
    public static Task<bool> Ping(string host, double timeout = 5) => throw new NotImplementedException();
}

public enum HttpOutcome { Success, ConnectionError, HttpError, DataError }

public sealed record HttpAnswer(HttpOutcome Outcome, int Status, byte[] Body, string? Error, string? ContentType)
{
    public bool IsSuccess => Outcome == HttpOutcome.Success;
    public string Text => System.Text.Encoding.UTF8.GetString(Body);
}

/// <summary>One part of a form; a file is streamed from disk.</summary>
public sealed record FormPart(string Name, string? Value = null, string? FilePath = null, string? FileName = null, string? ContentType = null);

public sealed record HttpCall(string Method, string Address)
{
    public Dictionary<string, string> Headers { get; init; } = [];
    public string? Json { get; init; }
    public IReadOnlyList<FormPart>? Form { get; init; }

    /// <summary>The answer's body goes there and appears under its name only when complete.</summary>
    public string? SaveTo { get; init; }

    /// <summary>Seconds on the real-time clock; none waits without end.</summary>
    public double? Timeout { get; init; }

    /// <summary>0 to 1, at most once a frame.</summary>
    public Action<float>? Progress { get; init; }

    /// <summary>Bytes sent so far, readable at any time.</summary>
    public Action<long>? Uploaded { get; init; }
}

/// <summary>Requests to web servers and <c>file://</c>; they end on the main thread, exactly once.</summary>
public static class Http
{
    /// <summary>Replaces the network in tests.</summary>
    public static Func<HttpCall, CancellationToken, Task<HttpAnswer>>? Handler { get; set; }

    public static Task<HttpAnswer> Send(HttpCall call, CancellationToken token = default) => throw new NotImplementedException();

    public static Task<HttpAnswer> Get(string address, CancellationToken token = default) => Send(new("GET", address), token);
}
