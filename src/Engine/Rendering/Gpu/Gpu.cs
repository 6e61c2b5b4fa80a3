/*
 * Wraps the OpenGL context and shadows its bindings and draw settings in fields, so that a call
 * equal to the last one never reaches the driver. Passes bind through it, hand a whole DrawState
 * to Apply, then draw. The shadow holds only while changes go through here; after foreign OpenGL
 * calls, Forget must follow. Resources are let go in two steps: Retire queues a handle from any
 * thread, FreeRetired deletes it on the thread that owns the context.
 */
using System.Collections.Concurrent;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>The OpenGL context. It remembers what it was last told, so that nothing is set twice.</summary>
internal sealed class Gpu : IDisposable
{
    /// <summary>
    /// The last unit, 15, is kept for edits, so uploads leave the textures on units 0 to 14 alone.
    /// </summary>
    private const int TextureUnits = 16, EditUnit = TextureUnits - 1;

    private readonly uint[] boundTextures = new uint[TextureUnits];
    private readonly ConcurrentQueue<(GpuResource Kind, uint Handle)> retired = new();
    /// <summary>
    /// Core OpenGL wants a vertex array bound even for draws that read no attributes.
    /// </summary>
    private readonly uint emptyArray;
    /// <summary>
    /// Matches no unit, so the first BindTexture always selects one.
    /// </summary>
    private int activeUnit = -1;
    private uint program, vertexArray, framebuffer;
    private (int X, int Y, int Width, int Height) viewport, scissor;
    private bool scissoring;
    private DrawState state;
    /// <summary>
    /// While false, Apply compares nothing and sends every setting.
    /// </summary>
    private bool stateKnown;
    private readonly HashSet<(uint Program, DrawState State)> understudied = [];
    private (uint Framebuffer, uint Other) understudies;
    /// <summary>
    /// Set when the program or state changes, cleared by the next indexed draw; repeated draws with
    /// the same look thus skip the set lookup.
    /// </summary>
    private bool isNewLook;

    public Gpu(GL gl)
    {
        Gl = gl;
        RendererName = gl.GetStringS(StringName.Renderer);
        // These are software renderers, found anywhere in the name and in any case.
        IsSoftware = RendererName.Contains("llvmpipe", StringComparison.OrdinalIgnoreCase)
            || RendererName.Contains("softpipe", StringComparison.OrdinalIgnoreCase)
            || RendererName.Contains("swrast", StringComparison.OrdinalIgnoreCase);
        MaxTextureSize = gl.GetInteger(GetPName.MaxTextureSize);
        // A processor would unpack every sample anew.
        CanCompress = !IsSoftware && gl.IsExtensionPresent("GL_EXT_texture_compression_s3tc");
        // OpenGL takes counter-clockwise as front by default; ApplyCull's choice of side rests on
        // this.
        gl.FrontFace(FrontFaceDirection.CW);
        // Rows lie without gaps. With the default of 4, a row of 5 one-byte pixels would be taken
        // to fill 8 bytes.
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gl.Enable(EnableCap.ProgramPointSize);
        emptyArray = gl.GenVertexArray();
        White = GpuTexture.Solid(this, 0xFFFFFFFF);
        Clear = GpuTexture.Solid(this, 0);
        FlatNormal = GpuTexture.Solid(this, 0xFFFF8080);
    }

    public GL Gl { get; }
    public string RendererName { get; }

    /// <summary>Whether pictures are made by the processor; then every pixel counts.</summary>
    public bool IsSoftware { get; }

    public bool CanCompress { get; }

    public int MaxTextureSize { get; }
    public GpuTexture White { get; }
    public GpuTexture Clear { get; }
    public GpuTexture FlatNormal { get; }

    /// <summary>Asks the driver what lives there, so that nothing can be forgotten. Slow.</summary>
    public int CountObjects()
    {
        const uint mostNames = 20_000;
        int count = 0;
        for (uint name = 1; name < mostNames; name++)
        {
            // Each kind has names of its own, so one number may count several times: texture 1 and
            // buffer 1 make 2.
            if (Gl.IsTexture(name)) count++;
            if (Gl.IsBuffer(name)) count++;
            if (Gl.IsVertexArray(name)) count++;
            if (Gl.IsFramebuffer(name)) count++;
            if (Gl.IsRenderbuffer(name)) count++;
        }
        return count;
    }

