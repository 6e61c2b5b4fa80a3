/*
 * Shows a scene's name and animates its change. The band holds the fade group and the reserved
 * height, while the label inside it does the moving. A change runs as SlideOut, then Tell with the
 * new scene, then SlideIn, which uses the side that SlideOut stored.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>A scene's name that leaves to the one side and comes back from the other.</summary>
internal sealed class SceneName(TextGraphic text, CanvasGroup group, LayoutElement room) : Component, IUiComponent
{
    /// <summary>
    /// PoiSelectorComponent waits this long as well before it changes the scene, so the old name is
    /// out of sight by then.
    /// </summary>
    public const float SlideSeconds = 0.2f;

    private const float Way = 150;

    /// <summary>
    /// Zero until the first SlideOut; a SlideIn before that has no sideways travel.
    /// </summary>
    private float side;
    private Tween? move, fade;

    /// <summary>On one line with dots where it ends, or on as many as it needs.</summary>
    public static SceneName Build(Node under, string textClass, SceneRecord scene, int weight = 0, bool wraps = false)
    {
        var band = under.Child("Scene Name");
        var label = band.OneLine(textClass, scene.GetTitleOrTerm(), weight);
        (label.Wraps, label.Shortens) = (wraps, !wraps);
        label.Node.Rect.InReadingOrder().Fill();
        label.Node.Add(new AccessibilityDisabledWhileMasked());
        return band.Add(new SceneName(label, band.Add(new CanvasGroup()), band.Add(new LayoutElement { PreferredHeight = label.LineHeight * label.Enlargement })));
    }

    public void Tell(SceneRecord? scene)
    {
        text.SetTerm(scene?.GetTitleOrTerm());
        TakeRoom();
    }

    protected override void OnRectChanged() => TakeRoom();

    private void TakeRoom()
    {
        // The height depends on the width, so nothing is measured until the band has one;
        // OnRectChanged then calls again. One line is the least.
        if (text.Wraps && Node.Rect.Width > 0) room.PreferredHeight = MathF.Max(text.LineHeight * text.Enlargement, text.Measure(text.Text, Node.Rect.Width).Y);
    }

    public void SlideOut(bool forward)
    {
        // Forward leaves towards -150, and SlideIn then starts from +150.
        side = forward ? -Way : Way;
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
