/*
 * Lays a flat dark patch on the lowest ground plane below a surface, fainter the higher that
 * surface hangs. OnCreated makes the patch hidden; OnUpdate keeps it hidden while there is no
 * plane or the scene has shadows off, and otherwise has Lie place it when the floor, the parent or
 * the surface has moved.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>Darkens the floor a little below a picture or video, so that it belongs to the place also where the sun throws no shadow.</summary>
public sealed class ContactShadow(Renderer surface) : Component
{
    private const float Depth = 0.5f, Strength = 0.5f, HighestAbove = 1.2f, AboveFloor = 0.012f;
    private const int JustAboveFloor = 2901;

    private static readonly int Tint = Shader.PropertyId("_TintColor");

    private MeshRenderer spot = null!;
    private (float Floor, int Pose, int Surface) known;

    protected override void OnCreated()
    {
        var material = new Material("Picture") { Queue = JustAboveFloor, MainTexture = SoftShapes.Shade };
        spot = Node.Add(new MeshRenderer { Mesh = SceneTemplates.Ground, SharedMaterial = material, CastsShadow = false, Visible = false });
    }

    protected override void OnUpdate()
    {
        if (Global.Instance.contentManager.currentScene is { shadowsEnabled: false }
            || Global.Instance.arCalibrationManager.lowestGroundPlane.OrNull() is not { } plane)
        {
            spot.Visible = false;
            return;
        }
        var now = (plane.Node.Position.Y, Node.Parent!.PoseVersion, surface.Node.PoseVersion);
        if (now != known) Lie(plane.Node.Position.Y);
        known = now;
        spot.Visible = surface.Visible && surface.Enabled;
    }

    private void Lie(float floor)
    {
        var middle = surface.Node.Position;
        var size = surface.WorldBounds.Size;
        float above = middle.Y - size.Y / 2 - floor;
        // A lower edge 0.6 above the floor gives a share of 0.5 and so an alpha of 0.25; from 1.2
        // up nothing is left. An edge up to 0.3 below the floor still counts as touching it.
        float share = above < -0.3f ? 0 : 1 - Math.Clamp(above / HighestAbove, 0, 1);
        spot.Material!.Set(Tint, LightEstimation.Shade.WithAlpha(Strength * share));

        float scale = Node.Parent!.WorldScale.X;
        Node.Position = new Vector3(middle.X, floor + AboveFloor, middle.Z);
        Node.Rotation = Angles.ToRotation(0, surface.Node.WorldAngles.Y, 0);
        // Dividing by the parent's scale keeps the depth in world units: 0.5 at the floor, 0.74
        // for an edge 0.6 above it.
        Node.LocalScale = new Vector3(surface.Node.LocalScale.X * 1.1f, 1, (Depth + above * 0.4f) / scale);
    }
}
