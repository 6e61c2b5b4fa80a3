using System.Numerics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>Where the place is seen from.</summary>
public readonly record struct Eye(Vector3 Position, Matrix4x4 View, Matrix4x4 Projection);

/// <summary>Something small that moves, drawn at a pose of its own.</summary>
internal readonly record struct Mover(int Shape, Matrix4x4 At);

/// <summary>
/// Draws the town with OpenGL: its light, its surfaces, its people, its sky. What it needs may be made by another thread than the one
/// that draws. Few things belong to one thread alone: each settles before it draws, and leaves before another one does.
/// </summary>
internal sealed class TownPainter : IDisposable
{
    /// <summary>From depths of 0 to 1 to those of −1 to 1.</summary>
    public static readonly Matrix4x4 ToOpenGl = new(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 2, 0, 0, 0, -1, 1);

    private const TextureParameterName SharperAtAnAngle = (TextureParameterName)0x84FE;

    private readonly GL gl;
    private readonly float reach;
    private readonly bool fast;
    private readonly TownPrograms programs;
    private readonly TownMesh mesh;
    private readonly SunShadows shadows;
    private readonly Sheets sheets;
    private readonly uint patterns, openness;

    private uint sky, nothing;
    private Daylight paintedFor;
    private Task? nextSky;
    private bool isGone;

    public TownPainter(Gpu gpu, TownModel town, Scenery scenery)
    {
        // A processor that draws takes fewer samples, and coarser shadows, for which it needs half a second.
        (gl, reach, fast) = (gpu.Gl, town.Reach, gpu.IsSoftware);
        programs = TownPrograms.On(gpu);
        mesh = new TownMesh(gl, scenery);
        shadows = new SunShadows(gl, programs.Shadows, mesh, town.Reach, fast ? 2048 : 4096, sameSun: fast ? 0.9986f : 0.99993f);
        sheets = new Sheets(gl, programs.Sheets);
        (patterns, openness) = (gl.GenTexture(), gl.GenTexture());
        paintedFor = scenery.Light;
    }

    /// <summary>Brings the town onto the card, a little with every step.</summary>
    public IEnumerable<bool> Fill(Scenery scenery)
    {
        foreach (var step in mesh.Fill(scenery)) yield return step;
        foreach (var step in sheets.Fill(scenery.Papers)) yield return step;
        FillPatterns(scenery.Patterns);
        yield return true;
        FillOpenness(scenery.Openness);
        yield return true;
        sky = MakeSky(scenery.Sky);
    }

    /// <summary>For the calling thread.</summary>
    public void Settle()
    {
        mesh.Settle();
        shadows.Settle();
        sheets.Settle();
        nothing = gl.GenVertexArray();
    }

    public void Leave()
    {
        mesh.Leave();
        shadows.Leave();
        sheets.Leave();
        gl.DeleteVertexArray(nothing);
        nothing = 0;
    }

    /// <summary>
    /// Renews the shadows when the light has changed enough to be seen or the eye is elsewhere, a little with every call.
    /// False when nothing is left to do.
    /// </summary>
    public bool Shade(in Eye eye, Daylight light) => shadows.Follow(eye, light);

    /// <summary>The same for the sky, which comes when it is ready. Only for the main thread.</summary>
    public void PaintSky(Daylight light)
    {
        if (!Differs(paintedFor, light) || nextSky is { IsCompleted: false }) return;
        paintedFor = light;
        nextSky = RenewSky(light);
        nextSky.Forget();
    }

    /// <summary>Lets the shadows around the eye be drawn once more.</summary>
    public void ShadeAnew() => shadows.Renew();

    /// <summary>How many kinds of things there are to rehearse.</summary>
    public int Acts => 4 + sheets.Shapes;

