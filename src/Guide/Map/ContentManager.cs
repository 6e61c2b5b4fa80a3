namespace Lumavo.General;

/// <summary>The visitor's place in the content: the current tour, station and scene.</summary>
public sealed partial class ContentManager : Component
{
    private const float PlaneDetectionAfterSceneStep = 5;

    public TourRecord? currentTour;
    public StationRecord? currentStation;

    /// <summary>What the current station has to show, in its order.</summary>
    internal List<SceneRecord> ActiveScenes => currentStation?.scenes.FindAll(scene => scene.active) ?? [];

    /// <summary>Where a visitor begins, or goes on another day.</summary>
    internal StationRecord? FirstToSee() => Database is { } database ? NextToSee() ?? database.stations.Find(station => station.IsOpen()) : null;

    /// <summary>Need not belong to the current station.</summary>
    public SceneRecord? currentScene;

    /// <summary>The visitor has finished the current station.</summary>
    public bool currentStationFinished;

    /// <summary>Display number of the station last chosen.</summary>
    public string lastSelectedStationNr = "0";

    /// <summary>Chosen by hand, so the map doesn't replace it by the nearest one.</summary>
    public bool manuallySelectedStation;

    /// <summary>The last moment at which the old scene is still the current one.</summary>
    public event Action? OnCurrentSceneWillChange;

    public Action? OnCurrentSceneChanged;
    public Action? OnCurrentStationChanged;

    public bool isCurrentStationUsingFreePlacement => currentStation?.calibrationMode == CalibrationMode.FreePlacement;

    private static Global Global => Global.Instance;

    private static DatabaseManager Database => Global.databaseManager;

    protected override void OnCreated()
    {
        currentTour = Database.tours.FirstOrDefault();
        Database.OnDatabaseChanged += FollowDatabase;
        Database.OnTourEdited += FollowEdit;
        Messages.Get<ResetStationsVisitedMsg>().AddListener(ClearStationsVisitedDictionary);
        Messages.Get<CloseARMsg>().AddListener(OnCloseAR);
    }

    protected override void OnStarted()
    {
        LoadStationsVisited();
        Global.arCalibrationManager.OnARChanged += OnARChanged;
    }

    protected override void OnDestroyed()
    {
        Messages.Get<CloseARMsg>().RemoveListener(OnCloseAR);
        Messages.Get<ResetStationsVisitedMsg>().RemoveListener(ClearStationsVisitedDictionary);
        Global.Instance.databaseManager.OnDatabaseChanged -= FollowDatabase;
        Global.Instance.databaseManager.OnTourEdited -= FollowEdit;
    }

    /// <summary>The station becomes current, and with it its first scene.</summary>
    public void BeginAt(StationRecord station)
    {
        SetCurrentStation(station, true);
        SetCurrentScene(station.scenes.Find(scene => scene.active));
    }

    public void SetCurrentStation(StationRecord? station, bool invokeStationChangedEvent)
    {
        if (station is null) return;
        if (station.Equals(currentStation))
        {
            Logger.LogToUI(Logger.LogType.Scenes, $"current station is already set to {station.stationID}");
            return;
        }
        Logger.LogToUI(Logger.LogType.Scenes, $"setting current station to {station.stationID}");
        TakeStation(station);
        Logger.LogToUI(Logger.LogType.StationID, station.stationID);
        if (invokeStationChangedEvent) OnCurrentStationChanged.Raise();
    }

    public void SetCurrentScene(SceneRecord? scene, bool forceSet = false, bool invokeSceneChangedEvent = true)
    {
        if (scene is null) return;
        Logger.LogToUI(Logger.LogType.SceneID, scene.sceneID);
        if (scene.Equals(currentScene) && !forceSet) return;

        OnCurrentSceneWillChange.Raise();
        var previous = currentScene;
        currentScene = scene;
        Logger.LogToUI(Logger.LogType.Scenes, $"setting current scene to {scene.sceneID}");
        Global.currentLocationManager.arWasClosedManually = false;
        HidePreviousScene(previous);
        ShowThumbnail(scene);
        WarnOfDangers(scene);
        if (invokeSceneChangedEvent) OnCurrentSceneChanged.Raise();
    }

    /// <summary>The first active station that holds the current scene becomes current.</summary>
    public void SetCurrentStationForCurrentScene()
    {
        if (currentScene is { } scene)
            SetCurrentStation(Database.stations.Find(station => station.IsOpen() && station.scenes.Contains(scene)), true);
    }

    /// <summary>Steps to the next or previous active scene of the station, round its ends.</summary>
    public void SetNextScene(bool next)
    {
        if (currentStation is not { } station || currentScene is not { } scene) return;
        var scenes = station.scenes.FindAll(candidate => candidate.active || candidate.Equals(scene));
        SetCurrentScene(next ? ListHelpers.GetNextItem(scenes, scene) : ListHelpers.GetPrevItem(scenes, scene));
        // Whoever has left the camera view meanwhile sees it next time.
        if (!Global.arCalibrationManager.IsAREnabled) return;
        Global.arCalibrationManager.EnablePlaneDetectionTemporarily(PlaneDetectionAfterSceneStep);

        if (station.scenes.Contains(currentScene) || !UserManager.CurrentPersona.Can(Access.Map))
        {
            Global.arSceneManager.InitializeContentForCurrentScene();
            return;
        }
        Global.stationVisit.Leave();
        Global.currentLocationManager.arWasClosedManually = true;
    }

