using Lumavo.Engine;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Lumavo.Engine.Tests;

/// <summary>Gives each test a fresh headless host; an error in the log that the test doesn't take fails it.</summary>
public abstract class HostTest : IDisposable
{
    private readonly List<LogLine> errors = [];

    protected HostTest(HostOptions? options = null)
    {
        Host.Reset();
        Host.Start(options);
        Log.Written += line =>
        {
            if (line.Kind is LogKind.Error or LogKind.Exception) errors.Add(line);
        };
    }

    /// <summary>Answers and forgets the errors logged so far.</summary>
    protected string TakeErrors()
    {
        var text = string.Join("\n", errors.Select(line => line.Text));
        errors.Clear();
        return text;
    }

    /// <summary>Steps until the task is done and answers its result, or throws what it threw.</summary>
    protected static T Await<T>(Task<T> task, double limit = 5)
    {
        Assert.True(Host.RunUntil(() => task.IsCompleted, limit), "The task did not end in time.");
        return task.GetAwaiter().GetResult();
    }

    public void Dispose()
    {
        Host.Reset();
        Directory.Delete(Host.Options.DataFolder, recursive: true);
        Assert.Empty(errors.Select(line => line.Stack ?? line.Text));
        GC.SuppressFinalize(this);
    }
}
