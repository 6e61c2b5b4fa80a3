namespace Lumavo.General;

/// <summary>Lets one in at a time. Only the newest few may wait; those before them are sent away.</summary>
internal sealed class ShortQueue(int size)
{
    private readonly Queue<TaskCompletionSource<bool>> waiting = new();
    private bool isBusy;

    /// <summary>Whether it is this one's turn; false when newer ones took its place.</summary>
    public Task<bool> Enter()
    {
        if (!isBusy)
        {
            isBusy = true;
            return Task.FromResult(true);
        }
        var place = new TaskCompletionSource<bool>();
        waiting.Enqueue(place);
        while (waiting.Count > size) waiting.Dequeue().SetResult(false);
        return place.Task;
    }

    public void Leave()
    {
        isBusy = waiting.Count > 0;
        if (isBusy) waiting.Dequeue().SetResult(true);
    }
}
