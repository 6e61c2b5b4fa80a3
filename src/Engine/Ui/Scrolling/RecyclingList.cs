using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Shows thousands of entries with a handful of cells.</summary>
public sealed class RecyclingList : Component, IUiComponent
{
    private readonly Dictionary<Template, Stack<ListCell>> pools = [];
    private readonly List<ListCell> cells = [], resting = [];

    // Where each entry ends, from the top of the content.
    private readonly List<float> ends = [];
    private ScrollView? scroll;
    private UiRect? content;
    private int requested;
    private bool isStale;
    private float shownOffset = float.NaN, shownView;

    /// <summary>A new source is shown from its top in the same frame.</summary>
    public IListSource? Source { get; set { field = value; isStale = true; } }

    public Axis Axis { get; set { field = value; isStale = true; } } = Axis.Vertical;
    public float Spacing { get; set { field = value; isStale = true; } }
    public Padding Padding { get; set { field = value; isStale = true; } }

    /// <summary>Cells are kept this far before and after the visible part.</summary>
    public float LookBefore { get; set; }
    public float LookAfter { get; set; }

    /// <summary>Shown while it is needed, never when off.</summary>
    public bool ShowsScrollbar { get; set; } = true;

    public ScrollView Scroll => scroll ?? Build();

    /// <summary>Units scrolled from the top.</summary>
    public float ScrollPosition
    {
        get => Scroll.Offset[(int)Axis];
        set => Scroll.Offset = IsUpright ? new(0, value) : new(value, 0);
    }

    /// <summary>The one listener to scrolling; setting it replaces the last.</summary>
    public Action<float>? OnScrolled { get; set; }

    private bool IsUpright => Axis == Axis.Vertical;

    private float View => (scroll?.Viewport ?? Node.Rect).Size[(int)Axis];

    private float Length => (ends.Count > 0 ? ends[^1] : Before) + (IsUpright ? Padding.Bottom : Padding.Right);

    private float Before => IsUpright ? Padding.Top : Padding.Left;

    /// <summary>A pooled cell made from this template, or a new one.</summary>
    public ListCell Take(Template template)
    {
        _ = Scroll;
        ListCell? cell = null;
        if (pools.TryGetValue(template, out var pool))
            while (pool.TryPop(out cell) && !cell.Exists()) { }
        if (!cell.Exists())
        {
            var node = template.Create(content!.Node, active: false);
            cell = node.Get<ListCell>() ?? node.Add(new ListCell());
            cell.Template = template;
        }
        cell.Index = requested;
        cell.Node.Active = true;
        return cell;
    }

    /// <summary>Builds anew at the top, or at a position from 0 to 1.</summary>
    public void Reload(float relativePosition = 0)
    {
        Recycle();
        Measure();
        ScrollPosition = Math.Clamp(relativePosition, 0, 1) * MathF.Max(0, Length - View);
        Fill();
    }

    /// <summary>Brings the entry to the top, as far as the list reaches.</summary>
    public void JumpTo(int index)
    {
        TakeUpSource();
        if (ends.Count == 0) return;
        float start = StartOf(Math.Clamp(index, 0, ends.Count - 1)) - Before;
        ScrollPosition = Math.Clamp(start, 0, MathF.Max(0, Length - View));
        Fill();
    }

    /// <summary>Where the entry ends, in units from the top.</summary>
    public float EndOf(int index)
    {
        TakeUpSource();
        return index >= 0 && index < ends.Count ? ends[index] : 0;
    }

    public void RefreshVisible()
    {
        for (int i = 0; i < cells.Count; i++) cells[i].Refresh();
    }

    /// <summary>Asks all sizes again; what is visible stays in place.</summary>
    public void Remeasure()
    {
        float offset = ScrollPosition;
        int first = FirstAfter(offset);
        float hidden = first < ends.Count ? offset - StartOf(first) : 0;
        Measure();
        if (first < ends.Count) ScrollPosition = Math.Clamp(StartOf(first) + hidden, 0, MathF.Max(0, Length - View));
        Fill();
        foreach (var cell in cells) Place(cell);
    }

    /// <summary>The cell that shows this entry, or none while it is out of sight.</summary>
    public ListCell? CellAt(int index)
    {
        foreach (var cell in cells)
            if (cell.Index == index) return cell;
        return null;
    }

    /// <summary>Shows nothing until the next reload.</summary>
    public void Clear()
    {
        Recycle();
        PutToRest();
        ends.Clear();
        isStale = false;
        SetLength(0);
    }

    protected override void OnCreated() => _ = Scroll;

    // After updates and tweens have moved the content.
    protected override void OnLateUpdate()
    {
        TakeUpSource();
        float offset = ScrollPosition;
        if (offset == shownOffset && View == shownView) return;
        bool isMoved = !float.IsNaN(shownOffset) && offset != shownOffset;
        Fill();
        if (!isMoved || OnScrolled is not { } listener) return;
        Pointer.Call(listener, offset, static (call, place) => call(place));
    }

    private void TakeUpSource()
    {
        if (isStale) Reload();
    }

    private void Measure()
    {
        isStale = false;
        ends.Clear();
        int count = Source?.Count ?? 0;
        float end = Before;
        for (int i = 0; i < count; i++)
        {
            end += (i > 0 ? Spacing : 0) + Source!.SizeOf(i);
            ends.Add(end);
        }
        SetLength(Length);
    }