    /// <summary>Draws one kind of things, but next to nothing of it.</summary>
    /// <param name="isFirst">
    /// Drivers may keep what they have built for later, and find it by the program as it was before it first drew. So each
    /// act begins with a new one, and others find them all.
    /// </param>
    public void Rehearse(int act, in Eye eye, bool isFirst)
    {
        var program = act switch { 0 => programs.Plain, 1 => programs.Shiny, 2 => programs.FootShadows, 3 => programs.Skies, _ => programs.Sheets };
        if (isFirst) program.Renew();
        var (clip, noon) = (Begin(eye), Daylight.From(60, 0));
        switch (act)
        {
            case 0 or 1:
                Use(program, eye, clip, noon, 0);
                mesh.DrawMover(0);
                break;
            case 2: DrawFootShadows(eye, clip, noon, [new Mover(0, Matrix4x4.Identity)]); break;
            case 3: DrawSky(eye, noon); break;
            default: sheets.Draw(clip, noon, act - 4, 1); break;
        }
    }

    /// <summary>Draws into the bound frame buffer.</summary>
    public void Draw(in Eye eye, Daylight light, double time, ReadOnlySpan<Mover> people)
    {
        var clip = Begin(eye);
        mesh.Look(eye.Position, clip);
        Use(programs.Plain, eye, clip, light, time);
        mesh.Draw(isShiny: false);
        foreach (var mover in people)
        {
            programs.Plain.Set("place", mover.At);
            mesh.DrawMover(mover.Shape);
        }
        Use(programs.Shiny, eye, clip, light, time);
        mesh.Draw(isShiny: true);
        if (!people.IsEmpty && light.ToSun.Y > 0.05f) DrawFootShadows(eye, clip, light, people);
        sheets.Draw(clip, light, 0, sheets.Count);
        DrawSky(eye, light);
        gl.BindVertexArray(0);
        gl.UseProgram(0);
    }

    public void Dispose()
    {
        isGone = true;
        foreach (var part in new IDisposable[] { mesh, shadows, sheets }) part.Dispose();
        foreach (var texture in new[] { patterns, openness, sky }) gl.DeleteTexture(texture);
    }

    /// <summary>Answers the way from the world to the picture.</summary>
    private Matrix4x4 Begin(in Eye eye)
    {
        gl.Enable(EnableCap.DepthTest);
        gl.DepthMask(true);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.ColorMask(true, true, true, true);
        gl.Disable(EnableCap.PolygonOffsetFill);
        gl.Disable(EnableCap.Blend);
        gl.Enable(EnableCap.CullFace);
        gl.CullFace(TriangleFace.Back);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Clear(ClearBufferMask.DepthBufferBit);
        mesh.Bind();
        return eye.View * eye.Projection * ToOpenGl;
    }

    private void Use(PlaceProgram program, in Eye eye, in Matrix4x4 clip, Daylight light, double time)
    {
        program.Use();
        program.Set("view", clip);
        program.Set("place", Matrix4x4.Identity);
        program.Set("wideSun", shadows.Wide);
        program.Set("nearSun", shadows.Near);
        program.Set("layers", shadows.InMap);
        program.Set("eye", eye.Position);
        program.Set("toSun", light.ToSun);
        program.Set("sunlight", light.Sun);
        program.Set("skylight", light.Sky);
        program.Set("groundlight", light.Ground);
        program.Set("haze", new Vector4(light.Horizon * light.Horizon, 0.0011f));
        program.Set("lamps", light.Lamps);
        program.Set("time", (float)(time % 3600));
        program.Set("perMetre", 0.5f / reach);
        program.Set("patterns", 0, TextureTarget.Texture2DArray, patterns);
        program.Set("shadows", 1, TextureTarget.Texture2DArray, shadows.Map);
        program.Set("openness", 2, TextureTarget.Texture2D, openness);
        program.Set("sky", 3, TextureTarget.Texture2D, sky);
    }

