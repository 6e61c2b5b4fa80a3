using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Where children stand in the space that a group has left.</summary>
public enum Alignment
{
    UpperLeft, UpperCentre, UpperRight,
    MiddleLeft, MiddleCentre, MiddleRight,
    LowerLeft, LowerCentre, LowerRight,
}

/// <summary>Step 9: brings dirty branches into shape and tells whose rectangle changed.</summary>
public static class Layout
{
    /// <summary>Whether work is left for this frame's layout step.</summary>
    public static bool Pending => false;

    /// <summary>Lays out this branch inside the call.</summary>
    public static void Now(UiRect rect) => throw new NotImplementedException();

    /// <summary>Lays out everything dirty inside the call.</summary>
    public static void AllNow() => throw new NotImplementedException();

    /// <summary>This node's rectangle or what it asks of its parent has changed.</summary>
    public static void Mark(Node node) { }

    internal static void Step() { }
}

/// <summary>What a component asks of the layout group above it.</summary>
public interface ILayoutElement
{
    Vector2 MinimumSize { get; }
    Vector2 PreferredSize { get; }

    /// <summary>Share of the space left over; 0 takes none.</summary>
    Vector2 FlexibleSize { get; }
}

/// <summary>Places its active children one after another.</summary>
public abstract class LayoutGroup : Component, IUiComponent
{
    public Padding Padding { get; set => Change(ref field, value); }
    public float Spacing { get; set => Change(ref field, value); }
    public Alignment Alignment { get; set => Change(ref field, value); }

    /// <summary>Last child first.</summary>
    public bool Reversed { get; set => Change(ref field, value); }

    /// <summary>Gives children their minimum to preferred size, else leaves theirs.</summary>
    public bool ControlsWidth { get; set => Change(ref field, value); } = true;
    public bool ControlsHeight { get; set => Change(ref field, value); } = true;

    /// <summary>Children share all space left over, as if each were flexible.</summary>
    public bool ExpandsWidth { get; set => Change(ref field, value); }
    public bool ExpandsHeight { get; set => Change(ref field, value); }

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsAttached) Layout.Mark(Node);
    }
}

/// <summary>Side by side; turns round in right-to-left languages.</summary>
public sealed class HorizontalLayout : LayoutGroup;

public sealed class VerticalLayout : LayoutGroup;

/// <summary>Overrides what its node asks of the group above; NaN leaves a value to the content.</summary>
public sealed class LayoutElement : Component, IUiComponent
{
    public bool Ignored { get; set => Change(ref field, value); }
    public float MinimumWidth { get; set => Change(ref field, value); } = float.NaN;
    public float MinimumHeight { get; set => Change(ref field, value); } = float.NaN;
    public float PreferredWidth { get; set => Change(ref field, value); } = float.NaN;
    public float PreferredHeight { get; set => Change(ref field, value); } = float.NaN;
    public float FlexibleWidth { get; set => Change(ref field, value); } = float.NaN;
    public float FlexibleHeight { get; set => Change(ref field, value); } = float.NaN;

    private void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (IsAttached) Layout.Mark(Node);
    }
}

public enum Fit { Unchanged, Minimum, Preferred }

/// <summary>Gives its own rectangle the size that its content asks for.</summary>
public sealed class SizeFitter : Component, IUiComponent
{
    public Fit Horizontal { get; set { field = value; if (IsAttached) Layout.Mark(Node); } }
    public Fit Vertical { get; set { field = value; if (IsAttached) Layout.Mark(Node); } }
}

public enum AspectMode { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent }

/// <summary>Keeps width / height at a fixed value.</summary>
public sealed class AspectFitter : Component, IUiComponent
{
    public AspectMode Mode { get; set { field = value; if (IsAttached) Layout.Mark(Node); } }
    public float Ratio { get; set { field = value; if (IsAttached) Layout.Mark(Node); } } = 1;
}
