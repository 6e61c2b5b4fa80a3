using Lumavo.Engine;

namespace Lumavo.Tests;

/// <summary>What frames leave to the garbage collector.</summary>
public static class FrameGarbage
{
    private const int Frames = 400;

    /// <summary>
    /// Bytes that four frames of five stay below: now and then a word on the screen changes. Only what the compiler has finished
    /// with does without small objects, and that takes it some real time.
    /// </summary>
    /// <param name="between">What a hand does between two frames; that doesn't count.</param>
    public static long Usual(Action? between = null)
    {
        long usual = Measure(between);
        for (int tries = 100; usual > 0 && tries > 0; tries--)
        {
            Thread.Sleep(200);
            usual = Measure(between);
        }
        return usual;
    }

    private static long Measure(Action? between)
    {
        var costs = new long[Frames];
        for (int i = 0; i < Frames; i++)
        {
            between?.Invoke();
            long before = GC.GetAllocatedBytesForCurrentThread();
            Host.Step(1 / 60.0);
            costs[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(costs);
        return costs[Frames * 8 / 10];
    }
}
