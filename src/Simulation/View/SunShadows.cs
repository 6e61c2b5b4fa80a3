using System.Numerics;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>Where the sun doesn't reach: one wide map of the whole town and a sharp one around the eye, drawn anew only when needed.</summary>
internal sealed unsafe class SunShadows : IDisposable
{
    private const float NearReach = 55;
    private const int PartsAtOnce = 12;
    private const TextureTarget Layers = TextureTarget.Texture2DArray;

    private readonly GL gl;
    private readonly TownMesh mesh;
    private readonly float reach;
    private readonly int size;
    private readonly PlaceProgram program;
    private readonly uint[] targets = new uint[2];
    private Vector2 centre = new(float.PositiveInfinity);

    public SunShadows(GL gl, TownMesh mesh, float reach, int size)
    {
        (this.gl, this.mesh, this.reach, this.size) = (gl, mesh, reach, size);
        program = new PlaceProgram(gl, "Shadow.vert", "Shadow.frag");
        Map = gl.GenTexture();
        gl.BindTexture(Layers, Map);
        gl.TexImage3D(Layers, 0, InternalFormat.DepthComponent24, (uint)size, (uint)size, 2, 0, PixelFormat.DepthComponent, PixelType.UnsignedInt, null);
        gl.TexParameter(Layers, TextureParameterName.TextureMinFilter, (int)GLEnum.Linear);
        gl.TexParameter(Layers, TextureParameterName.TextureMagFilter, (int)GLEnum.Linear);
        gl.TexParameter(Layers, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToEdge);
        gl.TexParameter(Layers, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToEdge);
        gl.TexParameter(Layers, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
        gl.TexParameter(Layers, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
        for (var layer = 0; layer < targets.Length; layer++)
        {
            targets[layer] = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[layer]);
            gl.FramebufferTextureLayer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, Map, 0, layer);
            gl.DrawBuffer(DrawBufferMode.None);
            gl.ReadBuffer(ReadBufferMode.None);
        }
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
    }

    /// <summary>Layer 0 is the wide one.</summary>
    public uint Map { get; }

    /// <summary>From the world into the wide map, 0 to 1.</summary>
    public Matrix4x4 Wide { get; private set; }

    /// <summary>From the world into the sharp map, 0 to 1.</summary>
    public Matrix4x4 Near { get; private set; }

    /// <summary>Casts the wide map before anybody looks, some parts of the town with every step.</summary>
    public IEnumerable<bool> Begin(Daylight light)
    {
        for (var first = 0; first < mesh.Parts; first += PartsAtOnce)
        {
            Wide = CastWide(light, first..Math.Min(first + PartsAtOnce, mesh.Parts));
            yield return true;
        }
    }

    /// <param name="hasChanged">The light is not that of the last time.</param>
    public void Follow(in Eye eye, Daylight light, bool hasChanged)
    {
        if (hasChanged) Wide = CastWide(light, ..);
        var ahead = new Vector3(eye.View.M13, 0, eye.View.M33);
        var wanted = (eye.Position + ahead * (NearReach * 0.6f)).Flat();
        if (!hasChanged && (wanted - centre).Length() < NearReach * 0.3f) return;
        centre = wanted;
        Near = Cast(light, wanted.Up(eye.Position.Y), NearReach, 1, ..);
    }

    public void Dispose()
    {
        program.Dispose();
        gl.DeleteTexture(Map);
        foreach (var target in targets) gl.DeleteFramebuffer(target);
    }

    private Matrix4x4 CastWide(Daylight light, Range some) => Cast(light, Vector3.Zero, reach * 1.42f, 0, some);

    /// <summary>The first parts clear the map.</summary>
    private Matrix4x4 Cast(Daylight light, Vector3 middle, float around, int layer, Range some)
    {
        var back = reach * 2.5f;
        var look = Matrix4x4.CreateLookToLeftHanded(middle + light.ToSun * back, light.Travels, MathF.Abs(light.ToSun.Y) > 0.95f ? Vector3.UnitZ : Vector3.UnitY);
        var clip = look * Matrix4x4.CreateOrthographicLeftHanded(around * 2, around * 2, 1, back * 2) * TownPainter.ToOpenGl;

        var before = stackalloc int[5];
        gl.GetInteger(GetPName.DrawFramebufferBinding, before);
        gl.GetInteger(GetPName.Viewport, before + 1);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[layer]);
        gl.Viewport(0, 0, (uint)size, (uint)size);
        gl.Enable(EnableCap.DepthTest);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.DepthMask(true);
        if (some.Start.Value == 0) gl.Clear(ClearBufferMask.DepthBufferBit);
        gl.Disable(EnableCap.CullFace);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(1.5f, 3);
        program.Use();
        program.Set("view", clip);
        mesh.Bind();
        mesh.DrawCasters(clip, isNear: layer == 1, some);
        gl.Disable(EnableCap.PolygonOffsetFill);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, (uint)before[0]);
        gl.Viewport(before[1], before[2], (uint)before[3], (uint)before[4]);
        return clip * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
    }
}
