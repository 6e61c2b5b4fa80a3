using System.Numerics;

namespace Lumavo.Engine;

/// <summary>What was read from a model file, in the engine's axes and ready to become nodes.</summary>
internal sealed class GltfModel
{
    public required string Name { get; init; }

    /// <summary>Parents come before their children.</summary>
    public List<GltfNode> Nodes { get; } = [];

    public List<GltfSurface> Surfaces { get; } = [];

    /// <summary>Encoded pictures.</summary>
    public List<byte[]> Images { get; } = [];

    public List<AnimationClip> Clips { get; } = [];

    /// <summary>Around everything, before scaling.</summary>
    public Bounds? Bounds { get; set; }
}

/// <summary>One node; <c>Parent</c> is -1 directly below the model's root.</summary>
internal sealed record GltfNode(string Name, int Parent, Vector3 Position, Quaternion Rotation, Vector3 Scale)
{
    public Mesh? Mesh { get; init; }

    /// <summary>Numbers of surfaces, one per part of the mesh; -1 = none given.</summary>
    public int[] Surfaces { get; init; } = [];

    /// <summary>Numbers of nodes that bend the mesh.</summary>
    public int[] Bones { get; init; } = [];

    public Matrix4x4[] BindPoses { get; init; } = [];
}

internal enum SurfaceBlend { Opaque, Cutout, Transparent }

/// <summary>A material as the file describes it. Pictures are numbers into the model's list, -1 = none.</summary>
internal sealed record GltfSurface(string Name)
{
    public bool IsUnlit { get; init; }
    public bool IsDoubleSided { get; init; }
    public SurfaceBlend Blend { get; init; }
    public float Cutoff { get; init; } = 0.5f;
    public Colour Colour { get; init; } = Colour.White;
    public float Metallic { get; init; } = 1;
    public float Roughness { get; init; } = 1;
    public Colour Glow { get; init; } = Colour.Black;
    public float NormalScale { get; init; } = 1;
    public float OcclusionStrength { get; init; } = 1;
    public int ColourImage { get; init; } = -1;
    public int MetalRoughImage { get; init; } = -1;
    public int NormalImage { get; init; } = -1;
    public int OcclusionImage { get; init; } = -1;
    public int GlowImage { get; init; } = -1;
}
