/*
 * Imitates scans of codes and markers and fills the map with test stations, so that the guide can
 * be tried at a desk. A scan starts AR if needed and then takes one of two ways. Where a pose is
 * known for the code and edition, the camera glides there; otherwise the station with the code's
 * number is handed straight to the calibration manager.
 */
using System.Globalization;
using System.Numerics;

namespace Lumavo.Helpers;

/// <summary>Puts the visitor before a code or marker, or a scanned station into the guide, without the walk there.</summary>
public sealed partial class EditorArDebuggingManager : Singleton<EditorArDebuggingManager>
{
    private const double CameraDelay = 0.5;
    private const float CarrySeconds = 1;
    private const double RandomSpread = 0.01;

    /// <summary>Eye and Euler degrees, in the place that belongs to an edition.</summary>
    private static readonly Dictionary<(int Code, string Edition), (Vector3 Eye, Vector3 Degrees)> CodePoses = new()
    {
        [(1, "Olvestra")] = (new(2.96f, 1.4f, 0.1139f), new(20.8f, 88.25f, 0)),
        [(1, "Tours")] = (new(1.2654f, 1.4f, -2.001f), new(12.9f, 121.45f, 0)),
        [(1, "Brisko")] = (new(3.504079f, 1.4f, -3.504325f), new(64.851f, 130.75f, 0)),
        [(2, "Olvestra")] = (new(70.85f, 1.4f, 0.92f), new(22.55f, 92.1f, 0)),
        [(2, "Tours")] = (new(3.251f, 1.4f, 0.8996f), new(8.15f, 12.2f, 0)),
        [(3, "Olvestra")] = (new(153.85f, 1.4f, 79.74f), new(23.1f, 88.3f, 0)),
        [(3, "Tours")] = (new(-2.214f, 1.4f, -1.61f), new(11.65f, -145.9f, 0)),
        [(4, "Olvestra")] = (new(270.65f, 1.4f, 12.14f), new(16.3f, -91, 0)),
        [(4, "Tours")] = (new(-1.374f, 1.4f, 3.26f), new(17.2f, -89.05f, 0)),
        [(5, "Olvestra")] = (new(111.25f, 1.4f, 71.31f), new(19.5f, 1.1f, 0)),
    };

    /// <summary>
    /// One pose for all editions, unlike those of the codes.
    /// </summary>
    private static readonly (Vector3 Eye, Vector3 Degrees) MarkerPose = (new(3.06f, 1.4f, -1.77f), new(24.3f, 75.35f, 0));

    /// <summary>Content that stands in for the place itself, where an edition brings some.</summary>
    public Node? simulatedAREnvironment;

    public void ShowSimulatedAR(bool show)
    {
        if (simulatedAREnvironment.Exists()) simulatedAREnvironment.Active = show;
    }

    public void GpsAccuracyChanged() => Logger.LogToConsole("fake gps accuracy changed");

    public void QRMarker001() => ScanCode(1);
    public void QRMarker002() => ScanCode(2);
    public void QRMarker003() => ScanCode(3);
    public void QRMarker004() => ScanCode(4);
    public void QRMarker005() => ScanCode(5);

    public void ARMarker001()
    {
        StartAR();
        Carry(MarkerPose);
    }

    /// <summary>Fills the tour with stations around the place where the map starts.</summary>
    public void CreateRandomStations(int numStations)
    {
        var (database, settings) = (Global.Instance.databaseManager, Global.Instance.settings);
        // Parsed without regard to the device's language, so that "48.5" keeps its decimal point
        // where a comma is usual.
        double latitude = double.Parse(settings.mapStartingLat, CultureInfo.InvariantCulture);
        double longitude = double.Parse(settings.mapStartingLon, CultureInfo.InvariantCulture);
        for (int i = 0; i < numStations; i++)
            database.CreateStation(new GeoLocation(latitude + Offset(), longitude + Offset()), createTerms: false, dontInvokeEvent: true);
        // Each station was created with its event held back, so listeners hear of the whole batch
        // once.
        database.TriggerDatabaseChangedEvent();

        // Spreads evenly from -0.01 up to just under 0.01 degrees: a random 0.75 gives (1.5 - 1) *
        // 0.01 = 0.005.
        static double Offset() => (Random.Shared.NextDouble() * 2 - 1) * RandomSpread;
    }

    private static void ScanCode(int code)
    {
        var global = Global.Instance;
        bool hasPose = CodePoses.TryGetValue((code, global.settings.projectName), out var pose);
        // Codes 1 to 4 start AR even without a pose, code 5 only with one. In "Tours", code 5 has
        // none, so AR isn't started here and station 005 is set directly.
        if (hasPose || code < 5) StartAR();
        // With a pose only the camera moves; this method then leaves the station unset.
        if (hasPose)
        {
            Carry(pose);
            return;
        }
        string id = code.ToString("000", CultureInfo.InvariantCulture);
        // Station IDs have three digits, so code 3 looks for "003". If no station has that ID,
        // nothing is set.
        if (global.databaseManager.stations.Find(station => station.stationID == id) is { } scanned) global.arCalibrationManager.SetStationFromQR(scanned);
    }

    private static void StartAR()
    {
        // Resumes the visit only while AR is off, so a scan during AR leaves the visit as it is.
        if (!Global.Instance.arCalibrationManager.IsAREnabled) Global.Instance.stationVisit.Resume();
    }

    private static void Carry((Vector3 Eye, Vector3 Degrees) to) => Timers.After(CameraDelay, () =>
    {
        // Asked for after the delay and not at the press, as the surroundings may have come or
        // gone meanwhile. Without them there is no camera to move.
        if (Host.Surroundings is not { } place) return;
        // The start is read now, so the glide begins wherever the eye is after the delay. From (0,
        // 1.4, 0) to the marker, a share of 0.5 puts it at (1.53, 1.4, -0.885).
        var (from, target) = (place.Eye, new Pose(to.Eye, Angles.ToRotation(to.Degrees)));
        Tweens.Between(0, 1, CarrySeconds, share => place.Eye = new Pose(
            Vector3.Lerp(from.Position, target.Position, share),
            Quaternion.Slerp(from.Rotation, target.Rotation, share))).Eased(Ease.InOutSine);
    });
}
