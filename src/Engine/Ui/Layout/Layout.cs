using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Step 9: brings dirty branches into shape and tells whose rectangle has another size.</summary>
public static class Layout
{
    // What listeners change while they are told is laid out in the same step, but not for ever.
    private const int MostRounds = 10;

    private static readonly List<Node> Dirty = [];
    private static readonly List<Node> Resized = [];
    private static readonly Stack<List<Node>> Spare = new();
    private static bool isArranging, wasRightToLeft;
    private static int rebuilds;

    static Layout() => Host.OnReset(() =>
    {
        Dirty.Clear();
        Resized.Clear();
        wasRightToLeft = false;
    });

    /// <summary>Whether work is left for this frame's layout step.</summary>
    public static bool Pending => Dirty.Count > 0 || Resized.Count > 0;

    /// <summary>Lays out this branch inside the call.</summary>
    public static void Now(UiRect rect)
    {
        Canvas.FitAll();
        Rebuild(rect.Node);
        Run(rect.Node);
        MarkGroupAbove(rect.Node);
    }

    /// <summary>Lays out everything dirty inside the call.</summary>
    public static void AllNow() => Step();

    /// <summary>This node's rectangle or what it asks of its parent has changed.</summary>
    public static void Mark(Node node)
    {
        if (isArranging || !node.HasRect) return;
        if (node.ActiveInTree || node.Parent is { ActiveInTree: true }) Enlist(node);
    }

    /// <summary>The group above, if any, has to arrange again, even when that turns out while arranging.</summary>
    internal static void MarkGroupAbove(Node node)
    {
        if (GroupAbove(node) is { } group) Enlist(group.Node);
    }

    /// <summary>The group that places this node, or none.</summary>
    internal static LayoutGroup? GroupAbove(Node node) =>
        node.Parent is { ActiveInTree: true } parent && GroupOf(parent) is { } group && LayoutGroup.Counts(node) ? group : null;

    private static void Enlist(Node node)
    {
        if (node.Rect.IsMarked) return;
        node.Rect.IsMarked = true;
        Dirty.Add(node);
    }

    internal static void MarkResized(Node node)
    {
        if (node.Rect.IsResized || !node.ActiveInTree) return;
        node.Rect.IsResized = true;
        Resized.Add(node);
    }

    /// <summary>A component was enabled: its node is laid out, and it hears of the present size.</summary>
    internal static void Join(Component component)
    {
        if (component is IUiComponent) Mark(component.Node);
        bool listens = component.Has(Callback.RectChanged);
        if (!listens && component is not LayoutController) return;
        var rect = component.Node.Rect;
        rect.IsWatched = true;
        if (listens) rect.ToldSize = new(float.NaN);
        MarkResized(component.Node);
    }

    internal static void Step()
    {
        Canvas.FitAll();
        if (wasRightToLeft != Ui.IsRightToLeft) TurnRound();
        if (Pending) Run(null);
    }

    /// <summary>Settles all that waits in this branch, or everywhere.</summary>
    private static void Run(Node? branch)
    {
        for (int round = 0; round < MostRounds; round++)
        {
            for (int pass = 0; pass < MostRounds; pass++)
            {
                MarkOutgrown(branch);
                if (!RebuildDirty(branch)) break;
            }
            if (!TellResized(branch)) return;
        }
    }

    /// <summary>Rectangles whose size changed from outside since they were arranged.</summary>
    private static void MarkOutgrown(Node? branch)
    {
        foreach (var node in Resized)
            if (node.ActiveInTree && node.Rect.Size != node.Rect.ArrangedSize && IsIn(node, branch) && IsDriven(node)) Mark(node);
    }

