using System.Numerics;

namespace Lumavo.Engine;

/// <summary>A box in any direction: its middle and its three half edges.</summary>
internal readonly record struct TurnedBox(Vector3 Centre, Vector3 X, Vector3 Y, Vector3 Z)
{
    public TurnedBox(Bounds box, in Matrix4x4 world) : this(
        Vector3.Transform(box.Centre, world),
        Vector3.TransformNormal(Vector3.UnitX * box.Extents.X, world),
        Vector3.TransformNormal(Vector3.UnitY * box.Extents.Y, world),
        Vector3.TransformNormal(Vector3.UnitZ * box.Extents.Z, world)) { }

    /// <summary>Boxes that touch meet. They don't where some plane parts them, and one along a side or two edges is enough to try.</summary>
    public bool Meets(in TurnedBox other)
    {
        var way = other.Centre - Centre;
        float radii = MathF.Sqrt(RadiusSquared) + MathF.Sqrt(other.RadiusSquared);
        if (way.LengthSquared() > radii * radii) return false;
        ReadOnlySpan<Vector3> own = [X, Y, Z], its = [other.X, other.Y, other.Z];
        for (var i = 0; i < 3; i++)
        {
            if (IsParted(other, way, Vector3.Cross(own[i], own[(i + 1) % 3])) || IsParted(other, way, Vector3.Cross(its[i], its[(i + 1) % 3]))) return false;
            foreach (var edge in its)
                if (IsParted(other, way, Vector3.Cross(own[i], edge))) return false;
        }
        return true;
    }

    private float RadiusSquared => X.LengthSquared() + Y.LengthSquared() + Z.LengthSquared();

    private bool IsParted(in TurnedBox other, Vector3 way, Vector3 axis) =>
        MathF.Abs(Vector3.Dot(way, axis)) > (Reach(axis) + other.Reach(axis)) * 1.00001f + 1e-12f;

    private float Reach(Vector3 axis) => MathF.Abs(Vector3.Dot(X, axis)) + MathF.Abs(Vector3.Dot(Y, axis)) + MathF.Abs(Vector3.Dot(Z, axis));
}
