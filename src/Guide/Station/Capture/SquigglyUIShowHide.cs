/*
 * Takes over a button's clicks and tells taps from long presses. A press timed by TimePress flips
 * IsSquiggly, whose setter starts the wobble, ends it or fades a hidden button back in.
 * OnPointerClick either hides the wobbling button or passes the tap on to the button's former
 * handlers. Fade runs each change of alpha and blocks taps while steps are waiting for its end.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>
/// Lets whoever holds the device hide a button: held, it wobbles; tapped meanwhile, it goes; held where it was, it is back.
/// </summary>
public sealed class SquigglyUIShowHide(Button button) : Component, IUiComponent, IPointerClick, IPointerDown, IPointerUp
{
    private const float LongPress = 0.9f, ShortPress = 0.5f, FadeSeconds = 0.5f, SoftSeconds = 0.25f, WobblingAlpha = 0.75f;

    /// <summary>Half the swing in degrees, added sixty times a second, and swings a second.</summary>
    private const float Swing = 5, StepsPerSecond = 60, Pace = 5;

    private CanvasGroup _canvasGroup = null!;
    /// <summary>
    /// The handlers that button.Click held when OnCreated ran; OnPointerClick raises them.
    /// </summary>
    private Wired _buttonClickedEvent = null!;
    private bool isSquiggly, _isAnimating, _doSquigglyTimer;
    private double timeAtPointerDown, clickEventTimeout = double.NegativeInfinity;
    private Vector3 originalPosition;
    private Quaternion originalRotation;

    public readonly Wired onSquiggly = new(), onNonSquiggly = new();

    /// <summary>Seconds that it wobbles at most.</summary>
    public float squigglyTimeout = 10;

    public bool IsSquiggly
    {
        get => isSquiggly;
        set
        {
            bool wasSquiggly = isSquiggly;
            isSquiggly = value;
            (value ? onSquiggly : onNonSquiggly).Raise();
            if (!value)
            {
                if (wasSquiggly) StopSquigglyAnimation();
                _isAnimating = false;
            }
            else if (IsVisible()) StartRoutine(Wobble());
            else Fade(1, FadeSeconds, () => (_isAnimating, isSquiggly) = (false, false), onNonSquiggly.Raise);
        }
    }

    public bool IsVisible() => _canvasGroup.Alpha > 0.001f;

    public void OnPointerDown(PointerEvent pointer)
    {
        timeAtPointerDown = Clock.Time;
        StartRoutine(TimePress());
    }

    public void OnPointerUp(PointerEvent pointer) => _doSquigglyTimer = false;

    public void OnPointerClick(PointerEvent pointer)
    {
        _doSquigglyTimer = false;
        // A negative Finger counts as a tap however long it lasted. For others, a press of 0.7 s
        // is too long for a tap and too short for LongPress, so it does nothing.
        bool isTap = pointer.Finger < 0 || Clock.Time - timeAtPointerDown < ShortPress;
        if (_isAnimating || !isTap) return;
        if (isSquiggly)
        {
            // The wobble goes on during the fade; then the setter restores the pose and, with
            // alpha near 0, leaves the button hidden.
            Fade(IsVisible() ? 0 : 1, FadeSeconds, () => IsSquiggly = false);
            return;
        }
        // Only a fully shown button answers, and a second tap within 0.5 s of an accepted one is
        // dropped.
        if (_canvasGroup.Alpha < 0.999f || Clock.Time - clickEventTimeout < ShortPress) return;
        clickEventTimeout = Clock.Time;
        _buttonClickedEvent.Raise();
    }

    /// <summary>From now on only this component decides when the button is pressed.</summary>
    protected override void OnCreated()
    {
        // Leaves before the swap below, so the button keeps its own handlers.
        if (!Global.Instance.settings.allowHidingVedirBackButton)
        {
            Destroy();
            return;
        }
        _canvasGroup = Node.GetOrAdd<CanvasGroup>();
        (_buttonClickedEvent, button.Click) = (button.Click, new());
    }

    private IEnumerator TimePress()
    {
        _doSquigglyTimer = true;
        for (double pressed = 0; pressed < LongPress; pressed += Clock.Delta)
        {
            if (!_doSquigglyTimer) yield break;
            yield return null;
        }
        _doSquigglyTimer = false;
        IsSquiggly = !IsSquiggly;
    }

    /// <summary>It keeps its own place and way, for the device may be turned meanwhile.</summary>
    private IEnumerator Wobble()
    {
        (originalPosition, originalRotation) = (Node.LocalPosition, Node.LocalRotation);
        Fade(WobblingAlpha, SoftSeconds);
        for (double start = Clock.Time; isSquiggly; )
        {
            // Ending through the property also restores pose and alpha and raises onNonSquiggly.
            if (Clock.Time - start > squigglyTimeout)
            {
                IsSquiggly = false;
                yield break;
            }
            // A triangle wave: 0 at 0 s, 1 at 0.2 s, 0 again at 0.4 s, which gives -5 to 5
            // degrees. Delta times 60 is 1 at 60 frames a second and 2 at 30, so the speed doesn't
            // depend on the frame rate.
            double wave = 1 - Math.Abs(Clock.Time * Pace % 2 - 1);
            float degrees = (float)(-Swing + 2 * Swing * wave) * Clock.Delta * StepsPerSecond;
            Node.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * MathF.PI / 180);
            yield return null;
        }
    }

    private void StopSquigglyAnimation()
    {
        (Node.LocalPosition, Node.LocalRotation) = (originalPosition, originalRotation);
        // After a tap has hidden it, alpha is near 0 and stays there; after a timeout it is about
        // 0.75 and returns to 1.
        Fade(_canvasGroup.Alpha < 0.5f ? 0 : 1, SoftSeconds);
    }

    private void Fade(float alpha, float seconds, params Action[] done)
    {
        // A fade without steps, such as the wobble's own, leaves taps open.
        _isAnimating = done.Length > 0;
        Tweens.Kill(Node);
        _canvasGroup.FadeTo(alpha, seconds).WhenDone(() =>
        {
            foreach (var step in done) step();
        });
    }
}
