/*
 * Resolves the hosted anchor whose id the chosen stone's data carries, and makes the façade a
 * child of it. Enabling starts Search, which waits for tracking, asks, and asks again after a
 * failure until it succeeds or the id proves unknown. Meanwhile AnchorManager.main holds the id
 * and a flag that a search is on; disabling clears the flag and stops the routine.
 */
using System.Collections;
using System.Numerics;

/// <summary>Looks for the anchor that the stone names, and puts the façade there.</summary>
public sealed class SearchSpatialAnchorManager : Component
{
    private const float SecondsToAskAgain = 2, ShortestRotation = 0.5f;

    private ArKeptAnchor? asked;

    public required Facade Facade;

    protected override void OnEnabled() => StartRoutine(Search());

    protected override void OnDisabled()
    {
        StopAllRoutines();
        if (AnchorManager.main is { } manager) manager.bIslookingForAnchor = false;
        // A resolved anchor is spared, as the façade hangs below its node and would be destroyed
        // with it.
        if (asked is { State: not ArKeptState.Success } open) open.Node.Destroy();
    }

    private IEnumerator Search()
    {
        if (DataConfig.main?.myfassadeImage is not { spatialanchorid: { Length: > 0 } id } wanted) yield break;
        Remember(id, isLooking: true);
        while (asked is not { State: ArKeptState.Success })
        {
            while (ArSession.Current is not { TrackingState: ArTrackingState.Tracking }) yield return null;
            asked = Node.Part<ArAnchors>().Resolve(id);
            if (asked is null) yield break;
            while (asked.State == ArKeptState.InProgress) yield return null;
            if (asked.State == ArKeptState.Success) break;
            Log.Warning($"The anchor \"{id}\" wasn't found: {asked.State}.");
            asked.Node.Destroy();
            // An unknown id ends the search, while other failures lead to a new request after two
            // seconds.
            if (asked.State == ArKeptState.NotFound) yield break;
            yield return Wait.Seconds(SecondsToAskAgain);
        }
        Remember(id, isLooking: false);
        Hang(wanted, asked.Node);
        ButtonManager.main?.OnCloudAnchorFindDisableUI();
    }

    private static void Remember(string id, bool isLooking)
    {
        if (AnchorManager.main is { } manager) (manager.activeanchorid, manager.bIslookingForAnchor) = (id, isLooking);
    }

    /// <summary>In the pose that the stone's file gives, seen from the anchor.</summary>
    private void Hang(DataConfig.FassadeImage wanted, Node anchor)
    {
        Facade.Node.SetParent(anchor, keepWorldPose: false);
        Facade.Node.LocalPosition = wanted.position is [var x, var y, var z] ? new(x, y, z) : default;
        // A length of 0.5 or less, as with 0, 0, 0, 0, counts as no rotation, since normalising
        // zero gives no valid one; 0, 0, 0, 2 becomes 0, 0, 0, 1.
        Facade.Node.LocalRotation = wanted.rotation is [var a, var b, var c, var d] && new Quaternion(a, b, c, d) is var turn && turn.Length() > ShortestRotation
            ? Quaternion.Normalize(turn)
            : Quaternion.Identity;
        Facade.StandByItself(asModel: false);
    }
}
