/*
 * Fills whichever target is bound by drawing a shader over all of it. Begin clears the scissor,
 * applies the draw state, picks the program and binds the source; the pass then adds its own
 * values and draws once. Colour does these steps itself, because it has three sources. The caller
 * binds the target beforehand. Blur leaves one of its rented targets bound, while Grade puts the
 * caller's back before its last draw.
 */
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Passes that cover a whole target: copying, shrinking, blurring, grading.</summary>
internal sealed class Passes(Gpu gpu, ShaderPrograms programs)
{
    private static readonly Vector4 Whole = new(1, 1, 0, 0);

    /// <summary>Scales a texture into the bound target.</summary>
    public void Copy(GpuTexture from, Blend blend = Blend.None)
    {
        var program = Begin("AlphaBlit", from, blend);
        program.Set("_Color", Vector4.One);
        gpu.DrawFullScreen();
    }

    /// <summary>Lays a texture over a part of the bound target.</summary>
    public void Stamp(GpuTexture picture, Rectangle place)
    {
        // The viewport squeezes the full-screen draw into the place; fractions of a pixel are cut
        // off.
        gpu.Viewport((int)place.X, (int)place.Y, (int)place.Width, (int)place.Height);
        Copy(picture, picture.IsPremultiplied ? Blend.Premultiplied : Blend.Alpha);
    }

    /// <summary>Gives pixels drawn on nothing their plain colours back.</summary>
    public void Straighten(GpuTexture from)
    {
        Begin("Straighten", from);
        gpu.DrawFullScreen();
    }

    /// <summary>Leaves a softened, smaller copy in a rented target.</summary>
    public RenderTexture Blur(GpuTexture from, int shrink, int rounds)
    {
        // 1920 by 1080 with a shrink of 4 gives 480 by 270. No side falls below 1, however small
        // the source, but shrink itself must not be 0.
        int width = Math.Max(1, from.Width / shrink), height = Math.Max(1, from.Height / shrink);
        RenderTexture soft = RenderTexture.Rent(width, height), other = RenderTexture.Rent(width, height);
        soft.OnGpuTarget(gpu).Bind();
        Begin("ResizeBilinear", from);
        gpu.DrawFullScreen();
        for (int round = 0; round < rounds; round++)
        {
            // Each round goes to the other target and back, so the result ends in soft, even with
            // no rounds at all. The step widens by one per round: 1, 2, 3. The caller has to
            // release what it gets.
            Smear(soft, other, new(1 + round, 0, 0, 0));
            Smear(other, soft, new(0, 1 + round, 0, 0));
        }
        other.Release();
        return soft;
    }

    /// <summary>Draws a picture with a camera's colours and glow into the bound target.</summary>
    public void Grade(GpuTexture from, PostProfile profile)
    {
        // Making the glow binds other targets, so the caller's is remembered here and bound again
        // for the final draw.
        var target = gpu.Target;
        var glow = profile.Bloom > 0 ? Glow(from, profile.BloomThreshold) : null;
        gpu.Target = target;
        var program = Begin("Grade", from, features: glow is null ? 0 : ShaderFeatures.Glowing);
        // Exposure is a power of two: 1 doubles, 0 changes nothing, -1 halves.
        var filter = (Vector4)profile.Filter * MathF.Pow(2, profile.Exposure);
        program.Set("Filter", filter);
        // Contrast and saturation become factors around 1: 50 gives 1.5, and -100 gives 0.
        program.Set("Look", new Vector4(1 + profile.Contrast / 100, 1 + profile.Saturation / 100, profile.Bloom, 0));
        if (glow is not null) gpu.BindTexture(program.Unit("Glow"), glow.OnGpu(gpu).Handle);
        gpu.DrawFullScreen();
        glow?.Release();
    }

    /// <summary>Makes colours of a video's planes in the bound target.</summary>
    public void Colour(GpuTexture[] planes, ReadOnlySpan<Vector4> colours)
    {
        gpu.NoScissor();
        gpu.Apply(DrawState.Flat with { Blend = Blend.None });
        var program = programs.Get("Planes");
        program.Use();
        program.Set("_MainTex_ST", Whole);
        program.Set("_Matrix", colours);
        gpu.BindTexture(program.Unit("_Luma"), planes[0].Handle);
        gpu.BindTexture(program.Unit("_BlueDifference"), planes[1].Handle);
        gpu.BindTexture(program.Unit("_RedDifference"), planes[2].Handle);
        gpu.DrawFullScreen();
    }

    /// <summary>Draws a line round a white shape into the bound target, inside a rectangle of pixels.</summary>
    public void Outline(GpuTexture shape, Colour colour, float width, Rectangle area)
    {
        var program = Begin("Outline", shape, Blend.Premultiplied);
        // The blend expects colours already multiplied by their alpha: (1, 0.5, 0) at alpha 0.5
        // becomes (0.5, 0.25, 0, 0.5).
        program.Set("Line", (Vector4)colour.WithAlpha(1) * colour.A);
        // Turns pixels into shares of the shape's size: a width of 2 on a shape 200 wide reaches
        // 0.01.
        program.Set("Reach", new Vector4(width / shape.Width, width / shape.Height, 0, 0));
        // Has to come after Begin, which switches the scissor off.
        gpu.Scissor((int)area.X, (int)area.Y, (int)area.Width, (int)area.Height);
        gpu.DrawFullScreen();
        gpu.NoScissor();
    }

    /// <summary>
    /// Halves the picture while applying the threshold, then blurs at a quarter of that: a width of
    /// 1920 goes to 960, then 240. The bright target can go back once Blur has drawn from it; the
    /// returned one is the caller's to release.
    /// </summary>
    private RenderTexture Glow(GpuTexture from, float threshold)
    {
        var bright = RenderTexture.Rent(Math.Max(1, from.Width / 2), Math.Max(1, from.Height / 2));
        bright.OnGpuTarget(gpu).Bind();
        Begin("Bright", from).Set("Threshold", new Vector4(threshold));
        gpu.DrawFullScreen();
        var glow = Blur(bright.OnGpu(gpu), 4, 3);
        bright.Release();
        return glow;
    }

    /// <summary>
    /// Blurs along one axis. The two targets must differ, since a texture can't reliably be sampled
    /// while it is drawn into.
    /// </summary>
    private void Smear(RenderTexture from, RenderTexture to, Vector4 direction)
    {
        to.OnGpuTarget(gpu).Bind();
        Begin("Blur", from.OnGpu(gpu)).Set("_Direction", direction);
        gpu.DrawFullScreen();
    }

    private GpuProgram Begin(string file, GpuTexture from, Blend blend = Blend.None, ShaderFeatures features = 0)
    {
        gpu.NoScissor();
        gpu.Apply(DrawState.Flat with { Blend = blend });
        var program = programs.Get(file, features);
        program.Use();
        program.Set("_MainTex_ST", Whole);
        gpu.BindTexture(program.Unit("_MainTex"), from.Handle);
        return program;
    }
}
