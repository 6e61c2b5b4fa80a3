using System.Numerics;

namespace Lumavo.General;

/// <summary>Shows the old façade and its text to those who are near, and another text to those who aren't.</summary>
public sealed class DistanceChecker : Component
{
    private const float Near = 4, Opacity = 0.8f;

    /// <summary>Its first child is the text for those who are near, its second that for the others.</summary>
    public Node? FassadeText;

    /// <summary>Its first child is the façade's back.</summary>
    public PanelFadeIn? HausFassadeFade;

    private PanelFadeIn? HausFassadeFade_Back;
    private Node? InText, OutText;

    protected override void OnStarted()
    {
        HausFassadeFade_Back = HausFassadeFade?.Node.Children[0].Get<PanelFadeIn>();
        (InText, OutText) = (FassadeText?.Children[0], FassadeText?.Children[1]);
    }

    protected override void OnUpdate()
    {
        if (Camera.Main is not { } eye || InText is null || OutText is null) return;
        float distance = Vector3.Distance(Node.Position, eye.Node.Position);
        if (distance < Near && !InText.Active) Show(isNear: true);
        else if (distance > Near && InText.Active) Show(isNear: false);
    }

    private void Show(bool isNear)
    {
        InText!.Active = isNear;
        OutText!.Active = !isNear;
        Fade(HausFassadeFade, isNear);
        Fade(HausFassadeFade_Back, isNear);
    }

    private static void Fade(PanelFadeIn? side, bool isNear)
    {
        if (!isNear) side?.DisAppear();
        else
        {
            // Whoever left while it was on its way sees it arrive.
            side?.Appear();
            side?.FullVisible(Opacity);
        }
    }
}
