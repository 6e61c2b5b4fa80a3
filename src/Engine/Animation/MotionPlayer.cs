namespace Lumavo.Engine;

/// <summary>A movement that a template holds ready: it runs forwards and backwards, and several can follow each other by their events.</summary>
public abstract class MotionPlayer : Component
{
    private double time;
    private int direction;
    private bool hasBegun;

    /// <summary>None moves its own node.</summary>
    [Setting] public Node? Target { get; set; }

    [Setting] public bool PlaysAtStart { get; set; }
    [Setting] public bool Loops { get; set; }

    /// <summary>Arrived, at whichever end.</summary>
    [Setting] public Wired Completed { get; } = new();

    public bool IsPlaying => direction != 0;

    /// <summary>Seconds.</summary>
    protected abstract double Length { get; }

    private protected Node Moved => Target.OrNull() ?? Node;

    /// <summary>On from where it is; from the start if it was through.</summary>
    [Operation]
    public void Play()
    {
        Begin();
        if (time >= Length) time = 0;
        direction = 1;
    }

    /// <summary>Back to the start; from the end if it hasn't moved yet.</summary>
    [Operation]
    public void PlayBackwards()
    {
        Begin();
        if (time <= 0) time = Length;
        direction = -1;
    }

    [Operation]
    public void Restart()
    {
        Begin();
        (time, direction) = (0, 1);
        Show(0);
    }

    /// <summary>Everything stays where it is.</summary>
    [Operation]
    public void Stop() => direction = 0;

    protected override void OnEnabled()
    {
        if (PlaysAtStart) Restart();
    }

    protected override void OnDisabled() => Stop();

    protected override void OnUpdate()
    {
        if (direction == 0) return;
        double before = time, length = Length;
        time = Math.Clamp(time + direction * Clock.Delta, 0, length);
        Show(time);
        if (direction > 0) Passed(before, time);
        if (direction > 0 ? time < length : time > 0) return;
        if (Loops && length > 0) time = length - time;
        else direction = 0;
        Completed.Raise();
    }

    /// <summary>Notes where things stand before they move for the first time.</summary>
    protected abstract void Note();

    protected abstract void Show(double time);

    /// <summary>It went forwards from one moment to the other.</summary>
    protected virtual void Passed(double from, double to) { }

    private void Begin()
    {
        if (hasBegun) return;
        hasBegun = true;
        Note();
    }
}
