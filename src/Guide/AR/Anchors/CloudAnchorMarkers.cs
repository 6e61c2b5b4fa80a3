namespace Lumavo.AR.CloudAnchors;

/// <summary>Shows authors where the station's anchors stand, the main one twice as large as the others.</summary>
public sealed class CloudAnchorMarkers : Component
{
    private const float MainHeight = 1, FreshHeight = 0.3f;

    private readonly PinField pins = new("anchor");

    /// <summary>Somebody leaves an anchor: it is seen while it has no record yet, and the others, small, beside it.</summary>
    public bool IsLeaving { get; set; }

    public ArAnchor? Fresh { get; set; }

    private static Global Global => Global.Instance;

    private static bool IsEditing => EditToolbar.IsShown() && Global.arCalibrationManager.IsCalibrated();

    protected override void OnUpdate()
    {
        if (Global.arSetupManager is null) return;
        if (Fresh.Exists()) pins.Add(Fresh.Node.Position, AnchorPoses.HeadingOf(Fresh.Node.Rotation), FreshHeight);
        if ((IsLeaving || IsEditing) && Global.contentManager.currentStation is { calibrationMode: CalibrationMode.CloudAnchor, mainCloudAnchor: not null } station)
            ShowAll(station, IsLeaving ? FreshHeight : MainHeight);
        pins.Draw();
    }

    protected override void OnDestroyed() => pins.Destroy();

    private void ShowAll(StationRecord station, float height)
    {
        var origin = Global.objectsOrigin.WorldPose;
        pins.Add(origin.Position, Angles.From(origin.Rotation).Y, height);
        foreach (var anchor in station.additionalCloudAnchors)
        {
            if (anchor.offsetToMain is not { } offset) continue;
            var (at, heading) = AnchorPoses.FromOrigin(origin, offset);
            pins.Add(at, heading, height / 2);
        }
    }
}
