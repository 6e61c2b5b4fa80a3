/*
 * Draws an arc as a line in its node's own space. The node stays inactive until DrawArc gets a
 * range above zero, and each such call replaces the points. Every ring makes its own material and
 * destroys it at its end.
 */
using System.Numerics;

namespace Lumavo.AR.CloudAnchors;

/// <summary>The arc on which the directions round an anchor stand.</summary>
public sealed class CircleRenderer : Component
{
    private const float Width = 0.006f, Lift = 0.004f;

    /// <summary>Points of a full circle.</summary>
    public int Segment = 72;

    private readonly Material paint = new("Unlit") { Queue = 2950 };
    private LineRenderer line = null!;

    public static CircleRenderer Build(Node under)
    {
        var node = under.Child("Ring");
        node.Active = false;
        var ring = new CircleRenderer();
        ring.line = node.Add(new LineRenderer { InWorldSpace = false, Width = Width, SharedMaterial = ring.paint });
        return node.Add(ring);
    }

    /// <param name="range">Degrees, half of them to each side of the middle.</param>
    public void DrawArc(Vector3 centerDir, float radius, float range)
    {
        Node.Active = range > 0;
        if (range <= 0) return;
        range = MathF.Min(range, 360);
        // At least one step, so a narrow arc still has two ends. With 72 segments, 90 degrees give
        // 18 steps of 5, thus 19 points from -45 to 45.
        int steps = Math.Max(1, (int)(range * Segment / 360));
        var (at, back) = (Node.Position, Quaternion.Inverse(Node.Rotation));
        line.Points = [.. Enumerable.Range(0, steps + 1).Select(i => PointAt(range / steps * i - range / 2))];

        // Direction and lift are meant in world axes, so the node's own rotation is taken out
        // again.
        Vector3 PointAt(float degrees) => Vector3.Transform(Vector3.Transform(centerDir, Angles.ToRotation(0, degrees, 0)) * radius + Vector3.UnitY * Lift, back);
    }

    public void SetAlpha(float alpha) => paint.Presence = alpha;

    protected override void OnDestroyed() => paint.Destroy();
}
