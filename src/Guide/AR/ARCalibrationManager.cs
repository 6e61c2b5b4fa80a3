namespace Lumavo.AR;

/// <summary>
/// Switches the camera view on and off, and leads the visitor from the floor scan to content that stands where it belongs.
/// </summary>
public sealed partial class ARCalibrationManager(
    CalibrationMethodBase marker, CalibrationMethodBase cloudAnchor, CalibrationMethodBase geospatial, CalibrationMethodBase freePlacement, CalibrationMethodBase missing) : Component
{
    private const string VisitedKey = "visited_";
    private const double HeartbeatInterval = 0.75;

    /// <summary>After AR was switched on or off.</summary>
    public event Action? OnARChanged;

    /// <summary>A calibration method has succeeded, or none was needed.</summary>
    public event Action? OnCalibrationSuccess;

    private readonly CalibrationMethodBase[] methods = [geospatial, marker, cloudAnchor, freePlacement];
    private bool _isCalibrated, _isCalibrating;
    private double? calibratedSince;
    private Timer? heartbeat, celebration;

    /// <summary>The station's print was found, and its code, since the last reset.</summary>
    public bool didInitWithMarker, didInitWithQR;

    private static Global Global => Global.Instance;

    private static ProjectConfiguration Settings => Global.settings;

    private static ARSetupManager? Rig => Global.arSetupManager;

    private static StationRecord? Station => Global.contentManager.currentStation;

    private static bool IsFreePlacement => Station?.calibrationMode == CalibrationMode.FreePlacement;

    /// <summary>Whether AR is on; setting it switches, and tells of it when all is done.</summary>
    public bool IsAREnabled
    {
        get;
        set
        {
            if (field == value) return;
            if (value) EnableAR();
            else DisableAR();
            field = value;
            OnARChanged.Raise();
        }
    }

    public bool UseCloudAnchors => Station is { } station ? UseCloudAnchorsForStation(station) : Settings.cloudAnchorsMode == CloudAnchorsMode.AlwaysUse;

    public static bool UseCloudAnchorsForStation(StationRecord station) =>
        Settings.cloudAnchorsMode == CloudAnchorsMode.AlwaysUse || Settings.cloudAnchorsMode == CloudAnchorsMode.PerStation && station.useCloudAnchors;

    /// <summary>A calibration method is running.</summary>
    public bool IsCalibrating() => _isCalibrating;

    /// <summary>Whether the current station's content stands where it belongs.</summary>
    public bool IsCalibrated()
    {
        if (UseCloudAnchors || IsFreePlacement) return _isCalibrated;
        if (Settings.useWorldmapsForCalibration) return Global.arWorldMapController.worldmapMatched;
        if (!Settings.useMarkersForCalibration) return _isCalibrated;
        return didInitWithMarker && (didInitWithQR || !Settings.useQRMarkersForStationDetection);
    }

    protected override void OnCreated()
    {
        Global.databaseManager.OnDatabaseChanged += FollowDatabase;
        OnARChanged += Forget;
        OnCalibrationSuccess += Global.guideModeController.OnCalibrationSucceeded;
        OnCalibrationSuccess += OnCalibrated;
        Messages.Get<CameraOnboardingFinishedMsg>().AddListener(OnCameraOnboardingFinished);
        Messages.Get<OpeniOSSettingsMsg>().AddListener(OnOpeniOSSettings);
        Messages.Get<BackFromCameraDeniedViewMsg>().AddListener(OnBackFromCameraDeniedView);
        if (Settings.useMultipeerGuideSync) heartbeat = Timers.Every(0, HeartbeatInterval, TellGroup);
        var coaching = Global.arCoachingOverlay;
        coaching.OnShowOverlay += OnCoachingShown;
        coaching.OnHideOverlay += OnCoachingHidden;
    }

    protected override void OnStarted()
    {
        Global.arSceneManager.OnARScenesInitialized += OnScenesPlaced;
    }

    protected override void OnDestroyed()
    {
        heartbeat?.Abort();
        Messages.Get<CameraOnboardingFinishedMsg>().RemoveListener(OnCameraOnboardingFinished);
        Messages.Get<OpeniOSSettingsMsg>().RemoveListener(OnOpeniOSSettings);
        Messages.Get<BackFromCameraDeniedViewMsg>().RemoveListener(OnBackFromCameraDeniedView);
        Global.Instance.databaseManager.OnDatabaseChanged -= FollowDatabase;
    }

    protected override void OnUpdate()
    {
        if (!IsAREnabled) return;
        ReadCode();
        WatchTracking();
    }

    /// <summary>In the background a phone has no camera.</summary>
    protected override void OnFocus(bool hasFocus)
    {
        if (hasFocus || !IsAREnabled) return;
        Logger.LogToUI(Logger.LogType.ARTracking, "App lost focus, disabling AR");
        Global.stationVisit.Leave();
    }

    private void FollowDatabase() => ResetARCalibration(focusLost: false, deleteScenes: true, hideScene: true);

    /// <summary>The guide's device counts who is there and who is ready.</summary>
    private void TellGroup()
    {
        Global.guideModeController.SyncedHello();
        if (IsCalibrated() || Global.guestWithoutCamera.IsResting) Global.guideModeController.SyncIsCalibrated();
    }

    private static void OnOpeniOSSettings() => iOSSettings.OpenSettings();

    private static void OnBackFromCameraDeniedView()
    {
        Global.cameraPermissionDeniedViewController.Hide();
        Messages.Get<CloseARMsg>().Send();
        Global.guestWithoutCamera.Rest();
    }

    /// <summary>After every switch nothing is calibrated any more.</summary>
    private void Forget()
    {
        TellTimeInStation();
        _isCalibrated = _isCalibrating = didInitWithMarker = didInitWithQR = false;
        toldElsewhere = null;
        if (IsAREnabled)
        {
            foreach (var station in Global.databaseManager.stations) station.FreeCachedThumbnails();
        }
        else if (EditToolbar.IsShown()) Global.editToolbar.Show(false);
    }

    private void OnCalibrated()
    {
        Preferences.Set(VisitedKey + Station?.stationID, 1);
        calibratedSince = Clock.Time;
        celebration?.Abort();
        celebration = Timers.NextFrame(Celebrate);
    }

    /// <summary>The floor is looked at a little longer, for its height matters now; walls may hide content.</summary>
    private void Celebrate()
    {
        if (!IsAREnabled) return;
        if (Global.calibrationAudio is { } sound) Global.oneshotAudioSource.PlayOnce(sound);
        if (!IsFreePlacement) EnablePlaneDetectionTemporarily(5);
        Rig?.arCameraOcclusion.EnableEnvironmentOcclusion(force: false);
    }

    private void TellTimeInStation()
    {
        if (calibratedSince is not { } since) return;
        calibratedSince = null;
        Global.firebaseHandler.TimeSpentInStationAnalytics(Station?.stationID ?? "", (float)(Clock.Time - since));
    }
}
