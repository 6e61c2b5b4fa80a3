using System.Collections;

namespace Lumavo.Engine;

/// <summary>What a routine may yield beside null, another routine and a task.</summary>
public abstract record Wait
{
    /// <summary>
    /// Goes on in the first frame at which that much game time has passed since the routine began to wait. A routine that
    /// waits often can keep one and use it again.
    /// </summary>
    public static Wait Seconds(double seconds) => new Passed(seconds, false);

    public static Wait RealSeconds(double seconds) => new Passed(seconds, true);

    public static Wait Until(Func<bool> condition) => new Met(condition, true);

    public static Wait While(Func<bool> condition) => new Met(condition, false);

    /// <summary>After everything of this frame, drawing included.</summary>
    public static readonly Wait EndOfFrame = new Moment("end of frame");

    /// <summary>Right after the layout pass; what the routine changes is laid out before drawing.</summary>
    public static readonly Wait Layout = new Moment("layout");

    internal virtual bool IsOver => false;

    internal virtual void Begin() { }

    private sealed record Moment(string Name) : Wait;

    private sealed record Passed(double Length, bool Real) : Wait
    {
        private double due;

        private double Now => Real ? Clock.RealTime : Clock.Time;

        internal override bool IsOver => Now >= due - 1e-6;

        internal override void Begin() => due = Now + Length;
    }

    private sealed record Met(Func<bool> Condition, bool Expected) : Wait
    {
        internal override bool IsOver => Condition() == Expected;
    }
}

/// <summary>A method that goes on over several frames.</summary>
public sealed class Routine
{
    internal static readonly Routine Refused = new(Array.Empty<object>().GetEnumerator(), null) { IsRunning = false };

    private readonly IEnumerator steps;
    private readonly Component? owner;
    private object? waitingFor;

    /// <summary>Yielded steps are a part of this routine and end with it; another routine goes on by itself.</summary>
    private Routine? part;
    private bool isStepping;
    private bool isStopped;
    private long steppedAt;
    private Routine? outer;

    internal Routine(IEnumerator steps, Component? owner)
    {
        this.steps = steps;
        this.owner = owner;
    }

    public bool IsRunning { get; private set; } = true;

    /// <summary>Ends it and runs its <c>finally</c> blocks; called from within, it runs on to its next wait.</summary>
    public void Stop()
    {
        if (!IsRunning) return;
        isStopped = true;
        if (!isStepping) Finish();
    }

    internal bool WaitsFor(Wait moment) => ReferenceEquals(waitingFor, moment);

    internal bool IsReady => waitingFor switch
    {
        null => Clock.Frame > steppedAt,
        Routine other => !other.IsRunning,
        Task task => task.IsCompleted,
        Wait wait => wait.IsOver,
        _ => true,
    };

    internal void Step()
    {
        isStepping = true;
        steppedAt = Clock.Frame;
        bool goesOn = false;
        try
        {
            do
            {
                if (waitingFor is Task { IsFaulted: true } task) throw task.Exception!.InnerException!;
                goesOn = steps.MoveNext();
                part = null;
                waitingFor = goesOn ? Understand(steps.Current) : null;
                (waitingFor as Wait)?.Begin();
            }
            while (!isStopped && waitingFor is Routine { IsRunning: false } or Task { IsCompleted: true });
            if (waitingFor is Routine inner) inner.outer = this;
        }
        catch (Exception error)
        {
            goesOn = false;
            Log.Exception(error);
        }
        isStepping = false;
        if (!goesOn || isStopped) Finish();
    }

    private object? Understand(object? yielded) => yielded switch
    {
        IEnumerator inner => part = Timers.Run(inner),
        float seconds => Wait.Seconds(seconds),
        double seconds => Wait.Seconds(seconds),
        int seconds => Wait.Seconds(seconds),
        _ => yielded,
    };

    private void Finish()
    {
        IsRunning = false;
        if (isStopped) part?.Stop();
        owner?.Forget(this);
        try
        {
            (steps as IDisposable)?.Dispose();
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
        if (outer is { IsRunning: true, isStepping: false } waiting && waiting.waitingFor == this) waiting.Step();
    }
}

/// <summary>Steps all routines in order of start.</summary>
internal static class Routines
{
    private static readonly List<Routine> Running = [];

    static Routines() => Host.OnReset(Running.Clear);

    public static void Start(Routine routine)
    {
        routine.Step();
        if (routine.IsRunning) Running.Add(routine);
    }

    public static void Step()
    {
        int known = Running.Count;
        for (int i = 0; i < known; i++)
            if (Running[i] is { IsRunning: true } routine && IsReady(routine)) routine.Step();
        Running.RemoveAll(static routine => !routine.IsRunning);
    }

    /// <summary>Goes on with those that wait for exactly this moment of the frame.</summary>
    public static void Resume(Wait moment)
    {
        int known = Running.Count;
        for (int i = 0; i < known; i++)
            if (Running[i] is { IsRunning: true } routine && routine.WaitsFor(moment)) routine.Step();
    }

    private static bool IsReady(Routine routine)
    {
        try
        {
            return routine.IsReady;
        }
        catch (Exception error)
        {
            Log.Exception(error);
            routine.Stop();
            return false;
        }
    }
}
