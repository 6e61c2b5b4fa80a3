/*
 * Moves a node's height scale towards a goal, one step a frame, and tells listeners when it
 * arrives. HoveringIn and HoveringOut set the goal through GrowTo, which replaces a running
 * routine; Grow takes the steps, and its end reaches TellFinished through
 * OnFinishedBehaviourAction. While a point is open, GrowTo only keeps the latest wish in
 * missedGoal, and CatchUp takes it up when the point closes.
 */
using System.Collections;

namespace Lumavo.AR;

/// <summary>Lets a part of a point grow upwards while the visitor looks at it, ever faster.</summary>
[Content("ARPOIHoveringBehaviour")]
public sealed class ARPOIHoveringBehaviour : Component
{
    /// <summary>Seconds.</summary>
    [Setting] public float _duration = 1;

    [Setting] public float _hoveringYScale = 1, _notHoveringYScale;

    /// <summary>It has grown.</summary>
    [Setting] public Wired OnHoveringIn = new();

    /// <summary>It has shrunk.</summary>
    [Setting] public Wired OnHoveringOut = new();

    /// <summary>Grows by itself, and stays so.</summary>
    [Setting] public bool setAndKeepHoverStateFromStart;

    private Routine? _hoveringRoutine;
    private Action? OnFinishedBehaviourAction;
    private float _goalYScale, _currentYScale;
    private float? missedGoal;

    [Setting] public bool keepHoverState { get; set; }

    private static bool IsPointOpen => ARPOIManager.isInstantiated && ARPOIManager.Instance is { userHasSelectedAPOI: true };

    [Operation]
    public void HoveringIn() => GrowTo(_hoveringYScale);

    [Operation]
    public void HoveringOut() => GrowTo(_notHoveringYScale);

    public void StartHoveringRoutine()
    {
        if (IsPointOpen || _hoveringRoutine is { IsRunning: true }) return;
        OnFinishedBehaviourAction += TellFinished;
        _hoveringRoutine = StartRoutine(Grow());
    }

    public void StopHoveringRoutine()
    {
        _hoveringRoutine?.Stop();
        _hoveringRoutine = null;
        // A growth that is cut off must not be reported as finished.
        OnFinishedBehaviourAction -= TellFinished;
    }

    protected override void OnEnabled()
    {
        // Grow reckons from this copy, so it must start at the node's real scale.
        _currentYScale = Node.LocalScale.Y;
        ARPOIManager.OnPOIUnselected += CatchUp;
        if (!setAndKeepHoverStateFromStart) return;
        // A lock left from an earlier time would make GrowTo refuse.
        keepHoverState = false;
        HoveringIn();
    }

    protected override void OnDisabled()
    {
        ARPOIManager.OnPOIUnselected -= CatchUp;
        StopHoveringRoutine();
    }

    protected override void OnDestroyed()
    {
        OnHoveringIn.RemoveAll();
        OnHoveringOut.RemoveAll();
    }

    private void GrowTo(float height)
    {
        if (keepHoverState) return;
        missedGoal = IsPointOpen ? height : null;
        if (missedGoal != null) return;
        StopHoveringRoutine();
        _goalYScale = height;
        StartHoveringRoutine();
    }

    /// <summary>While a point is open, all others rest; who was looked away from meanwhile shrinks now.</summary>
    private void CatchUp()
    {
        if (missedGoal is { } height) GrowTo(height);
    }

    private IEnumerator Grow()
    {
        float share = 0;
        while (Node.LocalScale.Y != _goalYScale)
        {
            // The share is the step itself and gains each frame's part of _duration: from 0 to 1,
            // with _duration 1 and frames of 0.25 s, the scale goes 0.25, 0.75, 1.
            share = _duration > 0 ? MathF.Min(share + (float)Clock.Delta / _duration, 1) : 1;
            float left = _goalYScale - _currentYScale;
            // The last step lands exactly on the goal, since the loop ends only when both are
            // equal.
            _currentYScale = MathF.Abs(left) <= share ? _goalYScale : _currentYScale + MathF.Sign(left) * share;
            Node.LocalScale = Node.LocalScale with { Y = _currentYScale };
            yield return null;
        }
        OnFinishedBehaviourAction.Raise();
    }

    private void TellFinished()
    {
        OnFinishedBehaviourAction -= TellFinished;
        _hoveringRoutine = null;
        if (Node.LocalScale.Y != _goalYScale) return;
        // Locked before the listeners are told, so GrowTo already refuses what they may ask.
        if (setAndKeepHoverStateFromStart) keepHoverState = true;
        if (_goalYScale == _hoveringYScale) OnHoveringIn.Raise();
        if (_goalYScale == _notHoveringYScale) OnHoveringOut.Raise();
    }
}
