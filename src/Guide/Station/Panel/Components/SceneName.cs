namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>A scene's name that leaves to the one side and comes back from the other.</summary>
internal sealed class SceneName(TextGraphic text, CanvasGroup group) : Component, IUiComponent
{
    public const float SlideSeconds = 0.2f;

    private const float Way = 150;

    private float side;
    private Tween? move, fade;

    public static SceneName Build(Node under, string textClass, SceneRecord scene, int weight = 0)
    {
        var band = under.Child("Scene Name");
        var label = band.OneLine(textClass, scene.titleTerm, weight);
        band.Add(new LayoutElement { PreferredHeight = label.LineHeight });
        label.Node.Rect.Fill();
        return band.Add(new SceneName(label, band.Add(new CanvasGroup())));
    }

    public void Tell(SceneRecord? scene) => text.SetTerm(scene?.titleTerm);

    public void SlideOut(bool forward)
    {
        side = (forward ? -Way : Way) * (Localisation.IsRightToLeft ? -1 : 1);
        Slide(side, alpha: 0, Ease.InQuint);
    }

    public void SlideIn()
    {
        move?.Kill();
        text.Node.Rect.Anchored = text.Node.Rect.Anchored with { X = -side };
        Slide(0, alpha: 1, Ease.OutQuint);
    }

    private void Slide(float to, float alpha, Ease ease)
    {
        move?.Kill();
        fade?.Kill();
        move = text.Node.AnchoredTo(text.Node.Rect.Anchored with { X = to }, SlideSeconds).Eased(ease);
        fade = group.FadeTo(alpha, SlideSeconds).Eased(ease);
    }
}
