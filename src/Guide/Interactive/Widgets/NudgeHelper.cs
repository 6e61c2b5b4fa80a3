/*
 * Waits, then fades in an icon that bobs at a control or a scene position until something ends it.
 * ScheduleNudge takes the target, listens for AR changes and runs ShowLater, which fades the icon
 * in and hands over to Bob, while OnUpdate keeps the node at its target. CancelNudge, which an AR
 * change, the time limit or a vanished visibility target also calls, goes through Forget and Hide.
 * The source in waiting ties this together: its token stops an old wait, and its identity tells a
 * fade-out whether a newer nudge has taken over.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.UI;

/// <summary>After a while points, bobbing, at a control or at a place in the scene; whatever changes in the camera view takes it back.</summary>
[Content("NudgeHelper")]
public sealed class NudgeHelper : Component, IUiComponent
{
    public enum cameraType { None = 0, ARCamera = 1, MapCamera = 2 }

    private CancellationTokenSource? waiting;
    private Tween? bobbing;
    private double timeAtShowing;
    /// <summary>
    /// The icon's place at rest, read once before any bobbing; Bob measures from it and Hide
    /// returns to it.
    /// </summary>
    private Vector2 oldPosition;

    /// <summary>None takes the first image below the node.</summary>
    [Setting] public Graphic icon = null!;

    [Setting] public float showAfterTime = 30, fadeTime = 0.5f, animationInTime = 0.5f, amountToMove = 50, autoDestroyAfterTime = 5;
    [Setting] public Ease TweenEasing = Ease.InOutCirc;
    [Setting] public bool inheritVisibilityFromNode, enableAutoDestroy, attachToWorldspacePoint;
    [Setting] public Node[] visibilityTargets = [];
    [Setting] public UiRect? screenSpaceTarget;
    [Setting] public Node? worldspaceTarget;
    [Setting] public Vector2 offset;
    [Setting] public Camera? camera;
    [Setting] public cameraType overrideWithGlobalCameraType;

    protected override void OnCreated()
    {
        icon ??= Node.Children.Select(static child => child.Find<Image>(includeInactive: true)).First(static image => image is not null)!;
        icon.Colour = Colour.White.WithAlpha(0);
        oldPosition = icon.Node.Rect.Anchored;
    }

    protected override void OnUpdate()
    {
        // The scene position wins when both targets are set; without a camera the control is used.
        if (attachToWorldspacePoint && worldspaceTarget is { } place && camera is { } eye) Point(eye.WorldToScreen(place.Position));
        else if (screenSpaceTarget is { } control) Point(new(Pointer.ScreenPoint(control.Node), 0));
    }

    protected override void OnDestroyed() => Listen(false);

    /// <summary>A negative time waits as long as is usual.</summary>
    public void ScheduleNudge(Node? target, bool isScreenSpace, float waitTimeInSeconds)
    {
        // Without a target the earlier one stays, which is what Restart relies on.
        if (target is not null && isScreenSpace) screenSpaceTarget = target.Rect;
        else if (target is not null) (attachToWorldspacePoint, worldspaceTarget) = (true, target);
        Listen(true);
        // Cancels the wait of an earlier call before a new source replaces it, so that only the
        // latest ShowLater goes on to show the icon.
        Forget();
        waiting = new CancellationTokenSource();
        Node.Active = true;
        if (attachToWorldspacePoint && worldspaceTarget is null)
        {
            Log.Warning("No target assigned to Nudge Helper. Either assign one or uncheck 'Attach To Worldspace Point'");
            return;
        }
        // Zero is a real waiting time: Restart passes 0 and ShowLater skips the pause. Only below
        // zero does showAfterTime apply.
        Timers.Run(ShowLater(waitTimeInSeconds < 0 ? showAfterTime : waitTimeInSeconds, waiting.Token));
    }

    [Operation]
    public void Restart() => ScheduleNudge(null, screenSpaceTarget is not null, 0);

    [Operation]
    public void CancelNudge()
    {
        Forget();
        Hide();
    }

    /// <summary>A nudge scheduled meanwhile stays.</summary>
    [Operation]
    public void Hide()
    {
        // After CancelNudge this is null. A nudge scheduled during the fade sets a new source, so
        // the comparison below fails and the node stays active.
        var ending = waiting;
        icon.FadeTo(0, fadeTime).WhenDone(() =>
        {
            if (ending != waiting) return;
            // The bobbing ends first, or it would move the icon away from its place again.
            bobbing?.Kill();
            icon.Node.Rect.Anchored = oldPosition;
            Node.Active = false;
        });
    }

    public void SetVisibilityTarget(params Node?[] targets)
    {
        Node[] present = [.. targets.OfType<Node>()];
        // With nothing but nulls the earlier targets and the inherit setting stay as they were.
        if (present.Length == 0) return;
        visibilityTargets = present;
        inheritVisibilityFromNode = true;
    }

    /// <summary>
    /// An empty list answers false, so a nudge that inherits visibility without targets is
    /// cancelled instead of shown.
    /// </summary>
    public bool VisibilityTargetActive() => visibilityTargets.Any(target => target is { Active: true } && target.Exists());

    private IEnumerator ShowLater(float seconds, CancellationToken canceled)
    {
        if (seconds > 0) yield return Wait.Seconds(seconds);
        // Both may have changed during the wait, so they are checked after it.
        if (canceled.IsCancellationRequested || !this.Exists()) yield break;
        if (inheritVisibilityFromNode && !VisibilityTargetActive())
        {
            CancelNudge();
            yield break;
        }
        // Hide leaves the waiting source alone, so a Hide during the wait may have switched the
        // node off.
        Node.Active = true;
        // The time limit counts from here, fade included: with a fade of 0.5 and a limit of 5,
        // about 4.5 seconds are left for bobbing.
        timeAtShowing = Clock.Time;
        if (attachToWorldspacePoint) ChooseCamera();
        icon.Colour = Colour.White.WithAlpha(0);
        icon.FadeTo(1, fadeTime).WhenDone(() => Bob(canceled));
    }

    private void Bob(CancellationToken canceled)
    {
        // The fade-in may finish after the nudge was cancelled.
        if (canceled.IsCancellationRequested) return;
        bobbing?.Kill();
        bobbing = icon.Node.AnchoredTo(oldPosition - new Vector2(0, amountToMove), animationInTime).Eased(TweenEasing).Looped(-1, LoopKind.Yoyo).OnStep(() =>
        {
            // The time limit counts only with enableAutoDestroy, the targets only with
            // inheritVisibilityFromNode. Shown at 100 with a limit of 5, the icon goes at the
            // first step after 105.
            bool isOver = enableAutoDestroy && Clock.Time - timeAtShowing > autoDestroyAfterTime || inheritVisibilityFromNode && !VisibilityTargetActive();
            if (!isOver || canceled.IsCancellationRequested) return;
            CancelNudge();
        });
    }

    /// <summary>The map's camera has to be set.</summary>
    private void ChooseCamera()
    {
        // A camera that is already set stays, also one found here for an earlier nudge.
        if (overrideWithGlobalCameraType == cameraType.ARCamera) camera ??= Global.Instance.arSetupManager?.arCamera;
        else if (overrideWithGlobalCameraType == cameraType.None) camera ??= Camera.Main;
    }

    private void Point(Vector3 screen) => Node.Position = new Vector3(screen.X + offset.X, screen.Y + offset.Y, 0);

    private void Forget()
    {
        // ShowLater and Bob hold the token itself, so they see the cancelling although the field
        // is emptied.
        waiting?.Cancel();
        waiting = null;
    }

    private void Listen(bool listens)
    {
        if (!AppStatus.isInstantiated || AppStatus.Instance is not { } status) return;
        var calibration = Global.Instance.arCalibrationManager;
        // Taking off before putting on keeps one subscription, however often ScheduleNudge is
        // called.
        status.OnARStateUpdated -= OnStateChanged;
        if (calibration is not null) calibration.OnARChanged -= OnARChanged;
        if (!listens) return;
        status.OnARStateUpdated += OnStateChanged;
        if (calibration is not null) calibration.OnARChanged += OnARChanged;
    }

    private void OnStateChanged(AppStatus.ARState old, AppStatus.ARState now) => OnARChanged();

    private void OnARChanged()
    {
        // One change ends the nudge for good; the next ScheduleNudge listens again.
        Listen(false);
        CancelNudge();
    }
}
