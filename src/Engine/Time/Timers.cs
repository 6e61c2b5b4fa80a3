using System.Collections;

namespace Lumavo.Engine;

/// <summary>One pending or repeating action. A finished timer stays valid and idle.</summary>
public sealed class Timer
{
    internal readonly Action Action;
    internal readonly bool Real;
    internal readonly double Interval;
    internal readonly long CreatedAt = Clock.Frame;
    internal readonly long Order;
    internal double Due;

    internal Timer(Action action, double first, double interval, bool real, long order)
    {
        Action = action;
        Real = real;
        Interval = interval;
        Order = order;
        Due = Now + first;
    }

    public bool IsActive { get; internal set; } = true;

    internal bool Repeats => Interval >= 0;
    internal double Now => Real ? Clock.RealTime : Clock.Time;
    internal double Lateness => Now - Due;

    /// <summary>Really stops it, also from within its own action.</summary>
    public void Abort() => IsActive = false;
}

/// <summary>Actions after a delay or at intervals; they belong to no node.</summary>
public static class Timers
{
    // A hair of tolerance, so that sums of frame lengths meet round delays.
    private const double Tolerance = 1e-6;

    private static readonly List<Timer> Pending = [];
    private static readonly List<Timer> Due = [];
    private static readonly Comparison<Timer> ByLateness = (a, b) =>
        b.Lateness.CompareTo(a.Lateness) is not 0 and var order ? order : a.Order.CompareTo(b.Order);
    private static long count;

    static Timers() => Host.OnReset(Pending.Clear);

    public static Timer After(double seconds, Action action, bool real = false) => Add(action, seconds, -1, real);

    public static Timer NextFrame(Action action) => Add(action, 0, -1, real: true);

    public static Timer EveryFrame(Action action) => Add(action, 0, 0, real: true);

    /// <summary>Runs at most once a frame; missed runs are dropped; an interval of 0 means every frame.</summary>
    public static Timer Every(double first, double interval, Action action, bool real = false) =>
        Add(action, first, Math.Max(0, interval), real);

    /// <summary>A routine that belongs to no node.</summary>
    public static Routine Run(IEnumerator steps)
    {
        var routine = new Routine(steps, null);
        Routines.Start(routine);
        return routine;
    }

    internal static void Step()
    {
        foreach (var timer in Pending)
            if (timer.IsActive && timer.CreatedAt < Clock.Frame && timer.Lateness >= -Tolerance) Due.Add(timer);
        if (Due.Count > 1) Due.Sort(ByLateness);
        foreach (var timer in Due) Fire(timer);
        Due.Clear();
        Pending.RemoveAll(static timer => !timer.IsActive);
    }

    private static void Fire(Timer timer)
    {
        if (!timer.IsActive) return;
        if (!timer.Repeats) timer.IsActive = false;
        else timer.Due = NextDue(timer);
        try
        {
            timer.Action();
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    private static double NextDue(Timer timer)
    {
        if (timer.Interval == 0) return timer.Now;
        double next = timer.Due + timer.Interval;
        return next > timer.Now + Tolerance ? next : timer.Now + timer.Interval;
    }

    private static Timer Add(Action action, double first, double interval, bool real)
    {
        var timer = new Timer(action, Math.Max(0, first), interval, real, count++);
        Pending.Add(timer);
        return timer;
    }
}
