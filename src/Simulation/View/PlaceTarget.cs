using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>What the place is drawn into: colours, and the distance of each pixel in metres.</summary>
internal sealed unsafe class PlaceTarget : IDisposable
{
    private const uint Samples = 4;

    private readonly Gpu gpu;
    private readonly GL gl;
    private readonly uint plain, depth;
    private readonly uint smooth, smoothColour, smoothMetres, smoothDepth;

    public PlaceTarget(Gpu gpu, int width, int height, bool isSmooth)
    {
        (this.gpu, gl, Width, Height, IsSmooth) = (gpu, gpu.Gl, width, height, isSmooth);
        Colour = new GpuTexture(gpu, width, height);
        Metres = new GpuTexture(gpu, width, height, PixelLayout.RFloat);
        Metres.Sample(smooth: false, repeat: false);
        plain = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, plain);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Colour.Handle, 0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment1, TextureTarget.Texture2D, Metres.Handle, 0);
        depth = Buffer(InternalFormat.DepthComponent24, FramebufferAttachment.DepthAttachment, 0);
        if (isSmooth)
        {
            smooth = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, smooth);
            smoothColour = Buffer(InternalFormat.Rgba8, FramebufferAttachment.ColorAttachment0, Samples);
            smoothMetres = Buffer(InternalFormat.R32f, FramebufferAttachment.ColorAttachment1, Samples);
            smoothDepth = Buffer(InternalFormat.DepthComponent24, FramebufferAttachment.DepthAttachment, Samples);
        }
        var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete) throw new InvalidOperationException($"The place can't be drawn at {width}x{height} pixels: {status}.");
    }

    public int Width { get; }
    public int Height { get; }
    public bool IsSmooth { get; }
    public GpuTexture Colour { get; }
    public GpuTexture Metres { get; }

    /// <param name="withMetres">Distances cost time, so they are only drawn when somebody needs them.</param>
    public void Bind(bool withMetres)
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, smooth != 0 ? smooth : plain);
        ReadOnlySpan<GLEnum> buffers = [GLEnum.ColorAttachment0, GLEnum.ColorAttachment1];
        fixed (GLEnum* first = buffers) gl.DrawBuffers(withMetres ? 2u : 1u, first);
        gl.Viewport(0, 0, (uint)Width, (uint)Height);
    }

    /// <summary>Brings the drawn picture into the textures.</summary>
    public void Finish(bool withMetres)
    {
        if (smooth == 0) return;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, smooth);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, plain);
        for (var i = 0; i < (withMetres ? 2 : 1); i++)
        {
            gl.ReadBuffer(ReadBufferMode.ColorAttachment0 + i);
            gl.DrawBuffer(DrawBufferMode.ColorAttachment0 + i);
            gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        }
    }

    public void Dispose()
    {
        Colour.Dispose();
        Metres.Dispose();
        foreach (var buffer in new[] { depth, smoothColour, smoothMetres, smoothDepth }) gpu.Retire(GpuResource.Renderbuffer, buffer);
        gpu.Retire(GpuResource.Framebuffer, plain);
        gpu.Retire(GpuResource.Framebuffer, smooth);
    }

    private uint Buffer(InternalFormat format, FramebufferAttachment attachment, uint samples)
    {
        var buffer = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, (uint)Width, (uint)Height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, attachment, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }
}
