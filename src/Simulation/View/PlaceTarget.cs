/*
 * Provides the textures, renderbuffers and framebuffers that the place is drawn into. PlaceBuffers
 * makes only textures and renderbuffers, which contexts can share, so another thread's context may
 * create them. PlaceTarget takes them over and adds framebuffers, which contexts don't share, so
 * it has to be constructed with the context that draws. For each picture, call Bind, draw, then
 * call Finish with the same withMetres. With smoothing, drawing goes into multisampled
 * renderbuffers and Finish resolves them into the textures; without it, drawing reaches the
 * textures directly.
 */
using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>The memory of a target. It takes longer to find than a frame may, so another thread can do it.</summary>
internal sealed unsafe record PlaceBuffers(
    int Width, int Height, bool IsSmooth, uint Colour, uint Metres, uint Depth, uint SmoothColour, uint SmoothMetres, uint SmoothDepth)
{
    /// <summary>
    /// A framebuffer is complete only if its attachments agree in their samples, so colour, metres
    /// and depth share this number.
    /// </summary>
    private const uint Samples = 4;

    /// <summary>Made with the calling thread's context.</summary>
    public static PlaceBuffers Of(GL gl, int width, int height, bool isSmooth)
    {
        return new(
            width, height, isSmooth, Texture(PixelLayout.Rgba8), Texture(PixelLayout.RFloat), Buffer(InternalFormat.DepthComponent24, 0),
            isSmooth ? Buffer(InternalFormat.Rgba8, Samples) : 0, isSmooth ? Buffer(InternalFormat.R32f, Samples) : 0,
            isSmooth ? Buffer(InternalFormat.DepthComponent24, Samples) : 0);

        uint Texture(PixelLayout layout)
        {
            var texture = gl.GenTexture();
            var (kept, format, type) = layout.Formats();
            gl.BindTexture(TextureTarget.Texture2D, texture);
            // Where the processor draws, all pictures that end up in the window have its order.
            if (layout == PixelLayout.Rgba8) format = PixelFormat.Bgra;
            // Null reserves the memory without filling it, so the content is undefined until
            // something is drawn.
            gl.TexImage2D(TextureTarget.Texture2D, 0, kept, (uint)width, (uint)height, 0, format, type, null);
            return texture;
        }

        uint Buffer(InternalFormat format, uint samples)
        {
            var buffer = gl.GenRenderbuffer();
            gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
            // With 0 samples this is ordinary storage, as the plain depth buffer needs it beside
            // textures that aren't multisampled.
            gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples, format, (uint)width, (uint)height);
            return buffer;
        }
    }

    /// <summary>Only for what no target has taken over.</summary>
    public void Delete(GL gl)
    {
        foreach (var texture in new[] { Colour, Metres }) gl.DeleteTexture(texture);
        // Without smoothing the last three are 0, which OpenGL ignores when deleting.
        foreach (var buffer in new[] { Depth, SmoothColour, SmoothMetres, SmoothDepth }) gl.DeleteRenderbuffer(buffer);
    }
}

/// <summary>What the place is drawn into: colours, and the distance of each pixel in metres.</summary>
internal sealed unsafe class PlaceTarget : IDisposable
{
    private readonly Gpu gpu;
    private readonly GL gl;
    private readonly PlaceBuffers buffers;
    /// <summary>
    /// smooth stays 0 without smoothing, and Bind and Finish choose their way by that.
    /// </summary>
    private readonly uint plain, smooth;

    public PlaceTarget(Gpu gpu, int width, int height, bool isSmooth) : this(gpu, PlaceBuffers.Of(gpu.Gl, width, height, isSmooth)) { }

    /// <summary>
    /// Takes over the buffers: from here on Dispose gives them back, not PlaceBuffers.Delete. The
    /// constructor leaves its own framebuffer bound, which is why PlaceCamera.Fit puts gpu.Target
    /// back afterwards.
    /// </summary>
    public PlaceTarget(Gpu gpu, PlaceBuffers buffers)
    {
        (this.gpu, gl, this.buffers) = (gpu, gpu.Gl, buffers);
        gpu.Forget();
        Colour = new GpuTexture(gpu, buffers.Colour, Width, Height, PixelLayout.Rgba8, mipmaps: false);
        Metres = new GpuTexture(gpu, buffers.Metres, Width, Height, PixelLayout.RFloat, mipmaps: false);
        // Blending neighbours at an outline would give a distance at which nothing stands: 2 and
        // 100 metres would become 51.
        Metres.Sample(smooth: false, repeat: false);
        plain = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, plain);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Colour.Handle, 0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment1, TextureTarget.Texture2D, Metres.Handle, 0);
        Attach(FramebufferAttachment.DepthAttachment, buffers.Depth);
        if (IsSmooth)
        {
            smooth = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, smooth);
            Attach(FramebufferAttachment.ColorAttachment0, buffers.SmoothColour);
            Attach(FramebufferAttachment.ColorAttachment1, buffers.SmoothMetres);
            Attach(FramebufferAttachment.DepthAttachment, buffers.SmoothDepth);
        }
        // Tests the framebuffer that was bound last: the smooth one if there is one, otherwise the
        // plain one.
        var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete) throw new InvalidOperationException($"The place can't be drawn at {Width}x{Height} pixels: {status}.");
    }

    public int Width => buffers.Width;
    public int Height => buffers.Height;
    public bool IsSmooth => buffers.IsSmooth;
    public GpuTexture Colour { get; }
    public GpuTexture Metres { get; }

    /// <param name="withMetres">Distances cost time, so they are only drawn when somebody needs them.</param>
    public void Bind(bool withMetres)
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, smooth != 0 ? smooth : plain);
        ReadOnlySpan<GLEnum> buffers = [GLEnum.ColorAttachment0, GLEnum.ColorAttachment1];
        // With a count of 1 only the colour is written, and what the shader puts out for the
        // second attachment is dropped. Metres then keeps what an earlier picture left in it.
        fixed (GLEnum* first = buffers) gl.DrawBuffers(withMetres ? 2u : 1u, first);
        gl.Viewport(0, 0, (uint)Width, (uint)Height);
    }

    /// <summary>Brings the drawn picture into the textures.</summary>
    public void Finish(bool withMetres)
    {
        if (smooth == 0) return;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, smooth);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, plain);
        // A blit reads from a single attachment, so colour and metres each need their own. Source
        // and destination must be equally large, since a multisampled picture can't be scaled
        // while it is resolved.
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
        // These go to the Gpu to be retired instead of being deleted here. The two textures have
        // gone with their GpuTexture already.
        foreach (var buffer in new[] { buffers.Depth, buffers.SmoothColour, buffers.SmoothMetres, buffers.SmoothDepth }) gpu.Retire(GpuResource.Renderbuffer, buffer);
        gpu.Retire(GpuResource.Framebuffer, plain);
        gpu.Retire(GpuResource.Framebuffer, smooth);
    }

    /// <summary>
    /// Works on the framebuffer bound at the moment, so bind the right one first.
    /// </summary>
    private void Attach(FramebufferAttachment at, uint buffer) =>
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, at, RenderbufferTarget.Renderbuffer, buffer);
}
