namespace Lumavo.UI.Panels.POIPanel.Core;

// The sheet is pulled to where it heads for by a spring, so that it goes on as fast as the finger let it go.
public sealed partial class PoiPanelLayoutController
{
    /// <summary>Frames of this length are what speeds are counted in.</summary>
    private const float FramesPerSecond = 60;

    private const float Stiffness = 13, AtRest = 0.5f;

    private Motion? motion;

    /// <summary>Units in a sixtieth of a second.</summary>
    private float _velocity;

    public float Velocity => _velocity;

    protected override void OnUpdate()
    {
        if (motion is not { } running) return;
        // Solved exactly, so that slow frames end in the same place.
        float time = Clock.Delta, way = Position - running.Target, speed = _velocity * FramesPerSecond;
        float pull = (speed + Stiffness * way) * time, fading = MathF.Exp(-Stiffness * time);
        float rest = (way + pull) * fading;
        _velocity = (speed - Stiffness * pull) * fading / FramesPerSecond;
        if (MathF.Abs(rest) > AtRest || MathF.Abs(_velocity) > AtRest)
        {
            Position = running.Target + rest;
            return;
        }
        (_velocity, motion) = (0, null);
        Position = running.Target;
        running.Done?.Invoke();
        if (motion is null && _animateCallQueue.TryDequeue(out var hide)) Hide(hide.Fully, hide.Done);
    }

    private void MoveTo(float target, Action? done, Action? stopped = null)
    {
        var before = motion;
        motion = new(this, target, done, stopped);
        before?.Stopped?.Invoke();
    }

    private sealed record Motion(PoiPanelLayoutController Sheet, float Target, Action? Done, Action? Stopped)
    {
        /// <summary>Leaves the sheet where it is.</summary>
        public void Stop()
        {
            Sheet.motion = null;
            Sheet._velocity = 0;
            Stopped?.Invoke();
        }
    }
}
