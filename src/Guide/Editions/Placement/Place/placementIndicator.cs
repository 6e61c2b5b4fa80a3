/*
 * Casts a ray from the screen's centre on each update and shows the pattern only where it meets an
 * upward-facing plane. A tap beside the UI goes through Place to DetectRaycast, which measures
 * once more, hands the pattern to the TransformAnchoredObject on the same node and shows the
 * controls for confirming. It then disables this component, so following and dragging don't
 * compete for the pattern.
 */
using System.Numerics;

/// <summary>Lets a pattern follow the floor where the middle of the picture points, until a tap puts it down.</summary>
public sealed class placementIndicator : Component
{
    private ArRaycasts arraycast = null!;
    private ArPlanes myplanemanager = null!;
    private MeshRenderer Indicator_Mesh = null!;
    private Node arCamera = null!;
    private bool placementposeisvalid;
    private Pose placementpose;

    public required Node Indicator;

    /// <summary>A touch only triggers: the pattern always comes to where the middle of the picture points.</summary>
    public void DetectRaycast()
    {
        if (!TryGetTouchPosition(out _) || IsPointerOverUIObject()) return;
        updateplacementpose();
        // With no floor in the middle nothing is handed over, and the pattern goes on following
        // until a later tap.
        if (!placementposeisvalid) return;
        var adjustment = Node.Part<TransformAnchoredObject>();
        adjustment.targetObbject = Indicator;
        adjustment.Enabled = true;
        var controls = PlaceParts.Find(PlaceParts.Canvas).Part(PlaceParts.Controls);
        controls.Part("btn_MPBestatigen").Active = true;
        controls.Part("icons_transformmuster").Active = true;
        // Ends OnUpdate and, through OnDisabled, the tap subscription; otherwise the next update
        // would pull the pattern back to the centre.
        Enabled = false;
    }

    public void updateplacementpose()
    {
        var hit = arraycast.Nearest(Screen.Size / 2, ArTargets.Boxes);
        // A missing hit fails the pattern too, so hit has a value wherever MoveIndicator is
        // called.
        placementposeisvalid = hit is { PlaneId: var plane } && IsFloor(plane);
        Indicator_Mesh.Visible = placementposeisvalid;
        if (placementposeisvalid) MoveIndicator(hit!.Value.Pose);
    }

    public static bool TryGetTouchPosition(out Vector2 position)
    {
        bool touches = Fingers.All.Count > 0;
        position = touches ? Fingers.All[0].Position : default;
        return touches;
    }

    public static bool IsPointerOverUIObject() => Pointer.HitTest(Fingers.LastPosition) is not null;

    protected override void OnEnabled()
    {
        arraycast = Node.Part<ArRaycasts>();
        myplanemanager = Node.Part<ArPlanes>();
        Indicator_Mesh = Indicator.Find<MeshRenderer>(includeInactive: true)!;
        Indicator_Mesh.Visible = false;
        arCamera = Node.FindNode(PlaceParts.Camera)!;
        Fingers.Tapped += Place;
    }

    protected override void OnDisabled() => Fingers.Tapped -= Place;

    protected override void OnUpdate() => updateplacementpose();

    private void Place(Tap tap)
    {
        if (!tap.OverUi) DetectRaycast();
    }

    /// <summary>Turned away from the camera, so that a picture standing there is seen from its front.</summary>
    private void MoveIndicator(Pose hit)
    {
        placementpose = hit;
        Indicator.Position = hit.Position;
        // Without the height the pattern stays upright: a camera at (0, 1.5, 0) and a hit at (0,
        // 0, 2) give (0, 0, 2). Straight below the camera no direction is left, and the last
        // rotation stays.
        var away = (hit.Position - arCamera.Position) with { Y = 0 };
        if (away.LengthSquared() > 1e-6f) Indicator.Rotation = Angles.Look(away, Vector3.UnitY);
    }

    private bool IsFloor(int planeId)
    {
        for (int i = 0; i < myplanemanager.Planes.Count; i++)
            if (myplanemanager.Planes[i] is { Alignment: ArPlaneAlignment.HorizontalUp } plane && plane.PlaneId == planeId) return true;
        return false;
    }
}
