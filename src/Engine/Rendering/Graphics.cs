using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Drawing without renderers.</summary>
public static class Graphics
{
    /// <summary>Copies, scaled, through a material's shader if given; the previous target is restored.</summary>
    public static void Blit(Texture from, RenderTexture? to, Material? through = null) => throw new NotImplementedException();

    /// <summary>Draws the mesh once per matrix in this frame.</summary>
    public static void DrawInstanced(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer = 0) => throw new NotImplementedException();

    /// <summary>Named full-screen passes count as compute support.</summary>
    public static bool HasPass(string name) => throw new NotImplementedException();
}

/// <summary>Colour and glow of one camera's picture.</summary>
public sealed record PostProfile
{
    public float Exposure { get; init; }
    public Colour Filter { get; init; } = Colour.White;

    /// <summary>-100 to 100.</summary>
    public float Contrast { get; init; }
    public float Saturation { get; init; }
    public float Bloom { get; init; }
    public float BloomThreshold { get; init; } = 0.9f;
}

/// <summary>A line around what its node draws.</summary>
public sealed class Outline : Component
{
    public float Width { get; set; } = 4;
    public Colour Colour { get; set; } = Colour.White;
}

/// <summary>Pictures of single nodes.</summary>
public static class Preview
{
    /// <summary>Draws the node itself, fitted, from a direction, on transparent white; inactive nodes too.</summary>
    public static Texture Render(Node node, Vector3 direction, int size, bool readable = false) => throw new NotImplementedException();
}
