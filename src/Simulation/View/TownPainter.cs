using System.Numerics;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>Where the place is seen from.</summary>
public readonly record struct Eye(Vector3 Position, Matrix4x4 View, Matrix4x4 Projection);

/// <summary>Something small that moves, drawn at a pose of its own.</summary>
internal readonly record struct Mover(int Shape, Matrix4x4 At);

/// <summary>Draws the town with OpenGL: its light, its surfaces, its people, its sky.</summary>
internal sealed unsafe class TownPainter : IDisposable
{
    /// <summary>From depths of 0 to 1 to those of −1 to 1.</summary>
    public static readonly Matrix4x4 ToOpenGl = new(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 2, 0, 0, 0, -1, 1);

    private const TextureParameterName SharperAtAnAngle = (TextureParameterName)0x84FE;

    private readonly GL gl;
    private readonly float reach;
    private readonly bool fast;
    private readonly PlaceProgram plain, shiny, footShadows, skies;
    private readonly TownMesh mesh;
    private readonly SunShadows shadows;
    private readonly Sheets sheets;
    private readonly uint patterns, openness, sky, nothing;

    private IEnumerator<bool>? filling;
    private Daylight? shadedFor;
    private Daylight paintedFor;
    private Task<byte[]>? nextSky;

    /// <param name="fast">The processor draws: fewer samples, coarser shadows.</param>
    public TownPainter(GL gl, TownModel town, Scenery scenery, bool fast)
    {
        (this.gl, reach, this.fast) = (gl, town.Reach, fast);
        string[] features = fast ? ["FAST"] : [];
        plain = new PlaceProgram(gl, "Town.vert", "Town.frag", features);
        shiny = new PlaceProgram(gl, "Town.vert", "Town.frag", [.. features, "SHINY"]);
        footShadows = new PlaceProgram(gl, "Town.vert", "Town.frag", [.. features, "FOOTSHADOW"]);
        skies = new PlaceProgram(gl, "Sky.vert", "Sky.frag");
        mesh = new TownMesh(gl, scenery);
        shadows = new SunShadows(gl, mesh, town.Reach, fast ? 2048 : 4096);
        sheets = new Sheets(gl);
        (patterns, openness, sky, nothing) = (gl.GenTexture(), gl.GenTexture(), gl.GenTexture(), gl.GenVertexArray());
        filling = Fill(scenery).GetEnumerator();
        paintedFor = scenery.Light;
    }

    /// <summary>Brings some more of the town onto the card, or lets the shadows follow the sun; false when nothing is left to do.</summary>
    public bool FillMore(Daylight light)
    {
        if (filling == null && HaveMoved(light)) filling = Shade(light).GetEnumerator();
        if (filling?.MoveNext() == true) return true;
        filling = null;
        return false;
    }

    /// <summary>Draws into the bound frame buffer.</summary>
    public void Draw(in Eye eye, Daylight light, double time, ReadOnlySpan<Mover> people)
    {
        Follow(eye, light);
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

        var clip = eye.View * eye.Projection * ToOpenGl;
        mesh.Bind();
        mesh.Look(eye.Position, clip);
        Use(plain, eye, clip, light, time);
        mesh.Draw(isShiny: false);
        foreach (var mover in people)
        {
            plain.Set("place", mover.At);
            mesh.DrawMover(mover.Shape);
        }
        Use(shiny, eye, clip, light, time);
        mesh.Draw(isShiny: true);
        if (!people.IsEmpty && light.ToSun.Y > 0.05f) DrawFootShadows(eye, clip, light, people);
        sheets.Draw(clip, light);
        DrawSky(eye, light);
        gl.BindVertexArray(0);
        gl.UseProgram(0);
    }

    public void Dispose()
    {
        foreach (var part in new IDisposable[] { plain, shiny, footShadows, skies, mesh, shadows, sheets }) part.Dispose();
        foreach (var texture in new[] { patterns, openness, sky }) gl.DeleteTexture(texture);
        gl.DeleteVertexArray(nothing);
    }

