/*
 * Answers ray and box queries by walking one flat list, which colliders join when enabled and
 * leave when disabled. The ray queries bring the direction to length 1, pass over triggers and
 * layers outside the mask, and let each collider work out its own distance. The box query compares
 * turned boxes instead, and the contact steps draw their movers from the same list.
 */
using System.Numerics;

namespace Lumavo.Engine;

public readonly record struct RayHit(Node Node, Collider Collider, Vector3 Point, float Distance);

/// <summary>Questions to the app's colliders. The simulated place is never among them.</summary>
public static class Collisions
{
    static Collisions() => Host.OnReset(Colliders.Clear);

    internal static List<Collider> Colliders { get; } = [];

    public static RayHit? Nearest(Ray ray, float longest = float.PositiveInfinity, int layerMask = Layers.Everything)
    {
        if (!Straighten(ref ray)) return null;
        Collider? nearest = null;
        foreach (var collider in Colliders)
        {
            if (collider.IsTrigger || !IsOn(collider, layerMask) || !collider.Hit(ray, longest, out var distance)) continue;
            // A hit at exactly the limit counts, so the first one is accepted even there. After it
            // the limit is the best distance so far, and a tie is dropped: of two hits at 5, the
            // earlier in the list stays.
            if (nearest != null && distance >= longest) continue;
            (nearest, longest) = (collider, distance);
        }
        return nearest == null ? null : new RayHit(nearest.Node, nearest, ray.At(longest), longest);
    }

    public static List<RayHit> All(Ray ray, float longest = float.PositiveInfinity, int layerMask = Layers.Everything, bool farthestFirst = false)
    {
        var hits = new List<RayHit>();
        if (!Straighten(ref ray)) return hits;
        foreach (var collider in Colliders)
            if (!collider.IsTrigger && IsOn(collider, layerMask) && collider.Hit(ray, longest, out var distance))
                hits.Add(new RayHit(collider.Node, collider, ray.At(distance), distance));
        hits.Sort((a, b) => farthestFirst ? b.Distance.CompareTo(a.Distance) : a.Distance.CompareTo(b.Distance));
        return hits;
    }

    /// <summary>Everything that a box touches, volumes that let rays through included.</summary>
    public static List<Collider> Overlapping(Vector3 centre, Vector3 halfExtents, Quaternion rotation, int layerMask = Layers.Everything)
    {
        var box = new TurnedBox(new Bounds(Vector3.Zero, halfExtents), Matrix4x4.CreateFromQuaternion(rotation) * Matrix4x4.CreateTranslation(centre));
        return Colliders.FindAll(collider => IsOn(collider, layerMask) && collider.Meets(box));
    }

    private static bool IsOn(Collider collider, int layerMask) => (layerMask & 1 << collider.Node.Layer) != 0;

    /// <summary>Distances are in metres, whatever length the caller's direction has.</summary>
    private static bool Straighten(ref Ray ray)
    {
        var length = ray.Direction.Length();
        // The negated test also catches NaN. A direction of (0, 0, 4) becomes (0, 0, 1), so a wall
        // 8 metres off is reported at 8, not 2.
        if (!(length > 0) || !float.IsFinite(length)) return false;
        ray = new Ray(ray.Origin, ray.Direction / length);
        return true;
    }
}
