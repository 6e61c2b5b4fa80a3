using System.Numerics;
using System.Reflection;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>Where the place is seen from.</summary>
public readonly record struct Eye(Vector3 Position, Matrix4x4 View, Matrix4x4 Projection);

/// <summary>Something small that moves, drawn at a pose of its own.</summary>
internal readonly record struct Mover(int Shape, Matrix4x4 At);

/// <summary>Draws the town with OpenGL: one buffer for all triangles, one program, a few dozen calls.</summary>
internal sealed unsafe class TownPainter : IDisposable
{
    private const float FarAway = 60;

    /// <summary>Metres around the eye within which shadows are sharp.</summary>
    private const float NearShadows = 55;

    private const TextureParameterName SharperAtAnAngle = (TextureParameterName)0x84FE;

    private readonly GL gl;
    private readonly TownModel town;
    private readonly uint plain, shiny, footShadows, skies, shades;
    private readonly Dictionary<(uint, string), int> uniforms = [];
    private readonly Scenery.Part[] parts;
    private readonly Scenery.Range[] movers;
    private readonly float[] distances;
    private readonly int[] visible;
    private readonly uint array, vertices, indices, empty;
    private readonly uint patterns, openness, sky, shadowMap;
    private readonly uint[] shadowTargets;
    private readonly int shadowSize;
    private readonly bool fast;
    private readonly Sheets sheets;

    private Matrix4x4 wideSun, nearSun;
    private Vector2 nearCentre = new(float.NaN);
    private Daylight? shown;

    public TownPainter(GL gl, TownModel town, Scenery scenery, bool fast)
    {
        (this.gl, this.town, this.fast) = (gl, town, fast);
        plain = ShaderFiles.Link(gl, "Town.vert", "Town.frag", fast ? ["FAST"] : []);
        shiny = ShaderFiles.Link(gl, "Town.vert", "Town.frag", fast ? ["FAST", "SHINY"] : ["SHINY"]);
        footShadows = ShaderFiles.Link(gl, "Town.vert", "Town.frag", "FAST", "FOOTSHADOW");
        skies = ShaderFiles.Link(gl, "Sky.vert", "Sky.frag");
        shades = ShaderFiles.Link(gl, "Shadow.vert", "Shadow.frag");
        sheets = new Sheets(gl, town);

        (parts, movers) = (scenery.Parts, scenery.Movers);
        (distances, visible) = (new float[parts.Length], new int[parts.Length]);
        (array, vertices, indices) = Upload(scenery);
        empty = gl.GenVertexArray();
        patterns = PatternTexture(scenery.Patterns);
        openness = MapTexture(scenery.Openness);
        sky = gl.GenTexture();
        shadowSize = fast ? 2048 : 4096;
        (shadowMap, shadowTargets) = ShadowTexture();
    }

    /// <summary>Draws into the bound frame buffer; depth and colour are cleared first.</summary>
    public void Draw(in Eye eye, Daylight light, double time, ReadOnlySpan<Mover> people)
    {
        Follow(light, eye);
        gl.Enable(EnableCap.DepthTest);
        gl.DepthMask(true);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.Disable(EnableCap.Blend);
        gl.Enable(EnableCap.CullFace);
        gl.FrontFace(FrontFaceDirection.CW);
        gl.Clear(ClearBufferMask.DepthBufferBit);

        var clip = eye.View * eye.Projection * ToOpenGl;
        var count = FindVisible(eye, clip);
        gl.BindVertexArray(array);
        foreach (var program in new ReadOnlySpan<uint>([plain, shiny]))
        {
            Light(program, eye, clip, light, time);
            DrawParts(count, program == shiny);
            if (program == shiny) continue;
            foreach (var mover in people)
            {
                Set(program, "place", mover.At);
                Elements(movers[mover.Shape], false);
            }
        }
        DrawFootShadows(eye, clip, light, people);
        sheets.Draw(clip, light);
        DrawSky(eye, light);
        gl.BindVertexArray(0);
        gl.UseProgram(0);
    }

    private static readonly Matrix4x4 ToOpenGl = new(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 2, 0, 0, 0, -1, 1);

