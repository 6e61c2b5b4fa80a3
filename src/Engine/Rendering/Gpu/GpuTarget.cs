/*
 * Gives drawing a place to land in a texture, directly or by way of a second framebuffer with
 * several samples a pixel. Bind picks the sampled framebuffer where there is one, and Finish then
 * averages its samples into the Colour texture and renews the smaller sizes. Reading goes to the
 * plain framebuffer, so a smoothed target must be finished before its pixels are read. Methods
 * that bind framebuffers for a moment put the former gpu.Target back.
 */
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>A texture to draw into, with depth and stencil, smoothed by 4 samples a pixel if wanted.</summary>
internal sealed unsafe class GpuTarget : IDisposable
{
    private readonly Gpu gpu;
    private readonly uint framebuffer, depth;
    /// <summary>
    /// All three are 0 without smoothing, and the methods below tell by sampledFramebuffer which
    /// kind they have.
    /// </summary>
    private readonly uint sampledFramebuffer, sampledColour, sampledDepth;
    private readonly bool mipmaps;

    /// <summary>
    /// hasDepth counts just where smooth and readableDepth are both off, as either of them brings
    /// depth with it.
    /// </summary>
    public GpuTarget(Gpu gpu, int width, int height, bool smooth = false, bool readableDepth = false, bool mipmaps = false,
        PixelLayout layout = PixelLayout.Rgba8, bool hasDepth = true)
    {
        this.gpu = gpu;
        this.mipmaps = mipmaps;
        Width = width;
        Height = height;
        var gl = gpu.Gl;
        var before = gpu.Target;
        Colour = new GpuTexture(gpu, width, height, layout, mipmaps) { IsPremultiplied = true };
        if (mipmaps) Colour.MakeMipmaps();

        framebuffer = gl.GenFramebuffer();
        gpu.BindFramebuffer(framebuffer);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Colour.Handle, 0);
        if (readableDepth)
        {
            Depth = new GpuTexture(gpu, width, height, PixelLayout.DepthStencil);
            // Takes single depths as they are, since a blend of two neighbours would be a depth
            // where nothing stands.
            Depth.Sample(smooth: false, repeat: false);
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, TextureTarget.Texture2D, Depth.Handle, 0);
        }
        else if (hasDepth && !smooth) depth = AttachBuffer(InternalFormat.Depth24Stencil8, FramebufferAttachment.DepthStencilAttachment, 0);
        // Looks at the framebuffer bound now, so it must run before the next one is bound.
        Check();

        if (smooth)
        {
            sampledFramebuffer = gl.GenFramebuffer();
            gpu.BindFramebuffer(sampledFramebuffer);
            // Colour and depth need the same number of samples, or the framebuffer isn't complete.
            sampledColour = AttachBuffer(layout.Formats().Internal, FramebufferAttachment.ColorAttachment0, 4);
            sampledDepth = AttachBuffer(InternalFormat.Depth24Stencil8, FramebufferAttachment.DepthStencilAttachment, 4);
            Check();
        }
        gpu.Target = before;
    }

    public GpuTexture Colour { get; }

    /// <summary>The depth as a texture, where it was asked for.</summary>
    public GpuTexture? Depth { get; }

    public int Width { get; }
    public int Height { get; }

    public void Bind()
    {
        gpu.BindFramebuffer(sampledFramebuffer != 0 ? sampledFramebuffer : framebuffer);
        gpu.Viewport(0, 0, Width, Height);
    }

    /// <summary>The other one may be drawn into instead before long.</summary>
    public void PrepareOther(GpuTarget other) => gpu.Understudy(sampledFramebuffer, other.framebuffer);

    public void BindForReading()
    {
        // Binds the reading side alone and goes past gpu.BindFramebuffer, so gpu is told to forget
        // what it knew.
        gpu.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, framebuffer);
        gpu.ForgetFramebuffer();
    }

    /// <summary>Brings what was drawn into the texture. Call it when drawing is done.</summary>
    public void Finish()
    {
        // Without smoothing the drawing is in the texture already. The smaller sizes come last,
        // because they are made from the finished picture.
        if (sampledFramebuffer != 0) FinishInto(this);
        if (mipmaps) Colour.MakeMipmaps();
    }

    /// <summary>Brings what was drawn into the texture of another target of the same size.</summary>
    public void FinishInto(GpuTarget other)
    {
        var before = gpu.Target;
        // A scissor would cut the copy too.
        gpu.NoScissor();
        gpu.Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, sampledFramebuffer != 0 ? sampledFramebuffer : framebuffer);
        gpu.Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, other.framebuffer);
        // Depth goes along only where the other target can be read for it. Both sides then hold
        // Depth24Stencil8, as copying depth needs equal formats. Depth also allows no filter but
        // the nearest. The other target's smaller sizes aren't renewed here.
        var mask = ClearBufferMask.ColorBufferBit | (other.Depth is null ? 0 : ClearBufferMask.DepthBufferBit);
        gpu.Gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, mask, BlitFramebufferFilter.Nearest);
        gpu.ForgetFramebuffer();
        gpu.Target = before;
    }

    /// <summary>Reads a rectangle at once, bottom row first.</summary>
    public void Read(int x, int y, int width, int height, Span<byte> rgba)
    {
        // The span must hold four bytes a pixel, so 10 by 10 pixels need 400. The call waits until
        // the card has drawn them.
        var before = gpu.Target;
        gpu.BindFramebuffer(framebuffer);
        fixed (byte* start = rgba)
            gpu.Gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, start);
        gpu.Target = before;
    }

    /// <summary>Reads a rectangle into the bound pixel buffer.</summary>
    public void ReadIntoBuffer(int x, int y, int width, int height)
    {
        var before = gpu.Target;
        gpu.BindFramebuffer(framebuffer);
        // With a pixel buffer bound, the pointer is an offset into it, so null means its start.
        // The caller must have bound a buffer with four bytes a pixel.
        gpu.Gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        gpu.Target = before;
    }

    public void Dispose()
    {
        Colour.Dispose();
        Depth?.Dispose();
        gpu.Retire(GpuResource.Framebuffer, framebuffer);
        gpu.Retire(GpuResource.Framebuffer, sampledFramebuffer);
        gpu.Retire(GpuResource.Renderbuffer, depth);
        gpu.Retire(GpuResource.Renderbuffer, sampledColour);
        gpu.Retire(GpuResource.Renderbuffer, sampledDepth);
    }

    private uint AttachBuffer(InternalFormat format, FramebufferAttachment attachment, uint samples)
    {
        // Works on the framebuffer bound at the time. With 0 samples this is ordinary storage.
        var buffer = gpu.Gl.GenRenderbuffer();
        gpu.Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        gpu.Gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, (uint)Width, (uint)Height);
        gpu.Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }

    private void Check()
    {
        var status = gpu.Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete)
            throw new InvalidOperationException($"A target of {Width}x{Height} pixels can't be drawn into: {status}.");
    }
}
