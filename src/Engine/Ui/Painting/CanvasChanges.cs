namespace Lumavo.Engine;

/// <summary>Notes which painted layers no longer show how things stand.</summary>
internal static class CanvasChanges
{
    private static readonly List<(Visual Visual, Material Material, int Version)> Watched = [];
    private static int changes;

    /// <summary>The version has grown since somebody last asked for it; until then nothing more need be found out.</summary>
    private static bool hasGrown;

    private static long nextWake = long.MaxValue;

    static CanvasChanges() => Host.OnReset(() =>
    {
        nextWake = long.MaxValue;
        Watched.Clear();
    });

    /// <summary>Grows with every change that can be seen on any canvas, and once more when what moved has come to rest.</summary>
    public static int Version
    {
        get
        {
            if (Watched.Count > 0) LookAtMaterials();
            hasGrown = false;
            if (Clock.Frame < nextWake) return changes;
            nextWake = long.MaxValue;
            return ++changes;
        }
    }

    /// <summary>Has something painted with a material's values painted anew when they change.</summary>
    public static void Watch(Visual visual, Material material) => Watched.Add((visual, material, material.Version));

    private static void LookAtMaterials()
    {
        for (int i = Watched.Count - 1; i >= 0; i--)
        {
            var (visual, material, version) = Watched[i];
            if (material.Version == version && !visual.IsDestroyed) continue;
            Watched.RemoveAt(i);
            visual.Repaint();
        }
    }

    /// <summary>Something that moves will be looked at again in that frame.</summary>
    public static void WakeAt(long frame) => nextWake = Math.Min(nextWake, frame);

    /// <summary>A node's place, scale or alpha changed.</summary>
    public static void MarkPlace(Node node)
    {
        Grow(node.Parent);
        if (node.Rect.Layer is { } own) own.IsMoved = true;
        else Holder(node)?.MarkStale();
    }

    /// <summary>A component came or went.</summary>
    public static void Mark(Component component)
    {
        if (component is CanvasGroup) MarkPlace(component.Node);
        else MarkContent(component.Node);
    }

    /// <summary>Something on or below this node looks different, came or went.</summary>
    public static void MarkContent(Node node)
    {
        Grow(node);
        Holder(node)?.MarkStale();
    }

    private static void Grow(Node? changed)
    {
        if (hasGrown || !IsSeen(changed)) return;
        changes++;
        hasGrown = true;
    }

    /// <summary>Whether nothing has faded it away; it is looked at again as soon as that comes back.</summary>
    private static bool IsSeen(Node? node)
    {
        for (; node is not null; node = node.Parent)
            if (Layer.AlphaOf(node) <= 0) return false;
        return true;
    }

    private static Layer? Holder(Node? node)
    {
        for (; node is not null; node = node.Parent)
            if (node.HasRect && node.Rect.Layer is { } layer) return layer;
        return null;
    }
}
