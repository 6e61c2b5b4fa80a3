using System.Numerics;

namespace Lumavo.Engine;

/// <summary>A shape that rays can hit. Disabled ones and those of inactive nodes are never hit.</summary>
public abstract class Collider : Component
{
    /// <summary>Room for the least thickness of flat shapes, and for rounding.</summary>
    private const float Margin = 1e-5f;

    private Matrix4x4 toLocal;
    private bool isFlattened;
    private int poseVersion = -1;

    public Bounds WorldBounds => LocalBounds.Transform(Node.WorldMatrix);

    private protected abstract Bounds LocalBounds { get; }

    /// <summary>Lets rays through: taps reach what lies behind it.</summary>
    [Setting] public bool IsTrigger { get; set; }

    /// <summary>Makes contacts with others, as the visitor does.</summary>
    [Setting] public bool Moves { get; set; }

    internal bool Meets(Collider other) => new TurnedBox(LocalBounds, Node.WorldMatrix).Meets(new TurnedBox(other.LocalBounds, other.Node.WorldMatrix));

    internal bool Meets(in TurnedBox box) => new TurnedBox(LocalBounds, Node.WorldMatrix).Meets(box);

    protected override void OnEnabled() => Collisions.Colliders.Add(this);

    protected override void OnDisabled() => Collisions.Colliders.Remove(this);

    /// <summary>The distance at which a ray of length 1 first meets this shape from outside.</summary>
    internal bool Hit(Ray ray, float longest, out float distance)
    {
        distance = 0;
        if (!IsNear(ray)) return false;
        if (poseVersion != Node.PoseVersion)
        {
            isFlattened = !Matrix4x4.Invert(Node.WorldMatrix, out toLocal);
            poseVersion = Node.PoseVersion;
        }
        if (isFlattened) return false;
        var local = new Ray(Vector3.Transform(ray.Origin, toLocal), Vector3.TransformNormal(ray.Direction, toLocal));
        return HitLocal(local, longest, out distance);
    }

    /// <summary>A quick look at the ball around the shape spares most of the exact work.</summary>
    private bool IsNear(Ray ray)
    {
        var (world, bounds) = (Node.WorldMatrix, LocalBounds);
        var growth = new Vector3(world.M11, world.M12, world.M13).LengthSquared()
            + new Vector3(world.M21, world.M22, world.M23).LengthSquared()
            + new Vector3(world.M31, world.M32, world.M33).LengthSquared();
        var away = Vector3.Cross(Vector3.Transform(bounds.Centre, world) - ray.Origin, ray.Direction);
        return away.LengthSquared() <= bounds.Extents.LengthSquared() * growth + Margin;
    }

    /// <summary>The same in the node's space; distances are counted in lengths of the ray.</summary>
    private protected abstract bool HitLocal(Ray ray, float longest, out float distance);
}

/// <summary>A box; it fits the mesh or sprite of its node until it gets a size or centre of its own.</summary>
[Content("BoxCollider")]
public sealed class BoxCollider : Collider
{
    /// <summary>Even a sheet of paper can be hit from its side.</summary>
    private const float Thinnest = 0.001f;

    private Vector3? centre, size;

    [Setting] public Vector3 Centre
    {
        get => centre ?? Fitted.Centre;
        set => centre = value;
    }

    [Setting] public Vector3 Size
    {
        get => size ?? Fitted.Size;
        set => size = value;
    }

    private Bounds Fitted => IsAttached && Node.Get<Renderer>() is { } renderer ? renderer.LocalBounds : new Bounds(Vector3.Zero, Vector3.One / 2);

    private protected override Bounds LocalBounds => new(Centre, Vector3.Abs(Size) / 2);

    private protected override bool HitLocal(Ray ray, float longest, out float distance)
    {
        var thin = new Vector3(Thinnest / 2) / Vector3.Max(Vector3.Abs(Node.WorldScale), new Vector3(1e-6f));
        var half = Vector3.Max(Vector3.Abs(Size) / 2, thin);
        var from = ray.Origin - Centre;
        float near = float.NegativeInfinity, far = longest;
        distance = 0;
        for (var axis = 0; axis < 3; axis++)
        {
            if (ray.Direction[axis] == 0)
            {
                if (MathF.Abs(from[axis]) <= half[axis]) continue;
                return false;
            }
            var middle = -from[axis] / ray.Direction[axis];
            var reach = half[axis] / MathF.Abs(ray.Direction[axis]);
            near = MathF.Max(near, middle - reach);
            far = MathF.Min(far, middle + reach);
        }
        distance = near;
        return near >= 0 && near <= far;
    }
}

/// <summary>Hit on the front of its triangles.</summary>
[Content("MeshCollider")]
public sealed class MeshCollider : Collider
{
    /// <summary>The mesh of the node's renderer unless another one is set.</summary>
    [Setting] public Mesh? Mesh
    {
        get => field ?? (IsAttached ? Node.Get<MeshRenderer>()?.Mesh : null);
        set;
    }

    private protected override Bounds LocalBounds => Mesh.OrNull()?.Bounds ?? default;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Mesh.OrNull() is { } mesh) MeshTree.Prepare(mesh);
    }

    private protected override bool HitLocal(Ray ray, float longest, out float distance)
    {
        distance = 0;
        return Mesh.OrNull() is { } mesh && MeshTree.Of(mesh).Hit(ray.Origin, ray.Direction, longest, out distance);
    }
}
