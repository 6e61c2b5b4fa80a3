using System.Numerics;

namespace Lumavo.Engine;

/// <summary>A shape that rays can hit. Disabled ones and those of inactive nodes are never hit.</summary>
public abstract class Collider : Component
{
    public abstract Bounds WorldBounds { get; }
}

/// <summary>A box; a new one fits the mesh or sprite of its node.</summary>
public sealed class BoxCollider : Collider
{
    public Vector3 Centre { get; set; }
    public Vector3 Size { get; set; } = Vector3.One;
    public override Bounds WorldBounds => new Bounds(Centre, Size / 2).Transform(Node.WorldMatrix);
}

/// <summary>Hit on the front of its triangles.</summary>
public sealed class MeshCollider : Collider
{
    public Mesh? Mesh { get; set; }
    public override Bounds WorldBounds => (Mesh?.Bounds ?? default).Transform(Node.WorldMatrix);
}

public readonly record struct RayHit(Node Node, Collider Collider, Vector3 Point, float Distance);

/// <summary>Questions to the app's colliders. The simulated place is never among them.</summary>
public static class Collisions
{
    public static RayHit? Nearest(Ray ray, float longest = float.PositiveInfinity, int layerMask = Layers.Everything) => throw new NotImplementedException();

    public static List<RayHit> All(Ray ray, float longest = float.PositiveInfinity, int layerMask = Layers.Everything, bool farthestFirst = false) => throw new NotImplementedException();
}
