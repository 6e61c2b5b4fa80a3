namespace Lumavo.General;

/// <summary>
/// Lets only so many pieces of work in at a time, in the order in which they came. Main thread only.
/// </summary>
internal sealed class Turnstile(int places = 1)
{
    private readonly Queue<TaskCompletionSource> waiting = new();
    private int inside;

    /// <summary>
    /// The answer reaches the caller before the next piece starts. Work that takes longer than its patience, in seconds,
    /// no longer holds up the others.
    /// </summary>
    public Task<T> Run<T>(Func<Task<T>> work, double patience = double.PositiveInfinity)
    {
        var answer = new TaskCompletionSource<T>();
        _ = Enter(work, patience, answer);
        return answer.Task;
    }

    public Task Run(Func<Task> work) => Run(async () =>
    {
        await work();
        return true;
    });

    private async Task Enter<T>(Func<Task<T>> work, double patience, TaskCompletionSource<T> answer)
    {
        if (inside < places) inside++;
        else await Wait();

        bool isInside = true;
        var limit = double.IsFinite(patience) ? Timers.After(patience, Leave, real: true) : null;
        try { answer.SetResult(await work()); }
        catch (Exception error) { answer.SetException(error); }
        limit?.Abort();
        Leave();

        void Leave()
        {
            if (!isInside) return;
            isInside = false;
            if (waiting.TryDequeue(out var next)) next.SetResult();
            else inside--;
        }
    }

    private Task Wait()
    {
        var place = new TaskCompletionSource();
        waiting.Enqueue(place);
        return place.Task;
    }
}
