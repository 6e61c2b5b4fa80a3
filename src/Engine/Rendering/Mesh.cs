using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Triangles for renderers and colliders; front faces run clockwise. Each part uses one material slot.</summary>
public sealed class Mesh : EngineObject
{
    public string Name { get; set; } = "";
    public Vector3[] Positions { get; set; } = [];
    public Vector3[] Normals { get; set; } = [];
    public Vector2[] Uvs { get; set; } = [];
    public Colour[] Colours { get; set; } = [];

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
    public static Mesh Quad() => throw new NotImplementedException();

    public static Mesh Box(Vector3 size) => throw new NotImplementedException();

    public static Mesh Sphere(float radius, int segments = 24) => throw new NotImplementedException();

    /// <summary>Lies on the ground, facing up.</summary>
    public static Mesh Plane(float width, float depth) => throw new NotImplementedException();
}
