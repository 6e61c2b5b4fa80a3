using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Desktop.Script;

/// <summary>What stands in the scene instead of on a canvas: texts that a camera sees, and what a finger can tap through it.</summary>
internal static class WorldSight
{
    /// <summary>Nodes with texts, then the tappable ones by their names.</summary>
    public static IEnumerable<Node> Nodes => Scenes.FindAll<WorldText>().Where(text => text is { Enabled: true, Text.Length: > 0 }).Select(text => text.Node)
        .Concat(Scenes.FindAll<Collider>().Where(collider => collider.Enabled).Select(collider => collider.Node));

    public static string? TextOf(Node node) => node.Get<WorldText>() is { Enabled: true, Text.Length: > 0 } text ? text.Text : null;

    /// <summary>Empty for what no camera on the screen shows, or what the interface hides.</summary>
    public static Rectangle OnScreen(Node node)
    {
        if (BoundsOf(node) is not { } bounds || CameraOf(node) is not { } camera || !camera.Sees(bounds)) return default;
        Vector3 low = camera.WorldToScreen(bounds.Min), high = camera.WorldToScreen(bounds.Max);
        if (low.Z <= 0 || high.Z <= 0) return default;
        var (left, bottom) = (Math.Min(low.X, high.X), Math.Min(low.Y, high.Y));
        var place = new Rectangle(left, bottom, Math.Abs(high.X - low.X), Math.Abs(high.Y - low.Y));
        return Pointer.HitTest(place.Centre) is null ? place : default;
    }

    /// <summary>The node itself or the nearest one above that a ray can hit; a text is part of what it names.</summary>
    public static Node? Touchable(Node node)
    {
        for (var at = node; at is not null; at = at.Parent)
            if (at.Get<Collider>() is { Enabled: true }) return at;
        return null;
    }

    public static Vector2 PlaceToTouch(Node node)
    {
        var target = Touchable(node) ?? throw new ScriptException($"\"{node.Name}\" can't be touched.");
        var place = OnScreen(target).Centre;
        var camera = CameraOf(target)!;
        var hit = Collisions.Nearest(camera.RayAt(place), layerMask: camera.LayerMask | 1 << target.Layer);
        return hit?.Node == target
            ? place
            : throw new ScriptException($"\"{node.Name}\" stands behind {(hit is { } other ? Sight.PathOf(other.Node) : "nothing that can be touched")}.");
    }

    private static Bounds? BoundsOf(Node node) => node.Get<Collider>()?.WorldBounds ?? node.Get<Renderer>()?.WorldBounds;

    /// <summary>What no camera draws, such as a box around a model, is touched through the main one.</summary>
    private static Camera? CameraOf(Node node) => Camera.All.LastOrDefault(camera => camera.Target is null && (camera.LayerMask & 1 << node.Layer) != 0) ?? Camera.Main;
}
