/*
 * Takes an author through leaving one anchor: Leave waits for a tap that PerformHitTest can place,
 * polls HostingCloudAnchor until the surroundings are known well enough, then hosts the anchor and
 * saves its record. BeginLeaving and StopLeaving enclose this and switch plane detection, floor
 * dots and occlusion one way and back. Whether known is already set decides if the new anchor
 * becomes the main one or is measured against it.
 */
using System.Collections;

namespace Lumavo.AR.CloudAnchors;

// Leaving an anchor: a tap puts it down, a walk round it makes the place known, then it is kept for a year.
public sealed partial class CloudAnchorCalibration
{
    private const int ttlDays = 365;
    private const float Farthest = 10, NearestInRadii = 1.5f, SecondsToRead = 3, LongestAnswer = 30;

    private ArAnchor? _anchor;
    private MapQualityIndicator? _qualityIndicator;

    private IEnumerator Leave(StationRecord station)
    {
        BeginLeaving();
        yield return Wait.Seconds(_startPrepareTime);
        while (!PerformHitTest()) yield return null;

        ArKeptAnchor? kept = null;
        while (kept is null)
        {
            while (!HostingCloudAnchor()) yield return null;
            guide.Say("CloudAnchors.Hosting.Processing");
            kept = Rig?.arAnchorManager.Host(_anchor!, ttlDays);
            // After 30 seconds without an answer the state is still InProgress, which counts as a
            // failure below; the placed anchor stays for the next try.
            for (double since = Clock.Time; kept is { State: ArKeptState.InProgress } && Clock.Time - since < LongestAnswer;) yield return null;
            if (kept is { State: ArKeptState.Success }) break;
            Say($"Failed to host the Cloud Anchor with error {kept?.State}");
            kept?.Node.Destroy();
            kept = null;
            guide.Say("CloudAnchors.HostingAdd.Failed");
            // HostingCloudAnchor sets its own text as soon as it is polled again, which would wipe
            // out the failure message.
            yield return Wait.Seconds(SecondsToRead);
        }
        Say($"Succeed to host the Cloud Anchor: {kept.AnchorId}.");
        // Saving measures offsets from this node's pose, so the pose has to be there first.
        yield return AwaitPoseNotZero(kept.Node);
        SaveAnchorToDatabase(station, kept);
        StopLeaving();
    }

    private void BeginLeaving()
    {
        guide.Begin(isFinding: false, "CloudAnchors.Host.InitialToast");
        markers.IsLeaving = true;
        if (known is not null) Global.objectsOrigin.WorldPose = Origin;
        Global.arCalibrationManager.EnablePlaneDetection();
        if (Rig is not { } rig) return;
        rig.arCameraOcclusion.DisableEnvironmentOcclusion();
        ShowFloor(true);
    }

    private void StopLeaving()
    {
        // Without a BeginLeaving before it, or when called twice, this must not switch off plane
        // detection that others use.
        if (!markers.IsLeaving) return;
        (markers.IsLeaving, markers.Fresh) = (false, null);
        _anchor.OrNull()?.Node.Destroy();
        (_anchor, _qualityIndicator) = (null, null);
        ShowFloor(false);
        Global.arCalibrationManager.DisablePlaneDetection(keepInited: true);
        Rig?.arCameraOcclusion.EnableEnvironmentOcclusion(force: false);
    }

    private static void ShowFloor(bool show)
    {
        if (Rig?.Node.Find<FloorDots>() is { } dots) dots.IsAskedFor = show;
    }

    /// <summary>Puts the anchor down where a finger touches a known surface.</summary>
    private bool PerformHitTest()
    {
        // Only the first finger counts, and only in the phase where it touches down outside the
        // UI.
        if (Rig is not { } rig || Fingers.All is not [{ Phase: FingerPhase.Began, BeganOverUi: false } finger, ..]) return false;
        if (rig.arRaycastManager.Nearest(finger.Position) is not { } hit) return false;
        var plane = rig.arPlaneManager.Planes.First(plane => plane.PlaneId == hit.PlaneId);
        markers.Fresh = _anchor = rig.arAnchorManager.Attach(plane, hit.Pose);
        _qualityIndicator = MapQualityIndicator.Build(_anchor.Node);
        _qualityIndicator.DrawIndicator(plane.Alignment, rig.arCamera);
        ShowFloor(false);
        return true;
    }

    /// <summary>Says what still helps; true once enough is known and the camera is in reach.</summary>
    private bool HostingCloudAnchor()
    {
        if (Rig is not { } rig || _qualityIndicator is not { } directions) return false;
        var camera = rig.arCamera.Node;
        directions.UpdateQualityState((int)rig.arAnchorManager.QualityAt(camera.WorldPose));
        float distance = (camera.Position - directions.Node.Position).Length();
        // Distance and angle are judged before quality, so even a complete scan is not hosted from
        // a bad spot. A radius of 0.2 asks for a distance of at least 0.3.
        if (distance < NearestInRadii * directions.Radius) guide.Say("CloudAnchors.HostingAdd.TooClose");
        else if (distance > Farthest) guide.Say("CloudAnchors.HostingAdd.TooFar");
        else if (directions.ReachTopviewAngle) guide.Say("CloudAnchors.HostingAdd.TooHigh");
        else if (directions.ReachQualityThreshold) return true;
        else if (directions.SidesMissing is > 0 and var missing) guide.Say("CloudAnchors.HostingScan.TutorialMessage", missing);
        else guide.Say("CloudAnchors.HostingScan.OnceMore");
        return false;
    }

    /// <summary>The first anchor becomes the main one, to which all later ones are measured.</summary>
    private void SaveAnchorToDatabase(StationRecord station, ArKeptAnchor anchor)
    {
        var record = new CloudAnchorRecord
        {
            cloudAnchorID = anchor.AnchorId, cloudAnchorExpiryDate = DatabaseManager.NowUTCFormatted(Clock.UtcNow.AddDays(ttlDays)),
            cloudAnchorType = CloudAnchorType.Local,
        };
        // Additional anchors hold offsets to the main one, so a new main anchor makes the old ones
        // meaningless and they are cleared.
        if (known is null)
        {
            station.mainCloudAnchor = record;
            station.additionalCloudAnchors.Clear();
            known = (anchor, null);
        }
        else
        {
            (record.offsetFromMain, record.offsetToMain) = AnchorPoses.Offsets(anchor.Node.WorldPose, Origin);
            // An anchor heading 30 degrees and content heading 90 are stored as a turn of 60,
            // which OriginFrom later adds to the anchor's heading.
            station.additionalCloudAnchors.Add(record);
            // Its offsets are in the record now; a main anchor's node lives on in known.
            anchor.Node.Destroy();
        }
        Global.databaseManager.KeepEdit();
    }
}
