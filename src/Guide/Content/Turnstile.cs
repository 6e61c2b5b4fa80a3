namespace Lumavo.General;

/// <summary>
/// Lets only so many pieces of work in at a time, in the order in which they came. With a patience in seconds, one that
/// takes longer no longer holds up the others. Main thread only.
/// </summary>
internal sealed class Turnstile(int places = 1, double patience = double.PositiveInfinity)
{
    private readonly Queue<TaskCompletionSource> waiting = new();
    private int inside;

    /// <summary>The answer reaches the caller before the next piece starts.</summary>
    public Task<T> Run<T>(Func<Task<T>> work)
    {
        var answer = new TaskCompletionSource<T>();
        _ = Enter(work, answer);
        return answer.Task;
    }

    public Task Run(Func<Task> work) => Run(async () =>
    {
        await work();
        return true;
    });

    private async Task Enter<T>(Func<Task<T>> work, TaskCompletionSource<T> answer)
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
