using System.Collections.Concurrent;

namespace Lumavo.Engine;

/// <summary>
/// Brings the continuations of workers and awaits back to the main thread, in step 2 of a frame. Each run of the host has one of its
/// own: what began in an earlier run, and ends only now, is lost with all that it knew.
/// </summary>
public sealed class MainThread : SynchronizationContext
{
    private static MainThread instance = new();
    private static int ownThread = Environment.CurrentManagedThreadId;

    private readonly ConcurrentQueue<(SendOrPostCallback Call, object? State)> posted = new();

    private MainThread() { }

    public static bool IsCurrent => Environment.CurrentManagedThreadId == ownThread;

    /// <summary>At once on the main thread, in the next frame's step 2 from any other.</summary>
    public static void Run(Action action)
    {
        if (IsCurrent) action();
        else instance.Post(static state => ((Action)state!)(), action);
    }

    /// <summary>Begins something that takes time; whoever steps the frames needn't wait for its end.</summary>
    public static void Run(Func<Task> begin)
    {
        Run((Action)(() => _ = Watch()));

        async Task Watch()
        {
            try { await begin(); }
            catch (OperationCanceledException) { }
            catch (Exception error) { Log.Exception(error); }
        }
    }

    public override void Post(SendOrPostCallback d, object? state) => posted.Enqueue((d, state));

    public override void Send(SendOrPostCallback d, object? state)
    {
        if (IsCurrent)
        {
            d(state);
            return;
        }
        using var done = new ManualResetEventSlim();
        Post(_ =>
        {
            try { d(state); }
            finally { done.Set(); }
        }, null);
        done.Wait();
    }

    internal static void Take()
    {
        ownThread = Environment.CurrentManagedThreadId;
        SetSynchronizationContext(instance);
    }

    /// <summary>Runs what was posted before this call.</summary>
    internal static void Step()
    {
        var waiting = instance.posted;
        for (int left = waiting.Count; left > 0 && waiting.TryDequeue(out var next); left--)
        {
            try { next.Call(next.State); }
            catch (Exception error) { Log.Exception(error); }
        }
    }

    internal static void Reset() => instance = new();
}
