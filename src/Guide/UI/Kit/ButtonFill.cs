namespace Lumavo.UI;

/// <summary>How far something is that a button has begun. The button may go and come again meanwhile.</summary>
public sealed class ButtonFill
{
    /// <summary>From 0 to 1.</summary>
    public float Share { get; set; }

    public Colour Colour { get; set; }

    /// <summary>From where it stands, whatever it was about to do.</summary>
    public Tween GoTo(float share, float seconds)
    {
        Tweens.Kill(this);
        return Tweens.To(this, () => Share, value => Share = value, share, seconds);
    }
}

public static class ButtonFills
{
    /// <summary>The button's ground fills from where people begin to read, behind its words.</summary>
    public static Button Filled(this Button button, ButtonFill fill)
    {
        var node = button.Node.Child("Fill");
        node.SiblingIndex = 0;
        node.Rect.Fill();
        node.Add(new LayoutElement { Ignored = true });
        node.Add(new TurnsWithReading());
        var image = node.Add(new RoundedImage
        {
            Radii = (button.Face as RoundedImage)?.Radii ?? default, FillKind = FillKind.Horizontal, Fill = 0, TakesTouches = false,
        });
        node.Add(new ShownFill(fill, image));
        return button;
    }

    private sealed class ShownFill(ButtonFill fill, Image image) : Component, IUiComponent
    {
        protected override void OnUpdate() => (image.Fill, image.Colour) = (fill.Share, fill.Colour);
    }
}
