namespace Lumavo.General;

/// <summary>Fades a panel or a picture in whenever it is switched on, and out when asked.</summary>
public sealed class PanelFadeIn : Component
{
    /// <summary>What is faded: the canvas group of the node, or the material of its renderer.</summary>
    public bool CanvasElements, ThreeD;

    /// <summary>Whether the node is switched off once a picture has faded away.</summary>
    public bool DisabledAfter = true;

    public float ToAlpha = 1;

    private CanvasGroup? CG;
    private Material? mat;
    private Colour Mat_Col;

    public bool FadeIn { get; private set; }

    public bool FadeOut { get; private set; }

    public float AlphaValue { get; private set; }

    public float InitToAlpha { get; private set; }

    public void FullVisible(float FinalAlpha) => (FadeIn, FadeOut, ToAlpha) = (true, false, FinalAlpha);

    public void DisAppear() => (FadeIn, FadeOut, ToAlpha) = (false, true, 0);

    public void Appear()
    {
        (FadeIn, FadeOut) = (true, false);
        if (Node.Get<MoveHausFassade>() is { } moving) moving.Enabled = true;
    }

    protected override void OnEnabled()
    {
        if (CanvasElements) CG ??= Node.GetOrAdd<CanvasGroup>();
        else if (ThreeD && mat is null && Node.Get<Renderer>()?.Material is { } own) (mat, Mat_Col) = (own, own.MainColour);
        (FadeIn, FadeOut) = (true, false);
        Apply(0);
    }

    protected override void OnStarted() => InitToAlpha = ToAlpha;

    protected override void OnUpdate()
    {
        if (!CanvasElements && !ThreeD) return;
        if (FadeIn)
        {
            // What is above its goal already stays there.
            float next = Math.Min(AlphaValue + Clock.Delta, ToAlpha);
            FadeIn = next < ToAlpha;
            Apply(next);
        }
        else if (FadeOut)
        {
            float next = Math.Max(AlphaValue - Clock.Delta, 0);
            Apply(next);
            if (next <= 0) End();
        }
    }

    private void Apply(float alpha)
    {
        AlphaValue = alpha;
        if (CG is { } group) group.Alpha = alpha;
        else if (mat is { } material) material.MainColour = Mat_Col.WithAlpha(alpha);
    }

    private void End()
    {
        (FadeOut, ToAlpha) = (false, InitToAlpha);
        if (ThreeD && Node.Get<MoveHausFassade>() is { } moving) moving.Enabled = false;
        if (CanvasElements || DisabledAfter) Node.Active = false;
    }
}
