using System.Numerics;

namespace Lumavo.General;

// Names never lie on each other on the screen, nor on what a point has opened.
public sealed partial class POICanvasDistanceSwitcher
{
    private static readonly List<POICanvasDistanceSwitcher> Shown = [];
    private static (ARPOISelection? Point, Node[] Parts) opened = (null, []);

    private float distance;

    static POICanvasDistanceSwitcher() => Host.OnReset(() =>
    {
        Shown.Clear();
        opened = (null, []);
    });

    private Node? Point => ARPOISceneObjectBehaviour.OrNull()?.Node;

    /// <summary>Each name on the screen makes way for those in the room, the one that is looked at, and nearer ones.</summary>
    private bool IsCrowded(Rectangle own, Camera camera)
    {
        var lookedAt = ARPOIManager.Instance?.GetObjectTransform();
        foreach (var other in Shown)
            if (other != this && other.Exists() && other.GoesBefore(this, lookedAt) && own.Overlaps(other.AreaFor(camera))) return true;
        return false;
    }

    private bool GoesBefore(POICanvasDistanceSwitcher other, Node? lookedAt)
    {
        if (isNear) return _worldSpaceCanvasComponent is { Enabled: true };
        if (!isReadable || lookedAt != null && other.Point == lookedAt) return false;
        return lookedAt != null && Point == lookedAt || distance < other.distance;
    }

    /// <summary>What is seen of the name, in pixels.</summary>
    private Rectangle AreaFor(Camera camera)
    {
        if (!isNear) return AreaOf(PlateOf(_screenSpaceContainerTransform!.Node), null);
        var parts = _worldSpaceCanvasTransform!.Node.Children;
        var area = AreaOf(PlateOf(parts[0]), camera);
        for (int i = 1; i < parts.Count; i++) area = area.Union(AreaOf(parts[i], camera));
        return area;
    }

    private static Node PlateOf(Node frame) => frame.Children is [{ HasRect: true } plate, ..] ? plate : frame;

    /// <summary>Whether another point's text, picture or film lies at the same place of the screen.</summary>
    private bool IsCovered(Rectangle name, Camera camera)
    {
        if (ARPOIManager.Instance?.selectedARPOI is not { } open || open.Node == Point) return false;
        if (opened.Point != open)
            opened = (open, [.. open.selectionManager?._poiObject.OrNull()?.Below().Where(part => part.Get<Canvas>() != null || part.Get<MeshRenderer>() != null) ?? []]);
        foreach (var part in opened.Parts)
            if (part.Exists() && part.ActiveInTree && AreaOf(part, camera).Overlaps(name)) return true;
        return false;
    }

    /// <summary>In pixels; without a camera, that of something on the screen.</summary>
    private static Rectangle AreaOf(Node part, Camera? camera)
    {
        var area = part.HasRect ? part.Rect.Local : new(-0.5f, -0.5f, 1, 1);
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        for (int corner = 0; corner < 4; corner++)
        {
            var point = part.ToWorld(new(area.Position + area.Size * new Vector2(corner & 1, corner >> 1), 0));
            if (camera != null) point = camera.WorldToScreen(point);
            low = Vector2.Min(low, new(point.X, point.Y));
            high = Vector2.Max(high, new(point.X, point.Y));
        }
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }
}
