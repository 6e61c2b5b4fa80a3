/*
 * Builds a column of a dashed frame with a plus and a caption below, and makes the whole column
 * one button for the given action; CardList puts it behind its cards at each refresh.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The dotted card at the end of a list, which adds to it.</summary>
internal static class AddCard
{
    public static Node Build(Node under, string term, Action add)
    {
        var node = under.Column(term, 18);
        node.Add(new TouchSurface());
        // Only the height is given, that of a card's picture; NaN leaves the width open.
        var frame = node.Sized("Frame", float.NaN, TimebaseContentInfo.PictureHeight);
        // At 0.01 alpha the fill is all but invisible, yet gives the button its face.
        var face = frame.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor").WithAlpha(0.01f), Radii = new(Pieces.PictureRadius) });
        frame.Add(new Border { Colour = Theme.Colour("ThirdInkColor").WithAlpha(0.45f), Width = 4, Dash = 18 });
        frame.Picture("plus", 72, Theme.Colour("SecondInkColor")).Node.Rect.Pin(0.5f, 0.5f, 72, 72);
        var label = node.Say("Caption", term, "SecondInkColor");
        label.Wraps = false;
        node.Add(new Button { Face = face }).Click += EditorPieces.Once(add);
        return node;
    }
}
