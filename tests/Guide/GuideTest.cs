using Lumavo.Engine;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Lumavo.Tests;

/// <summary>Gives each test a fresh headless host with a data folder of its own; an error in the log fails it.</summary>
public abstract class GuideTest : IDisposable
{
    private readonly List<LogLine> errors = [];
    private readonly string data = Directory.CreateTempSubdirectory("lumavo-test-").FullName;

    protected GuideTest()
    {
        Host.Reset();
        Host.Start(new HostOptions { DataFolder = data, IsDevelopment = true });
        Log.Written += Collect;
    }

    /// <summary>Answers and forgets the errors logged so far.</summary>
    protected string TakeErrors()
    {
        string text = string.Join("\n", errors.Select(line => line.Text));
        errors.Clear();
        return text;
    }

    public virtual void Dispose()
    {
        Host.Reset();
        Log.Written -= Collect;
        Directory.Delete(data, recursive: true);
        Assert.Empty(errors.Select(line => line.Stack ?? line.Text));
        GC.SuppressFinalize(this);
    }

    private void Collect(LogLine line)
    {
        if (line.Kind is LogKind.Error or LogKind.Exception) errors.Add(line);
    }
}
