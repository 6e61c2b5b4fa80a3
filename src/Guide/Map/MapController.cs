using System.Collections;
using System.Globalization;

namespace Lumavo.Map;

/// <summary>Shows the tour's stations on the map and leads its view.</summary>
public sealed partial class MapController : Component
{
    public enum StationDisplayType
    {
        All = 0,
        HomeMode = 1,
        OnSite = 2,
    }

    private const float TitleDelay = 1;

    /// <summary>Parent of the walking routes.</summary>
    public required Node mapParent;

    public required Node stationMarkersParent, userLocationMarker;
    public required MapRenderer mapRenderer;
    public required Template stationMarkerTemplate;

    /// <summary>Shown over the map of editions that ask for it.</summary>
    public Node? cityTitle;

    public Node? adminGpsMarker;
    public UserLocationMarkerController? userLocationMarkerController;

    public GeoLocation mapLocation = new(0, 0);
    public float mapZoomLevel;

    /// <summary>In the order of the database.</summary>
    public List<StationMarkerBehaviour> stationMarkers = [];

    public StationDisplayType stationDisplayType = StationDisplayType.All;
    public StationRecord? lastSelectedStation;

    /// <summary>Markers, their texts and the dots of the way: what must stay free.</summary>
    internal Func<IEnumerable<Ground.MarkedPlace>> OnTop { get; set; } = static () => [];

    /// <summary>Where the path to the scene ends, while a small map shows it.</summary>
    internal MapPoint? PathEnd { get; set; }

    /// <summary>Metres to the current scene.</summary>
    public double currentSceneDist;

    /// <summary>Whose tour the markers stand for; "" is the tour of all.</summary>
    private string owner = "";

    private ObjectPool _stationMarkersPool = null!;

    public event Action? OnMapMarkersInitialized;
    public event Action? OnStationMarkersCreated;

    private static Global Global => Global.Instance;

    private static ProjectConfiguration Settings => Global.settings;

    protected override void OnCreated() => _stationMarkersPool = new(
        () => stationMarkerTemplate.Create(stationMarkersParent), Node,
        actionOnRelease: marker => marker.Get<StationMarkerBehaviour>()!.ShowMarker(false, false));

    protected override void OnStarted() => StartRoutine(StartMap());

    protected override void OnDestroyed()
    {
        Messages.Get<CenterMapOnUserMsg>().RemoveListener(CenterOnUser);
        Messages.Get<CenterOnUserAndStationMsg>().RemoveListener(CenterOnUserAndStation);
        Messages.Get<LocationOnboardingFinishedMsg>().RemoveListener(BeginVisit);
        Messages.Get<LocationPermissionDeniedMsg>().RemoveListener(ShowFirstWay);
        Localisation.Localised -= TranslateMarkers;
        Device.TextChanged -= KeepNextInView;
    }

    private IEnumerator StartMap()
    {
        Messages.Get<LocationOnboardingFinishedMsg>().AddListener(BeginVisit);
        yield return Wait.Until(() => mapRenderer.IsInitialized);
        userLocationMarkerController ??= userLocationMarker.Find<UserLocationMarkerController>(includeInactive: true);
        mapLocation = StartOf(Settings);
        mapZoomLevel = Settings.mapStartingZoom;
        mapRenderer.SetView(mapLocation, mapZoomLevel);
        if (Settings.FreezesMapOfStoredTour && Global.databaseManager is { isLoaded: true, isLoadedFromPersistent: true }) yield break;
        Follow();
    }

    /// <summary>The markers follow the tour, the visitor and the language from now on.</summary>
    private void Follow()
    {
        Messages.Get<CenterMapOnUserMsg>().AddListener(CenterOnUser);
        Messages.Get<CenterOnUserAndStationMsg>().AddListener(CenterOnUserAndStation);
        Localisation.Localised += TranslateMarkers;
        Device.TextChanged += KeepNextInView;
        Global.mapLocationService.OnLocationChanged += _ =>
        {
            UpdateWalkingTime();
            if (Settings.autoSetClosestStationCurrent) FindAndSetClosestStation(false);
        };
        Global.mapLocationService.OnSilenceChanged += UpdateWalkingTime;
        Global.arCalibrationManager.OnARChanged += () =>
        {
            if (Global.arCalibrationManager.IsAREnabled) return;
            InitMarkers(true);
            KeepNextInView();
        };
        Global.contentManager.OnCurrentStationChanged += () =>
        {
            InitMarkers(true);
            KeepNextInView();
        };
        Global.databaseManager.OnDatabaseChanged += FollowTour;
        // The small map of the camera view shows them, too.
        Global.databaseManager.OnTourEdited += ShowMarkers;
        if (Global.databaseManager.isLoaded) FollowTour();
    }