    private static bool RebuildDirty(Node? branch)
    {
        if (Dirty.Count == 0) return false;
        var roots = Rent();
        rebuilds++;
        for (int i = Dirty.Count - 1; i >= 0; i--)
        {
            var node = Dirty[i];
            if (!IsIn(node, branch)) continue;
            node.Rect.IsMarked = false;
            Dirty.RemoveAt(i);
            if (RootOf(node, branch) is not { } root || root.Rect.LastRebuild == rebuilds) continue;
            root.Rect.LastRebuild = rebuilds;
            roots.Add(root);
        }
        bool isAny = roots.Count > 0;
        // Outer branches first: they decide about the size of the inner ones.
        if (roots.Count > 1) roots.Sort(static (a, b) => a.Depth.CompareTo(b.Depth));
        foreach (var root in roots) Rebuild(root);
        Return(roots);
        return isAny;
    }

    private static bool TellResized(Node? branch)
    {
        if (Resized.Count == 0) return false;
        var told = Rent();
        foreach (var node in Resized)
            if (IsIn(node, branch)) told.Add(node);
        if (told.Count == Resized.Count) Resized.Clear();
        else Resized.RemoveAll(node => IsIn(node, branch));
        foreach (var node in told) node.Rect.IsResized = false;
        foreach (var node in told)
        {
            if (!node.ActiveInTree || node.Rect.Size == node.Rect.ToldSize) continue;
            node.Rect.ToldSize = node.Rect.Size;
            node.Tell(Callback.RectChanged);
        }
        Return(told);
        return true;
    }

    // Widths are settled before heights are asked for, because text grows downwards.
    private static void Rebuild(Node root)
    {
        bool wasArranging = isArranging;
        isArranging = true;
        try
        {
            Measure(root, Axis.Horizontal);
            Arrange(root, Axis.Horizontal);
            Measure(root, Axis.Vertical);
            Arrange(root, Axis.Vertical);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
        isArranging = wasArranging;
    }

    private static void Measure(Node node, Axis axis)
    {
        if (GroupOf(node) is not { } group) return;
        foreach (var child in node.Children)
            if (IsSeen(child)) Measure(child, axis);
        group.Measure(axis);
    }

    private static void Arrange(Node node, Axis axis)
    {
        // A node's own size first, then its children in it.
        foreach (var component in node.Components)
            if (component is LayoutController { IsEnabledNow: true } and not LayoutGroup) ((LayoutController)component).Arrange(axis);
        if (axis == Axis.Vertical) node.Rect.ArrangedSize = node.Rect.Size;
        if (GroupOf(node) is not { } group) return;
        group.Arrange(axis);
        foreach (var child in node.Children)
            if (IsSeen(child)) Arrange(child, axis);
    }

    /// <summary>A child that the group leaves where it is may be a group itself.</summary>
    private static bool IsSeen(Node child) => child is { ActiveInTree: true, HasRect: true };

    /// <summary>The highest node whose arrangement a change here can touch, or none.</summary>
    private static Node? RootOf(Node node, Node? branch)
    {
        var root = node.ActiveInTree && IsDriven(node) ? node : null;
        var at = node;
        while (at != branch && at.Parent is { ActiveInTree: true } parent && GroupOf(parent) is not null) root = at = parent;
        return root;
    }

    private static void TurnRound()
    {
        wasRightToLeft = Ui.IsRightToLeft;
        foreach (var canvas in Canvas.All)
            foreach (var group in canvas.Node.FindAll<HorizontalLayout>()) Mark(group.Node);
    }

    private static LayoutGroup? GroupOf(Node node)
    {
        foreach (var component in node.Components)
            if (component is LayoutGroup { IsEnabledNow: true } group) return group;
        return null;
    }

    private static bool IsDriven(Node node)
    {
        foreach (var component in node.Components)
            if (component is LayoutController { IsEnabledNow: true }) return true;
        return false;
    }

    private static bool IsIn(Node node, Node? branch) => branch is null || node.IsInside(branch);

    private static List<Node> Rent() => Spare.TryPop(out var list) ? list : [];

    private static void Return(List<Node> list)
    {
        list.Clear();
        Spare.Push(list);
    }
}
