namespace Lumavo.UI.Panels.POIPanel.Core;

// Called up, the sheet comes and goes in a fixed time. Let go by a finger, it is pulled on by a spring, as fast as the finger was.
public sealed partial class PoiPanelLayoutController
{
    /// <summary>Frames of this length are what speeds are counted in.</summary>
    private const float FramesPerSecond = 60;

    private const float Stiffness = 13, AtRest = 0.5f;

    private static readonly Pace Opening = new(0.5f, Ease.OutQuint), Closing = new(0.5f, Ease.InOutQuint), Correcting = new(0.25f, Ease.Default);

    private Motion? motion;

    /// <summary>Units in a sixtieth of a second.</summary>
    private float _velocity;

    public float Velocity => _velocity;

    protected override void OnUpdate()
    {
        if (motion is not { } running) return;
        bool hasArrived = running.Pace is { } pace ? Follow(running, pace) : Swing(running.Target());
        if (!hasArrived) return;
        End();
        Position = running.Target();
        running.Done?.Invoke();
        if (motion is null && _animateCallQueue.TryDequeue(out var hide)) Hide(hide.Fully, hide.Done);
    }

    private bool Follow(Motion running, Pace pace)
    {
        running.Elapsed += Clock.Delta;
        if (running.Elapsed >= pace.Seconds) return true;
        Position = float.Lerp(running.From, running.Target(), pace.Ease.At(running.Elapsed / pace.Seconds));
        return false;
    }

    /// <summary>Solved exactly, so that slow frames end in the same place.</summary>
    private bool Swing(float target)
    {
        float time = Clock.Delta, way = Position - target, speed = _velocity * FramesPerSecond;
        float pull = (speed + Stiffness * way) * time, fading = MathF.Exp(-Stiffness * time);
        float rest = (way + pull) * fading;
        _velocity = (speed - Stiffness * pull) * fading / FramesPerSecond;
        if (MathF.Abs(rest) <= AtRest && MathF.Abs(_velocity) <= AtRest) return true;
        Position = target + rest;
        return false;
    }

    /// <summary>No pace: a spring takes over from the finger.</summary>
    private void MoveTo(Func<float> target, Pace? pace, Action? done = null, Action? stopped = null)
    {
        var before = motion;
        motion = new(this) { Target = target, Pace = pace, From = Position, Done = done, Stopped = stopped };
        before?.Stopped?.Invoke();
    }

    private void End()
    {
        motion = null;
        _velocity = 0;
        ScrollCollider.Active = false;
    }

    private readonly record struct Pace(float Seconds, Ease Ease);

    private sealed class Motion(PoiPanelLayoutController sheet)
    {
        public float Elapsed;

        public required float From { get; init; }

        /// <summary>Asked anew in each frame, for the content may still grow.</summary>
        public required Func<float> Target { get; init; }

        public required Pace? Pace { get; init; }
        public required Action? Done { get; init; }
        public required Action? Stopped { get; init; }

        /// <summary>Leaves the sheet where it is.</summary>
        public void Stop()
        {
            sheet.End();
            Stopped?.Invoke();
        }
    }
}
