/*
 * Moves the opacity of a CanvasGroup by two flags. MakeAppear, Disappear and FullVisible only set
 * the flags; OnUpdate then takes Alpha to ToAlpha or down to 0, where it switches the node off. A
 * carousel on the first child is told of MakeAppear and Disappear too.
 */
namespace Lumavo.General;

/// <summary>Fades a panel in whenever it is switched on, and switches it off once it has faded away.</summary>
public sealed class CanvasAppear : Component, IUiComponent
{
    private const float Rising = 0.6f, Falling = 0.75f;

    public bool Appear, DisAppear;
    public float Alpha, ToAlpha = 1, InitToAlpha;

    public CanvasGroup CG => field ??= Node.GetOrAdd<CanvasGroup>();

    private SnapScrollCtrl? Carousel => Node.Children.Count > 0 ? Node.Children[0].Get<SnapScrollCtrl>() : null;

    public void MakeAppear()
    {
        (Appear, DisAppear) = (true, false);
        Carousel?.EnablePlay();
    }

    public void Disappear()
    {
        (Appear, DisAppear) = (false, true);
        Carousel?.SwipeAudioPlay(null);
    }

    public void FullVisible() => (Appear, DisAppear, ToAlpha) = (true, false, 1);

    protected override void OnEnabled()
    {
        CG.Alpha = Alpha = 0;
        (Appear, DisAppear) = (true, false);
        // FullVisible overwrites ToAlpha, so a later switch-on brings back the goal that OnStarted
        // noted; 0 counts as not noted.
        if (InitToAlpha != 0) ToAlpha = InitToAlpha;
    }

    protected override void OnStarted() => InitToAlpha = ToAlpha;

    protected override void OnUpdate()
    {
        if (Appear)
        {
            Alpha += Rising * Clock.Delta;
            // Overshoot is cut to the goal. From 0 to 1 takes 1 / 0.6, about 1.7 seconds.
            if (Alpha >= ToAlpha) (Alpha, Appear, DisAppear) = (ToAlpha, false, false);
            CG.Alpha = Alpha;
        }
        else if (DisAppear)
        {
            Alpha = Math.Max(0, Alpha - Falling * Clock.Delta);
            CG.Alpha = Alpha;
            if (Alpha <= 0) Node.Active = false;
        }
    }
}
