/*
 * Builds the caption as a card with a sign and the text on a device canvas of its own, and returns
 * the root without keeping it, so the caller holds it.
 */
namespace Lumavo.Engine;

/// <summary>What is being said, as words on the screen. They make room for what the reader has framed.</summary>
internal static class SpokenCaption
{
    private const float Margin = 48, Widest = 1300, Foot = 120, Head = 330, IconSize = 60;

    public static Node Show(string text)
    {
        var root = DeviceLayer.AddCanvas("Caption", order: 1);
        root.Add(new CanvasGroup { BlocksInput = false });
        bool isAbove = ReaderFrame.IsAtFoot;
        var card = root.Child("Card");
        // Pinned to the top and moved down by Head, or to the bottom and moved up by Foot. A
        // canvas 1080 wide gives a card of 984; the height of 100 only lasts until the SizeFitter
        // sets it.
        card.Rect.Pin(0.5f, isAbove ? 1 : 0, Math.Min(root.Rect.Width - 2 * Margin, Widest), 100, offsetY: isAbove ? -Head : Foot);
        card.Add(new RoundedImage { Colour = DeviceLook.Ink.WithAlpha(0.96f), Radii = new(42) });
        card.Add(new HorizontalLayout { Padding = new(48, 36), Spacing = 36, Alignment = Alignment.MiddleLeft });
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        var sign = card.Field("Sign", IconSize, IconSize);
        sign.Add(new IconImage { Name = "audio-lines", Colour = ReaderFrame.Mark, TakesTouches = false });
        card.Text(text, DeviceLook.Strong with { Size = 48, Weight = 500 }, Colour.White).Node.Add(new LayoutElement { FlexibleWidth = 1 });
        card.Add(new DeviceLetters());
        return root;
    }
}