    /// <summary>Who walks casts a soft shadow away from the sun; it only darkens what is drawn already.</summary>
    private void DrawFootShadows(in Eye eye, in Matrix4x4 clip, Daylight light, ReadOnlySpan<Mover> people)
    {
        if (people.IsEmpty || light.ToSun.Y < 0.05f) return;
        Light(footShadows, eye, clip, light, 0);
        gl.Enable(EnableCap.Blend);
        gl.BlendFunc(BlendingFactor.DstColor, BlendingFactor.Zero);
        gl.DepthMask(false);
        var length = Math.Min(1.7f * light.ToSun.Flat().Length() / light.ToSun.Y, 4);
        var turn = MathF.Atan2(-light.ToSun.X, -light.ToSun.Z);
        var shape = Matrix4x4.CreateScale(0.3f, 1, length / 2 + 0.25f) * Matrix4x4.CreateTranslation(0, 0.025f, length / 2) * Matrix4x4.CreateRotationY(turn);
        foreach (var mover in people)
        {
            if (mover.Shape % 2 != 0) continue;
            Set(footShadows, "place", shape * Matrix4x4.CreateTranslation(mover.At.Translation));
            Elements(movers[^1], false);
        }
        gl.DepthMask(true);
        gl.Disable(EnableCap.Blend);
    }

    private void Light(uint program, in Eye eye, in Matrix4x4 clip, Daylight light, double time)
    {
        gl.UseProgram(program);
        Set(program, "view", clip);
        Set(program, "place", Matrix4x4.Identity);
        Set(program, "wideSun", wideSun);
        Set(program, "nearSun", nearSun);
        Set(program, "eye", eye.Position);
        Set(program, "toSun", light.ToSun);
        Set(program, "sunlight", light.Sun);
        Set(program, "skylight", light.Sky);
        Set(program, "groundlight", light.Ground);
        Set(program, "haze", new Vector4(light.Horizon * light.Horizon, 0.0011f));
        Set(program, "lamps", light.Lamps);
        Set(program, "time", (float)(time % 3600));
        Set(program, "reach", new Vector2(0.5f / town.Reach, town.Reach));
        Bind(program, 0, TextureTarget.Texture2DArray, patterns, "patterns");
        Bind(program, 1, TextureTarget.Texture2DArray, shadowMap, "shadows");
        Bind(program, 2, TextureTarget.Texture2D, openness, "openness");
        Bind(program, 3, TextureTarget.Texture2D, sky, "sky");
    }

    /// <summary>The nearest first, so that what they hide costs little; the ground last.</summary>
    private int FindVisible(in Eye eye, in Matrix4x4 clip)
    {
        var count = 0;
        for (var i = 0; i < parts.Length; i++)
        {
            ref readonly var part = ref parts[i];
            if (!Sees(clip, part.Min, part.Max)) continue;
            distances[count] = part.IsGround ? float.MaxValue : Vector3.Distance(Vector3.Clamp(eye.Position, part.Min, part.Max), eye.Position);
            visible[count++] = i;
        }
        Array.Sort(distances, visible, 0, count);
        return count;
    }

    private void DrawParts(int count, bool isShiny)
    {
        for (var i = 0; i < count; i++) Elements(distances[i] < FarAway ? parts[visible[i]].Near : parts[visible[i]].Far, isShiny);
    }

    private static bool Sees(in Matrix4x4 clip, Vector3 min, Vector3 max)
    {
        Vector3 centre = (min + max) / 2, half = (max - min) / 2;
        var x = new Vector4(clip.M11, clip.M21, clip.M31, clip.M41);
        var y = new Vector4(clip.M12, clip.M22, clip.M32, clip.M42);
        var w = new Vector4(clip.M14, clip.M24, clip.M34, clip.M44);
        return Inside(w + x) && Inside(w - x) && Inside(w + y) && Inside(w - y);

        bool Inside(Vector4 side)
        {
            var normal = new Vector3(side.X, side.Y, side.Z);
            return Vector3.Dot(normal, centre) + Vector3.Dot(Vector3.Abs(normal), half) + side.W >= 0;
        }
    }

    private void DrawSky(in Eye eye, Daylight light)
    {
        var turned = eye.View with { M41 = 0, M42 = 0, M43 = 0 };
        Matrix4x4.Invert(turned * eye.Projection * ToOpenGl, out var back);
        gl.UseProgram(skies);
        Set(skies, "back", back);
        Set(skies, "toSun", light.ToSun);
        Set(skies, "sunlight", light.Sun);
        gl.Uniform1(Uniform(skies, "sky"), 3);
        gl.BindVertexArray(empty);
        gl.Disable(EnableCap.CullFace);
        gl.DrawArrays(PrimitiveType.Triangles, 0, 3);
    }

    private void Elements(Scenery.Range range, bool isShiny)
    {
        var (first, count) = isShiny ? (range.First + range.Plain, range.Shiny) : (range.First, range.Plain);
        if (count > 0) gl.DrawElements(PrimitiveType.Triangles, (uint)count, DrawElementsType.UnsignedInt, (void*)(first * 4L));
    }

