using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Moves its content behind a viewport by finger and wheel.</summary>
public class ScrollView : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag, IPointerDown, IWheel
{
    public UiRect? Content { get; set; }

    /// <summary>None takes the node's own rectangle.</summary>
    public UiRect? Viewport { get; set; }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;

    /// <summary>Gives way beyond the ends and comes back; off stops hard.</summary>
    public bool Elastic { get; set; } = true;

    public bool Inertia { get; set; } = true;
    public float WheelSensitivity { get; set; } = 1;
    public Scrollbar? VerticalBar { get; set; }

    /// <summary>1 top (or left), 0 bottom, 1 when all fits; outside while rebounding.</summary>
    public Vector2 Position { get; set; } = Vector2.One;

    /// <summary>Units per second; settles at exactly 0.</summary>
    public Vector2 Velocity { get; set; }

    public Wired<Vector2> Scrolled { get; set; } = new();

    public void Stop() => throw new NotImplementedException();

    public virtual void OnPointerDown(PointerEvent press) => throw new NotImplementedException();
    public virtual void OnBeginDrag(PointerEvent drag) => throw new NotImplementedException();
    public virtual void OnDrag(PointerEvent drag) => throw new NotImplementedException();
    public virtual void OnEndDrag(PointerEvent drag) => throw new NotImplementedException();
    public virtual void OnWheel(PointerEvent wheel) => throw new NotImplementedException();
}

/// <summary>Pages side by side, turned by a swipe.</summary>
public sealed class Pager : Component, IUiComponent
{
    public int Index => throw new NotImplementedException();
    public IReadOnlyList<Node> Pages => throw new NotImplementedException();

    public Wired DragBegan { get; set; } = new();
    public Wired<int> PageChanged { get; set; } = new();

    public void GoTo(int index, bool animated = true) => throw new NotImplementedException();

    /// <summary>Takes up pages that were added, removed or hidden.</summary>
    public void Refresh() => throw new NotImplementedException();
}

/// <summary>Cards of which one snaps to the middle.</summary>
public sealed class Carousel : Component, IUiComponent
{
    public int Selected => throw new NotImplementedException();
    public Wired<int> Changed { get; set; } = new();

    public void ScrollTo(int index, bool animated = true) => throw new NotImplementedException();
}

/// <summary>What a recycling list shows.</summary>
public interface IListSource
{
    int Count { get; }

    /// <summary>Height (or width) of the entry in units.</summary>
    float SizeOf(int index);

    /// <summary>Takes a cell from the list's pool by template and fills it.</summary>
    ListCell CellFor(RecyclingList list, int index);
}

/// <summary>One row; inactive while pooled.</summary>
public class ListCell : Component, IUiComponent
{
    public int Index { get; internal set; } = -1;

    /// <summary>Called when the visible cells are asked to show their data again.</summary>
    public virtual void Refresh() { }
}

/// <summary>Shows thousands of entries with a handful of cells.</summary>
public sealed class RecyclingList : Component, IUiComponent
{
    public IListSource? Source { get; set; }
    public Axis Axis { get; set; } = Axis.Vertical;
    public float Spacing { get; set; }
    public Padding Padding { get; set; }

    /// <summary>Cells are kept this far before and after the visible part.</summary>
    public float LookBefore { get; set; }
    public float LookAfter { get; set; }

    public bool ShowsScrollbar { get; set; } = true;
    public ScrollView Scroll => throw new NotImplementedException();

    /// <summary>Units scrolled from the top.</summary>
    public float ScrollPosition { get; set; }

    /// <summary>The one listener to scrolling; setting it replaces the last.</summary>
    public Action<float>? OnScrolled { get; set; }

    /// <summary>A pooled cell made from this template, or a new one.</summary>
    public ListCell Take(Template template) => throw new NotImplementedException();

    /// <summary>Builds anew at the top, or at a position from 0 to 1.</summary>
    public void Reload(float relativePosition = 0) => throw new NotImplementedException();

    public void JumpTo(int index) => throw new NotImplementedException();

    /// <summary>Where the entry ends, in units from the top.</summary>
    public float EndOf(int index) => throw new NotImplementedException();

    public void RefreshVisible() => throw new NotImplementedException();

    /// <summary>Asks all sizes again; what is visible stays in place.</summary>
    public void Remeasure() => throw new NotImplementedException();

    public ListCell? CellAt(int index) => throw new NotImplementedException();

    public void Clear() => throw new NotImplementedException();
}
