using System.Numerics;

namespace Lumavo.Engine;

/// <summary>What a component asks of the layout group above it.</summary>
public interface ILayoutElement
{
    Vector2 MinimumSize { get; }
    Vector2 PreferredSize { get; }

    /// <summary>Share of the space left over; 0 takes none.</summary>
    Vector2 FlexibleSize { get; }
}

/// <summary>Overrides what its node asks of the group above; NaN leaves a value to the content.</summary>
[Content("LayoutElement")]
public sealed class LayoutElement : Component, IUiComponent
{
    [Setting] public bool Ignored { get; set => Change(ref field, value); }
    [Setting] public float MinimumWidth { get; set => Change(ref field, value); } = float.NaN;
    [Setting] public float MinimumHeight { get; set => Change(ref field, value); } = float.NaN;
    [Setting] public float PreferredWidth { get; set => Change(ref field, value); } = float.NaN;
    [Setting] public float PreferredHeight { get; set => Change(ref field, value); } = float.NaN;
    [Setting] public float FlexibleWidth { get; set => Change(ref field, value); } = float.NaN;
    [Setting] public float FlexibleHeight { get; set => Change(ref field, value); } = float.NaN;

    /// <summary>Where the group has too little room for all, this shrinks first, and what stands beside it keeps its size as long as it can.</summary>
    [Setting] public bool GivesWay { get; set => Change(ref field, value); }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsAttached) Layout.Mark(Node);
    }
}

/// <summary>What a node as a whole asks for along one axis.</summary>
internal readonly record struct LayoutWish(float Minimum, float Preferred, float Flexible)
{
    public static LayoutWish Of(Node node, Axis axis)
    {
        int side = (int)axis;
        float minimum = 0, preferred = 0, flexible = 0;
        LayoutElement? fixedElement = null;
        foreach (var component in node.Components)
        {
            if (!component.IsEnabledNow) continue;
            if (component is LayoutElement found) fixedElement = found;
            if (component is not ILayoutElement element) continue;
            minimum = MathF.Max(minimum, element.MinimumSize[side]);
            // A text asked for its width alone needn't be broken into lines.
            preferred = MathF.Max(preferred, axis == Axis.Horizontal && element is TextGraphic text ? text.PreferredWidth : element.PreferredSize[side]);
            flexible = MathF.Max(flexible, element.FlexibleSize[side]);
        }
        if (fixedElement is not null)
        {
            bool isWide = axis == Axis.Horizontal;
            minimum = Prefer(isWide ? fixedElement.MinimumWidth : fixedElement.MinimumHeight, minimum);
            preferred = Prefer(isWide ? fixedElement.PreferredWidth : fixedElement.PreferredHeight, preferred);
            flexible = Prefer(isWide ? fixedElement.FlexibleWidth : fixedElement.FlexibleHeight, flexible);
        }
        return new(minimum, MathF.Max(minimum, preferred), flexible);
    }

    private static float Prefer(float set, float content) => float.IsNaN(set) ? content : set;
}
