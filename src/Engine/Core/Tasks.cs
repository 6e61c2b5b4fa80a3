namespace Lumavo.Engine;

public static class TaskExtensions
{
    /// <summary>Nobody waits for the task: a failure goes to the log, being cancelled is no failure.</summary>
    public static async void Forget(this Task task)
    {
        try { await task; }
        catch (OperationCanceledException) { }
        catch (Exception error) { Log.Exception(error); }
    }
}
