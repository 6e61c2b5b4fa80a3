using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A texture that cameras and passes draw into; always with depth and stencil.</summary>
public sealed class RenderTexture : Texture
{
    private GpuTarget? target;

    /// <param name="samples">4 smooths the edges of what is drawn.</param>
    public RenderTexture(int width, int height, int samples = 1, bool mipmaps = false) : base(width, height, mipmaps: mipmaps)
    {
        Samples = samples;
        IsReadable = false;
    }

    public int Samples { get; }

    /// <summary>Off for what only takes finished pictures.</summary>
    public bool HasDepth { get; init; } = true;

    /// <summary>Keeps the distances too, so that others can be hidden behind what is drawn here. Set it before the first picture.</summary>
    public bool KeepsDepth { get; init; }

    /// <summary>Sum of the camera picture that was drawn last.</summary>
    internal long Holds { get; set; }

    /// <summary>Something else than the frame's own cameras drew here.</summary>
    internal void Overwritten()
    {
        Holds = 0;
        MarkChanged();
    }

    private protected override byte[] Pixels => [];

    /// <summary>A pooled one; give it back with <see cref="Release"/>.</summary>
    public static RenderTexture Rent(int width, int height) => RenderTexturePool.Rent(width, height);

    public void Release() => RenderTexturePool.Return(this);

    /// <summary>Copies a rectangle back, waiting for the GPU. Without one it is transparent.</summary>
    public Texture Read(Rectangle? part = null)
    {
        var (x, y, width, height) = Inside(part);
        var copy = new Texture(width, height);
        if (IsDestroyed || Drawing.Gpu is not { } gpu) return copy;
        Drawing.FinishTargets();
        OnGpuTarget(gpu).Read(x, y, width, height, copy.Bytes);
        copy.Apply();
        return copy;
    }

    /// <summary>Copies a rectangle back in a later frame; none when it failed.</summary>
    public Task<Texture?> ReadLater(Rectangle? part = null)
    {
        var (x, y, width, height) = Inside(part);
        if (IsDestroyed) return Task.FromResult<Texture?>(null);
        if (Drawing.Gpu is not { } gpu) return ReadBacks.Nothing(width, height);
        Drawing.FinishTargets();
        return ReadBacks.Begin(gpu, OnGpuTarget(gpu), x, y, width, height);
    }

    internal GpuTarget OnGpuTarget(Gpu gpu)
    {
        if (target is null || target.Colour.Gpu != gpu)
            target = new GpuTarget(gpu, Width, Height, Samples > 1, KeepsDepth, HasMipmaps, hasDepth: HasDepth);
        return target;
    }

    internal override GpuTexture OnGpu(Gpu gpu) => IsDestroyed ? gpu.Clear : OnGpuTarget(gpu).Colour;

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        target?.Dispose();
        target = null;
    }

    private protected override DecodedImage ToImage()
    {
        var copy = Read();
        var image = new DecodedImage(Width, Height, copy.Bytes);
        copy.DestroyNow();
        return image;
    }

    private (int X, int Y, int Width, int Height) Inside(Rectangle? part)
    {
        var wanted = part ?? new(0, 0, Width, Height);
        int x = Math.Clamp((int)wanted.X, 0, Width - 1), y = Math.Clamp((int)wanted.Y, 0, Height - 1);
        return (x, y, Math.Clamp((int)wanted.Width, 1, Width - x), Math.Clamp((int)wanted.Height, 1, Height - y));
    }
}
