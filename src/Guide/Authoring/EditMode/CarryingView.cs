using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>While something is in the hand: what to do with it, and the button that puts it down.</summary>
public sealed class CarryingView(CanvasGroup view, Node size, CanvasGroup shade, CanvasGroup tools, CanvasGroup done) : Component, IUiComponent
{
    private const float Width = 660, ShadeHeight = 820, FadeSeconds = 0.25f, WaitingAlpha = 0.55f;

    private static ObjectManipulation Hand => Global.Instance.objectManipulation;

    /// <param name="tools">They wait until the hand is free.</param>
    /// <param name="done">The way out of the tools; it comes back with them.</param>
    public static Node Build(Node root, Node toolbar, ObjectManipulation hand, CanvasGroup tools, CanvasGroup done)
    {
        var shade = root.Screen("Edit Shade", CanvasOrder.Camera).Child("Shade");
        shade.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        shade.Rect.Pivot = new(0.5f, 0);
        (shade.Rect.SizeDelta, shade.Rect.Anchored) = (new(0, ShadeHeight), Vector2.Zero);
        shade.Add(new Image { TakesTouches = false });
        var dark = Theme.Colour(ColorName.ViewForegroundColor);
        // Words that stand free need it dark before a bright street, and nobody should see where it begins.
        shade.Add(new Gradient { From = dark.WithAlpha(0), Between = [dark.WithAlpha(0.62f)], To = dark.WithAlpha(0.75f) });

        var words = toolbar.Column("Carrying", 12, default, Alignment.LowerCentre);
        words.Rect.Fill();
        foreach (var (textClass, term) in new[] { ("Title", "Edit.Carry.Title"), ("Body", "Edit.Carry.Size") })
        {
            var line = words.Say(textClass, term);
            (line.Colour, line.Align) = (Colour.White, TextAlign.Centre);
        }
        var size = words.Children[^1];
        words.Sized("Gap", 1, 24);
        words.PrimaryButton("Edit.PutDown", hand.DropAndDeselect, "arrow-down-to-line").Node.Get<LayoutElement>()!.PreferredWidth = Width;
        toolbar.Add(new CarryingView(words.Add(new CanvasGroup { Alpha = 0 }), size, shade.Add(new CanvasGroup { Alpha = 0 }), tools, done));
        return words;
    }

    protected override void OnEnabled()
    {
        Hand.OnToolChanged += Follow;
        Show(false, fade: false);
    }

    protected override void OnDisabled()
    {
        Hand.OnToolChanged -= Follow;
        Show(false, fade: false);
    }

    private void Follow()
    {
        if (Hand.pickedUpObject) size.Active = Hand.CanSize;
        if (view.Interactable != Hand.pickedUpObject) Show(Hand.pickedUpObject, fade: true);
    }

    private void Show(bool show, bool fade)
    {
        view.Interactable = view.BlocksInput = show;
        (tools.Interactable, tools.Alpha) = (!show, show ? WaitingAlpha : 1);
        (done.Interactable, done.BlocksInput, done.Alpha) = (!show, !show, show ? 0 : 1);
        foreach (var group in (CanvasGroup[])[view, shade])
            if (fade) group.FadeTo(show ? 1 : 0, FadeSeconds);
            else group.Alpha = show ? 1 : 0;
    }
}
