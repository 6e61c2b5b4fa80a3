using System.Numerics;

namespace Lumavo.Engine;

public enum Axis { Horizontal, Vertical }

/// <summary>The rectangle of a UI node, placed between anchors of its parent's rectangle.</summary>
public sealed class UiRect
{
    private readonly Node node;
    private Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), sizeDelta = new(100), anchored;
    private Vector2 size;
    private bool isSizeStale = true;

    internal UiRect(Node node) => this.node = node;

    /// <summary>The layer in which this subtree is painted by itself, if it is.</summary>
    internal Layer? Layer;

    /// <summary>Place and alpha when its canvas was last put together, to notice movement; an alpha below 0 means never.</summary>
    internal Matrix3x2 SeenPlace;
    internal float SeenAlpha = -1;

    /// <summary>Fades the node and all below for a control's state, apart from the app's own groups.</summary>
    internal float Dimming { get; set { if (field == value) return; field = value; CanvasChanges.MarkPlace(node); } } = 1;

    internal Veil? Fading;
    internal long LastMove = -1000;
    internal bool IsSliding;

    /// <summary>How often it began to move.</summary>
    internal int Journeys;

    public Node Node => node;

    /// <summary>Waits in the layout's list of dirty nodes.</summary>
    internal bool IsMarked;

    /// <summary>The rebuild that this node was last the top of.</summary>
    internal int LastRebuild;

    /// <summary>Someone on this node wants to hear of a new size, and whether the layout knows of one already.</summary>
    internal bool IsWatched, IsResized;

    /// <summary>The sizes that were last arranged for and last told to <c>OnRectChanged</c>.</summary>
    internal Vector2 ArrangedSize = new(float.NaN), ToldSize = new(float.NaN);

    /// <summary>Depth, for canvases drawn by a camera.</summary>
    public float Z { get; set { if (field == value) return; field = value; node.MarkMoved(); } }

    public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }
    public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }

    /// <summary>The rectangle's size beyond the distance of its anchors; may be negative.</summary>
    public Vector2 SizeDelta { get => sizeDelta; set => Set(ref sizeDelta, value); }

    /// <summary>The pivot's place, measured from the point that the pivot marks between the anchors.</summary>
    public Vector2 Anchored
    {
        get => anchored;
        set
        {
            if (anchored == value || node.IsDestroyed) return;
            anchored = value;
            node.MarkMoved();
        }
    }

    public Vector2 OffsetMin
    {
        get => anchored - pivot * sizeDelta;
        set
        {
            var change = OffsetMin - value;
            SizeDelta += change;
            Anchored -= change * (Vector2.One - pivot);
        }
    }

    public Vector2 OffsetMax
    {
        get => OffsetMin + sizeDelta;
        set
        {
            var change = value - OffsetMax;
            SizeDelta += change;
            Anchored += change * pivot;
        }
    }

    /// <summary>Stands as in a mirror: all that is said of its place across counts from the parent's other side.</summary>
    public bool IsMirrored
    {
        get;
        set
        {
            if (field == value || node.IsDestroyed) return;
            field = value;
            Change();
        }
    }

    public float Left { get => OffsetMin.X; set => OffsetMin = OffsetMin with { X = value }; }
    public float Bottom { get => OffsetMin.Y; set => OffsetMin = OffsetMin with { Y = value }; }
    public float Right { get => -OffsetMax.X; set => OffsetMax = OffsetMax with { X = -value }; }
    public float Top { get => -OffsetMax.Y; set => OffsetMax = OffsetMax with { Y = -value }; }

    public Vector2 Size
    {
        get
        {
            if (!isSizeStale) return size;
            size = (anchorMax - anchorMin) * ParentSize + sizeDelta;
            isSizeStale = false;
            return size;
        }
    }

    public float Width => Size.X;
    public float Height => Size.Y;

    /// <summary>The rectangle in the node's own space, whose origin is the pivot.</summary>
    public Rectangle Local
    {
        get
        {
            var corner = -SeenPivot * Size;
            return new(corner.X, corner.Y, Size.X, Size.Y);
        }
    }

    /// <summary>Anchors at all four corners of the parent, with equal margins.</summary>
    public UiRect Fill(float margin = 0) => Fill(margin, margin, margin, margin);

    public UiRect Fill(float left, float right, float top, float bottom)
    {
        Anchor(Vector2.Zero, Vector2.One);
        OffsetMin = new(left, bottom);
        OffsetMax = new(-right, -top);
        return this;
    }

    /// <summary>Anchors to one point of the parent (0,0 bottom-left to 1,1 top-right), with the pivot there too.</summary>
    public UiRect Pin(float x, float y, float width, float height, float offsetX = 0, float offsetY = 0)
    {
        Anchor(new(x, y), new(x, y));
        Pivot = new(x, y);
        SizeDelta = new(width, height);
        Anchored = new(offsetX, offsetY);
        return this;
    }

    public UiRect Anchor(Vector2 min, Vector2 max)
    {
        AnchorMin = min;
        AnchorMax = max;
        return this;
    }

    /// <summary>Sets the size along one axis; the anchors stay.</summary>
    public void SetSize(Axis axis, float length)
    {
        var between = (anchorMax - anchorMin) * ParentSize;
        SizeDelta = axis == Axis.Horizontal ? sizeDelta with { X = length - between.X } : sizeDelta with { Y = length - between.Y };
    }

    public void SetSize(Vector2 to)
    {
        SetSize(Axis.Horizontal, to.X);
        SetSize(Axis.Vertical, to.Y);
    }

    /// <summary>Bottom-left, top-left, top-right, bottom-right.</summary>
    public void GetWorldCorners(Span<Vector3> corners)
    {
        var local = Local;
        var matrix = node.WorldMatrix;
        corners[0] = Vector3.Transform(new(local.X, local.Y, 0), matrix);
        corners[1] = Vector3.Transform(new(local.X, local.Top, 0), matrix);
        corners[2] = Vector3.Transform(new(local.Right, local.Top, 0), matrix);
        corners[3] = Vector3.Transform(new(local.Right, local.Y, 0), matrix);
    }

    public Vector3[] WorldCorners
    {
        get
        {
            var corners = new Vector3[4];
            GetWorldCorners(corners);
            return corners;
        }
    }

    /// <summary>The pivot in the parent's space.</summary>
    internal Vector3 LocalPosition
    {
        get => new(AnchorPoint + (IsMirrored ? anchored with { X = -anchored.X } : anchored), Z);
        set
        {
            anchored = new Vector2(value.X, value.Y) - AnchorPoint;
            if (IsMirrored) anchored.X = -anchored.X;
            Z = value.Z;
        }
    }

    // A node whose size is known has a parent whose size is known, if it depends on it; so the walk may stop early.
    internal void MarkSizeStale()
    {
        if (isSizeStale) return;
        isSizeStale = true;
        if (IsWatched) Layout.MarkResized(node);
        foreach (var child in node.Children)
            if (child is { HasRect: true, Rect.DependsOnParentSize: true }) child.Rect.MarkSizeStale();
    }

    /// <summary>A layout group puts the rectangle at this distance from the parent's left or top edge.</summary>
    internal void Place(Axis axis, float inset, float length)
    {
        var (min, max, delta, place) = (anchorMin, anchorMax, sizeDelta, anchored);
        if (axis == Axis.Horizontal)
        {
            if (IsMirrored) inset = ParentSize.X - inset - length;
            min.X = max.X = 0;
            delta.X = length;
            place.X = inset + length * pivot.X;
        }
        else
        {
            min.Y = max.Y = 1;
            delta.Y = length;
            place.Y = -inset - length * (1 - pivot.Y);
        }
        if (min == anchorMin && max == anchorMax && delta == sizeDelta && place == anchored) return;
        bool isResized = min != anchorMin || max != anchorMax || delta != sizeDelta;
        (anchorMin, anchorMax, sizeDelta, anchored) = (min, max, delta, place);
        if (isResized) MarkSizeStale();
        node.MarkMoved();
    }

    private bool DependsOnParentSize => anchorMin != anchorMax;

    private Vector2 ParentSize => node.Parent is { HasRect: true } parent ? parent.Rect.Size : Vector2.Zero;

    private Vector2 AnchorPoint
    {
        get
        {
            if (node.Parent is not { HasRect: true } parent) return Vector2.Zero;
            var outer = parent.Rect.Local;
            return outer.Position + outer.Size * Seen(anchorMin + (anchorMax - anchorMin) * pivot);
        }
    }

    private void Set(ref Vector2 slot, Vector2 value)
    {
        if (slot == value || node.IsDestroyed) return;
        slot = value;
        Change();
    }

    private void Change()
    {
        MarkSizeStale();
        node.MarkMoved();
        Layout.Mark(node);
    }

    /// <summary>Where the pivot really is.</summary>
    internal Vector2 SeenPivot => Seen(pivot);

    /// <summary>A point given in shares of a width and a height.</summary>
    private Vector2 Seen(Vector2 share) => IsMirrored ? share with { X = 1 - share.X } : share;
}
