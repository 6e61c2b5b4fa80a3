namespace Lumavo.UI;

/// <summary>Ten quick taps at the left and the right edge of the camera's picture in turn: the place is looked for anew.</summary>
public sealed class CalibrationResetGesture : Component
{
    private const int swipesToTrigger = 10;
    private const float maxSwipeTime = 3, Edge = 0.25f;

    private int swipes;
    private bool wasLeft;
    private double began;

    private static Global Global => Global.Instance;

    /// <summary>An author's fingers on a thing mean the thing.</summary>
    private static bool gestureEnabled => Global.objectManipulation.selectedObject is null;

    protected override void OnEnabled() => Fingers.Down += FingerDown;

    protected override void OnDisabled() => Fingers.Down -= FingerDown;

    private void FingerDown(Finger finger)
    {
        if (!gestureEnabled || finger.BeganOverUi || Fingers.All.Any(other => other != finger && other is { BeganOverUi: false, Phase: not FingerPhase.Ended })) return;
        float place = finger.Position.X / Screen.Width;
        bool isLeft = place < Edge;
        if (!isLeft && place <= 1 - Edge) return;
        if (Clock.Time - began >= maxSwipeTime) swipes = 0;
        if (swipes == 0) began = Clock.Time;
        else if (isLeft == wasLeft) return;
        wasLeft = isLeft;
        if (++swipes >= swipesToTrigger) Global.arCalibrationManager.ResetARCalibration(focusLost: true, deleteScenes: false, hideScene: true);
    }
}
