namespace Lumavo.General;

/// <summary>
/// Lets one piece of work in at a time, in the order in which they came. With a patience in seconds, one that takes
/// longer no longer holds up the others. Main thread only.
/// </summary>
internal sealed class Turnstile(double patience = double.PositiveInfinity)
{
    private Task last = Task.CompletedTask;

    public bool IsBusy => !last.IsCompleted;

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
        var before = last;
        var left = new TaskCompletionSource();
        last = left.Task;
        if (double.IsPositiveInfinity(patience) || before.IsCompleted) await before;
        else await Task.WhenAny(before, Clock.Delay(patience, real: true));
        try { answer.SetResult(await work()); }
        catch (Exception error) { answer.SetException(error); }
        left.SetResult();
    }
}
