using System.Net;
using System.Text;

namespace Lumavo.Engine;

public enum HttpOutcome { Success, ConnectionError, HttpError, DataError }

public sealed record HttpAnswer(HttpOutcome Outcome, int Status, byte[] Body, string? Error, string? ContentType)
{
    public bool IsSuccess => Outcome == HttpOutcome.Success;

    /// <summary>Without the mark that some editors put before the first letter.</summary>
    public string Text => Encoding.UTF8.GetString(Body).TrimStart('\uFEFF');

    /// <summary>The server has too much to do, and has done nothing of what was asked.</summary>
    public bool IsBusy => Status is 429 or 503;

    /// <summary>Seconds after which a busy server wants to be asked again; none when it names no time.</summary>
    public double? RetryAfter { get; init; }

    /// <summary>What it is worth to whoever has asked.</summary>
    internal HttpAnswer To(HttpCall call) => IsSuccess && call.RefusesPages && ContentType?.StartsWith("text/html", StringComparison.OrdinalIgnoreCase) == true
        ? this with { Outcome = HttpOutcome.HttpError, Body = [], Error = "The network answers with a page of its own. It may want you to log in there first." }
        : this;
}

/// <summary>One part of a form; a file is streamed from disk.</summary>
public sealed record FormPart(string Name, string? Value = null, string? FilePath = null, string? FileName = null, string? ContentType = null);

public sealed record HttpCall(string Method, string Address)
{
    public Dictionary<string, string> Headers { get; init; } = [];
    public string? Json { get; init; }
    public IReadOnlyList<FormPart>? Form { get; init; }

    /// <summary>
    /// A page is no answer to this, and never becomes a file. Hotels, trains and museums send one in every server's place, as if all were
    /// well, until somebody has logged in there.
    /// </summary>
    public bool RefusesPages { get; init; }

    /// <summary>The answer's body goes there and appears under its name only when complete.</summary>
    public string? SaveTo { get; init; }

    /// <summary>Bytes that an answer may have which isn't saved to a file.</summary>
    public long LongestAnswer { get; init; } = 64 << 20;

    /// <summary>Bytes that may go to the file; a film may be of any length.</summary>
    public long LongestFile { get; init; } = long.MaxValue;

    /// <summary>Seconds on the real-time clock; none waits without end.</summary>
    public double? Timeout { get; init; }

    /// <summary>Seconds for which the server may be silent once it has all that was sent: it may have to work on that. None is like any other silence.</summary>
    public double? LongestWork { get; init; }

    /// <summary>0 to 1, at most once a frame.</summary>
    public Action<float>? Progress { get; init; }

    /// <summary>Bytes sent so far, readable at any time.</summary>
    public Action<long>? Uploaded { get; init; }
}

/// <summary>Requests to web servers and <c>file://</c>; they end on the main thread, exactly once.</summary>
public static class Http
{
    private const double Patience = 30, ShortestPause = 1, LongestPause = 5;

    static Http() => Host.OnReset(() => Handler = null);

    /// <summary>Replaces the network in tests.</summary>
    public static Func<HttpCall, CancellationToken, Task<HttpAnswer>>? Handler { get; set; }

    public static Task<HttpAnswer> Get(string address, CancellationToken token = default) => Send(new("GET", address), token);

    /// <summary>Every outcome is an answer; only the caller's own token ends the task as cancelled.</summary>
    public static async Task<HttpAnswer> Send(HttpCall call, CancellationToken token = default)
    {
        if (!Uri.TryCreate(call.Address, UriKind.Absolute, out var address)) return ConnectionFailed("The address is not complete.");
        var cutOff = address.IsFile ? CancellationToken.None : Network.Reachable;
        if (cutOff.IsCancellationRequested) return ConnectionFailed("The device is offline.");

        using var stop = CancellationTokenSource.CreateLinkedTokenSource(token, cutOff);
        var limit = call.Timeout is { } seconds ? Timers.After(seconds, stop.Cancel, real: true) : null;
        using var progress = new FrameProgress(call.Progress);
        try
        {
            var handler = Handler;
            var answer = await Work.Ask(
                () => handler?.Invoke(call, stop.Token) ?? new HttpTransfer(call, address, progress).Run(stop.Token),
                isOnThisMachine: Host.IsStepped && Network.IsThisMachine(address));
            answer = answer.To(call);
            if (answer.IsSuccess) progress.Finish();
            return answer;
        }
        catch (OperationCanceledException) when (!token.IsCancellationRequested)
        {
            return ConnectionFailed(cutOff.IsCancellationRequested ? "The device is offline." : "The server did not answer in time.");
        }
        finally
        {
            limit?.Abort();
        }
    }

    /// <summary>
    /// The same, but a busy server is asked again: when it says, or a little later each time. Ends with its refusal after half a
    /// minute, or when the time of the call is over.
    /// </summary>
    public static async Task<HttpAnswer> SendPatiently(HttpCall call, CancellationToken token = default)
    {
        double end = Clock.RealTime + (call.Timeout ?? Patience);
        for (double pause = ShortestPause; ; pause = Math.Min(2 * pause, LongestPause))
        {
            var answer = await Send(call.Timeout is null ? call : call with { Timeout = end - Clock.RealTime }, token);
            double wait = Math.Max(answer.RetryAfter ?? pause, ShortestPause);
            if (!answer.IsBusy || Clock.RealTime + wait >= end) return answer;
            await Clock.Delay(wait, real: true, token);
        }
    }

    internal static HttpAnswer ConnectionFailed(string reason) => new(HttpOutcome.ConnectionError, 0, [], reason, null);
}

/// <summary>Takes progress from a worker and tells it on the main thread, at most once a frame.</summary>
internal sealed class FrameProgress : IDisposable
{
    private readonly Action<float>? listener;
    private readonly Timer? frames;
    private volatile float reached;
    private float told;

    public FrameProgress(Action<float>? listener)
    {
        this.listener = listener;
        if (listener is not null) frames = Timers.EveryFrame(Tell);
    }

    public void Report(float share) => reached = Math.Clamp(share, 0, 1);

    public void Finish()
    {
        reached = 1;
        Tell();
    }

    public void Dispose() => frames?.Abort();

    private void Tell()
    {
        if (reached <= told) return;
        told = reached;
        listener?.Invoke(told);
    }
}
