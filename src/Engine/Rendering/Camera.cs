using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

public enum ClearMode { Sky, Colour, Depth, Nothing }

/// <summary>Looks along +z of its node and draws what its mask selects.</summary>
public sealed class Camera : Component
{
    private static readonly List<Camera> Cameras = [];

    static Camera() => Host.OnReset(Cameras.Clear);

    /// <summary>The first enabled camera marked <see cref="IsMain"/>.</summary>
    public static Camera? Main => Cameras.Find(camera => camera.IsMain);

    /// <summary>All enabled cameras.</summary>
    public static IReadOnlyList<Camera> All => Cameras;

    public bool IsMain { get; set; }
    public bool Orthographic { get; set; }

    /// <summary>Vertical angle in degrees.</summary>
    public float FieldOfView { get; set; } = 60;

    /// <summary>Half the height of an orthographic view in metres.</summary>
    public float HalfHeight { get; set; } = 5;

    public float Near { get; set; } = 0.1f;
    public float Far { get; set; } = 1000;

    /// <summary>Lower numbers draw first.</summary>
    public int Order { get; set; }

    public int LayerMask { get; set; } = Layers.Everything;

    /// <summary>Layers that are drawn only where the surface of an opening was.</summary>
    public int ThroughOpenings { get; set; }

    public ClearMode Clear { get; set; } = ClearMode.Colour;
    public Colour Background { get; set; } = Colour.Black;

    /// <summary>None draws to the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>Replaces the projection made from angle and planes.</summary>
    public Matrix4x4? CustomProjection { get; set; }

    /// <summary>A full-screen pass before opaque objects, such as the camera picture.</summary>
    public Material? BackgroundPass { get; set; }

    /// <summary>Whether what the background shows hides things that lie farther away.</summary>
    public bool HasSolidBackground { get; set; } = true;

    public PostProfile? Effects { get; set; }

    /// <summary>Its own, or those that a scene brings for the main camera.</summary>
    internal PostProfile? ShownEffects => Effects ?? (IsMain ? PostVolume.Current : null);

    /// <summary>After this camera has drawn.</summary>
    public event Action<Camera>? Drawn;

    public Vector2 PixelSize => Target is { } target ? new(target.Width, target.Height) : Screen.Size;

    public float Aspect => PixelSize.Y > 0 ? PixelSize.X / PixelSize.Y : 1;

    public Matrix4x4 View => Matrix4x4.CreateLookToLeftHanded(Node.Position, Node.Forward, Node.Up);

    /// <summary>Depth from 0 to 1.</summary>
    public Matrix4x4 Projection => CustomProjection ?? (Orthographic
        ? Matrix4x4.CreateOrthographicLeftHanded(HalfHeight * 2 * Aspect, HalfHeight * 2, Near, Far)
        : Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * MathF.PI / 180, Aspect, Near, Far));

    /// <summary>x and y in pixels; z is the signed distance: behind the camera x and y are mirrored.</summary>
    public Vector3 WorldToScreen(Vector3 world)
    {
        var view = WorldToViewport(world);
        return new(view.X * PixelSize.X, view.Y * PixelSize.Y, view.Z);
    }

    /// <summary>x and y from 0 to 1; z is the signed distance.</summary>
    public Vector3 WorldToViewport(Vector3 world)
    {
        var seen = Vector3.Transform(world, View);
        var clip = Vector4.Transform(new Vector4(seen, 1), Projection);
        float w = Orthographic ? 1 : clip.W == 0 ? 1e-9f : clip.W;
        return new(clip.X / w / 2 + 0.5f, clip.Y / w / 2 + 0.5f, seen.Z);
    }

    /// <summary>z is the distance from the camera.</summary>
    public Vector3 ScreenToWorld(Vector3 screen) => ViewportToWorld(new(screen.X / PixelSize.X, screen.Y / PixelSize.Y, screen.Z));

    public Vector3 ViewportToWorld(Vector3 view)
    {
        var projection = Projection;
        float w = Orthographic ? 1 : view.Z;
        var seen = new Vector3(
            ((view.X * 2 - 1) * w - projection.M31 * view.Z - projection.M41) / projection.M11,
            ((view.Y * 2 - 1) * w - projection.M32 * view.Z - projection.M42) / projection.M22,
            view.Z);
        return Matrix4x4.Invert(View, out var inverse) ? Vector3.Transform(seen, inverse) : Node.Position;
    }

    public Ray RayAt(Vector2 screenPoint)
    {
        var near = ScreenToWorld(new(screenPoint, Near));
        var far = ScreenToWorld(new(screenPoint, Near + 1));
        return new(near, Vector3.Normalize(far - near));
    }

    public bool Sees(Bounds bounds) => Frustum.Of(View * Projection).Touches(bounds);

    /// <summary>Draws at once into its target, whatever its flag says.</summary>
    public void RenderOnce() => Drawing.Draw(this);

    /// <summary>Draws at once into this texture, as finely as it can be.</summary>
    public void Photograph(RenderTexture into) => Drawing.Photograph(this, into);

    protected override void OnEnabled() => Cameras.Add(this);

    protected override void OnDisabled() => Cameras.Remove(this);

    internal void TellDrawn() => Drawn.Raise(this);
}

/// <summary>The six planes of a view.</summary>
public readonly struct Frustum
{
    private readonly Vector4 left, right, bottom, top, near, far;

    private Frustum(in Matrix4x4 m)
    {
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        (left, right, bottom, top, near, far) = (w + x, w - x, w + y, w - y, z, w - z);
    }

    public static Frustum Of(in Matrix4x4 viewProjection) => new(viewProjection);

    public bool Touches(in Bounds box) =>
        IsInside(left, box) && IsInside(right, box) && IsInside(bottom, box) && IsInside(top, box) && IsInside(near, box) && IsInside(far, box);

    private static bool IsInside(Vector4 plane, in Bounds box)
    {
        var normal = new Vector3(plane.X, plane.Y, plane.Z);
        return Vector3.Dot(normal, box.Centre) + Vector3.Dot(Vector3.Abs(normal), box.Extents) + plane.W >= 0;
    }
}
