using System.Numerics;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>How far away things are, seen from the sun. It is kept as long as neither sun nor things move.</summary>
internal sealed class ShadowMap : IDisposable
{
    /// <summary>From clip space to texture points and depth, both from 0 to 1.</summary>
    private static readonly Matrix4x4 ToTexture = new(0.5f, 0, 0, 0, 0, 0.5f, 0, 0, 0, 0, 1, 0, 0.5f, 0.5f, 0, 1);

    private readonly Gpu gpu;
    private readonly uint framebuffer;
    private (long Contents, Matrix4x4 Matrix)? drawn;

    public ShadowMap(Gpu gpu)
    {
        this.gpu = gpu;
        Texture = new GpuTexture(gpu, 1, 1, PixelLayout.Shadow);
        framebuffer = gpu.Gl.GenFramebuffer();
    }

    public int Size => 2048;

    /// <summary>A single point until something casts a shadow: most programs begin without, and memory takes time.</summary>
    public GpuTexture Texture { get; private set; }

    /// <summary>Whether the next picture has shadows.</summary>
    public bool IsLit { get; private set; }

    /// <summary>From the world to texture points.</summary>
    public Matrix4x4 Matrix { get; private set; } = Matrix4x4.Identity;

    /// <summary>How far a surface is lifted towards its front before looking it up, so that it doesn't shade itself.</summary>
    public float Lift { get; private set; }

    public void Off() => IsLit = false;

    /// <summary>Looks down at the box from the sun. False when the texture already shows just that.</summary>
    public bool Aim(Bounds box, Vector3 towardsSun, long contents, out View view)
    {
        IsLit = true;
        var up = MathF.Abs(towardsSun.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY;
        // The softened rim of a shadow needs some room too.
        var seen = box.Transform(Matrix4x4.CreateLookToLeftHanded(box.Centre, -towardsSun, up)).Extents * 1.05f + new Vector3(0.05f);
        var eye = box.Centre + towardsSun * seen.Z;
        var matrix = Matrix4x4.CreateLookToLeftHanded(eye, -towardsSun, up);
        var projection = Matrix4x4.CreateOrthographicLeftHanded(seen.X * 2, seen.Y * 2, 0, seen.Z * 2);
        view = new(matrix, projection, eye, -towardsSun, IsFlat: true);
        Matrix = matrix * projection * ToTexture;
        Lift = Math.Max(seen.X, seen.Y) * 2 / Size * 1.5f;
        if (drawn == (contents, Matrix)) return false;
        drawn = (contents, Matrix);
        return true;
    }

    public void Bind()
    {
        gpu.BindFramebuffer(framebuffer);
        if (Texture.Width < Size) Unfold();
        gpu.Viewport(0, 0, Size, Size);
    }

    private void Unfold()
    {
        Texture.Dispose();
        Texture = new GpuTexture(gpu, Size, Size, PixelLayout.Shadow);
        gpu.Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, Texture.Handle, 0);
        gpu.Gl.DrawBuffer(DrawBufferMode.None);
        gpu.Gl.ReadBuffer(ReadBufferMode.None);
    }

    public void Dispose()
    {
        Texture.Dispose();
        gpu.Retire(GpuResource.Framebuffer, framebuffer);
    }
}
