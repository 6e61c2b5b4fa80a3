namespace Lumavo.General;

// Where the position comes from, and what the visitor hears when it is missing or far from the tour.
public sealed partial class CurrentLocationManager
{
    private const float NoticeSeconds = 10, HintPause = 1;

    private string? searchToast;

    /// <summary>Says that the location is off; what to do about it follows in its place.</summary>
    internal string? gpsToast { get; private set; }

    protected override void OnStarted()
    {
        if (Global.databaseManager is null) Logger.LogToUI(Logger.LogType.Scenes, "Database could not be loaded, can't continue!");
        if (!Global.settings.showOnboardingAtStart) InitLocationSensors();
        Messages.Get<LocationPermissionDeniedMsg>().AddListener(OnLocationPermissionDenied);
        Messages.Get<CheckDistanceTooFarMsg>().AddListener(OnCheckDistanceTooFar);
        var service = Global.mapLocationService;
        service.OnLocationChanged += TakePosition;
        service.OnLocationPermissionDeniedChanged += FollowPermission;
    }

    protected override void OnDestroyed()
    {
        Messages.Get<LocationPermissionDeniedMsg>().RemoveListener(OnLocationPermissionDenied);
        Messages.Get<CheckDistanceTooFarMsg>().RemoveListener(OnCheckDistanceTooFar);
    }

    /// <summary>The visitor counts as standing where the map starts until the device knows better.</summary>
    public void InitLocationSensors()
    {
        if (isGPSInitialized) return;
        StandAtMapStart();
        (lastGPSLatitude, lastGPSLongitude) = (currentLatitude, currentLongitude);
    }

    public void OnLocationPermissionDenied()
    {
        IsLocationPermissionDenied = isGPSInitialized = true;
        StandAtMapStart();
        (lastGlobalLatitude, lastGlobalLongitude) = (currentLatitude, currentLongitude);
        if (Global.centerOnUserButton.Exists()) Global.centerOnUserButton.Active = false;
        ShowHint("Toast.GPSNotEnabled", Icon.NoLocation, id =>
        {
            gpsToast = id;
            Global.infoOverlay.LeadTo(id, Permissions.OpenSettings);
        }, NoticeSeconds);
    }

    /// <summary>Warns a visitor who is far from the current station; a first-time visitor who is near learns what to look for.</summary>
    public void OnCheckDistanceTooFar()
    {
        AskAgainLater();
        if (Global.contentManager.currentStation is not { } station) return;
        double distance = DistanceTo(station);
        bool isInAR = Global.arCalibrationManager.IsAREnabled;
        if (!Global.settings.requireUserCloseEnough || stationDistanceWarning >= (float)distance || IsLocationPermissionDenied || isInAR)
        {
            if (!isInAR) ShowSearchForStationText();
            return;
        }
        var settings = Global.settings;
        if (settings.OffersHomeModeFromAfar) OfferHomeMode();
        else if (IsOnMap)
        {
            if (settings.AsksWhereTheVisitorIs && settings.showOnlyHomeModeStations) return;
            if (distance > settings.minPreferredDistanceForAnchoredPlacementInMeters && SuggestSceneForHome()) return;
            ShowUntilARSwitches("Toast.TooFarFromStation");
        }
        Global.firebaseHandler.TooFarAwayEventAnalytics();
    }

    /// <summary>Who hasn't begun the tour, and is far from all of it, may begin where they are.</summary>
    private static bool SuggestSceneForHome()
    {
        var content = Global.contentManager;
        if (content.manuallySelectedStation || content.VisitedStationsList.Count > 0) return false;
        var home = Global.databaseManager.stations.Find(
            static station => station is { isARStation: true, calibrationMode: CalibrationMode.FreePlacement } && station.IsOpen());
        if (home is null) return false;
        content.BeginAt(home);
        return true;
    }

    /// <summary>
    /// One thing at a time: it waits until the visitor has eyes for the map. Without a map there are no markers to walk to, and a
    /// client's page has its own.
    /// </summary>
    public void ShowSearchForStationText()
    {
        if (!IsOnMap || !Global.settings.HasMap || Global.settings.HasWebMap) return;
        if (Global.contentManager is not { VisitedStationsList.Count: 0, isCurrentStationUsingFreePlacement: false }) return;
        if (IsReading) Timers.After(HintPause, ShowSearchForStationText);
        else ShowUntilARSwitches("Toast.SearchForStationMarker", id => searchToast = id);
    }