    public void SetNextStationWithinTours(IReadOnlyList<TourRecord> tours, bool next) =>
        SetCurrentStation(GetNextStationWithinTours(tours, next), true);

    public StationRecord? GetNextStationWithinTours(IReadOnlyList<TourRecord> tours, bool next)
    {
        if (currentStation is null || tours.Count == 0)
        {
            Logger.LogToUI(Logger.LogType.Logic, "error getting next/prev station in tour, no current station set");
            return null;
        }
        return next ? new TourOrder(IsVisited).Next(tours, currentStation) : GetPrevStationWithinTours(tours);
    }

    public StationRecord? GetPrevStationWithinTours(IReadOnlyList<TourRecord> tours) => TourOrder.Previous(tours, currentStation);

    public StationRecord? GetFirstActiveStationInFirstActiveTour(IReadOnlyList<TourRecord> tours) => TourOrder.FirstActive(tours);

    public StationRecord? GetLastActiveStationInLastActiveTour(IReadOnlyList<TourRecord> tours) => TourOrder.LastActive(tours);

    /// <summary>Station and previewed station always change together, or the gate would read a stale one.</summary>
    internal void TakeStation(StationRecord? station)
    {
        // The same station in a new database is still as far as it was.
        if (station?.Equals(currentStation) != true) currentStationFinished = false;
        currentStation = station;
        if (station is not null) lastSelectedStationNr = station.GetNumber();
        Global.previewPanelController.lastPreviewedStation = station;
    }

    private static void HidePreviousScene(SceneRecord? previous)
    {
        bool isInView = Global.arCalibrationManager.IsAREnabled && Global.arCalibrationManager.IsCalibrated() && AppStatus.IsInCamera;
        if (!isInView) return;
        Global.arSceneManager.FindCurrentSceneGO();
        if (previous is not { keepVisible: false }) return;
        if (Global.objectsOrigin.FindNode(previous.sceneID) is { } node) Global.arSceneManager.ShowARScene(node, false);
    }

    private static async void ShowThumbnail(SceneRecord scene)
    {
        if (!Global.viewClosestSceneButtonThumbnail.Exists()) return;
        var picture = await Global.imageManager.GetFirstThumbnailForScene(scene);
        if (Global.viewClosestSceneButtonThumbnail.Exists()) Global.viewClosestSceneButtonThumbnail.Texture = picture.texture;
    }

    private static void WarnOfDangers(SceneRecord scene)
    {
        if (scene.hasPossibleDangers && Global.arCalibrationManager.IsAREnabled)
        {
            var colour = Global.settings.theme!.GetColor(ColorName.NotificationDarkColor);
            Global.CreateNotification("Notification.PossibleDangers", "", colour, icon: UI.IconRepository.Icon.Warning);
        }
        else Global.genericNotification.ResetPrompt();
    }

    private void OnCloseAR() => Global.stationVisit.Leave();

    private void OnARChanged()
    {
        if (Global.arCalibrationManager.IsAREnabled) manuallySelectedStation = false;
    }

    /// <summary>Finds the same places in the new database, without any event.</summary>
    private void FollowDatabase()
    {
        visitedStationsList = null;
        if (Database is not { } database) return;
        if (currentScene is { } scene) currentScene = database.scenes.Find(scene.Equals);
        if (currentStation is { } station) TakeStation(database.stations.Find(station.Equals));
        FindTour();

        string? ownerBefore = tourOwner;
        tourOwner = DeepLinkManager.TourOwner;
        bool hasClosed = currentStation?.IsOpen() == false && MayMoveOn;
        if (tourOwner != ownerBefore || hasClosed || HasMoreToSeeElsewhere) LetGo();
        if (currentStation is null)
        {
            if (FirstToSee() is not { } first) return;
            TakeStation(first);
            if (first.scenes.Count > 0) currentScene = first.scenes.Find(candidate => candidate.active);
        }
        currentScene ??= currentStation?.scenes.Find(candidate => candidate.active);
    }

    private void LetGo()
    {
        TakeStation(null);
        currentScene = null;
        manuallySelectedStation = false;
    }

    private void BeginAtFirst()
    {
        LetGo();
        if (FirstToSee() is { } first) BeginAt(first);
        else OnCurrentStationChanged.Raise();
    }

    /// <summary>An edit may have made the tour anew.</summary>
    private void FindTour() => currentTour = Database.tours.Find(tour => tour.tourID == currentTour?.tourID) ?? Database.tours.Find(tour => tour.active);

    /// <summary>What an author took away can't stay current: the next open place or scene takes over. Authors themselves stay where they are.</summary>
    private void FollowEdit()
    {
        FindTour();
        bool goesOn = HasMoreToSeeElsewhere && UserManager.CurrentPersona is not (Creator or Guide);
        if (goesOn || currentStation is not { } station || !Database.stations.Contains(station)) BeginAtFirst();
        else if (currentScene is not { } scene || !Database.scenes.Contains(scene))
        {
            currentScene = null;
            SetCurrentScene(station.scenes.Find(candidate => candidate.active));
        }
        if (currentStation is { } current) lastSelectedStationNr = current.GetNumber();
    }
}