    /// <summary>Sky and shadows are renewed only when the light has changed enough to be seen, or the eye has moved on.</summary>
    private void Follow(Daylight light, in Eye eye)
    {
        var changed = shown == null || Vector3.Dot(shown.ToSun, light.ToSun) < 0.99993f || MathF.Abs(shown.Night - light.Night) > 0.02f;
        if (changed)
        {
            shown = light;
            PaintSky(light);
            wideSun = CastShadows(light, Vector3.Zero, town.Reach * 1.42f, 0);
        }
        var ahead = new Vector3(eye.View.M13, 0, eye.View.M33);
        var wanted = (eye.Position + ahead * (NearShadows * 0.6f)).Flat();
        if (!changed && (wanted - nearCentre).Length() < NearShadows * 0.3f) return;
        nearCentre = wanted;
        nearSun = CastShadows(shown!, wanted.Up(eye.Position.Y), NearShadows, 1);
    }

    private void PaintSky(Daylight light)
    {
        gl.BindTexture(TextureTarget.Texture2D, sky);
        fixed (byte* pixels = SkyPicture.Paint(light))
            gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgb8, SkyPicture.Width, SkyPicture.Height, 0, PixelFormat.Rgb, PixelType.UnsignedByte, pixels);
        gl.GenerateMipmap(TextureTarget.Texture2D);
        Filter(TextureTarget.Texture2D, GLEnum.LinearMipmapLinear, GLEnum.Repeat, GLEnum.ClampToEdge);
    }

    /// <returns>From the world into the layer of the shadow map, 0 to 1.</returns>
    private Matrix4x4 CastShadows(Daylight light, Vector3 centre, float reach, int layer)
    {
        var back = town.Reach * 2.5f;
        var look = Matrix4x4.CreateLookToLeftHanded(centre + light.ToSun * back, light.Travels, MathF.Abs(light.ToSun.Y) > 0.95f ? Vector3.UnitZ : Vector3.UnitY);
        var clip = look * Matrix4x4.CreateOrthographicLeftHanded(reach * 2, reach * 2, 1, back * 2) * ToOpenGl;

        var before = stackalloc int[5];
        gl.GetInteger(GetPName.DrawFramebufferBinding, before);
        gl.GetInteger(GetPName.Viewport, before + 1);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, shadowTargets[layer]);
        gl.Viewport(0, 0, (uint)shadowSize, (uint)shadowSize);
        gl.Enable(EnableCap.DepthTest);
        gl.DepthMask(true);
        gl.Clear(ClearBufferMask.DepthBufferBit);
        gl.Disable(EnableCap.CullFace);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(1.5f, 3);
        gl.UseProgram(shades);
        Set(shades, "view", clip);
        gl.BindVertexArray(array);
        foreach (var part in parts)
        {
            if (part.IsGround || !Sees(clip, part.Min, part.Max)) continue;
            Elements(layer == 0 ? part.Far : part.Near, false);
        }
        gl.Disable(EnableCap.PolygonOffsetFill);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)before[0]);
        gl.Viewport(before[1], before[2], (uint)before[3], (uint)before[4]);
        return clip * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
    }

    private (uint Array, uint Vertices, uint Indices) Upload(Scenery scenery)
    {
        uint vertexArray = gl.GenVertexArray(), vertexBuffer = gl.GenBuffer(), indexBuffer = gl.GenBuffer();
        gl.BindVertexArray(vertexArray);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer);
        gl.BufferData(BufferTargetARB.ArrayBuffer, scenery.Corners, BufferUsageARB.StaticDraw);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer);
        gl.BufferData(BufferTargetARB.ElementArrayBuffer, scenery.Triangles, BufferUsageARB.StaticDraw);
        var stride = (uint)sizeof(Scenery.Corner);
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, stride, (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Byte, true, stride, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, stride, (void*)16);
        for (uint i = 0; i < 3; i++) gl.EnableVertexAttribArray(i);
        gl.BindVertexArray(0);
        return (vertexArray, vertexBuffer, indexBuffer);
    }

    private uint PatternTexture(byte[] painted)
    {
        var texture = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2DArray, texture);
        fixed (byte* pixels = painted)
            gl.TexImage3D(TextureTarget.Texture2DArray, 0, InternalFormat.R8, Patterns.Size, Patterns.Size, (uint)Patterns.Count, 0, PixelFormat.Red, PixelType.UnsignedByte, pixels);
        gl.GenerateMipmap(TextureTarget.Texture2DArray);
        Filter(TextureTarget.Texture2DArray, fast ? GLEnum.LinearMipmapNearest : GLEnum.LinearMipmapLinear, GLEnum.Repeat, GLEnum.Repeat);
        if (!fast) gl.TexParameter(TextureTarget.Texture2DArray, SharperAtAnAngle, 8f);
        return texture;
    }

    private uint MapTexture((byte[] Pixels, int Side) map)
    {
        var texture = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, texture);
        gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        fixed (byte* pixels = map.Pixels)
            gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.RG8, (uint)map.Side, (uint)map.Side, 0, PixelFormat.RG, PixelType.UnsignedByte, pixels);
        Filter(TextureTarget.Texture2D, GLEnum.Linear, GLEnum.ClampToEdge, GLEnum.ClampToEdge);
        return texture;
    }

    private (uint Texture, uint[] Targets) ShadowTexture()
    {
        const TextureTarget layers = TextureTarget.Texture2DArray;
        var texture = gl.GenTexture();
        gl.BindTexture(layers, texture);
        gl.TexImage3D(layers, 0, InternalFormat.DepthComponent24, (uint)shadowSize, (uint)shadowSize, 2, 0, PixelFormat.DepthComponent, PixelType.UnsignedInt, null);
        Filter(layers, GLEnum.Linear, GLEnum.ClampToEdge, GLEnum.ClampToEdge);
        gl.TexParameter(layers, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
        gl.TexParameter(layers, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
        var targets = new uint[2];
        for (var layer = 0; layer < targets.Length; layer++)
        {
            targets[layer] = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[layer]);
            gl.FramebufferTextureLayer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, texture, 0, layer);
            gl.DrawBuffer(DrawBufferMode.None);
            gl.ReadBuffer(ReadBufferMode.None);
        }
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        return (texture, targets);
    }

    private void Filter(TextureTarget target, GLEnum minify, GLEnum wrapAcross, GLEnum wrapUp)
    {
        gl.TexParameter(target, TextureParameterName.TextureMinFilter, (int)minify);
        gl.TexParameter(target, TextureParameterName.TextureMagFilter, (int)GLEnum.Linear);
        gl.TexParameter(target, TextureParameterName.TextureWrapS, (int)wrapAcross);
        gl.TexParameter(target, TextureParameterName.TextureWrapT, (int)wrapUp);
    }

    private void Bind(uint program, int unit, TextureTarget target, uint texture, string name)
    {
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        gl.BindTexture(target, texture);
        gl.Uniform1(Uniform(program, name), unit);
    }

    private int Uniform(uint program, string name)
    {
        if (!uniforms.TryGetValue((program, name), out var location)) uniforms[(program, name)] = location = gl.GetUniformLocation(program, name);
        return location;
    }

    private void Set(uint program, string name, Matrix4x4 value) => gl.UniformMatrix4(Uniform(program, name), 1, false, (float*)&value);
    private void Set(uint program, string name, Vector4 value) => gl.Uniform4(Uniform(program, name), value);
    private void Set(uint program, string name, Vector3 value) => gl.Uniform3(Uniform(program, name), value);
    private void Set(uint program, string name, Vector2 value) => gl.Uniform2(Uniform(program, name), value);
    private void Set(uint program, string name, float value) => gl.Uniform1(Uniform(program, name), value);

    public void Dispose()
    {
        sheets.Dispose();
        foreach (var program in new[] { plain, shiny, footShadows, skies, shades }) gl.DeleteProgram(program);
        foreach (var texture in new[] { patterns, openness, sky, shadowMap }) gl.DeleteTexture(texture);
        foreach (var target in shadowTargets) gl.DeleteFramebuffer(target);
        gl.DeleteVertexArray(array);
        gl.DeleteVertexArray(empty);
        gl.DeleteBuffer(vertices);
        gl.DeleteBuffer(indices);
    }
}