    /// <summary>Frees what was let go of since the last call, on whichever thread.</summary>
    public void FreeRetired()
    {
        while (retired.TryDequeue(out var resource)) Delete(resource.Kind, resource.Handle);
    }

    /// <summary>Frees a resource when the next frame is drawn, or would be. May be called from any thread.</summary>
    public void Retire(GpuResource kind, uint handle)
    {
        // Zero is OpenGL's "nothing", so callers may retire what they never made.
        if (handle != 0) retired.Enqueue((kind, handle));
    }

    public void Use(uint handle)
    {
        if (program == handle) return;
        program = handle;
        isNewLook = true;
        Gl.UseProgram(handle);
    }

    public void BindArray(uint handle)
    {
        if (vertexArray == handle) return;
        vertexArray = handle;
        Gl.BindVertexArray(handle);
    }

    public void BindTexture(int unit, uint handle)
    {
        // For drawing it is enough that the unit holds the texture. Edits act on the active unit,
        // so the edit unit must be active as well: with unit 3 active, an edit of a texture
        // already on 15 still goes on to switch.
        if (boundTextures[unit] == handle && (activeUnit == unit || unit != EditUnit)) return;
        if (activeUnit != unit)
        {
            activeUnit = unit;
            Gl.ActiveTexture(TextureUnit.Texture0 + unit);
        }
        boundTextures[unit] = handle;
        Gl.BindTexture(TextureTarget.Texture2D, handle);
    }

    /// <summary>Binds a texture for uploading or settings, away from those that a draw is about to read.</summary>
    public void Edit(GpuTexture texture) => BindTexture(EditUnit, texture.Handle);