    /// <summary>Another tour may lie elsewhere, with places of the same numbers. A newer copy of the same one leaves the view alone.</summary>
    private void FollowTour()
    {
        var (was, before) = (owner, NextMarker?.Place);
        InitMarkers(true);
        owner = Global.databaseManager.Unsent.Login;
        bool isNewerCopy = owner == was && (owner != "" || NextMarker?.Place == before);
        // Until the visitor has been looked for, the first way is still to be shown.
        if (!isNewerCopy && Global.currentLocationManager.isGPSInitialized) StartRoutine(ShowOtherTour());
    }

    /// <summary>The introduction is over, or there is none.</summary>
    private void BeginVisit()
    {
        Global.currentLocationManager.InitLocationSensors();
        if (!Global.mapLocationService.isPositionInited)
        {
            Global.mapLocationService.OnLocationInited += ShowFirstWay;
            Messages.Get<LocationPermissionDeniedMsg>().AddListener(ShowFirstWay);
        }
        if (!Settings.IsHosted) Global.mapLocationService.TryStart();
        InitUserLocation();
    }

    /// <summary>As soon as it is known where the visitor is, or that nobody may know it for now, the map shows them and the place to go to.</summary>
    private void ShowFirstWay()
    {
        Messages.Get<LocationPermissionDeniedMsg>().RemoveListener(ShowFirstWay);
        Timers.After(CardTime, () =>
        {
            if (this.Exists() && AppStatus.Instance?.appUIState == AppStatus.AppUIState.map) ShowSurroundings();
        });
    }

    /// <summary>Rebuilds all markers, except while the camera view is on.</summary>
    public void InitMarkers(bool updateDirections)
    {
        if (!Global.arCalibrationManager.IsAREnabled) ShowMarkers();
    }

    internal void ShowMarkers()
    {
        CreateStationMarkers();
        OnMapMarkersInitialized.Raise();
    }

    /// <summary>Leaves only those stations on the map, and one of them current.</summary>
    public void Display(StationDisplayType which)
    {
        stationDisplayType = which;
        InitMarkers(updateDirections: true);
        if (NextMarker is null && stationMarkers is [var first, ..]) Global.contentManager.BeginAt(first.station);
    }

    /// <summary>Markers that still stand for the same stations are only dressed anew, so that none of them flickers.</summary>
    public void CreateStationMarkers()
    {
        if (Global.databaseManager.stations is not { } stations)
        {
            ReleaseMarkers();
            return;
        }
        var displayed = UserManager.CurrentPersona.Can(Access.Map) ? stations.FindAll(station => station.IsOpen() && IsDisplayed(station)) : [];
        if (displayed.Count != stationMarkers.Count || !displayed.Zip(stationMarkers).All(pair => pair.First == pair.Second.station)) ReleaseMarkers();

        int last = stations.Count(station => station.IsOpen() && !station.isHomeStation) - 1;
        for (int i = 0, order = 0; i < displayed.Count; i++, order++)
        {
            while (stations[order] != displayed[i]) order++;
            var place = new GeoLocation(displayed[i].latitude, displayed[i].longitude);
            if (i == stationMarkers.Count) stationMarkers.Add(PlaceStationMarker(place, displayed[i], order));
            else Dress(stationMarkers[i], place, displayed[i], order);
            LabelProgress(stationMarkers[i], i, last);
        }
        Global.contentManager.UpdateStationMarkersStates(false);
        OnStationMarkersCreated.Raise();
    }

    public StationMarkerBehaviour PlaceStationMarker(GeoLocation location, StationRecord station) => PlaceStationMarker(location, station, station.GetOrder());

