using System.Numerics;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>
/// Where the sun doesn't reach: one wide map of the whole town and a sharp one around the eye. Each is drawn anew only when
/// needed, and then in pieces: the old one serves until the new one is whole.
/// </summary>
internal sealed unsafe class SunShadows : IDisposable
{
    private const float NearReach = 55;

    /// <summary>Corners of triangles drawn at once.</summary>
    private const int Piece = 60_000;

    private const TextureTarget Layers = TextureTarget.Texture2DArray;

    private readonly GL gl;
    private readonly TownMesh mesh;
    private readonly float reach, sameSun;
    private readonly int size;
    private readonly PlaceProgram program;
    private readonly uint[] targets = new uint[3];
    private int wide, near = 1, spare = 2;
    private IEnumerator<bool>? casting;
    private Daylight? light;
    private Vector2 centre;

    /// <param name="sameSun">Cosine of the angle up to which the sun may move before the shadows lie visibly wrong.</param>
    public SunShadows(GL gl, PlaceProgram program, TownMesh mesh, float reach, int size, float sameSun)
    {
        (this.gl, this.program, this.mesh, this.reach, this.size, this.sameSun) = (gl, program, mesh, reach, size, sameSun);
        Map = gl.GenTexture();
        gl.BindTexture(Layers, Map);
        gl.TexImage3D(
            Layers, 0, InternalFormat.DepthComponent24, (uint)size, (uint)size, (uint)targets.Length, 0,
            PixelFormat.DepthComponent, PixelType.UnsignedInt, null);
        gl.TexParameter(Layers, TextureParameterName.TextureMinFilter, (int)GLEnum.Linear);
        gl.TexParameter(Layers, TextureParameterName.TextureMagFilter, (int)GLEnum.Linear);
        gl.TexParameter(Layers, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToEdge);
        gl.TexParameter(Layers, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToEdge);
        gl.TexParameter(Layers, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
        gl.TexParameter(Layers, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
    }

    public uint Map { get; }

    /// <summary>The layers that hold the wide and the sharp map.</summary>
    public Vector2 InMap => new(wide, near);

    /// <summary>From the world into the wide map, 0 to 1.</summary>
    public Matrix4x4 Wide { get; private set; }

    /// <summary>From the world into the sharp map, 0 to 1.</summary>
    public Matrix4x4 Near { get; private set; }

    public void Settle()
    {
        for (var layer = 0; layer < targets.Length; layer++)
        {
            targets[layer] = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[layer]);
            gl.FramebufferTextureLayer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, Map, 0, layer);
            gl.DrawBuffer(DrawBufferMode.None);
            gl.ReadBuffer(ReadBufferMode.None);
        }
    }

    public void Leave()
    {
        foreach (var target in targets) gl.DeleteFramebuffer(target);
        Array.Clear(targets);
    }

    /// <summary>Renews what lies visibly wrong, a piece with every call; false when nothing is left to do.</summary>
    public bool Follow(in Eye eye, Daylight now)
    {
        casting ??= Next(eye, now);
        if (casting == null) return false;
        if (!casting.MoveNext()) casting = null;
        return true;
    }

    /// <summary>Lets the sharp map be drawn once more.</summary>
    public void Renew() => centre = new(float.PositiveInfinity);

    public void Dispose() => gl.DeleteTexture(Map);

    private IEnumerator<bool>? Next(in Eye eye, Daylight now)
    {
        if (light == null || Vector3.Dot(light.ToSun, now.ToSun) < sameSun)
        {
            (light, centre) = (now, new(float.PositiveInfinity));
            return Cast(now, Vector3.Zero, reach * 1.42f, isNear: false);
        }
        var ahead = new Vector3(eye.View.M13, 0, eye.View.M33);
        var wanted = (eye.Position + ahead * (NearReach * 0.6f)).Flat();
        if ((wanted - centre).Length() < NearReach * 0.3f) return null;
        centre = wanted;
        return Cast(light, wanted.Up(eye.Position.Y), NearReach, isNear: true);
    }

    private IEnumerator<bool> Cast(Daylight light, Vector3 middle, float around, bool isNear)
    {
        var back = reach * 2.5f;
        var look = Matrix4x4.CreateLookToLeftHanded(middle + light.ToSun * back, light.Travels, MathF.Abs(light.ToSun.Y) > 0.95f ? Vector3.UnitZ : Vector3.UnitY);
        var clip = look * Matrix4x4.CreateOrthographicLeftHanded(around * 2, around * 2, 1, back * 2) * TownPainter.ToOpenGl;
        var part = 0;
        do
        {
            part = CastSome(clip, isNear, part);
            yield return true;
        }
        while (part < mesh.Parts);
        var map = clip * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
        if (isNear) (Near, near, spare) = (map, spare, near);
        else (Wide, wide, spare) = (map, spare, wide);
    }

    private int CastSome(in Matrix4x4 clip, bool isNear, int first)
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, targets[spare]);
        gl.Viewport(0, 0, (uint)size, (uint)size);
        gl.Enable(EnableCap.DepthTest);
        gl.DepthFunc(DepthFunction.Lequal);
        gl.DepthMask(true);
        if (first == 0) gl.Clear(ClearBufferMask.DepthBufferBit);
        gl.Disable(EnableCap.CullFace);
        gl.Enable(EnableCap.PolygonOffsetFill);
        gl.PolygonOffset(1.5f, 3);
        program.Use();
        program.Set("view", clip);
        mesh.Bind();
        var next = mesh.DrawCasters(clip, isNear, first, Piece);
        gl.Disable(EnableCap.PolygonOffsetFill);
        return next;
    }
}