/// <summary>The programs that ship inside this assembly.</summary>
internal static class ShaderFiles
{
    /// <param name="features">What the texts test with #ifdef.</param>
    public static uint Link(GL gl, string vertex, string fragment, params ReadOnlySpan<string> features)
    {
        var program = gl.CreateProgram();
        uint[] shaders = [Compile(gl, ShaderType.VertexShader, vertex, features), Compile(gl, ShaderType.FragmentShader, fragment, features)];
        foreach (var shader in shaders) gl.AttachShader(program, shader);
        gl.LinkProgram(program);
        if (gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0) throw new InvalidOperationException($"{vertex} and {fragment} don't fit: {gl.GetProgramInfoLog(program)}");
        foreach (var shader in shaders) gl.DeleteShader(shader);
        return program;
    }

    private static uint Compile(GL gl, ShaderType kind, string name, ReadOnlySpan<string> features)
    {
        const string version = "#version 330 core\n";
        var defines = string.Concat(features.ToArray().Select(f => $"#define {f}\n"));
        var shader = gl.CreateShader(kind);
        gl.ShaderSource(shader, version + defines + Text(name));
        gl.CompileShader(shader);
        return gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0
            ? shader
            : throw new InvalidOperationException($"{name}: {gl.GetShaderInfoLog(shader)}");
    }

    private static string Text(string name)
    {
        using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream(name) ?? throw new InvalidOperationException($"The shader {name} is not part of this build.");
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
