namespace Lumavo.UI.Panels;

/// <summary>Frosts the glass on a panel while the panel is shown. A slow device tints it only.</summary>
public sealed class BlurEnabler : Component
{
    private const float PlainAlpha = 0.9f;
    private const string Switch = "_BlurDisabled";

    private static readonly List<Node> openBlurPanels = [];
    private static readonly MobileDeviceInfo Info = new();

    /// <summary>The panel with the glass; none takes the own node.</summary>
    public Node? givenTransform;

    public bool enableAtStart = true;

    static BlurEnabler() => Host.OnReset(openBlurPanels.Clear);

    public void EnableBlurIfSupported(Node? panel)
    {
        givenTransform = panel ?? Node;
        bool isFast = Info.IsFastDevice();
        foreach (var glass in givenTransform.FindAll<BlurPanel>(includeInactive: true))
        {
            glass.Enabled = isFast;
            if (!isFast) Tint(glass);
        }
        if (!isFast || openBlurPanels.Contains(givenTransform)) return;
        openBlurPanels.Add(givenTransform);
        Shader.SetGlobal(Switch, 0);
    }

    /// <summary>With the last panel goes the work of blurring.</summary>
    public void DisableBlur()
    {
        if (givenTransform is not null && openBlurPanels.Remove(givenTransform) && openBlurPanels.Count == 0) Shader.SetGlobal(Switch, 1);
    }

    private static void Tint(BlurPanel glass)
    {
        var plain = glass.Node.FindNode("Plain") ?? glass.Node.Child("Plain");
        plain.Rect.Fill();
        plain.GetOrAdd<RoundedImage>().Colour = glass.Colour.WithAlpha(PlainAlpha);
        plain.Get<RoundedImage>()!.Radii = glass.Radii;
    }

    protected override void OnEnabled()
    {
        if (enableAtStart) EnableBlurIfSupported(givenTransform);
    }

    protected override void OnDisabled() => DisableBlur();
}
