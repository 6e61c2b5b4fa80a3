/*
 * Places a node's children in a row, a column or wrapped lines, working on one axis at a time.
 * Measure gathers the children's wishes into sideways or upright; the group answers these upward
 * as an ILayoutElement, and Arrange later shares out the rect's real length by them. So an axis
 * has to be measured before it is arranged, and children that are groups before the group that
 * holds them. A wrapping row also needs its width settled before its height is measured, because
 * the width decides where lines break.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Where children stand in the space that a group has left.</summary>
public enum Alignment
{
    /// <summary>
    /// The order counts, since AlignmentAlong works from the number: the remainder by 3 is the
    /// column, the quotient the row. MiddleRight is 5, so 5 % 3 = 2 gives 1 across and 5 / 3 = 1
    /// gives 0.5 down.
    /// </summary>
    UpperLeft, UpperCentre, UpperRight,
    MiddleLeft, MiddleCentre, MiddleRight,
    LowerLeft, LowerCentre, LowerRight,
}

/// <summary>Places its active children one after another.</summary>
public abstract class LayoutGroup : LayoutController, ILayoutElement
{
    private protected LayoutWish sideways, upright;

    private protected LayoutGroup() { }

    [Setting] public Padding Padding { get; set => Change(ref field, value); }
    [Setting] public float Spacing { get; set => Change(ref field, value); }
    [Setting] public Alignment Alignment { get; set => Change(ref field, value); }

    /// <summary>Last child first.</summary>
    [Setting] public bool Reversed { get; set => Change(ref field, value); }

    /// <summary>Gives children their minimum to preferred size, else leaves theirs.</summary>
    [Setting] public bool ControlsWidth { get; set => Change(ref field, value); } = true;
    [Setting] public bool ControlsHeight { get; set => Change(ref field, value); } = true;

    /// <summary>Children share all space left over, as if each were flexible.</summary>
    [Setting] public bool ExpandsWidth { get; set => Change(ref field, value); }
    [Setting] public bool ExpandsHeight { get; set => Change(ref field, value); }

    /// <summary>
    /// Padding and spacing are already in these sizes. They stay zero until Measure has run for the
    /// axis.
    /// </summary>
    public Vector2 MinimumSize => new(sideways.Minimum, upright.Minimum);
    public Vector2 PreferredSize => new(sideways.Preferred, upright.Preferred);
    public Vector2 FlexibleSize => new(sideways.Flexible, upright.Flexible);

    private protected abstract Axis Along { get; }

    /// <summary>Whether a child takes part in the group above it.</summary>
    internal static bool Counts(Node child)
    {
        // Measuring and arranging both ask this, so that a child left out of the sum is left out
        // of the row as well.
        if (!child.ActiveInTree || !child.HasRect) return false;
        foreach (var component in child.Components)
            if (component is LayoutElement { Ignored: true, IsEnabledNow: true }) return false;
        return true;
    }

    protected override void OnChildrenChanged() => Layout.Mark(Node);

    /// <summary>Adds up what the children ask for.</summary>
    internal virtual void Measure(Axis axis)
    {
        LayoutWish sum = default;
        int count = 0;
        foreach (var child in Node.Children)
        {
            if (!Counts(child)) continue;
            var wish = WishOf(child, axis);
            count++;
            // Along the row wishes add up; across it the largest one decides. Preferred widths of
            // 100 and 50 ask for 150 in a row, but for 100 in a column.
            sum = axis == Along
                ? new(sum.Minimum + wish.Minimum, sum.Preferred + wish.Preferred, sum.Flexible + wish.Flexible)
                : new(MathF.Max(sum.Minimum, wish.Minimum), MathF.Max(sum.Preferred, wish.Preferred), MathF.Max(sum.Flexible, wish.Flexible));
        }
        // Spacing stands between children only, so one child or none adds nothing. Flexible gets
        // no extra, as it is a share and not a length.
        float extra = PaddingAlong(axis) + (axis == Along && count > 1 ? (count - 1) * Spacing : 0);
        sum = sum with { Minimum = sum.Minimum + extra, Preferred = sum.Preferred + extra };
        if (axis == Axis.Horizontal) sideways = sum;
        else upright = sum;
    }

    internal override void Arrange(Axis axis)
    {
        if (axis == Along) ArrangeInRow(axis);
        else ArrangeAcross(axis);
    }

    private void ArrangeInRow(Axis axis)
    {
        var all = axis == Axis.Horizontal ? sideways : upright;
        float length = Node.Rect.Size[(int)axis];
        // Room left over goes to the flexible children; only where there are none does alignment
        // move the whole row. With a surplus of 60 and shares of 1 and 2, the children get 20 and
        // 40 on top of their preferred sizes.
        float surplus = length - all.Preferred;
        float place = PaddingBefore(axis);
        float perShare = 0;
        if (surplus > 0 && all.Flexible > 0) perShare = surplus / all.Flexible;
        else if (surplus > 0) place += surplus * AlignmentAlong(axis);
        // With too little room, the children that give way shrink first, and the others take only
        // what is still lacking. Two children of preferred 100 and minimum 40 in a length of 140
        // lack 60. If one gives way, its range of 60 covers that: it gets 40, the other 100. If
        // neither does, both go halfway, to 70.
        float lack = MathF.Max(0, -surplus), yielding = lack > 0 ? WhatGivesWay(axis) : 0;
        // Padding and spacing are in both Preferred and Minimum, so they cancel out of the range.
        // Once all are at their minimum the share stops at 1, and the row runs over its end.
        float first = ShareOf(lack, yielding), others = ShareOf(lack - yielding, all.Preferred - all.Minimum - yielding);

        int count = Node.Children.Count;
        for (int i = 0; i < count; i++)
        {
            var child = Node.Children[Reversed ? count - 1 - i : i];
            if (!Counts(child)) continue;
            var wish = WishOf(child, axis);
            float room = float.Lerp(wish.Preferred, wish.Minimum, GivesWay(child) ? first : others) + wish.Flexible * perShare;
            Put(child, axis, place, room, length);
            place += room + Spacing;
        }
    }

    /// <summary>How far what may shrink has to, from 0 to 1.</summary>
    private static float ShareOf(float lack, float range) => range > 0 ? Math.Clamp(lack / range, 0, 1) : 0;

    private float WhatGivesWay(Axis axis)
    {
        float sum = 0;
        // The last pattern always matches; it only gives the wish a name.
        foreach (var child in Node.Children)
            if (Counts(child) && GivesWay(child) && WishOf(child, axis) is var wish) sum += wish.Preferred - wish.Minimum;
        return sum;
    }

    private static bool GivesWay(Node child)
    {
        foreach (var component in child.Components)
            if (component is LayoutElement { GivesWay: true, IsEnabledNow: true }) return true;
        return false;
    }

    private void ArrangeAcross(Axis axis)
    {
        float length = Node.Rect.Size[(int)axis];
        float inner = length - PaddingAlong(axis);
        foreach (var child in Node.Children)
        {
            if (!Counts(child)) continue;
            var wish = WishOf(child, axis);
            // A flexible child fills the inner length, another stops at its preferred size, and
            // neither goes below its minimum. With 80 inside and a minimum of 90 the child gets 90
            // and sticks out.
            float room = wish.Flexible > 0 ? MathF.Max(wish.Minimum, inner) : MathF.Max(wish.Minimum, MathF.Min(inner, wish.Preferred));
            if (!Controls(axis)) room = child.Rect.Size[(int)axis];
            float place = PaddingBefore(axis) + (inner - room) * AlignmentAlong(axis);
            Put(child, axis, place, room, length);
        }
    }

    private void Put(Node child, Axis axis, float place, float room, float length)
    {
        float size = room;
        // A child that keeps its own size may have been given a larger room, when space is shared
        // out along the row. It is then aligned within that room.
        if (!Controls(axis))
        {
            size = child.Rect.Size[(int)axis];
            place += (room - size) * AlignmentAlong(axis);
        }
        // Mirrors the finished place, so left and right alignment swap too, in columns as well as
        // rows. In a length of 200, a child of 50 at 10 goes to 140.
        if (axis == Axis.Horizontal && Ui.IsRightToLeft) place = length - place - size;
        child.Rect.Place(axis, place, size);
    }

    private protected LayoutWish WishOf(Node child, Axis axis)
    {
        var wish = LayoutWish.Of(child, axis);
        // Equal minimum and preferred sizes leave no range, so a lack of room can't shrink a child
        // whose size isn't controlled.
        if (!Controls(axis))
        {
            float size = child.Rect.Size[(int)axis];
            wish = new(size, size, 0);
        }
        // Raises the share to at least 1 but keeps a larger one, so a child that asks for 3 still
        // gets three times as much as its neighbours.
        return Expands(axis) ? wish with { Flexible = MathF.Max(1, wish.Flexible) } : wish;
    }

    internal bool Controls(Axis axis) => axis == Axis.Horizontal ? ControlsWidth : ControlsHeight;

    private bool Expands(Axis axis) => axis == Axis.Horizontal ? ExpandsWidth : ExpandsHeight;

    private float PaddingAlong(Axis axis) => axis == Axis.Horizontal ? Padding.Left + Padding.Right : Padding.Top + Padding.Bottom;

    private float PaddingBefore(Axis axis) => axis == Axis.Horizontal ? Padding.Left : Padding.Top;

    /// <summary>0 at the left or top, 1 at the right or bottom.</summary>
    private float AlignmentAlong(Axis axis) => (axis == Axis.Horizontal ? (int)Alignment % 3 : (int)Alignment / 3) / 2f;
}

/// <summary>Side by side; turns round in right-to-left languages.</summary>
[Content("HorizontalLayout")]
public sealed class HorizontalLayout : LayoutGroup
{
    /// <summary>What doesn't fit goes on in the next line.</summary>
    public bool Wraps { get; set => Change(ref field, value); }

    private protected override Axis Along => Axis.Horizontal;

    internal override void Measure(Axis axis)
    {
        // The base sums come first, as IsBroken compares the preferred width of one unbroken line
        // with the rect. The minimum then drops to the padding, so the group above may make the
        // row narrower and force it to break.
        base.Measure(axis);
        if (!Wraps) return;
        if (axis == Axis.Horizontal) sideways = sideways with { Minimum = Padding.Left + Padding.Right };
        else if (IsBroken && ArrangeLines(places: false) is var height) upright = new(height, height, 0);
    }

    internal override void Arrange(Axis axis)
    {
        if (Wraps && IsBroken) ArrangeLines(places: true, axis);
        else base.Arrange(axis);
    }

    /// <summary>One line isn't enough for all.</summary>
    private bool IsBroken => sideways.Preferred > Node.Rect.Width + 0.5f;

    /// <summary>Answers the height of all lines.</summary>
    private float ArrangeLines(bool places, Axis axis = Axis.Vertical)
    {
        // Runs once per axis when placing. Line breaks depend on widths alone, so both passes
        // break at the same children; heights are only asked for in the vertical pass.
        float width = Node.Rect.Width, x = Padding.Left, top = Padding.Top, tallest = 0;
        foreach (var child in Node.Children)
        {
            if (!Counts(child)) continue;
            // A child wider than the inside is cut to it and so fits on a line of its own.
            float wide = MathF.Min(WishOf(child, Axis.Horizontal).Preferred, MathF.Max(0, width - Padding.Left - Padding.Right));
            // The first child of a line never breaks, which would leave an empty line. The half
            // unit absorbs rounding, as in IsBroken. With width 100, spacing 10 and children of
            // 60, 30 and 40, the second ends at exactly 100 and stays; the third would end at 150
            // and starts the next line.
            if (x > Padding.Left && x + wide > width - Padding.Right + 0.5f) (x, top, tallest) = (Padding.Left, top + tallest + Spacing, 0);
            float tall = axis == Axis.Vertical ? WishOf(child, Axis.Vertical).Preferred : 0;
            if (places && axis == Axis.Horizontal) child.Rect.Place(axis, Ui.IsRightToLeft ? width - x - wide : x, wide);
            else if (places) child.Rect.Place(axis, top, tall);
            x += wide + Spacing;
            tallest = MathF.Max(tallest, tall);
        }
        return top + tallest + Padding.Bottom;
    }
}

/// <summary>One below the other.</summary>
[Content("VerticalLayout")]
public sealed class VerticalLayout : LayoutGroup
{
    private protected override Axis Along => Axis.Vertical;
}
