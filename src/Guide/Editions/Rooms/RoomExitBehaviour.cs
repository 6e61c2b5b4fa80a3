namespace Lumavo.General;

/// <summary>
/// A spot in a station's scene that the floor plan knows as well: once the scene stands where it belongs, the plan is laid on
/// the house. Its object's name ends with that of the reference point.
/// </summary>
[Content("RoomExitBehaviour")]
public sealed class RoomExitBehaviour : Component
{
    /// <summary>Shows authors where it is.</summary>
    [Setting("mesh")] public Node? Mesh;

    private static Node? floorPlan;

    private Node? referencePoint, referencePointParent;

    static RoomExitBehaviour() => Host.OnReset(() => floorPlan = null);

    public static Node? FloorPlan => floorPlan.OrNull() ?? (floorPlan = VisionMLManager.GetInstance()?.RoomTracking.Node);

    private static AR.ARCalibrationManager Calibration => Global.Instance.arCalibrationManager;

    /// <summary>A scene is made when it is first shown, which is after its calibration.</summary>
    protected override void OnStarted()
    {
        Calibration.OnCalibrationSuccess += PositionReferencePoint;
        if (Calibration.IsCalibrated()) PositionReferencePoint();
    }

    protected override void OnDestroyed()
    {
        if (Global.isInstantiated) Calibration.OnCalibrationSuccess -= PositionReferencePoint;
    }

    protected override void OnUpdate()
    {
        if (Mesh.Exists() && Mesh.Active != EditToolbar.IsShown()) Mesh.Active = !Mesh.Active;
    }

    /// <summary>The reference point comes here and takes the whole plan along.</summary>
    public void PositionReferencePoint()
    {
        if (FloorPlan is not { } plan) return;
        referencePoint = plan.FindAll<SceneObjectRelationship>(includeInactive: true)
            .Find(point => point.identifier.Length > 0 && Node.Name.EndsWith(point.identifier, StringComparison.Ordinal))?.Node;
        if (referencePoint is not { } point)
        {
            Log.Warning($"The floor plan has no reference point for \"{Node.Name}\".");
            return;
        }
        referencePointParent = point.Parent;
        var planParent = plan.Parent;
        point.SetParent(null, keepWorldPose: true);
        plan.SetParent(point, keepWorldPose: true);
        point.WorldPose = Node.WorldPose;
        plan.SetParent(planParent, keepWorldPose: true);
        point.SetParent(referencePointParent, keepWorldPose: true);
        VisionMLManager.GetInstance()?.LieOnHouse();
    }
}
