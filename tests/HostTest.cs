using System.Diagnostics;
using Lumavo.Engine;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Lumavo.Tests;

/// <summary>Gives each test a fresh program without a window, on a device of its own; an error in the log that the test doesn't take fails it.</summary>
public abstract class HostTest : IDisposable
{
    private static SynchronizationContext? mainThread;

    private readonly List<LogLine> errors = [];
    private readonly string data = Directory.CreateTempSubdirectory("lumavo-test-").FullName;

    protected HostTest(HostOptions? options = null) => Restart(options);

    /// <summary>Ends the program and starts it again; the device remembers.</summary>
    protected void Restart(HostOptions? options = null)
    {
        Host.Reset();
        Host.Start((options ?? new()) with { DataFolder = Path.Combine(data, "device") });
        mainThread = SynchronizationContext.Current;
        Log.Written -= Collect;
        Log.Written += Collect;
    }

    /// <summary>Answers and forgets the errors logged so far.</summary>
    protected string TakeErrors()
    {
        string text = string.Join("\n", errors.Select(line => line.Text));
        errors.Clear();
        return text;
    }

    /// <summary>The test runner puts a context of its own around the test and would wait for tasks that end with the host.</summary>
    protected static void LeaveTestRunner() => SynchronizationContext.SetSynchronizationContext(mainThread);

    /// <summary>Runs the program until the task has ended; answers its result, or throws what it threw.</summary>
    protected static T Await<T>(Task<T> task, double limit = 120)
    {
        Await((Task)task, limit);
        return task.Result;
    }

    protected static void Await(Task task, double limit = 120)
    {
        LeaveTestRunner();
        // The program's clock runs ahead of servers and disks that a busy machine keeps waiting, so both clocks must have run out.
        var patience = Stopwatch.StartNew();
        while (!Host.RunUntil(() => task.IsCompleted, limit)) Assert.True(patience.Elapsed.TotalSeconds < 60, "It takes too long.");
        task.GetAwaiter().GetResult();
    }

    /// <summary>
    /// Runs the program until the condition holds; false when it never does. For what a server or a browser does by itself: that has a
    /// clock of its own, which a busy machine lets run for longer.
    /// </summary>
    protected static bool Until(Func<bool> condition)
    {
        LeaveTestRunner();
        for (var patience = Stopwatch.StartNew(); !condition() && patience.Elapsed.TotalSeconds < 60; Thread.Sleep(1)) Host.Run(0.05);
        return condition();
    }

    public virtual void Dispose()
    {
        Host.Reset();
        Log.Written -= Collect;
        DeleteData();
        if (errors.Count > 0) Assert.Fail(string.Join("\n", errors.Select(line => $"{line.Text}\n{line.Stack}")));
        GC.SuppressFinalize(this);
    }

    /// <summary>A picture or a setting may still be on its way to the disk.</summary>
    private void DeleteData()
    {
        for (int tries = 50; ; tries--)
        {
            try
            {
                Directory.Delete(data, recursive: true);
                return;
            }
            catch (IOException) when (tries > 0)
            {
                Thread.Sleep(20);
            }
        }
    }

    private void Collect(LogLine line)
    {
        if (line.Kind is LogKind.Error or LogKind.Exception) errors.Add(line);
    }
}
