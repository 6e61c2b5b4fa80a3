using System.Collections.Concurrent;
using System.Diagnostics;

namespace Lumavo.Engine;

/// <summary>
/// Decoding, files and requests away from the main thread. Results come back in step 2 of a frame; stepped hosts
/// wait for them and deliver them in the order in which the work was started, so that every run is the same.
/// </summary>
public sealed class Work
{
    private static readonly AsyncLocal<Work?> Ambient = new();
    private static readonly List<Work> InFlight = [];
    private static readonly TimeSpan OneLook = TimeSpan.FromMilliseconds(1);

    /// <summary>
    /// How long stepped frames wait. Work on this machine ends by itself, however busy the machine is, and a program that
    /// ran ahead of it would do something else each time.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    /// <summary>The same for a server elsewhere, which may never answer.</summary>
    internal static TimeSpan PatienceWithOthers { get; set; } = TimeSpan.FromSeconds(5);

    /// <summary>How long the end of the program waits for work on this machine.</summary>
    private static readonly TimeSpan LongestEnd = TimeSpan.FromSeconds(3);

    private static readonly ConcurrentDictionary<Task, bool> OnThisMachine = new();

    /// <summary>For how long frames have waited altogether.</summary>
    private static TimeSpan waited;

    private readonly Action deliver;
    private readonly Task task;
    private readonly TimeSpan enough;
    private int parked;
    private bool isLate;

    static Work() => Host.OnReset(InFlight.Clear);

    private Work(Func<Task> start, Action<Task> deliver, TimeSpan patience, bool isOwn)
    {
        enough = waited + patience;
        Ambient.Value = this;
        task = Task.Run(start);
        Ambient.Value = null;
        if (isOwn) EndsBeforeProgram(task);
        this.deliver = () => deliver(task);
    }

    /// <summary>The piece of work that the calling code belongs to.</summary>
    internal static Work? Current => Ambient.Value;

    public static Task<T> Run<T>(Func<T> work, CancellationToken token = default) => Run(() => Task.FromResult(work()), token);

    public static Task Run(Action work, CancellationToken token = default) => Run(() =>
    {
        work();
        return Task.FromResult(true);
    }, token);

    /// <summary>Runs on a worker; the returned task goes on on the main thread.</summary>
    public static Task<T> Run<T>(Func<Task<T>> work, CancellationToken token = default) => Run(work, Patience, isOwn: true, token);

    /// <summary>The same for what ends only when somebody else answers, be it another program on this machine.</summary>
    internal static Task<T> Ask<T>(Func<Task<T>> request, bool isOnThisMachine = false) =>
        Run(request, isOnThisMachine ? Patience : PatienceWithOthers, isOwn: false, default);

    /// <summary>
    /// For tasks that their callers look after themselves, but that read fonts or pictures: the libraries for that are taken down when the
    /// program ends, and in the midst of their work they would crash it.
    /// </summary>
    internal static T EndsBeforeProgram<T>(T task) where T : Task
    {
        OnThisMachine.TryAdd(task, true);
        task.ContinueWith(static ended => OnThisMachine.TryRemove(ended, out _), CancellationToken.None, TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
        return task;
    }

    /// <summary>Nothing new begins any more. Work on this machine soon comes to its end; others may never answer, and aren't waited for.</summary>
    internal static void AwaitEnd()
    {
        if (Task.WaitAny([Task.WhenAll(OnThisMachine.Keys)], LongestEnd) < 0) Log.Warning("Background work takes too long; ending without it.");
    }

    private static Task<T> Run<T>(Func<Task<T>> work, TimeSpan patience, bool isOwn, CancellationToken token)
    {
        var result = new TaskCompletionSource<T>();
        T value = default!;
        MainThread.Run(() => InFlight.Add(new Work(
            async () =>
            {
                token.ThrowIfCancellationRequested();
                value = await work().ConfigureAwait(false);
            },
            task =>
            {
                if (task.IsCanceled) result.TrySetCanceled(token);
                else if (task.IsFaulted) result.TrySetException(task.Exception!.InnerExceptions);
                else result.TrySetResult(value);
            }, patience, isOwn)));
        return result.Task;
    }

    /// <summary>The work now waits for the program's clock, so a stepped host must not wait for it.</summary>
    internal void Park() => Interlocked.Increment(ref parked);

    internal void Unpark() => Interlocked.Decrement(ref parked);

    internal static void Step()
    {
        if (InFlight.Count == 0) return;
        if (Host.IsStepped) AwaitAll();
        for (int i = 0; i < InFlight.Count; i++)
        {
            var work = InFlight[i];
            if (!work.task.IsCompleted) continue;
            InFlight.RemoveAt(i--);
            work.deliver();
        }
    }

    /// <summary>Waits without keeping a processor busy; looks now and then whether work waits for the clock instead.</summary>
    private static void AwaitAll()
    {
        for (int i = 0; i < InFlight.Count; i++)
        {
            var work = InFlight[i];
            while (!work.task.IsCompleted && Volatile.Read(ref work.parked) <= 0 && !work.isLate)
            {
                long started = Stopwatch.GetTimestamp();
                Task.WaitAny([work.task], OneLook);
                waited += Stopwatch.GetElapsedTime(started);
                if (waited < work.enough) continue;
                work.isLate = true;
                Log.Warning("Background work takes too long; going on without it.");
            }
        }
    }
}
