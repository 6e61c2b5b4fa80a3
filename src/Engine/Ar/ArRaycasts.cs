/*
 * Finds where a ray meets the known planes or, on request, a surface guessed by the device. Cast
 * collects and sorts all hits, while Nearest keeps only the best one; both use Hit for each plane
 * and Estimate for the guess. The planes come from the ArPlanes under the same root, even a
 * disabled one, and those merged into a larger plane are skipped. Hits are given in world space.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>What a ray may hit.</summary>
[Flags]
public enum ArTargets { None = 0, Outlines = 1, Boxes = 2, Estimated = 4, All = 7 }

/// <param name="Pose">Up is the surface's normal; on floors forward is the ray's heading.</param>
/// <param name="PlaneId">0 for an estimated surface.</param>
public readonly record struct ArHit(Pose Pose, float Distance, int PlaneId, ArTargets Target);

/// <summary>Sends rays from the screen into the known planes.</summary>
public sealed class ArRaycasts : Component
{
    /// <summary>Nearest first; hits at the same distance stay in the order of their planes.</summary>
    public List<ArHit> Cast(Vector2 screenPoint, ArTargets targets = ArTargets.Outlines)
    {
        var camera = ArCamera.Current?.Node.Find<Camera>();
        return camera == null ? [] : Cast(camera.RayAt(screenPoint), targets);
    }

    public List<ArHit> Cast(Ray ray, ArTargets targets = ArTargets.Outlines)
    {
        var hits = new List<ArHit>();
        if (!IsActiveAndEnabled) return hits;
        var planes = Node.Root.Find<ArPlanes>(includeInactive: true)?.Planes ?? [];
        foreach (var plane in planes.OrderBy(p => p.PlaneId))
        {
            if (plane.Exists() && plane.MergedInto == null && Hit(plane, ray, targets) is { } hit) hits.Add(hit);
        }
        if (targets.HasFlag(ArTargets.Estimated) && Estimate(ray) is { } guess) hits.Add(guess);
        // This sort is stable, so at equal distance the lower plane id comes first and the guess
        // last.
        return [.. hits.OrderBy(h => h.Distance)];
    }

    /// <summary>Only the nearest hit, and no list: for those who ask in every frame.</summary>
    public ArHit? Nearest(Vector2 screenPoint, ArTargets targets = ArTargets.Outlines)
    {
        if (!IsActiveAndEnabled || ArCamera.Current?.Node.Find<Camera>() is not { } camera) return null;
        var ray = camera.RayAt(screenPoint);
        var nearest = targets.HasFlag(ArTargets.Estimated) ? Estimate(ray) : null;
        if (Node.Root.Find<ArPlanes>(includeInactive: true) is not { } known) return nearest;
        for (int i = 0; i < known.Planes.Count; i++)
        {
            var plane = known.Planes[i];
            // While nearest is null the comparison is false and its negation lets the first hit
            // in; a plain < would reject every hit.
            if (plane.Exists() && plane.MergedInto == null && Hit(plane, ray, targets) is { } hit && !(hit.Distance >= nearest?.Distance)) nearest = hit;
        }
        return nearest;
    }

    private static ArHit? Hit(ArPlane plane, Ray ray, ArTargets targets)
    {
        var normal = plane.Node.Up;
        var towards = Vector3.Dot(ray.Direction, normal);
        // Only rays that run against the normal count, so a plane is missed from behind and when
        // nearly parallel.
        if (towards > -1e-4f) return null;
        // A floor at height 0, seen from height 1.5 along (0, -0.6, 0.8), gives -1.5 / -0.6 = 2.5.
        // The result counts in lengths of the direction.
        var distance = Vector3.Dot(plane.Centre - ray.Origin, normal) / towards;
        if (distance <= 0) return null;
        var point = ray.At(distance);
        var local = Vector3.Transform(point - plane.Centre, Quaternion.Inverse(plane.Node.Rotation));
        var flat = new Vector2(local.X, local.Z);
        // The outline is tried first, so Boxes is reported only for points outside it or when
        // outlines were not asked for.
        var target = targets.HasFlag(ArTargets.Outlines) && Holds(plane.Boundary, flat) ? ArTargets.Outlines
            : targets.HasFlag(ArTargets.Boxes) && InBox(plane.Boundary, flat) ? ArTargets.Boxes
            : ArTargets.None;
        return target == ArTargets.None ? null : new ArHit(new Pose(point, Facing(normal, ray.Direction)), distance, plane.PlaneId, target);
    }

    private static ArHit? Estimate(Ray ray)
    {
        if (ArDevice.Current is not { } device) return null;
        var origin = ArOrigin.Current;
        var start = origin?.ToSession(new Pose(ray.Origin, Quaternion.Identity)).Position ?? ray.Origin;
        // ToSession converts poses, so the direction travels as a second point on the ray; the
        // difference of both points then has the origin's rotation taken out.
        var ahead = origin?.ToSession(new Pose(ray.At(1), Quaternion.Identity)).Position ?? ray.At(1);
        if (!device.Estimate(new Ray(start, Vector3.Normalize(ahead - start)), out var surface)) return null;
        var pose = origin?.ToWorld(surface) ?? surface;
        var normal = Vector3.Transform(Vector3.UnitY, pose.Rotation);
        return new ArHit(new Pose(pose.Position, Facing(normal, ray.Direction)), Vector3.Distance(ray.Origin, pose.Position), 0, ArTargets.Estimated);
    }

    /// <summary>Up along the normal; forward along the ray as far as the surface allows.</summary>
    private static Quaternion Facing(Vector3 normal, Vector3 direction)
    {
        var ahead = direction - normal * Vector3.Dot(direction, normal);
        // A ray along the normal leaves no heading. The substitute axis must not be parallel to
        // the normal, or the product would be zero; on a level floor X cross Y gives Z.
        if (ahead.LengthSquared() < 1e-6f) ahead = Vector3.Cross(MathF.Abs(normal.X) < 0.9f ? Vector3.UnitX : Vector3.UnitZ, normal);
        return Angles.Look(ahead, normal);
    }

    private static bool InBox(IReadOnlyList<Vector2> boundary, Vector2 point)
    {
        if (boundary.Count == 0) return false;
        var (min, max) = (boundary[0], boundary[0]);
        for (int i = 1; i < boundary.Count; i++) (min, max) = (Vector2.Min(min, boundary[i]), Vector2.Max(max, boundary[i]));
        return Vector2.Clamp(point, min, max) == point;
    }

    private static bool Holds(IReadOnlyList<Vector2> ring, Vector2 at)
    {
        var inside = false;
        for (int i = 0, j = ring.Count - 1; i < ring.Count; j = i++)
        {
            Vector2 a = ring[i], b = ring[j];
            // Each side crossed to the right of the point flips the answer, so an odd count means
            // inside, for concave outlines and either corner order too. Level sides fail the first
            // test, which keeps the divisor from being 0.
            if (a.Y > at.Y != b.Y > at.Y && at.X < (b.X - a.X) * (at.Y - a.Y) / (b.Y - a.Y) + a.X) inside = !inside;
        }
        return inside;
    }
}