    private void SetLength(float length)
    {
        _ = Scroll;
        content!.SetSize(Axis, length);
    }

    /// <summary>Makes the cells that are needed and gives back the others.</summary>
    private void Fill()
    {
        (shownOffset, shownView) = (ScrollPosition, View);
        int first = FirstAfter(shownOffset - LookBefore);
        int last = FirstAfter(shownOffset + shownView + LookAfter);
        if (last < ends.Count && StartOf(last) >= shownOffset + shownView + LookAfter) last--;
        last = Math.Min(last, ends.Count - 1);
        for (int i = cells.Count - 1; i >= 0; i--)
            if (cells[i].IsDestroyed || cells[i].Index < first || cells[i].Index > last) Recycle(i);
        for (int i = first; i <= last; i++)
            if (CellAt(i) is null) Show(i);
        PutToRest();
    }

    private void Show(int index)
    {
        requested = index;
        try
        {
            var cell = Source!.CellFor(this, index);
            cell.Index = index;
            Arrange(cell);
            cells.Add(cell);
            Place(cell);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    /// <summary>Cells follow each other in the tree as their entries do: so the screen reader goes through them.</summary>
    private void Arrange(ListCell cell)
    {
        ListCell? next = null;
        foreach (var other in cells)
            if (other.Index > cell.Index && !(other.Index > next?.Index)) next = other;
        int old = cell.Node.SiblingIndex, place = next?.Node.SiblingIndex ?? cell.Node.Parent!.Children.Count;
        // It leaves the old one first.
        if (old < place) place--;
        if (old != place) cell.Node.SiblingIndex = place;
    }

    private void Place(ListCell cell)
    {
        float start = StartOf(cell.Index), size = ends[cell.Index] - start;
        var rect = cell.Node.Rect;
        if (IsUpright)
        {
            rect.Anchor(new(0, 1), Vector2.One);
            rect.Pivot = new(0.5f, 1);
            rect.SizeDelta = new(-Padding.Left - Padding.Right, size);
            rect.Anchored = new((Padding.Left - Padding.Right) / 2f, -start);
        }
        else
        {
            rect.Anchor(Vector2.Zero, new(0, 1));
            rect.Pivot = new(0, 0.5f);
            rect.SizeDelta = new(size, -Padding.Top - Padding.Bottom);
            rect.Anchored = new(start, (Padding.Bottom - Padding.Top) / 2f);
        }
    }

    private void Recycle()
    {
        for (int i = cells.Count - 1; i >= 0; i--) Recycle(i);
    }

    private void Recycle(int place)
    {
        var cell = cells[place];
        cells.RemoveAt(place);
        if (cell.IsDestroyed) return;
        cell.Index = -1;
        resting.Add(cell);
        if (cell.Template is not { } template)
        {
            cell.Node.Destroy();
            return;
        }
        if (!pools.TryGetValue(template, out var pool)) pools[template] = pool = new();
        pool.Push(cell);
    }

    /// <summary>Cells that are needed again at once were never away, so what they show needn't come anew.</summary>
    private void PutToRest()
    {
        for (int i = 0; i < resting.Count; i++)
            if (resting[i] is { IsDestroyed: false, Index: < 0 } cell) cell.Node.Active = false;
        resting.Clear();
    }

    private float StartOf(int index) => index == 0 ? Before : ends[index - 1] + Spacing;

    /// <summary>The first entry that ends after this place; the count when there is none.</summary>
    private int FirstAfter(float place)
    {
        int low = 0, high = ends.Count;
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (ends[middle] > place) high = middle;
            else low = middle + 1;
        }
        return low;
    }

    /// <summary>Viewport, content and scrollbar, unless the node has a scroll view of its own.</summary>
    private ScrollView Build()
    {
        scroll = Node.GetOrAdd<ScrollView>();
        (scroll.Horizontal, scroll.Vertical) = (!IsUpright, IsUpright);
        content = scroll.Content;
        if (content is not null) return scroll;
        if (Node.Get<Graphic>() is null) Node.Add(new TouchSurface());
        Node.GetOrAdd<Mask>();
        content = scroll.Content = Node.Child("Content").Rect;
        if (IsUpright) content.Anchor(new(0, 1), Vector2.One);
        else content.Anchor(Vector2.Zero, new(0, 1));
        content.Pivot = new(0, 1);
        content.SizeDelta = content.Anchored = Vector2.Zero;
        if (IsUpright && ShowsScrollbar) scroll.VerticalBar = ScrollIndicator.On(Node);
        return scroll;
    }
}

/// <summary>The thin bar at the edge of a list that is seen only while it moves.</summary>
internal static class ScrollIndicator
{
    private const float Width = 9, Margin = 12;

    public static Scrollbar On(Node node)
    {
        var bar = node.Child("Scrollbar");
        bar.Add(new ReaderElement { IsSilent = true });
        bar.Rect.Anchor(new(1, 0), Vector2.One);
        bar.Rect.Pivot = new(1, 0.5f);
        bar.Rect.SizeDelta = new(Width, -2 * Margin);
        bar.Rect.Anchored = new(-Margin, 0);
        var handle = bar.Child("Handle");
        handle.Rect.Fill();
        handle.Add(new RoundedImage { Colour = Colour.Hex("#16232E").WithAlpha(0.3f), Radii = new(Width), TakesTouches = false });
        return bar.Add(new Scrollbar { Handle = handle.Rect, FadesAway = true });
    }
}
