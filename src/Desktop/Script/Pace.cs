using System.Diagnostics;
using Lumavo.Engine;

namespace Lumavo.Desktop.Script;

/// <summary>Lets the program's time pass: frame by frame, or as the window's clock goes.</summary>
public sealed class Pace(bool isReal)
{
    private const double Frame = 1 / 60.0;

    private readonly long started = Stopwatch.GetTimestamp();
    private readonly double startTime = Clock.RealTime;

    /// <summary>What the main thread did since somebody last asked.</summary>
    public FrameRecord Frames { get; } = new();

    public void Step()
    {
        if (!Host.IsStepped)
        {
            Host.PlayFrame();
            Frames.Note();
            return;
        }
        Host.Step(Frame);
        Frames.Note();
        var ahead = Clock.RealTime - startTime - Stopwatch.GetElapsedTime(started).TotalSeconds;
        if (isReal && ahead > 0) Thread.Sleep(TimeSpan.FromSeconds(ahead));
    }

    public void Pass(double seconds) => Until(() => false, seconds);

    /// <summary>False when the limit passed first, or when the program ended.</summary>
    public bool Until(Func<bool> condition, double limit)
    {
        var end = Clock.RealTime + limit - Frame / 2;
        while (!condition())
        {
            if (Clock.RealTime >= end || App.WantsToQuit) return false;
            Step();
        }
        return true;
    }
}