    /// <summary>All that a first picture needs, in steps so small that a map can be moved meanwhile.</summary>
    private IEnumerable<bool> Fill(Scenery scenery)
    {
        foreach (var step in mesh.Fill(scenery)) yield return step;
        foreach (var step in sheets.Fill(scenery.Papers)) yield return step;
        FillPatterns(scenery.Patterns);
        yield return true;
        FillOpenness(scenery.Openness);
        FillSky(scenery.Sky);
        yield return true;
        foreach (var step in Shade(scenery.Light)) yield return step;
    }

    private IEnumerable<bool> Shade(Daylight light)
    {
        shadedFor = light;
        return shadows.Begin(light);
    }

    /// <summary>Whether the shadows lie visibly wrong. A processor that draws needs half a second for new ones.</summary>
    private bool HaveMoved(Daylight light) => shadedFor == null || Vector3.Dot(shadedFor.ToSun, light.ToSun) < (fast ? 0.9986f : 0.99993f);

    private void Use(PlaceProgram program, in Eye eye, in Matrix4x4 clip, Daylight light, double time)
    {
        program.Use();
        program.Set("view", clip);
        program.Set("place", Matrix4x4.Identity);
        program.Set("wideSun", shadows.Wide);
        program.Set("nearSun", shadows.Near);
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
        Use(footShadows, eye, clip, light, 0);
        gl.Enable(EnableCap.Blend);
        gl.BlendFunc(BlendingFactor.DstColor, BlendingFactor.Zero);
        gl.DepthMask(false);
        var length = Math.Min(1.7f * light.ToSun.Flat().Length() / light.ToSun.Y, 4);
        var turn = MathF.Atan2(-light.ToSun.X, -light.ToSun.Z);
        var shape = Matrix4x4.CreateScale(0.3f, 1, length / 2 + 0.25f) * Matrix4x4.CreateTranslation(0, 0.025f, length / 2) * Matrix4x4.CreateRotationY(turn);
        foreach (var mover in people)
        {
            if (!Crowd.IsBody(mover.Shape)) continue;
            footShadows.Set("place", shape * Matrix4x4.CreateTranslation(mover.At.Translation));
            mesh.DrawMover(^1);
        }
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
    }

    private void DrawSky(in Eye eye, Daylight light)
    {
        var turned = eye.View with { M41 = 0, M42 = 0, M43 = 0 };
        Matrix4x4.Invert(turned * eye.Projection * ToOpenGl, out var back);
        skies.Use();
        skies.Set("back", back);
        skies.Set("toSun", light.ToSun);
        skies.Set("sunlight", light.Sun);
        skies.Set("sky", 3, TextureTarget.Texture2D, sky);
        gl.BindVertexArray(nothing);
        gl.Disable(EnableCap.CullFace);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    /// <summary>Sky and shadows are renewed only when the light has changed enough to be seen.</summary>
    private void Follow(in Eye eye, Daylight light)
    {
        if (Differs(paintedFor, light) && nextSky == null)
        {
            paintedFor = light;
            nextSky = Task.Run(() => SkyPicture.Paint(light));
        }
        if (nextSky is { IsCompleted: true })
        {
            FillSky(nextSky.Result);
            nextSky = null;
        }
        var hasChanged = HaveMoved(light);
        if (hasChanged) shadedFor = light;
        shadows.Follow(eye, shadedFor!, hasChanged);
    }

    private static bool Differs(Daylight a, Daylight b) =>
        Vector3.Dot(a.ToSun, b.ToSun) < 0.99993f || MathF.Abs(a.Night - b.Night) > 0.02f || (a.Horizon - b.Horizon).LengthSquared() > 0.0004f;

    private void FillSky(byte[] painted)
    {
        gl.BindTexture(TextureTarget.Texture2D, sky);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = painted)
            gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgb8, SkyPicture.Width, SkyPicture.Height, 0, PixelFormat.Rgb, PixelType.UnsignedByte, pixels);
        gl.GenerateMipmap(TextureTarget.Texture2D);
        Filter(TextureTarget.Texture2D, GLEnum.LinearMipmapLinear, GLEnum.Repeat, GLEnum.ClampToEdge);
    }

    private void FillPatterns(byte[] painted)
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

    private void FillOpenness((byte[] Pixels, int Side) map)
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
