using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Drawing without renderers.</summary>
public static class Graphics
{
    /// <summary>Pixels drawn for each pixel of the device's screen, which the window may show smaller.</summary>
    public static float Sharpness => Drawing.Sharpness;

    /// <summary>Copies, scaled, through a material's shader if given; the previous target is restored.</summary>
    public static void Blit(Texture from, RenderTexture? to, Material? through = null)
    {
        if (to is { IsDestroyed: true } || Drawing.Painters is not { } painters) return;
        painters.Blit(from, to, through);
    }

    /// <summary>Lays a picture over a part of another, given in pixels from its bottom left.</summary>
    public static void Stamp(Texture picture, RenderTexture onto, Rectangle place)
    {
        if (!onto.IsDestroyed) Drawing.Painters?.Stamp(picture, onto, place);
    }

    /// <summary>Draws the mesh once per matrix in this frame.</summary>
    public static void DrawInstanced(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer = 0) =>
        Crowds.Add(mesh, material, places, layer);

    /// <summary>Textures, buffers and targets that live on the GPU; 0 when headless. Slow, for measuring only.</summary>
    public static int CountObjects() => Drawing.Gpu?.CountObjects() ?? 0;
}

/// <summary>Colour and glow of one camera's picture.</summary>
public sealed record PostProfile
{
    /// <summary>In stops; 1 is twice as bright.</summary>
    public float Exposure { get; init; }
    public Colour Filter { get; init; } = Colour.White;

    /// <summary>-100 to 100.</summary>
    public float Contrast { get; init; }
    public float Saturation { get; init; }
    public float Bloom { get; init; }
    public float BloomThreshold { get; init; } = 0.9f;
}
