using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Triangles for renderers and colliders; front faces run clockwise. Each part uses one material slot.</summary>
public sealed class Mesh : EngineObject
{
    private GpuMesh? onGpu;
    private int uploaded = -1;

    public string Name { get; set; } = "";
    public Vector3[] Positions { get; set; } = [];
    public Vector3[] Normals { get; set; } = [];
    public Vector2[] Uvs { get; set; } = [];
    public Colour[] Colours { get; set; } = [];

    /// <summary>Direction of growing u, and in w the side of growing v; only needed for relief.</summary>
    public Vector4[] Tangents { get; set; } = [];

    /// <summary>Four joints and weights per vertex, for skinned meshes.</summary>
    public (int A, int B, int C, int D)[] Joints { get; set; } = [];
    public Vector4[] Weights { get; set; } = [];

    /// <summary>Indices, one array per part.</summary>
    public IReadOnlyList<int[]> Parts { get; set; } = [];

    public Bounds Bounds { get; private set; }

    /// <summary>Call after changing arrays: recomputes the bounds and renews the GPU's copy.</summary>
    public void Apply()
    {
        Version++;
        if (Positions.Length == 0)
        {
            Bounds = default;
            return;
        }
        Vector3 min = Positions[0], max = Positions[0];
        foreach (var position in Positions)
        {
            min = Vector3.Min(min, position);
            max = Vector3.Max(max, position);
        }
        Bounds = Bounds.FromMinMax(min, max);
    }

    internal int Version { get; private set; }

    /// <summary>Computes smooth normals from the triangles.</summary>
    public void MakeNormals()
    {
        var normals = new Vector3[Positions.Length];
        foreach (var part in Parts)
            for (int i = 0; i + 2 < part.Length; i += 3)
            {
                var (a, b, c) = (part[i], part[i + 1], part[i + 2]);
                var normal = Vector3.Cross(Positions[b] - Positions[a], Positions[c] - Positions[a]);
                normals[a] += normal;
                normals[b] += normal;
                normals[c] += normal;
            }
        for (int i = 0; i < normals.Length; i++)
            normals[i] = normals[i].LengthSquared() > 0 ? Vector3.Normalize(normals[i]) : Vector3.UnitY;
        Normals = normals;
    }

    /// <summary>A square of 1 by 1 m that faces -z, seen upright by someone looking along +z.</summary>
    public static Mesh Quad() => MeshShapes.Flat("Quad", new(1, 0, 0), new(0, 1, 0), -Vector3.UnitZ);

    public static Mesh Box(Vector3 size) => MeshShapes.Box(size);

    public static Mesh Sphere(float radius, int segments = 24) => MeshShapes.Sphere(radius, segments);

    /// <summary>Lies on the ground, facing up.</summary>
    public static Mesh Plane(float width, float depth) => MeshShapes.Flat("Plane", new(width, 0, 0), new(0, 0, depth), Vector3.UnitY);

    /// <summary>The triangles for drawing; uploads them when they have changed.</summary>
    internal GpuMesh OnGpu(Gpu gpu)
    {
        if (onGpu is not null && onGpu.Gpu == gpu && uploaded == Version) return onGpu;
        if (onGpu is null || onGpu.Gpu != gpu)
        {
            onGpu?.Dispose();
            onGpu = new GpuMesh(gpu, Joints.Length > 0);
        }
        MeshUpload.Fill(onGpu, this, changesOften: uploaded >= 0);
        uploaded = Version;
        return onGpu;
    }

    /// <summary>Lets another thread bring the triangles to the GPU, so that the first picture of them isn't late.</summary>
    internal async Task Upload(UploadThread thread)
    {
        int version = Version;
        if (IsDestroyed || onGpu is not null) return;
        var buffers = await thread.Run(gl => MeshBuffers.Of(gl, MeshUpload.Weave(this)));
        if (Drawing.Gpu is not { } gpu) return;
        var arrived = new GpuMesh(gpu, buffers);
        if (IsDestroyed || onGpu is not null || version != Version)
        {
            arrived.Dispose();
            return;
        }
        (onGpu, uploaded) = (arrived, version);
    }

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        onGpu?.Dispose();
        onGpu = null;
    }
}
