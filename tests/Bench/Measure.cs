using System.Diagnostics;
using System.Runtime.InteropServices;
using Lumavo.Engine;

namespace Lumavo.Bench;

/// <summary>What one way of doing a thing costs: its 99th percentile and the bytes it leaves for the garbage collector.</summary>
public readonly record struct Cost(double Milliseconds, long BytesPerFrame)
{
    /// <summary>Runs the frames twice and measures the second run, when everything is compiled and cached.</summary>
    public static Cost OfFrames(Action frame, int count = 600)
    {
        for (var i = 0; i < count; i++) frame();
        Thread.Sleep(200); // the compiler's last tier is made in the background
        for (var i = 0; i < count / 4; i++) frame();

        var times = new double[count];
        GC.Collect();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < count; i++)
        {
            var start = OwnTime();
            frame();
            times[i] = OwnTime() - start;
        }
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        return new Cost(Percentile(times, 0.99), allocated / count);
    }

    /// <summary>Milliseconds of the dearest of so many frames, the first of which begins something.</summary>
    public static double Dearest(Action begin, int frames = 90)
    {
        double dearest = 0;
        for (int frame = 0; frame < frames; frame++)
        {
            double start = OwnTime();
            if (frame == 0) begin();
            Host.PlayFrame();
            dearest = Math.Max(dearest, OwnTime() - start);
        }
        return dearest;
    }

    public static void Play(int frames)
    {
        for (int i = 0; i < frames; i++) Host.PlayFrame();
    }

    /// <summary>Milliseconds that this thread has worked: what other programs take away doesn't count, where the system can tell.</summary>
    public static double OwnTime()
    {
        if (!OperatingSystem.IsLinux() || ClockTime(ThreadClock, out var time) != 0) return Stopwatch.GetTimestamp() * 1e3 / Stopwatch.Frequency;
        return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
    }

    /// <summary>What each of the next frames takes of this thread.</summary>
    public static double[] OfPlayed(int frames)
    {
        var times = new double[frames];
        for (int i = 0; i < frames; i++)
        {
            double before = OwnTime();
            Host.PlayFrame();
            times[i] = OwnTime() - before;
        }
        return times;
    }

    private const int ThreadClock = 3;

    private readonly record struct TimeSpec(long Seconds, long Nanoseconds);

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int ClockTime(int clock, out TimeSpec time);

    public static double Percentile(double[] values, double part)
    {
        Array.Sort(values);
        return values[(int)Math.Min(values.Length * part, values.Length - 1)];
    }
}
