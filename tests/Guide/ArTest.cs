using System.Numerics;

namespace Lumavo.Tests;

/// <summary>The demo with the camera switched on; the test itself says what the camera sees.</summary>
public abstract class ArTest : GuideTest
{
    /// <param name="seesCamera">Nothing lies over the camera's picture: no introduction, no question.</param>
    /// <param name="map">The device's own map of the place.</param>
    protected ArTest(bool seesCamera = false, string edition = "demo", string? map = null)
    {
        Device.MapFile = map;
        if (seesCamera)
        {
            Preferences.Set(AppStatus.showStartOnboardingKey, 0);
            Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        }
        BeginBlind(edition);
    }

    /// <summary>Blind until a test says what it sees; once more after <see cref="GuideTest.TakeUp"/>.</summary>
    protected static void BeginBlind(string edition = "demo")
    {
        ArDevice.Current = new BlindPhone();
        Ahead = null;
        Enter(Edition.Load(edition));
        Assert.True(Host.RunUntil(() => Global.databaseManager.stations.Count > 0, 5));
        Global.settings.useQRMarkersForStationDetection = false;
    }

    /// <summary>What the camera guesses that lies in the middle of its picture.</summary>
    protected static Pose? Ahead { get; set; }

    protected static Global Global => Global.Instance;

    protected static ARCalibrationManager Calibration => Global.arCalibrationManager;

    protected static ARCoachingOverlay Coaching => Global.arCoachingOverlay;

    protected static void SwitchOn(string station = "101", Action<StationRecord>? change = null) => InFrame(() => Enter(station, change));

    protected static void InFrame(Action act)
    {
        LeaveTestRunner();
        Timers.NextFrame(act);
        Host.Run(0.02);
    }

    private static void Enter(string station, Action<StationRecord>? change)
    {
        var record = Global.databaseManager.stations.Find(candidate => candidate.stationID == station)!;
        change?.Invoke(record);
        Global.contentManager.SetCurrentStation(record, true);
        Global.contentManager.SetCurrentScene(record.scenes.Find(scene => scene.active));
        Global.currentLocationManager.isCameraUIStarted = true;
        Calibration.OnCameraOnboardingFinished();
    }

    protected static void SeePlane(int id, float height, ArPlaneAlignment alignment = ArPlaneAlignment.HorizontalUp, float at = 1) =>
        ArDevice.TellPlanes([new ArPlaneReading(id, new(new(0, height, at), Quaternion.Identity), alignment,
            [new(-1, -1), new(-1, 1), new(1, 1), new(1, -1)], ArTrackingState.Tracking)], []);

    protected static void SeePrint(Vector3 at, Quaternion turned) => ArDevice.TellImages([new ArImageReading("first-ship", new(at, turned), ArTrackingState.Tracking)]);

    /// <summary>Up to the moment at which the board is looked for.</summary>
    protected static void FindFloor()
    {
        Host.Run(2.5);
        SeePlane(1, -1.4f);
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrating(), 10), "No board is looked for.");
    }

    /// <summary>Up to content that stands where it belongs.</summary>
    protected static void ArriveAtStation()
    {
        SwitchOn();
        FindFloor();
        SeePrint(new(0, 0, 3), Angles.ToRotation(-90, 0, 0));
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrated(), 20), "The station is not calibrated.");
    }

    /// <summary>What answers beyond the phone; nothing does before a test says so.</summary>
    protected static IArPlaceService? Services { set => ((BlindPhone)ArDevice.Current!).PlaceService = value; }

    private sealed class BlindPhone : IArDevice
    {
        public IArPlaceService? PlaceService { get; set; }
        public bool IsSupported => true;
        public bool SeesDepth => true;
        public bool SeesPeople => false;

        public void Begin() => ArDevice.TellState(ArRunState.Tracking, ArTrackingState.Tracking);
        public void End() { }
        public IArPicture? TakePicture() => null;
        public ArMappingQuality QualityAt(Pose pose) => ArMappingQuality.Good;

        public bool Estimate(Ray ray, out Pose surface)
        {
            surface = Ahead ?? Pose.Identity;
            return Ahead is not null;
        }
    }
}
