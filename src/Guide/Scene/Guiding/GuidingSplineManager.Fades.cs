/*
 * Two material values drive the path: it counts as visible with _FadeIn above 0.95 and _FadeOut
 * not above 0.95. FadeFar moves the first, FadeClose the second, and both run through Fade, which
 * holds a single tween for the path, while the marker's tint has its own. The public fades begin
 * with AdoptNextGoal, so a waiting target is taken before anything moves.
 */
namespace Lumavo.AR;

// The path grows and shrinks from either end. A new fade replaces the one that runs.
public sealed partial class GuidingSplineManager
{
    private const float FadeSeconds = 2, QuickFadeSeconds = 0.5f, MarkerSeconds = 1;

    private static readonly int FadeIn = Shader.PropertyId("_FadeIn"), FadeOut = Shader.PropertyId("_FadeOut");
    private static readonly int MarkerTint = Shader.PropertyId("_TintColor");

    private Tween? _splineFade, _markerFade;
    private bool isAnimating;

    /// <summary>The old target's path goes before the new one is taken.</summary>
    private bool _isChangingTarget;

    public bool IsAnimating => isAnimating;

    public bool IsFadedIn() => material.GetFloat(FadeIn) > 0.95f;

    public bool IsFadedOut() => material.GetFloat(FadeOut) > 0.95f;

    public bool IsVisible() => IsFadedIn() && !IsFadedOut();

    /// <summary>
    /// Not the opposite of IsVisible: with both values at 1 the path is faded out, yet this is
    /// false.
    /// </summary>
    private bool IsHidden => material.GetFloat(FadeIn) < 0.05f && material.GetFloat(FadeOut) < 0.05f;

    public void FadeInSplineFromCameraToTarget(bool forceFadeIn)
    {
        AdoptNextGoal();
        if (target.Exists()) FadeFar(1, () => FadeMarker(1, EndAnimation));
    }

    public void FadeOutSplineFromCameraToTarget()
    {
        AdoptNextGoal();
        FadeClose(1, QuickFadeSeconds, () => FadeMarker(0, ResetFade));
    }

    public void FadeInSplineFromTargetToCamera()
    {
        AdoptNextGoal();
        if (!target.Exists()) return;
        FadeClose(0, FadeSeconds, EndAnimation);
        FadeMarker(1, null);
    }

    public void FadeOutSplineFromTargetToCamera(Action? onComplete)
    {
        AdoptNextGoal();
        Shrink(onComplete);
    }

    public void DebugFadeIn() => FadeInSplineFromCameraToTarget(forceFadeIn: false);

    public void DebugFadeOut() => FadeOutSplineFromTargetToCamera(null);

    public void ResetFade()
    {
        AdoptNextGoal();
        Kill(ref _splineFade);
        Kill(ref _markerFade);
        material.Set(FadeIn, 0f);
        material.Set(FadeOut, 0f);
        distanceTextCanvasGroup.Alpha = 0;
        SetMarker(0);
        isAnimating = false;
        // With AR on, target and goal outlive the reset, so the path can grow again; with AR off
        // they are dropped.
        body.Active = IsAROn;
        if (IsAROn) return;
        _shownDecimetres = -1;
        target = null;
        _goal = null;
    }

    /// <summary>A target waits until the old path has gone. Any other fade ends that one, so the target is taken before.</summary>
    private void AdoptNextGoal()
    {
        if (!_isChangingTarget) return;
        TakeNextGoal();
        // Else the new path would start with what was left of the old one, say 0.6.
        material.Set(FadeIn, 0f);
    }

    private void Shrink(Action? onComplete)
    {
        FadeFar(0, () =>
        {
            EndAnimation();
            onComplete?.Invoke();
        });
        FadeMarker(0, null);
    }

    private void FadeFar(float to, Action whenDone)
    {
        // Near 1 this value hides the path whatever _FadeIn does.
        if (material.GetFloat(FadeOut) > 0.75f) material.Set(FadeOut, 0f);
        Fade(FadeIn, to, FadeSeconds, Ease.OutExpo, whenDone);
    }

    private void FadeClose(float to, float seconds, Action whenDone)
    {
        // Only _FadeOut moves from here, so a path caught at 0.4 while growing is first made
        // whole.
        if (material.GetFloat(FadeIn) < 0.25f || isAnimating) material.Set(FadeIn, 1f);
        Fade(FadeOut, to, seconds, Ease.Default, whenDone);
    }

    private void Fade(int end, float to, float seconds, Ease ease, Action whenDone)
    {
        isAnimating = true;
        Kill(ref _splineFade);
        _splineFade = Tweens.To(material, () => material.GetFloat(end), value => material.Set(end, value), to, seconds).Eased(ease).WhenDone(() =>
        {
            // Cleared before whenDone, which may start another fade; clearing afterwards would
            // lose hold of that one.
            _splineFade = null;
            if (!IsVisible()) distanceTextCanvasGroup.Alpha = 0;
            whenDone();
            // Comes after whenDone, so listeners mostly find isAnimating false. When the path has
            // grown from the camera it is still true, as the marker's second has only begun.
            OnSplineDoneAnimating.Raise();
        });
    }

    private void FadeMarker(float alpha, Action? whenDone)
    {
        Kill(ref _markerFade);
        _markerFade = Tweens.To(marker, () => marker.Material!.GetColour(MarkerTint).A, SetMarker, alpha, MarkerSeconds).WhenDone(() => whenDone?.Invoke());
    }

    private void SetMarker(float alpha) => marker.Material!.Set(MarkerTint, Colour.White.WithAlpha(alpha));

    private void EndAnimation() => isAnimating = false;

    private static void Kill(ref Tween? tween)
    {
        tween?.Kill();
        tween = null;
    }
}
