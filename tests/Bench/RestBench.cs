/*
 * Measures how much processor time an idle map takes, and a bare window for comparison. Run starts
 * this program again for each, one after the other; Program.cs sends the child to ShowMap or
 * ShowWindow by its argument. The child settles, measures itself and prints one number, which Ask
 * reads back. Each child takes at least 30 seconds.
 */
using System.Diagnostics;
using System.Globalization;
using Lumavo.Engine;
using Lumavo.Simulation;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Bench;

/// <summary>What a map costs that nobody touches, beside a bare window that waits for events: the share of one processor core.</summary>
public static class RestBench
{
    public const string Map = "--resting-map", Window = "--waiting-window";

    /// <summary>The map comes, the town behind it is prepared, and the compiler finishes.</summary>
    private const double SecondsToSettle = 20;

    private const double SecondsMeasured = 10;

    public static void Run() => Console.WriteLine(
        $"a map at rest in its window: {Ask(Map):0.0} % of a core (at most 10); a bare window that waits for events: {Ask(Window):0.0} %");

    public static void ShowMap()
    {
        using var guide = new DemoGuide(HostMode.Window);
        using var place = SimulatedPlace.Open(TownBench.Folder());
        Device.MapFile = place.Data.PlanFile;
        Measure(Host.PlayFrame);
    }

    public static unsafe void ShowWindow()
    {
        StartBench.ShowWindow();
        // The timeout of 100 ms in Wait lets Measure look at its clock even when no event comes.
        Measure(Wait);

        static void Wait()
        {
            SDL_Event next;
            SDL_WaitEventTimeout(&next, 100);
        }
    }

    private static void Measure(Action wait)
    {
        long started = Stopwatch.GetTimestamp();
        PassUntil(SecondsToSettle);
        var before = Environment.CpuUsage.TotalTime;
        PassUntil(SecondsToSettle + SecondsMeasured);
        // The time of all threads together: 0.5 s in 10 s gives 5, and several busy threads can
        // pass 100. The invariant culture matches the parsing in Ask.
        Console.WriteLine(((Environment.CpuUsage.TotalTime - before).TotalSeconds * 100 / SecondsMeasured).ToString(CultureInfo.InvariantCulture));

        void PassUntil(double seconds)
        {
            while (Stopwatch.GetElapsedTime(started).TotalSeconds < seconds) wait();
        }
    }

    private static double Ask(string what)
    {
        using var child = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, what) { RedirectStandardOutput = true, RedirectStandardError = true })!;
        // Read alongside the output: a child that filled the error pipe would otherwise wait for
        // us while we wait for it.
        var complaints = child.StandardError.ReadToEndAsync();
        string answer = child.StandardOutput.ReadToEnd();
        child.WaitForExit();
        if (child.ExitCode != 0) throw new InvalidOperationException($"{what} ended with {child.ExitCode}: {complaints.Result}");
        // Only the last line that isn't empty counts, so the child may print other things before
        // its number.
        return double.Parse(answer.Split('\n', StringSplitOptions.RemoveEmptyEntries)[^1], CultureInfo.InvariantCulture);
    }
}
