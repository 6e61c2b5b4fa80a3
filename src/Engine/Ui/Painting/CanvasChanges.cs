namespace Lumavo.Engine;

/// <summary>Notes which painted layers no longer show how things stand.</summary>
internal static class CanvasChanges
{
    /// <summary>Grows with every change to anything on any canvas.</summary>
    public static int Version { get; private set; }

    /// <summary>A node's place, scale or alpha changed.</summary>
    public static void MarkPlace(Node node)
    {
        Version++;
        if (node.Rect.Layer is { } own) own.IsMoved = true;
        else Holder(node)?.MarkStale();
    }

    /// <summary>Something on or below this node looks different, came or went.</summary>
    public static void MarkContent(Node node)
    {
        Version++;
        Holder(node)?.MarkStale();
    }

    private static Layer? Holder(Node? node)
    {
        for (; node is not null; node = node.Parent)
            if (node.HasRect && node.Rect.Layer is { } layer) return layer;
        return null;
    }
}
