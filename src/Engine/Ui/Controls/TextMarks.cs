/*
 * Draws the selection and a blinking caret on a child node of the label. TextField makes it with
 * On when editing begins, passes new places through Show, and destroys the node when editing ends.
 * The label supplies the rectangles, and ToPaint turns them into canvas coordinates.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Caret and selection over a label while it is edited.</summary>
internal sealed class TextMarks : Graphic
{
    private const float CaretWidth = 4, Blink = 0.53f;

    private readonly TextGraphic label;
    private int first, count, caret;
    private double shownAt;
    private bool isCaretSeen = true;

    private TextMarks(TextGraphic label) => this.label = label;

    public static TextMarks On(TextGraphic label, Colour colour)
    {
        var node = label.Node.Child("Marks");
        // Fills the label, because ToPaint measures the label's rectangles against this node's own
        // rect.
        node.Rect.Fill();
        node.Add(new LayoutElement { Ignored = true });
        return node.Add(new TextMarks(label) { Colour = colour, TakesTouches = false });
    }

    /// <summary>A moved caret is seen at once, then blinks.</summary>
    public void Show(int from, int length, int at)
    {
        (first, count, caret) = (from, length, at);
        shownAt = Clock.RealTime;
        isCaretSeen = true;
        Repaint();
    }

    protected override void OnUpdate()
    {
        // 0.6 seconds after Show, 0.6 / 0.53 is cut to 1, which is odd, so the caret is hidden;
        // from 1.06 it is seen again.
        bool isSeen = (int)((Clock.RealTime - shownAt) / Blink) % 2 == 0;
        if (isSeen == isCaretSeen) return;
        isCaretSeen = isSeen;
        Repaint();
    }

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        using var paint = new SKPaint { IsAntialias = true };
        paint.ColorF = new(Colour.R, Colour.G, Colour.B, 0.22f);
        foreach (var part in label.Covered(first, count)) canvas.DrawRect(ToPaint(part), paint);
        // While something is selected, the selection stands in for the caret.
        if (!isCaretSeen || count > 0) return;
        paint.ColorF = new(Colour.R, Colour.G, Colour.B, 1);
        var line = ToPaint(label.CaretAt(caret));
        canvas.DrawRoundRect(line.Left - CaretWidth / 2, line.Top, CaretWidth, line.Height, CaretWidth / 2, CaretWidth / 2, paint);
    }

    /// <summary>From the node's space, y up from its pivot, to that of painting, y down from the top left.</summary>
    private SKRect ToPaint(Rectangle part)
    {
        var local = Node.Rect.Local;
        // With Local reaching from -20 to 20 in height, a part from 0 to 10 is painted from 10 to
        // 20.
        return new(part.X - local.X, local.Top - part.Top, part.Right - local.X, local.Top - part.Y);
    }
}
