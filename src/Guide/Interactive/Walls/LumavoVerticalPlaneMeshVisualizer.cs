/*
 * Keeps a mesh, a collider and an outline in step with the boundary of one AR plane. Assigning
 * m_Plane subscribes to the boundary and fills the mesh at once; later changes arrive through
 * Follow. Each update decides anew whether the cover is visible, from the tracking state and from
 * whether the plane has been merged into another.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>Covers one real wall with what its renderer shows, as far as the wall is known.</summary>
[Content("LumavoVerticalPlaneMeshVisualizer")]
public sealed class LumavoVerticalPlaneMeshVisualizer : Component
{
    /// <summary>Metres in front of the wall, so that the wall itself doesn't hide it.</summary>
    private const float InFront = 0.07f;

    [Setting("trackingStateVisibilityThreshold")] private ArTrackingState m_TrackingStateVisibilityThreshold = ArTrackingState.Limited;
    [Setting("hideSubsumed")] private bool m_HideSubsumed = true;

    private readonly Mesh covered = new();
    private ArPlane? arPlane;

    public Mesh mesh => covered;

    /// <summary>Shared by all walls, so that they change their pattern together.</summary>
    public Material? Material => Node.Get<MeshRenderer>()?.SharedMaterial;

    public bool hideSubsumed { get => m_HideSubsumed; set => m_HideSubsumed = value; }

    public ArTrackingState trackingStateVisibilityThreshold
    {
        get => m_TrackingStateVisibilityThreshold;
        set
        {
            Log.Info($"Setting visibility threshold of {arPlane?.PlaneId} to {value}. Tracking state is {arPlane?.TrackingState}.");
            m_TrackingStateVisibilityThreshold = value;
        }
    }

    public ArPlane? m_Plane
    {
        get => arPlane;
        set
        {
            // Without this the former plane would go on refilling the same mesh.
            if (arPlane.Exists()) arPlane.BoundaryChanged -= Follow;
            arPlane = value;
            if (arPlane.Exists()) arPlane.BoundaryChanged += Follow;
            // The boundary lies in local X and Z, so Y leads away from the wall.
            Node.LocalPosition = new Vector3(0, InFront, 0);
            UpdateVisibility();
            // BoundaryChanged tells only of later changes, so the shape known now is taken here.
            if (arPlane.Exists()) Follow(arPlane);
        }
    }

    /// <summary>
    /// States are compared by their order: the threshold itself and whatever ranks above it are
    /// shown, what ranks below is hidden.
    /// </summary>
    private bool IsVisible => Enabled && arPlane.Exists() && arPlane.TrackingState >= m_TrackingStateVisibilityThreshold
        && !(m_HideSubsumed && arPlane.MergedInto.Exists());

    protected override void OnUpdate()
    {
        if (!arPlane.Exists()) return;
        if (arPlane.MergedInto.Exists()) Enabled = false;
        UpdateVisibility();
    }

    protected override void OnDisabled()
    {
        if (arPlane.Exists()) arPlane.BoundaryChanged -= Follow;
        UpdateVisibility();
    }

    /// <summary>
    /// The mesh is created by this component and isn't freed along with the node, so it is
    /// destroyed here.
    /// </summary>
    protected override void OnDestroyed() => covered.Destroy();

    /// <summary>What has no area yet keeps what it had.</summary>
    private void Follow(ArPlane plane)
    {
        if (!plane.TryFill(covered)) return;
        if (Node.Get<MeshRenderer>() is { } renderer) renderer.Mesh = covered;
        if (Node.Get<MeshCollider>() is { } collider) collider.Mesh = covered;
        // A corner (1, 2) of the flat boundary becomes the point (1, 0, 2).
        if (Node.Get<LineRenderer>() is { } outline) outline.Points = [.. plane.Boundary.Select(corner => new Vector3(corner.X, 0, corner.Y))];
    }

    private void UpdateVisibility()
    {
        // Switches the renderers and the collider, not the node, so that OnUpdate keeps running
        // and can show the cover again when tracking improves.
        bool isVisible = IsVisible;
        if (Node.Get<MeshRenderer>() is { } renderer) renderer.Visible = isVisible;
        if (Node.Get<LineRenderer>() is { } outline) outline.Visible = isVisible;
        if (Node.Get<MeshCollider>() is { } collider) collider.Enabled = isVisible;
    }
}