    private StationMarkerBehaviour PlaceStationMarker(GeoLocation location, StationRecord station, int order)
    {
        var node = _stationMarkersPool.Get();
        node.Position = new(0, 0.26f, 0);
        node.SetParent(stationMarkersParent, keepWorldPose: true);
        node.LocalAngles = new(90, 0, 0);
        node.Active = true;
        var marker = node.Get<StationMarkerBehaviour>()!;
        Dress(marker, location, station, order);
        return marker;
    }

    private static void Dress(StationMarkerBehaviour marker, GeoLocation location, StationRecord station, int order)
    {
        (marker.station, marker.stationMarkerLocation) = (station, location);
        marker.InitMarker();
        string number = (order + 1).ToString(CultureInfo.InvariantCulture);
        if (marker.Node.Name == number) return;
        marker.Node.Name = number;
        marker.SetStationNumber();
    }

    private void ReleaseMarkers()
    {
        foreach (var marker in stationMarkers) _stationMarkersPool.Release(marker.Node);
        stationMarkers.Clear();
    }

    /// <summary>Makes a station current when none is.</summary>
    public void InitUserLocation()
    {
        if (Settings.autoSetClosestStationCurrent) FindAndSetClosestStation(false);
        else if (Global.contentManager is { currentStation: null } content && content.FirstToSee() is { } first) content.BeginAt(first);
        if (Settings.showCityTitle) EnableTitle();
    }

    public void EnableTitle() => Timers.After(TitleDelay, () =>
    {
        if (cityTitle.Exists()) cityTitle.Active = true;
    });

    public void UserSelectStation(StationRecord station)
    {
        lastSelectedStation = station;
        Global.contentManager.SetCurrentStation(station, true);
    }

    public void UpdateCurrentSceneGeoDist()
    {
        if (Global.contentManager.currentScene is not { } scene) return;
        var here = Global.currentLocationManager.GetCurrentLocation();
        currentSceneDist = CurrentLocationManager.GeoDistance(here.latitude, here.longitude, scene.latitude, scene.longitude);
    }

    public void PlaceAdminGpsMarker(double latitude, double longitude)
    {
        if (adminGpsMarker?.Get<AdminMarkersManager>() is not { } marker) return;
        marker.Node.Active = true;
        marker.adminMarkerLocation = new(latitude, longitude);
        marker.PlaceAdminMarkerOnMap();
    }

    /// <summary>The marker of the current station.</summary>
    internal StationMarkerBehaviour? NextMarker => stationMarkers.Find(marker => marker.station.Equals(Global.contentManager.currentStation));

    private void UpdateWalkingTime() => NextMarker?.UpdateMarkerDurationText();

    private void TranslateMarkers()
    {
        foreach (var marker in stationMarkers) marker.Translate();
    }

    /// <summary>Without titles the markers may say where the tour begins, goes on and ends.</summary>
    private static void LabelProgress(StationMarkerBehaviour marker, int index, int last)
    {
        marker.isFirstStation = index == 0 && !Settings.showStationTitlesOnMarkers;
        marker.ProgressTerm = Settings.showStationTitlesOnMarkers || !Settings.showTourProgressOnMarkers ? null
            : index == 0 ? "stationMarkerLabelFirst" : index == last ? "stationMarkerLabelLast" : "stationMarkerLabelNext";
    }

    /// <summary>Editions without clusters leave only the current station on a map that shows much.</summary>
    private void HideMarkersFromAfar()
    {
        if (Settings.markerHidingMethod != MarkerHidingMethod.FadeOut) return;
        bool isNear = mapRenderer.Zoom >= Settings.fadeOutAtZoomLevel;
        foreach (var marker in stationMarkers)
            if (marker.markerIsVisible != (isNear || marker.station.Equals(Global.contentManager.currentStation))) marker.ShowMarker(!marker.markerIsVisible, false);
    }

    private bool IsDisplayed(StationRecord station) => stationDisplayType switch
    {
        StationDisplayType.HomeMode => station.calibrationMode == CalibrationMode.FreePlacement,
        StationDisplayType.OnSite => station.calibrationMode != CalibrationMode.FreePlacement,
        _ => true,
    };

    public static GeoLocation StartOf(ProjectConfiguration settings) => new(Degrees(settings.mapStartingLat), Degrees(settings.mapStartingLon));

    private static float Degrees(string text) => float.Parse(text, CultureInfo.InvariantCulture);
}
