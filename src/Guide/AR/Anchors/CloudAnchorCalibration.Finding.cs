/*
 * Looks for the station's anchors in rounds: Find asks for all of them at once, then lets
 * LookAtAnswers check the pending ones every frame. The first success goes into known, which ends
 * the search; a round without one starts over until the deadline. If that passes, known stays
 * null.
 */
using System.Collections;

namespace Lumavo.AR.CloudAnchors;

// Looking for the anchors that the station has: the first one tells where the content belongs.
public sealed partial class CloudAnchorCalibration
{
    private readonly List<ArKeptAnchor> asked = [];

    /// <summary>Asks anew when all anchors were missed, as long as there is time.</summary>
    private IEnumerator Find(StationRecord station, double deadline)
    {
        guide.Begin(isFinding: true, "CloudAnchors.Resolve.InitialToast");
        while (known is null && Clock.Time < deadline)
        {
            yield return Wait.Seconds(_startPrepareTime);
            while (!IsTracking && Clock.Time < deadline) yield return null;
            if (Rig is not { } rig) yield break;
            foreach (var record in AnchorsOf(station))
            {
                if (rig.arAnchorManager.Resolve(record.cloudAnchorID) is { } anchor) asked.Add(anchor);
                else Say($"Failed to resolve Cloud Anchor: {record.cloudAnchorID}.");
            }
            while (known is null && asked.Count > 0 && Clock.Time < deadline)
            {
                yield return null;
                LookAtAnswers(station);
            }
            // The anchor that was found has already left the list, so only requests still pending
            // are destroyed here.
            foreach (var anchor in asked) anchor.Node.Destroy();
            asked.Clear();
        }
        if (known is not { } found) yield break;
        guide.Say("CloudAnchors.Resolve.SuccessToast");
        yield return AwaitPoseNotZero(found.Anchor.Node);
    }

    private void LookAtAnswers(StationRecord station)
    {
        // Backwards, because answered entries are removed on the way; if two succeed in one frame,
        // the one asked for later wins.
        for (int i = asked.Count - 1; i >= 0; i--)
        {
            var anchor = asked[i];
            if (anchor.State == ArKeptState.InProgress) continue;
            asked.RemoveAt(i);
            if (anchor.State == ArKeptState.Success && known is null)
            {
                Say($"Succeed to resolve the Cloud Anchor: {anchor.AnchorId}");
                // The main anchor is not among the additional ones, so its offset is null, which
                // OriginFrom takes as none.
                known = (anchor, station.additionalCloudAnchors.Find(record => record.cloudAnchorID == anchor.AnchorId)?.offsetFromMain);
                continue;
            }
            Say($"Failed to resolve the Cloud Anchor {anchor.AnchorId} with error {anchor.State}.");
            anchor.Node.Destroy();
        }
    }
}
