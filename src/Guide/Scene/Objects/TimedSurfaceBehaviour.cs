namespace Lumavo.AR;

/// <summary>A flat surface that comes and goes with its scene and with the audio guide.</summary>
public abstract class TimedSurfaceBehaviour : AbstractSceneObjectBehaviour, IKeyframeEvent
{
    private const float FadeSeconds = 1;

    /// <summary>Further from its moment than this, the listener has jumped there and a fade would come late.</summary>
    private const float JumpSeconds = 0.25f;

    /// <summary>Its alpha is the object's own opacity; the scene fades another colour.</summary>
    protected static readonly int ColorProp = Shader.PropertyId("_TintColor");

    private Tween? _fadeRun;

    public float EnterTime { get; set; }
    public float ExitTime { get; set; }
    public bool IsKeyframeActive { get; set; }

    /// <summary>It isn't there yet when the audio guide begins.</summary>
    public bool StartExited { get; set; }

    protected internal abstract Renderer? Surface { get; }

    protected Material? SurfaceMaterial => Surface.OrNull()?.Material;

    /// <summary>Looks as its record says, also when its author has just changed that.</summary>
    internal abstract void TakeLook();

    public virtual void OnKeyframeEnter(float currentTime)
    {
        if (Math.Abs(currentTime - EnterTime) > JumpSeconds) Jump(Colour.White);
        else FadeIn();
    }

    public virtual void OnKeyframeExit(float currentTime)
    {
        if (Math.Abs(currentTime - ExitTime) > JumpSeconds) Jump(Colour.Clear);
        else Fade(0)?.WhenDone(() => ShowSurface(false));
    }

    public override void OnSceneActivated()
    {
        TakeLight();
        if (WaitsForItsMoment) Hide();
        else FadeIn();
    }

    /// <summary>Without a voice in the visitor's language, or without a stretch of it, no moment ever comes.</summary>
    private bool WaitsForItsMoment => EnterTime != 0 && (ExitTime == 0 || EnterTime < ExitTime)
        && Global.Instance is { contentManager.currentScene: { } scene, arSceneManager.Builder.IsVoiceMissing: false } && scene.GetVoice() is not null;

    /// <summary>The audio guide may begin only after the scene has appeared.</summary>
    protected void TakeTimes(SceneObjectRecord record) =>
        (EnterTime, ExitTime, StartExited) = (record.timelineStart, record.timelineEnd, record.timelineStart > 0);

    protected void FadeIn()
    {
        ShowSurface(true);
        Fade(1);
    }

    protected void SetOpacity(float alpha)
    {
        _fadeRun?.Kill();
        if (SurfaceMaterial is { } material) material.Set(ColorProp, material.GetColour(ColorProp).WithAlpha(alpha));
    }

    /// <summary>It is as bright as the place.</summary>
    internal void TakeLight()
    {
        if (SurfaceMaterial is { } material) material.Set(ColorProp, Lit(material.GetColour(ColorProp).A));
    }

    private static Colour Lit(float alpha) => new(LightEstimation.OnPictures, LightEstimation.OnPictures, LightEstimation.OnPictures, alpha);

    /// <summary>Its moment may have begun when the scene was last seen; it begins anew.</summary>
    private void Hide()
    {
        IsKeyframeActive = false;
        SetOpacity(0);
        ShowSurface(false);
    }

    private void Jump(Colour to)
    {
        _fadeRun?.Kill();
        SurfaceMaterial?.Set(ColorProp, Lit(to.A));
        ShowSurface(to.A > 0);
    }

    private Tween? Fade(float alpha)
    {
        _fadeRun?.Kill();
        if (SurfaceMaterial is not { } material) return null;
        return _fadeRun = Tweens.To(material, () => material.GetColour(ColorProp).A,
            value => material.Set(ColorProp, material.GetColour(ColorProp).WithAlpha(value)), alpha, FadeSeconds).Eased(Ease.Linear);
    }

    protected virtual void ShowSurface(bool show)
    {
        if (Surface.Exists()) Surface.Visible = show;
    }
}
