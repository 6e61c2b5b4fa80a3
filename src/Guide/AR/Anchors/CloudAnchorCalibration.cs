using System.Collections;
using System.Numerics;

namespace Lumavo.AR.CloudAnchors;

/// <summary>
/// Finds a place by the anchors that its author has left there. Whoever may leave anchors begins with the first one where
/// there is none, and can add others.
/// </summary>
public sealed partial class CloudAnchorCalibration(AnchorGuide guide, CloudAnchorMarkers markers) : CalibrationMethodBase
{
    private const float _startPrepareTime = 3, Patience = 60, SecondsToAskAgain = 2;

    private Action<CalibrationData>? _onCalibrationComplete;
    private Routine? _run;
    private PromptRequest? question;

    /// <summary>From here the content's place is known: an anchor that was found or left, with its offset from the main one.</summary>
    private (ArKeptAnchor Anchor, PoseRecord? FromMain)? known;

    private static Global Global => Global.Instance;

    private static ARSetupManager? Rig => Global.arSetupManager.OrNull();

    private static bool IsTracking => Rig?.arSessionComponent.TrackingState == ArTrackingState.Tracking;

    /// <summary>Where the content belongs.</summary>
    private Pose Origin => AnchorPoses.OriginFrom(known!.Value.Anchor.Node.WorldPose, known.Value.FromMain);

    public static bool MayLeaveAnchors => Global.settings.appFlow != AppFlow.SelfGuidedWithoutMap && UserManager.CurrentPersona.Can(Access.CloudAnchorPlacement);

    public static bool HasAnchors(StationRecord station) => AnchorsOf(station).Any();

    public override bool IsAvailable() => Global.contentManager.currentStation is { } station && HasAnchors(station);

    public override void BeginCalibration(Action<CalibrationData> callback)
    {
        EndCalibration();
        _onCalibrationComplete = callback;
        if (Global.contentManager.currentStation is { } station) _run = StartRoutine(Calibrate(station));
        else Finish(CalibrationData.Cancelled);
    }

    public override void EndCalibration()
    {
        if (_onCalibrationComplete is not null) Finish(CalibrationData.Cancelled);
    }

    /// <summary>The main one first. From others without an offset nobody could tell where the content belongs.</summary>
    private static IEnumerable<CloudAnchorRecord> AnchorsOf(StationRecord station) =>
        station.additionalCloudAnchors.Where(anchor => anchor.offsetFromMain is not null).Prepend(station.mainCloudAnchor)
            .OfType<CloudAnchorRecord>().Where(anchor => anchor.cloudAnchorID.Length > 0);

    private IEnumerator Calibrate(StationRecord station)
    {
        double since = Clock.Time;
        yield return AwaitToken();
        bool hasLeft = MayLeaveAnchors && !HasAnchors(station);
        if (hasLeft) yield return Leave(station);
        else yield return Find(station, since + Patience);
        if (known is null)
        {
            GiveUp();
            yield break;
        }
        while (MayLeaveAnchors)
        {
            bool? wantsMore = null;
            Ask(hasLeft, answer => wantsMore = answer);
            while (wantsMore is null) yield return null;
            if (!wantsMore.Value) break;
            yield return Leave(station);
            hasLeft = true;
        }
        if (hasLeft) Global.sendingOffer.Ask().Forget();
        var origin = Origin;
        Finish(new(CalibrationResults.Success, origin.Position, origin.Rotation));
    }

    private IEnumerator AwaitToken()
    {
        for (bool? isGranted = null; ; isGranted = null)
        {
            Global.GetAndSetAuthToken(granted => isGranted = granted);
            while (isGranted is null) yield return null;
            if (isGranted.Value) yield break;
            Say("Failed to get auth token. Trying again in a few seconds.");
            yield return Wait.Seconds(SecondsToAskAgain);
        }
    }

    /// <summary>A fresh anchor has no pose of its own for some frames.</summary>
    private static IEnumerator AwaitPoseNotZero(Node anchor)
    {
        while (anchor.Position.LengthSquared() < 1e-10f || MathF.Abs(Quaternion.Normalize(anchor.Rotation).W) > 0.999999f) yield return null;
    }

    /// <summary>Whether to leave another anchor.</summary>
    private void Ask(bool hasLeft, Action<bool> answer)
    {
        guide.Hide();
        question = new("Cloud Anchor", hasLeft ? "CloudAnchors.Hosting.AddMoreMessage" : "CloudAnchors.Resolve.SuccessMsgAddMore", Icon.None, closeOnLostFocus: false)
        {
            promptButtons = hasLeft
                ? [new("Button.Yes", () => answer(true)), new("Button.No", () => answer(false))]
                : [new("CloudAnchors.Resolve.Calibrate", () => answer(false)), new("CloudAnchors.Hosting.AddMore", () => answer(true))],
        };
        Global.genericPopup.Show(question);
    }

    private void GiveUp()
    {
        Say("No anchor was found.");
        Finish(CalibrationData.Cancelled with { results = CalibrationResults.Failure });
        LostCard.Show("Popup.Lost.Anchors", Global.arCalibrationManager.DoCloudAnchorCalibration);
    }

    /// <summary>All is tidied up before anybody hears of it: who hears may begin again at once.</summary>
    private void Finish(CalibrationData result)
    {
        var callback = _onCalibrationComplete;
        _onCalibrationComplete = null;
        _run?.Stop();
        if (question is { } open) Global.genericPopup.Withdraw(open);
        question = null;
        guide.Hide();
        CleanUp();
        callback?.Invoke(result);
    }

    private void CleanUp()
    {
        StopLeaving();
        foreach (var anchor in asked) anchor.Node.Destroy();
        asked.Clear();
        known?.Anchor.OrNull()?.Node.Destroy();
        known = null;
    }

    private static void Say(string what)
    {
        Logger.LogToUI(Logger.LogType.ARTracking, what);
        Logger.LogToConsole(what);
    }
}