    /// <summary>Who walks casts a soft shadow away from the sun; it only darkens what is drawn already.</summary>
    private void DrawFootShadows(in Eye eye, in Matrix4x4 clip, Daylight light, ReadOnlySpan<Mover> people)
    {
        Use(programs.FootShadows, eye, clip, light, 0);
        gl.Enable(EnableCap.Blend);
        gl.BlendFunc(BlendingFactor.DstColor, BlendingFactor.Zero);
        gl.DepthMask(false);
        var length = Math.Min(1.7f * light.ToSun.Flat().Length() / light.ToSun.Y, 4);
        var turn = MathF.Atan2(-light.ToSun.X, -light.ToSun.Z);
        var shape = Matrix4x4.CreateScale(0.3f, 1, length / 2 + 0.25f) * Matrix4x4.CreateTranslation(0, 0.025f, length / 2) * Matrix4x4.CreateRotationY(turn);
        foreach (var mover in people)
        {
            if (!Crowd.IsBody(mover.Shape)) continue;
            programs.FootShadows.Set("place", shape * Matrix4x4.CreateTranslation(mover.At.Translation));
            mesh.DrawMover(^1);
        }
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
    }

    private void DrawSky(in Eye eye, Daylight light)
    {
        var turned = eye.View with { M41 = 0, M42 = 0, M43 = 0 };
        Matrix4x4.Invert(turned * eye.Projection * ToOpenGl, out var back);
        programs.Skies.Use();
        programs.Skies.Set("back", back);
        programs.Skies.Set("toSun", light.ToSun);
        programs.Skies.Set("sunlight", light.Sun);
        programs.Skies.Set("sky", 3, TextureTarget.Texture2D, sky);
        gl.BindVertexArray(nothing);
        gl.Disable(EnableCap.CullFace);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    private async Task RenewSky(Daylight light)
    {
        var painted = await Work.Run(() => SkyPicture.Paint(light));
        if (isGone || Drawing.Gpu?.Gl != gl) return;
        uint next = 0;
        await Uploads.Run(_ => next = MakeSky(painted));
        if (Drawing.Gpu?.Gl != gl) return;
        gl.DeleteTexture(isGone ? next : sky);
        if (!isGone) sky = next;
    }

    private static bool Differs(Daylight a, Daylight b) =>
        Vector3.Dot(a.ToSun, b.ToSun) < 0.99993f || MathF.Abs(a.Night - b.Night) > 0.02f || (a.Horizon - b.Horizon).LengthSquared() > 0.0004f;

    private unsafe uint MakeSky(byte[] painted)
    {
        var sky = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, sky);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = painted)
            gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgb8, SkyPicture.Width, SkyPicture.Height, 0, PixelFormat.Rgb, PixelType.UnsignedByte, pixels);
        gl.GenerateMipmap(TextureTarget.Texture2D);
        Filter(TextureTarget.Texture2D, GLEnum.LinearMipmapLinear, GLEnum.Repeat, GLEnum.ClampToEdge);
        return sky;
    }

    private unsafe void FillPatterns(byte[] painted)
    {
        const TextureTarget layers = TextureTarget.Texture2DArray;
        gl.BindTexture(layers, patterns);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = painted)
            gl.TexImage3D(layers, 0, InternalFormat.R8, Patterns.Size, Patterns.Size, (uint)Patterns.Count, 0, PixelFormat.Red, PixelType.UnsignedByte, pixels);
        gl.GenerateMipmap(layers);
        Filter(layers, fast ? GLEnum.LinearMipmapNearest : GLEnum.LinearMipmapLinear, GLEnum.Repeat, GLEnum.Repeat);
        if (!fast) gl.TexParameter(layers, SharperAtAnAngle, 8f);
    }

    private unsafe void FillOpenness((byte[] Pixels, int Side) map)
    {
        gl.BindTexture(TextureTarget.Texture2D, openness);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = map.Pixels)
            gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.RG8, (uint)map.Side, (uint)map.Side, 0, PixelFormat.RG, PixelType.UnsignedByte, pixels);
        Filter(TextureTarget.Texture2D, GLEnum.Linear, GLEnum.ClampToEdge, GLEnum.ClampToEdge);
    }

    private void Filter(TextureTarget kind, GLEnum minify, GLEnum across, GLEnum up)
    {
        gl.TexParameter(kind, TextureParameterName.TextureMinFilter, (int)minify);
        gl.TexParameter(kind, TextureParameterName.TextureMagFilter, (int)GLEnum.Linear);
        gl.TexParameter(kind, TextureParameterName.TextureWrapS, (int)across);
        gl.TexParameter(kind, TextureParameterName.TextureWrapT, (int)up);
    }
}
