/*
 * Finds the touch surfaces under a screen point by sending a ray through each canvas and walking
 * its node tree. Topmost and All both run Search, which gathers hits in the one static list Found;
 * each empties it before returning, so two searches must not overlap. Cross brings the ray into a
 * node's own space, and all rectangle tests rest on it.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Searches the canvases for touch surfaces, front to back.</summary>
internal static class HitTest
{
    private static readonly List<Node> Found = [];

    public static Node? Topmost(Vector2 point)
    {
        Search(point, all: false);
        var top = Found.Count > 0 ? Found[0] : null;
        Found.Clear();
        return top;
    }

    public static List<Node> All(Vector2 point)
    {
        Search(point, all: true);
        var found = new List<Node>(Found);
        Found.Clear();
        return found;
    }

    /// <summary>Whether a screen point lies on the node's rectangle.</summary>
    public static bool Covers(Node node, Vector2 point) =>
        node.Above<Canvas>() is { } canvas && Contains(node, RayOf(canvas.Layer, point));

    /// <summary>A screen point in the node's own space.</summary>
    public static Vector2 ToLocal(Node node, Vector2 point) =>
        node.Above<Canvas>() is { } canvas && Cross(node, RayOf(canvas.Layer, point)) is { } local ? local : default;

    private static void Search(Vector2 point, bool all)
    {
        var layers = Canvas.FrontToBack();
        foreach (var layer in layers)
            if (Search(layer.Node, layer, RayOf(layer, point), all)) return;
    }

    /// <summary>True once the search may end.</summary>
    private static bool Search(Node node, Canvas layer, in Ray ray, bool all)
    {
        if (!node.ActiveInTree || !node.HasRect) return false;
        Graphic? surface = null;
        foreach (var component in node.Components)
        {
            switch (component)
            {
                case Graphic { TakesTouches: true, IsEnabledNow: true } graphic:
                    surface = graphic;
                    break;
                // Each of these cases drops the node with all below it, even if a touchable
                // graphic was already seen on it.
                case CanvasGroup { BlocksInput: false, IsEnabledNow: true }:
                case Mask { IsEnabledNow: true } when !Contains(node, ray):
                case Canvas canvas when canvas != layer && (canvas.IsLayer || !canvas.Enabled):
                    return false;
            }
        }
        // Children go before their parent and later siblings before earlier ones, which puts the
        // frontmost hit first in Found. The node's own rectangle is not tested yet, so a child
        // that sticks out can still be hit unless a mask cuts it off.
        for (int i = node.Children.Count - 1; i >= 0; i--)
            if (Search(node.Children[i], layer, ray, all)) return true;
        if (surface is null || Cross(node, ray) is not { } point || !node.Rect.Local.Contains(point) || !surface.IsTouchedAt(point)) return false;
        Found.Add(node);
        // With all set this stays false, so the walk goes on through every layer.
        return !all;
    }

    /// <summary>
    /// Without a camera the ray runs straight along Z; Cross tells an overlay by exactly this
    /// direction.
    /// </summary>
    private static Ray RayOf(Canvas layer, Vector2 point) =>
        layer.ShownBy is { } camera ? camera.RayAt(point) : new(new(point, 0), Vector3.UnitZ);

    private static bool Contains(Node node, in Ray ray) => Cross(node, ray) is { } point && node.Rect.Local.Contains(point);

    /// <summary>Where the ray meets the node's plane, in the node's own space.</summary>
    private static Vector2? Cross(Node node, in Ray ray)
    {
        var matrix = node.WorldMatrix;
        // An unturned node needs only shift and scale: with M11 = 2 and M41 = 100, a ray at X =
        // 150 lands on 25.
        bool isUpright = ray.Direction == Vector3.UnitZ && matrix is { M12: 0, M13: 0, M21: 0, M23: 0 };
        if (isUpright)
            return matrix.M11 == 0 || matrix.M22 == 0 ? null : new((ray.Origin.X - matrix.M41) / matrix.M11, (ray.Origin.Y - matrix.M42) / matrix.M22);
        if (!Matrix4x4.Invert(matrix, out var inverse)) return null;
        var origin = Vector3.Transform(ray.Origin, inverse);
        var direction = Vector3.TransformNormal(ray.Direction, inverse);
        if (MathF.Abs(direction.Z) < 1e-9f) return null;
        // Solves origin.Z + distance * direction.Z = 0: with 10 and -2 the distance is 5.
        float distance = -origin.Z / direction.Z;
        // An overlay has no eye: what is turned out of its plane is seen from both sides.
        if (distance < 0 && ray.Direction != Vector3.UnitZ) return null;
        var point = origin + direction * distance;
        return new(point.X, point.Y);
    }
}
