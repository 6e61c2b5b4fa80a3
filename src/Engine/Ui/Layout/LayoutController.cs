/*
 * Lets a node set its own size while its branch is laid out, either from what its content asks for
 * or from a fixed ratio of width to height. Layout calls Arrange twice per rebuild, first for
 * widths down the whole branch and then for heights, so a height can rely on a settled width. When
 * a size changes after the group above has placed its children, that group is marked to arrange
 * again.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Decides about rectangles during the layout step: its own or those of its children.</summary>
public abstract class LayoutController : Component, IUiComponent
{
    internal abstract void Arrange(Axis axis);

    /// <summary>
    /// An equal value marks nothing. Layout also ignores the mark while it is arranging, so a
    /// change made then is only stored.
    /// </summary>
    protected void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsAttached) Layout.Mark(Node);
    }
}

public enum Fit { Unchanged, Minimum, Preferred }

/// <summary>Gives its own rectangle the size that its content asks for.</summary>
[Content("SizeFitter")]
public sealed class SizeFitter : LayoutController
{
    [Setting] public Fit Horizontal { get; set => Change(ref field, value); }
    [Setting] public Fit Vertical { get; set => Change(ref field, value); }

    /// <summary>Content that asks for more has to share this.</summary>
    public float MostHeight { get; set => Change(ref field, value); } = float.PositiveInfinity;

    internal override void Arrange(Axis axis)
    {
        var fit = axis == Axis.Horizontal ? Horizontal : Vertical;
        // A group that controls this axis hands out the size itself, so fitting here would work
        // against it.
        if (fit == Fit.Unchanged || Layout.GroupAbove(Node) is { } group && group.Controls(axis)) return;
        var wish = LayoutWish.Of(Node, axis);
        float length = fit == Fit.Minimum ? wish.Minimum : wish.Preferred;
        Resize(Node, axis, axis == Axis.Vertical ? MathF.Min(length, MostHeight) : length);
    }

    /// <summary>Sets the length; a group above that leaves sizes alone has to arrange again.</summary>
    internal static void Resize(Node node, Axis axis, float length)
    {
        // Differences under 0.01 are dropped, so that rounding does not keep the group above
        // arranging round after round.
        if (MathF.Abs(node.Rect.Size[(int)axis] - length) < 0.01f) return;
        node.Rect.SetSize(axis, length);
        Layout.MarkGroupAbove(node);
    }
}

public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

/// <summary>Keeps width / height at a fixed value.</summary>
[Content("AspectFitter")]
public sealed class AspectFitter : LayoutController, ILayoutElement
{
    private float heightBefore;

    [Setting] public AspectMode Mode { get; set => Change(ref field, value); }
    [Setting] public float Ratio { get; set => Change(ref field, value); } = 1;

    public Vector2 MinimumSize => Vector2.Zero;

    /// <summary>Inside a group the side that the other one controls is asked for.</summary>
    public Vector2 PreferredSize => Mode switch
    {
        AspectMode.WidthControlsHeight when Ratio > 0 => new(0, Node.Rect.Width / Ratio),
        AspectMode.HeightControlsWidth => new(Node.Rect.Height * Ratio, 0),
        _ => Vector2.Zero,
    };

    public Vector2 FlexibleSize => Vector2.Zero;

    internal override void Arrange(Axis axis)
    {
        if (Ratio <= 0) return;
        var rect = Node.Rect;
        if (axis == Axis.Horizontal)
        {
            heightBefore = rect.Height;
            return;
        }
        var group = Layout.GroupAbove(Node);
        switch (Mode)
        {
            case AspectMode.WidthControlsHeight when group is not { ControlsHeight: true }:
                SizeFitter.Resize(Node, Axis.Vertical, rect.Width / Ratio);
                break;
            case AspectMode.HeightControlsWidth when group is not { ControlsWidth: true }:
                SizeFitter.Resize(Node, Axis.Horizontal, rect.Height * Ratio);
                break;
            // The group took its width in the first pass, from the old height. With Ratio 2 and a
            // height grown from 50 to 80, it was asked for 100 but now needs 160, so it has to
            // measure again.
            case AspectMode.HeightControlsWidth when rect.Height != heightBefore:
                Layout.MarkGroupAbove(Node);
                break;
            case AspectMode.FitInParent or AspectMode.EnvelopeParent:
                MatchParent(rect);
                break;
        }
    }

    private void MatchParent(UiRect rect)
    {
        if (Node.Parent is not { HasRect: true } parent) return;
        var outer = parent.Rect.Size;
        // For a parent of 400 by 200 and Ratio 1, 400 > 200 holds: enveloping lets the width lead
        // and gives 400 by 400, fitting gives 200 by 200.
        bool isWidthLeading = outer.X / Ratio > outer.Y == (Mode == AspectMode.EnvelopeParent);
        rect.Anchor(Vector2.Zero, Vector2.One);
        rect.Anchored = Vector2.Zero;
        rect.SetSize(isWidthLeading ? new(outer.X, outer.X / Ratio) : new(outer.Y * Ratio, outer.Y));
    }
}