    /// <summary>A story, another view over the map, or the word about the location.</summary>
    private bool IsReading =>
        Global.previewPanelController.IsTellingStory
        || Global.uiManager.openViewControllers.Exists(static view => view != Global.mapUIController)
        || gpsToast is not null && Global.infoOverlay.Toasts.Any(toast => toast.id == gpsToast);

    /// <summary>Who stands at the marker, or reads a story, need not be sent there.</summary>
    internal void EndSearch()
    {
        Global.infoOverlay.RemoveToast(searchToast);
        searchToast = null;
    }

    /// <summary>Not while a page before the camera covers it, nor for guests, who have none.</summary>
    private bool IsOnMap => AppStatus.Instance?.appUIState == AppStatus.AppUIState.map && !isCameraUIStarted && UserManager.CurrentPersona.Can(Access.Map);

    private void TakePosition((double x, double y) position)
    {
        if (IsLocationPermissionDenied) return;
        (currentLatitude, currentLongitude) = position;
        if (searchToast is not null && Global.contentManager.currentStation is not null && GetDistanceToCurrentStation() < Arrived) EndSearch();
        (lastGlobalLatitude, lastGlobalLongitude) = position;
        if (isGPSInitialized) return;
        (lastGPSLatitude, lastGPSLongitude) = position;
        isGPSInitialized = true;
    }

    /// <summary>Permission or signal may come back at any time.</summary>
    private void FollowPermission(bool isDenied)
    {
        if (isDenied) return;
        IsLocationPermissionDenied = false;
        if (Global.centerOnUserButton.Exists()) Global.centerOnUserButton.Active = true;
        Global.infoOverlay.RemoveToast(gpsToast);
        gpsToast = null;
        if (Global.mapLocationService is { isPositionInited: true } service) TakePosition(service.position);
    }

    /// <summary>The check is due again whenever the visitor returns to the program or switches the camera view on.</summary>
    private void AskAgainLater()
    {
        if (resetCheckHandlerAdded || AppStatus.Instance is not { } status) return;
        resetCheckHandlerAdded = true;
        status.onFocus += CheckAgain;
        Global.arCalibrationManager.OnARChanged += () =>
        {
            if (Global.arCalibrationManager.IsAREnabled) CheckAgain();
        };

        void CheckAgain()
        {
            if (status.statusChecker is { } checker) checker.checkedForDistance = false;
        }
    }

    private static void OfferHomeMode() => Global.CreateNotification(
        "Popup.TooFar.Message", "Popup.TooFar.Message2",
        [new("Popup.TooFar.Button", () =>
        {
            Links.Open(Global.GetTermTranslationOrEmpty("Olvestra.homemode"));
            Global.firebaseHandler.OpenHomeModeWebsiteAnalytics();
        })],
        Global.settings.theme!.GetColor(ColorName.NotificationInfoColor), Icon.Warning, closeOnLostFocus: true);

    private static void ShowUntilARSwitches(string term, Action<string>? shown = null) => ShowHint(term, Icon.WalkingFeet, id =>
    {
        shown?.Invoke(id);
        Global.infoOverlay.PointTo(id, static () => Global.mapController.NextOnScreen);
        var calibration = Global.arCalibrationManager;
        calibration.OnARChanged += Remove;

        void Remove()
        {
            calibration.OnARChanged -= Remove;
            Global.infoOverlay.RemoveToast(id, instantly: true);
        }
    }, NoticeSeconds);

    private static void ShowHint(string term, Icon icon, Action<string> shown, float seconds = 0)
    {
        var theme = Global.settings.theme!;
        Global.infoOverlay.ShowTerm(
            term, icon, shown, seconds, theme.GetColor(ColorName.InfoOverlayHighlightColorBackground), theme.GetColor(ColorName.InfoOverlayHighlightColorForeground));
    }

    private void StandAtMapStart()
    {
        var start = Map.MapController.StartOf(Global.settings);
        (currentLatitude, currentLongitude) = (start.latitude, start.longitude);
    }
}