    public void BindFramebuffer(uint handle)
    {
        if (framebuffer == handle) return;
        framebuffer = handle;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, handle);
    }

    /// <summary>Call it after binding a frame buffer for reading or drawing alone.</summary>
    public void ForgetFramebuffer() => framebuffer = uint.MaxValue;

    /// <summary>The frame buffer drawn into, so that a pass can put it back.</summary>
    public (uint Framebuffer, int X, int Y, int Width, int Height) Target
    {
        get => (framebuffer, viewport.X, viewport.Y, viewport.Width, viewport.Height);
        set
        {
            // The viewport belongs to the context, not to the frame buffer, so both have to be put
            // back.
            BindFramebuffer(value.Framebuffer);
            Viewport(value.X, value.Y, value.Width, value.Height);
        }
    }

    public void Viewport(int x, int y, int width, int height)
    {
        if (viewport == (x, y, width, height)) return;
        viewport = (x, y, width, height);
        Gl.Viewport(x, y, (uint)width, (uint)height);
    }

    /// <summary>Draws only inside this rectangle (origin bottom-left) until <see cref="NoScissor"/>.</summary>
    public void Scissor(int x, int y, int width, int height)
    {
        if (!scissoring) Gl.Enable(EnableCap.ScissorTest);
        scissoring = true;
        // NoScissor leaves the rectangle in place, so coming back to the same one only needs the
        // test switched on.
        if (scissor == (x, y, width, height)) return;
        scissor = (x, y, width, height);
        // A negative size would become huge as a uint; as 0 it lets nothing through.
        Gl.Scissor(x, y, (uint)Math.Max(width, 0), (uint)Math.Max(height, 0));
    }

    public void NoScissor()
    {
        if (!scissoring) return;
        scissoring = false;
        Gl.Disable(EnableCap.ScissorTest);
    }

    public void ClearTarget(float r, float g, float b, float a, bool colour = true, bool depth = true)
    {
        // A clear obeys the scissor and the write masks, so both are opened first. They stay open
        // afterwards; the next Apply sets the masks it needs.
        NoScissor();
        Apply(state with { ColourWrite = true, DepthWrite = true });
        var mask = (ClearBufferMask)0;
        if (colour)
        {
            Gl.ClearColor(r, g, b, a);
            mask |= ClearBufferMask.ColorBufferBit;
        }
        if (depth) mask |= ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit;
        Gl.Clear(mask);
    }

    public void Apply(in DrawState next)
    {
        if (stateKnown && state == next) return;
        if (!stateKnown || state.Blend != next.Blend) ApplyBlend(next.Blend);
        if (!stateKnown || state.Cull != next.Cull) ApplyCull(next.Cull);
        if (!stateKnown || state.Depth != next.Depth)
        {
            // OpenGL writes no depth while the test is off. So it goes off only if nothing is
            // compared or written, as in DrawState.Flat; Always with writing keeps it on.
            if (next.Depth == Comparison.Always && !next.DepthWrite) Gl.Disable(EnableCap.DepthTest);
            else Gl.Enable(EnableCap.DepthTest);
            Gl.DepthFunc((DepthFunction)Function(next.Depth));
        }
        else if (state.DepthWrite != next.DepthWrite && next.Depth == Comparison.Always)
        {
            // The comparison stayed at Always and only writing changed, which alone decides here
            // whether the test is on.
            if (next.DepthWrite) Gl.Enable(EnableCap.DepthTest);
            else Gl.Disable(EnableCap.DepthTest);
        }
        if (!stateKnown || state.DepthWrite != next.DepthWrite) Gl.DepthMask(next.DepthWrite);
        if (!stateKnown || state.ColourWrite != next.ColourWrite)
            Gl.ColorMask(next.ColourWrite, next.ColourWrite, next.ColourWrite, next.ColourWrite);
        if (!stateKnown || state.DepthOffset != next.DepthOffset) ApplyOffset(next.DepthOffset);
        // With both ends at 1, each fragment lands at depth 1.
        if (!stateKnown || state.IsAtTheEnd != next.IsAtTheEnd) Gl.DepthRange(next.IsAtTheEnd ? 1.0 : 0.0, 1.0);
        if (!stateKnown || state.Stencil != next.Stencil) ApplyStencil(next.Stencil);
        // Only now, since the comparisons above need the old state.
        state = next;
        stateKnown = isNewLook = true;
    }

    /// <summary>Others have called OpenGL themselves: nothing is known any more, and the settings that all rely on are put back.</summary>
    public void Forget()
    {
        // No real handle has this value, so the next bind goes through. Zero would wrongly claim
        // that nothing is bound.
        Array.Fill(boundTextures, uint.MaxValue);
        (activeUnit, program, vertexArray, framebuffer) = (-1, uint.MaxValue, uint.MaxValue, uint.MaxValue);
        viewport = scissor = (-1, -1, -1, -1);
        stateKnown = false;
        // Pretends the test is on, or NoScissor would return without telling OpenGL.
        scissoring = true;
        NoScissor();
        Gl.FrontFace(FrontFaceDirection.CW);
        Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        Gl.PixelStore(PixelStoreParameter.UnpackRowLength, 0);
    }

    /// <summary>What the window's hidden page holds, bottom row first. Call it before swapping.</summary>
    public unsafe void ReadWindow(int width, int height, Span<byte> rgba)
    {
        // Frame buffer 0 is the window. The span must hold width × height × 4 bytes, as the driver
        // gets only a pointer: 640 × 480 needs 1,228,800.
        BindFramebuffer(0);
        fixed (byte* start = rgba) Gl.ReadPixels(0, 0, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, start);
    }

    /// <summary>
    /// Some drivers build every program once for targets with smooth edges and once for others. What is new in the first of
    /// these targets is then drawn into a corner of the second, too, so that nobody waits when that one takes over.
    /// </summary>
    public void Understudy(uint framebuffer, uint other) => understudies = (framebuffer, other);

    public void DrawIndexed(PrimitiveType kind, int first, int count, bool wide, int instances = 1)
    {
        Draw(kind, first, count, wide, instances);
        if (!isNewLook) return;
        isNewLook = false;
        // Add comes last on purpose: a pair of program and state is noted only when it is really
        // about to be drawn into the other target.
        if (framebuffer == 0 || framebuffer != understudies.Framebuffer || !understudied.Add((program, state))) return;
        var (target, wasScissoring, area) = (framebuffer, scissoring, scissor);
        BindFramebuffer(understudies.Other);
        // One pixel is enough to make the driver use the program there, and little of the other
        // target changes.
        Scissor(0, 0, 1, 1);
        Draw(kind, first, count, wide, instances);
        BindFramebuffer(target);
        if (wasScissoring) Scissor(area.X, area.Y, area.Width, area.Height);
        else NoScissor();
    }

    private unsafe void Draw(PrimitiveType kind, int first, int count, bool wide, int instances)
    {
        var type = wide ? DrawElementsType.UnsignedInt : DrawElementsType.UnsignedShort;
        // OpenGL wants bytes, while first counts indices: 6 becomes 24 for wide indices and 12 for
        // short ones.
        var offset = (void*)(first * (wide ? sizeof(uint) : sizeof(ushort)));
        if (instances == 1) Gl.DrawElements(kind, (uint)count, type, offset);
        else Gl.DrawElementsInstanced(kind, (uint)count, type, offset, (uint)instances);
    }

    /// <summary>Covers the whole viewport with one triangle; the vertex shader knows its corners.</summary>
    public void DrawFullScreen()
    {
        BindArray(emptyArray);
        Gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    public void Dispose()
    {
        // Deleting needs a living context, so the queue is emptied before it goes.
        FreeRetired();
        Gl.DeleteVertexArray(emptyArray);
        Gl.Dispose();
    }

    private void Delete(GpuResource kind, uint handle)
    {
        switch (kind)
        {
            case GpuResource.Texture:
                // OpenGL unbinds a deleted texture and may give its number out again. If 7 stayed
                // noted here, a new texture 7 would be taken for bound and never be.
                for (var unit = 0; unit < TextureUnits; unit++)
                    if (boundTextures[unit] == handle) boundTextures[unit] = 0;
                Gl.DeleteTexture(handle);
                break;
            case GpuResource.Buffer: Gl.DeleteBuffer(handle); break;
            case GpuResource.VertexArray:
                if (vertexArray == handle) vertexArray = 0;
                Gl.DeleteVertexArray(handle);
                break;
            case GpuResource.Framebuffer:
                if (framebuffer == handle) BindFramebuffer(0);
                Gl.DeleteFramebuffer(handle);
                break;
            case GpuResource.Renderbuffer: Gl.DeleteRenderbuffer(handle); break;
            case GpuResource.Program:
                // A program in use would live on until another replaces it, so it is put down
                // first.
                if (program == handle) Use(0);
                Gl.DeleteProgram(handle);
                break;
        }
    }

    private void ApplyBlend(Blend blend)
    {
        if (blend == Blend.None)
        {
            Gl.Disable(EnableCap.Blend);
            return;
        }
        Gl.Enable(EnableCap.Blend);
        // Coverage is summed up in the target's alpha in every mode, so that pictures on transparent ground stay right.
        var (source, target) = blend switch
        {
            Blend.Premultiplied => (BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha),
            Blend.Additive => (BlendingFactor.SrcAlpha, BlendingFactor.One),
            Blend.Multiply => (BlendingFactor.DstColor, BlendingFactor.Zero),
            _ => (BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha),
        };
        // Alpha becomes source + target × (1 − source): 0.5 over 0.5 gives 0.75.
        Gl.BlendFuncSeparate(source, target, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
    }

    private void ApplyCull(Cull cull)
    {
        if (cull == Cull.None)
        {
            Gl.Disable(EnableCap.CullFace);
            return;
        }
        Gl.Enable(EnableCap.CullFace);
        // Names the side that is thrown away, not the one that is kept.
        Gl.CullFace(cull == Cull.Back ? TriangleFace.Back : TriangleFace.Front);
    }

    private void ApplyOffset(float offset)
    {
        if (offset == 0)
        {
            Gl.Disable(EnableCap.PolygonOffsetFill);
            return;
        }
        Gl.Enable(EnableCap.PolygonOffsetFill);
        // Used both for the slope and as a constant step; positive values push away from the
        // viewer.
        Gl.PolygonOffset(offset, offset);
    }

    private void ApplyStencil(in StencilState stencil)
    {
        // Always passing and keeping has no effect, so the test can be off. Always with Replace
        // needs it on, because the stencil is written only then.
        if (stencil is { Compare: Comparison.Always, Pass: StencilPass.Keep })
        {
            Gl.Disable(EnableCap.StencilTest);
            return;
        }
        Gl.Enable(EnableCap.StencilTest);
        Gl.StencilFunc((StencilFunction)Function(stencil.Compare), stencil.Reference, 0xFF);
        Gl.StencilOp(StencilOp.Keep, StencilOp.Keep, stencil.Pass == StencilPass.Replace ? StencilOp.Replace : StencilOp.Keep);
    }

    /// <summary>
    /// OpenGL numbers its comparisons in the same order without gaps, so a shift will do:
    /// LessOrEqual is 4, three after Never, which is Lequal. Reordering Comparison would break
    /// this.
    /// </summary>
    private static GLEnum Function(Comparison comparison) => GLEnum.Never + ((int)comparison - (int)Comparison.Never);
}

/// <summary>
/// A new kind needs its own case in Delete, which passes over unknown ones without a word.
/// </summary>
internal enum GpuResource { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program }
