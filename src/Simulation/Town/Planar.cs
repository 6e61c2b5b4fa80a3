using System.Numerics;

namespace Lumavo.Simulation.Town;

/// <summary>Sums on the ground plan, where x points right and z up.</summary>
public static class Planar
{
    public static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

    /// <summary>A quarter turn to the left.</summary>
    public static Vector2 Left(Vector2 v) => new(-v.Y, v.X);

    public static Vector2 Right(Vector2 v) => new(v.Y, -v.X);

    public static Vector3 Up(this Vector2 at, float height) => new(at.X, height, at.Y);

    public static Vector2 Flat(this Vector3 at) => new(at.X, at.Z);

    /// <summary>A way in a person's own axes, in those of the place.</summary>
    public static Vector2 Turned(this Vector2 way, float yaw)
    {
        var (sin, cos) = MathF.SinCos(yaw * MathF.PI / 180);
        return new Vector2(way.X * cos + way.Y * sin, way.Y * cos - way.X * sin);
    }

    public static Vector2 Nearest(Vector2 at, Vector2 from, Vector2 to)
    {
        var way = to - from;
        var length = way.LengthSquared();
        return length < 1e-9f ? from : from + way * Math.Clamp(Vector2.Dot(at - from, way) / length, 0, 1);
    }

    public static float DistanceSquared(Vector2 at, Vector2 from, Vector2 to) => (at - Nearest(at, from, to)).LengthSquared();

    public static bool Inside(ReadOnlySpan<Vector2> ring, Vector2 at)
    {
        var inside = false;
        for (int i = 0, j = ring.Length - 1; i < ring.Length; j = i++)
        {
            Vector2 a = ring[i], b = ring[j];
            if (a.Y > at.Y != b.Y > at.Y && at.X < (b.X - a.X) * (at.Y - a.Y) / (b.Y - a.Y) + a.X) inside = !inside;
        }
        return inside;
    }

    /// <summary>Where two endless lines meet; null when they are parallel.</summary>
    public static Vector2? Meet(Vector2 a, Vector2 alongA, Vector2 b, Vector2 alongB)
    {
        var d = Cross(alongA, alongB);
        return MathF.Abs(d) < 1e-5f ? null : a + alongA * (Cross(b - a, alongB) / d);
    }

    /// <summary>The part of a polygon without dents where <c>dot(p, normal) ≤ limit</c>.</summary>
    public static List<Vector2> Cut(IReadOnlyList<Vector2> polygon, Vector2 normal, float limit)
    {
        var kept = new List<Vector2>(polygon.Count + 1);
        for (var i = 0; i < polygon.Count; i++)
        {
            Vector2 a = polygon[i], b = polygon[(i + 1) % polygon.Count];
            float da = Vector2.Dot(a, normal) - limit, db = Vector2.Dot(b, normal) - limit;
            if (da <= 0) kept.Add(a);
            if (da < 0 != db < 0 && da != db && da != 0 && db != 0) kept.Add(a + (b - a) * (da / (da - db)));
        }
        return kept;
    }
}
