namespace Lumavo.General;

/// <summary>The one way into a station, on to the next, and out: everybody asks here, in every edition.</summary>
public sealed partial class StationVisit : Network.NetworkedComponent
{
    /// <summary>A host app may keep a visitor in; without one the answer is always yes.</summary>
    public Func<bool>? mayLeave;

    /// <summary>It may also keep them out, and enter the station later by itself.</summary>
    public Func<StationRecord, bool>? mayEnter;

    /// <summary>The camera while AR is off.</summary>
    public Camera? backgroundCamera;

    private TaskCompletionSource<bool>? wayIn;

    /// <summary>AR is being left; raised before anything is put away.</summary>
    public event Action? OnCloseAR;

    /// <summary>The map is back.</summary>
    public event Action? HasLeft;

    /// <summary>Ends with true once the camera view is open, with false if the way there ends before it.</summary>
    public Task<bool> HasEntered => Calibration.IsAREnabled ? Task.FromResult(true) : (wayIn ??= new()).Task;

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    private static ContentManager Content => Global.contentManager;

    protected override void OnStarted()
    {
        Calibration.OnARChanged += FollowAR;
        Calibration.OnCalibrationSuccess += PlaceFound;
    }

    /// <summary>
    /// Opens the camera view at the station's first scene, or changes what it shows; the same station begins anew. One
    /// without AR tells its story on the map. Ends with whether the visitor got there.
    /// </summary>
    public Task<bool> Enter(StationRecord station)
    {
        if (!MayEnter(station)) return Task.FromResult(false);
        if (!station.isARStation) return Task.FromResult(TellStory(station));
        if (Calibration.IsAREnabled)
        {
            PutAwayStation();
            Content.BeginAt(station);
            Global.arSceneManager.InitializeContentForCurrentScene();
            return HasEntered;
        }
        if (!station.Equals(Content.currentStation)) Global.guideModeController.isTourStarted = false;
        Content.BeginAt(station);
        return OpenCamera();
    }

    /// <summary>The same by its id. One that doesn't exist leaves the visitor where they are.</summary>
    public Task<bool> ChangeStation(string stationId)
    {
        if (Find(stationId) is { } station) return Enter(station);
        Log.Warning("Station not found with ID: " + stationId);
        return Task.FromResult(false);
    }

    /// <summary>Another scene becomes current. Where the place is known already, it stands there at once; its voice is asked for when it shows itself.</summary>
    public void ShowScene(string sceneId)
    {
        if (Global.databaseManager.scenes.Find(candidate => candidate.sceneID == sceneId) is not { } scene) return;
        Content.SetCurrentScene(scene);
        if (!Calibration.IsAREnabled) return;
        Global.arSceneManager.InitializeContentForCurrentScene();
        if (Calibration.IsCalibrated()) PlaceFound();
    }

    /// <summary>Opens the camera view at the scene that is current already.</summary>
    public Task<bool> Resume()
    {
        if (Content.currentStation is { } station && !MayEnter(station)) return Task.FromResult(false);
        return OpenCamera();
    }

    /// <summary>The visitor stands at a board: the content of its station takes the place that this very board gives it. Answers whether they may enter there.</summary>
    public bool ArriveAt(StationRecord station)
    {
        if (station.Equals(Content.currentStation)) return true;
        if (!MayEnter(station)) return false;
        Content.BeginAt(station);
        if (Calibration.IsAREnabled) Global.arSceneManager.InitializeContentForCurrentScene();
        return true;
    }

    /// <summary>Puts away whatever an entry has begun and shows the map; complete when it returns. Answers whether the visitor may go.</summary>
    public bool Leave()
    {
        if (mayLeave?.Invoke() == false) return false;
        TakeGroupAlong();
        OnCloseAR.Raise();
        Global.infoOverlay.RemoveAllToastsInstantly();
        Global.loadingScreen.HideOrAbortTimeout();
        Global.genericPopup.PutAway();
        Global.sceneReveal.Cancel();
        Calibration.IsAREnabled = false;
        Global.currentLocationManager.isCameraUIStarted = false;
        Global.poiPanel.dontAllowShowing = false;

        PlaceLost();
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        EndWayIn(hasEntered: false);
        HasLeft.Raise();
        return true;
    }

    /// <summary>Asked first, for the way may end within the call.</summary>
    private Task<bool> OpenCamera()
    {
        var hasEntered = HasEntered;
        Calibration.StartAR();
        return hasEntered;
    }

    private static StationRecord? Find(string id) => Global.databaseManager.stations.Find(station => station.stationID == id);

    private bool MayEnter(StationRecord station)
    {
        if (mayEnter?.Invoke(station) != false) return true;
        EndWayIn(hasEntered: false);
        return false;
    }

    /// <summary>The camera view stays open for the next one.</summary>
    private static void PutAwayStation()
    {
        Global.genericPopup.PutAway();
        Global.sceneReveal.Cancel();
        Global.poiPanel.Hide(fully: true);
        Global.guideModeController.isTourStarted = false;
        Calibration.ResetARCalibration(focusLost: false, deleteScenes: true, hideScene: true);
        // The same station once more is a change, too.
        Content.TakeStation(null);
        Content.currentScene = null;
    }

    private bool TellStory(StationRecord station)
    {
        if (Calibration.IsAREnabled && !Leave()) return false;
        Content.manuallySelectedStation = true;
        Global.previewPanelController.ShowPanelForStation(station, null, false);
        return true;
    }

    private void FollowAR()
    {
        PlaceLost();
        if (Calibration.IsAREnabled) EndWayIn(hasEntered: true);
    }

    private void EndWayIn(bool hasEntered)
    {
        var ended = wayIn;
        wayIn = null;
        ended?.SetResult(hasEntered);
    }
}
