/*
 * Turns a station's place on earth into a position and rotation in the scene. BeginCalibration
 * starts the routine Calibrate, which waits for the AR session, gets a token, switches earth
 * tracking on, waits until the camera's pose is exact enough and then requests an anchor on the
 * terrain. Success, GiveUp and EndCalibration lead to Finish, which clears the shared request and
 * routine and hands the result to the callback. LocatingCard shows the progress meanwhile.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR;

/// <summary>How well a place on earth has to be known, in metres and degrees.</summary>
public readonly record struct AccuracyMeasurement(float targetHorizontalAccuracy, float targetYawAccuracy)
{
    /// <summary>
    /// Both errors have to be small enough, and one that equals its target counts as met.
    /// </summary>
    public bool IsMetBy(ArEarthPose camera) => camera.HorizontalAccuracy <= targetHorizontalAccuracy && camera.YawAccuracy <= targetYawAccuracy;
}

/// <summary>
/// Finds the place by satellites and by the houses that the camera sees. A station without a stored position takes the one
/// where the visitor stands.
/// </summary>
public sealed class GeospatialCalibrationAsync(LocatingCard locateEcaStep) : CalibrationMethodBase
{
    /// <summary>
    /// LeastSeconds, SecondsForDesired and Patience count from BeginCalibration, so waiting for the
    /// session and the token uses them up too. SecondsToPrepare and SecondsToRecover count from the
    /// step that they belong to.
    /// </summary>
    private const float SecondsToPrepare = 3, SecondsToRecover = 5, LeastSeconds = 7.5f, SecondsForDesired = 15, Patience = 30, SecondsToAskAgain = 2;
    private const int MostRefusals = 3;

    public AccuracyMeasurement desiredAccuracyTargets = new(1, 2), minimumAccuracyTargets = new(2, 3);

    private bool _isCalibrating, _calibrationTimeOutReached;
    private double _timeAtStart;
    private Action<CalibrationData>? _callback;
    private Routine? _calibrationRoutine;
    /// <summary>
    /// Kept in a field so that Finish can cancel it and destroy its anchor even when the routine is
    /// stopped halfway.
    /// </summary>
    private ArTerrainRequest? request;

    private static Global Global => Global.Instance;

    private static ArEarth? Earth => Global.arSetupManager.OrNull()?.arEarthManager;

    private double SecondsSinceStart => Clock.Time - _timeAtStart;

    public override bool IsAvailable() => true;

    public override void BeginCalibration(Action<CalibrationData> callback)
    {
        // A run that is still going ends first, so its own callback hears of the cancelling before
        // the next line replaces it.
        EndCalibration();
        (_callback, _isCalibrating, _timeAtStart) = (callback, true, Clock.Time);
        _calibrationRoutine = StartRoutine(Calibrate(Global.contentManager.currentStation));
    }

    public override void EndCalibration()
    {
        if (_isCalibrating) Finish(CalibrationData.Cancelled);
    }

    /// <summary>All is tidied up before anybody hears of it: who hears may begin again at once.</summary>
    private void Finish(CalibrationData result)
    {
        // Cleared before the callback runs, so an EndCalibration from within the callback does
        // nothing and no result is told twice.
        _isCalibrating = false;
        _calibrationRoutine?.Stop();
        request?.Cancel();
        request?.Anchor.OrNull()?.Node.Destroy();
        request = null;
        locateEcaStep.Hide();
        _callback?.Invoke(result);
    }

    /// <summary>Says so, and leaves it to the visitor whether to look again.</summary>
    private void GiveUp(string reason)
    {
        Say(reason);
        Finish(CalibrationData.Cancelled with { results = CalibrationResults.Failure });
        LostCard.Show("Popup.Lost.Message", Global.arCalibrationManager.DoGeospatialCalibration);
    }

    private IEnumerator Calibrate(StationRecord? station)
    {
        while (ArSession.Current?.RunState is not (ArRunState.Ready or ArRunState.Initialising or ArRunState.Tracking)) yield return null;
        for (int refusals = 0; ;)
        {
            // Null means that the answer is still to come. It is declared inside the loop, so each
            // try waits for its own answer.
            bool? isGranted = null;
            Global.GetAndSetAuthToken(granted => isGranted = granted);
            while (isGranted is null) yield return null;
            if (isGranted.Value) break;
            Say("Failed to get auth token. Trying again in a few seconds.");
            // Counted before the wait: the first and second refusals are each followed by two
            // seconds, the third gives up at once.
            if (++refusals == MostRefusals)
            {
                GiveUp("Failed to get auth token after 3 attempts.");
                yield break;
            }
            yield return Wait.Seconds(SecondsToAskAgain);
        }

        Say("Starting to check for Earth localization.");
        if (Earth is not { Support: ArEarthSupport.Supported } earth)
        {
            GiveUp("Geospatial API is not supported by this device.");
            yield break;
        }
        // The card gets the desired targets, not the minimum ones, so its bars need not be full
        // when the looser targets let the calibration go on.
        locateEcaStep.Follow(earth, desiredAccuracyTargets);
        earth.IsOn = true;
        yield return Wait.Seconds(SecondsToPrepare);
        // Only an internal error gets these five seconds to pass; any other state is judged at
        // once by the next check.
        for (double since = Clock.Time; earth.State == ArEarthState.InternalError && Clock.Time - since < SecondsToRecover;) yield return null;
        if (earth.State != ArEarthState.Enabled)
        {
            GiveUp(earth.State == ArEarthState.NotAuthorised ? "Geospatial API is not authorized." : "Geospatial API is not enabled.");
            yield break;
        }

        // Even an exact pose has to wait until 7.5 seconds have passed since the start.
        while (SecondsSinceStart < LeastSeconds || !IsExactEnough(earth.CameraPose))
        {
            // Past 15 seconds this lets IsExactEnough accept the minimum targets from the next
            // pass on.
            if (SecondsSinceStart > SecondsForDesired) _calibrationTimeOutReached = true;
            if (SecondsSinceStart > Patience || earth.State != ArEarthState.Enabled)
            {
                GiveUp("The place on earth isn't known well enough.");
                yield break;
            }
            yield return null;
        }

        Say("Target accuracy reached. Starting calibration.");
        // Read once, so that the anchor and the pose that Keep stores come from the same moment.
        var camera = earth.CameraPose;
        // Null when there is no station, no pose or one that isn't marked valid; the visitor's own
        // place is used then.
        var stored = station?.anchorPose is { isValid: true } known ? known : null;
        request = stored is null
            ? earth.AnchorOnTerrain(camera.Latitude, camera.Longitude, 0, camera.Rotation)
            : earth.AnchorOnTerrain(stored.latitude, stored.longitude, 0, RotationOf(stored));
        while (request.State == ArRequestState.Pending && SecondsSinceStart < Patience) yield return null;
        // Also reached when patience ran out while the request was pending; Finish, called by
        // GiveUp, then cancels it.
        if (request.Anchor is not { } anchor)
        {
            GiveUp("Geospatial API resolve anchor on terrain failed.");
            yield break;
        }
        while (anchor.Node.Position.LengthSquared() < 1e-10f || IsNone(anchor.Node.Rotation)) yield return null;

        // Done only after the anchor was resolved, so a failed try leaves the station as it was.
        if (stored is null && station is not null) Keep(camera, station);
        // Position and rotation are values, read before Finish destroys the anchor's node.
        Finish(new(CalibrationResults.Success, anchor.Node.Position, anchor.Node.Rotation));
    }

    /// <summary>
    /// With targets of 1 m and 2° desired and 2 m and 3° at least, a pose of 1.5 m and 2.5° passes
    /// only once the flag is set.
    /// </summary>
    private bool IsExactEnough(ArEarthPose camera) =>
        desiredAccuracyTargets.IsMetBy(camera) || _calibrationTimeOutReached && minimumAccuracyTargets.IsMetBy(camera);

    /// <summary>Older tours know the heading only.</summary>
    private static Quaternion RotationOf(AnchorPose stored) => IsNone(stored.eunRotation)
        ? Angles.ToRotation(0, (float)(180 - stored.heading), 0)
        : stored.eunRotation;

    /// <summary>No turn at all, or four zeros where nothing was stored.</summary>
    private static bool IsNone(Quaternion rotation) => Math.Abs(rotation.W) > 0.999999f || rotation == default;

    /// <summary>Where its author stands is where the place is from now on; for anybody else, until the program ends.</summary>
    private static void Keep(ArEarthPose camera, StationRecord station)
    {
        // The pose is marked valid, so the next calibration of this station takes the stored place
        // instead of the visitor's.
        station.anchorPose = new()
        {
            isValid = true, latitude = camera.Latitude, longitude = camera.Longitude, altitude = camera.Altitude,
            heading = camera.Heading, eunRotation = camera.Rotation,
        };
        if (UserManager.CurrentPersona?.Can(Access.CloudAnchorPlacement) == true) Global.databaseManager.KeepEdit();
    }

    private static void Say(string what)
    {
        Logger.LogToUI(Logger.LogType.Logic, what);
        Logger.LogToConsole(what);
    }
}
