namespace Lumavo.Engine;

/// <summary>Notes which painted layers no longer show how things stand.</summary>
internal static class CanvasChanges
{
    private static int changes;
    private static long nextRest = long.MaxValue;

    static CanvasChanges() => Host.OnReset(() => nextRest = long.MaxValue);

    /// <summary>Grows with every change to anything on any canvas, and once more when what moved has come to rest.</summary>
    public static int Version
    {
        get
        {
            if (Clock.Frame < nextRest) return changes;
            nextRest = long.MaxValue;
            return ++changes;
        }
    }

    /// <summary>Something moves and will be looked at again in that frame.</summary>
    public static void RestIn(long frame) => nextRest = nextRest == long.MaxValue ? frame : Math.Max(nextRest, frame);

    /// <summary>A node's place, scale or alpha changed.</summary>
    public static void MarkPlace(Node node)
    {
        changes++;
        if (node.Rect.Layer is { } own) own.IsMoved = true;
        else Holder(node)?.MarkStale();
    }

    /// <summary>Something on or below this node looks different, came or went.</summary>
    public static void MarkContent(Node node)
    {
        changes++;
        Holder(node)?.MarkStale();
    }

    private static Layer? Holder(Node? node)
    {
        for (; node is not null; node = node.Parent)
            if (node.HasRect && node.Rect.Layer is { } layer) return layer;
        return null;
    }
}
