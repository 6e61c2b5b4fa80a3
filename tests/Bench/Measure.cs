using System.Diagnostics;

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
            var start = Stopwatch.GetTimestamp();
            frame();
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }
        var allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        return new Cost(Percentile(times, 0.99), allocated / count);
    }

    public static double Percentile(double[] values, double part)
    {
        Array.Sort(values);
        return values[(int)Math.Min(values.Length * part, values.Length - 1)];
    }
}
