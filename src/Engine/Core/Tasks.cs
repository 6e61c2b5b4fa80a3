namespace Lumavo.Engine;

public static class TaskExtensions
{
    /// <summary>Nobody waits for the task: a failure goes to the log, being cancelled is no failure.</summary>
    public static void Forget(this Task task) => task.ContinueWith(
        static ended => Log.Exception(ended.Exception!.InnerException!),
        CancellationToken.None, TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);
}
