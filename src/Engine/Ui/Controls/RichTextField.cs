/*
 * Fits the height of an editable field to its text. WantedHeight measures the text in the label,
 * and Grow applies it after a change of text, rect or minimum height: under a layout group that
 * controls heights it only marks the node, otherwise it resizes the rect itself. SizeChanged
 * reports a size that differs from the last one told.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>A field that grows with its text and tells where its caret is.</summary>
public sealed class RichTextField : TextField, ILayoutElement
{
    private Vector2 toldSize;

    public float MinimumHeight { get; set { field = value; Grow(); } }

    /// <summary>In screen pixels.</summary>
    public Rectangle Caret
    {
        get
        {
            if (Label.OrNull() is not { } label) return default;
            var caret = CaretInLabel;
            var low = Pointer.ScreenPoint(label.Node, caret.Position);
            var high = Pointer.ScreenPoint(label.Node, new(caret.Right, caret.Top));
            return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
        }
    }

    public Wired<Vector2> SizeChanged { get; set; } = new();

    public Vector2 MinimumSize => new(0, MinimumHeight);

    public Vector2 PreferredSize => new(0, WantedHeight);

    public Vector2 FlexibleSize => Vector2.Zero;

    /// <summary>The text's height and what the field has above and below its label.</summary>
    private float WantedHeight
    {
        get
        {
            if (Label.OrNull() is not { } label) return MinimumHeight;
            var rect = label.Node.Rect;
            // For a label stretched between vertical anchors, SizeDelta.Y is its height less the
            // field's: with 20 free above and 20 below it is -40, so 40 is added.
            float frame = rect.AnchorMin.Y != rect.AnchorMax.Y ? -rect.SizeDelta.Y : 0;
            // An empty text is measured as a space, which keeps the height of one line.
            return MathF.Max(MinimumHeight, label.Measure(Text.Length == 0 ? " " : Text, rect.Width).Y + frame);
        }
    }

    private protected override void OnTextChanged() => Grow();

    protected override void OnRectChanged()
    {
        Grow();
        Show();
        if (Node.Rect.Size == toldSize) return;
        toldSize = Node.Rect.Size;
        SizeChanged.Raise(toldSize);
    }

    private void Grow()
    {
        if (!IsAttached) return;
        // Resizing can lead back here through OnRectChanged; the tolerance ends that round.
        if (Layout.GroupAbove(Node) is { ControlsHeight: true }) Layout.Mark(Node);
        else if (MathF.Abs(Node.Rect.Height - WantedHeight) > 0.1f) Node.Rect.SetSize(Axis.Vertical, WantedHeight);
    }
}
