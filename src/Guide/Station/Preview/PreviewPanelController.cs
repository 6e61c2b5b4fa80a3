namespace Lumavo.UI.Panels;

/// <summary>The current station's card on the map, and the gate into its camera view.</summary>
public sealed partial class PreviewPanelController : Component
{
    /// <summary>The station that <see cref="ShowPreviewedStation"/> enters.</summary>
    public StationRecord? lastPreviewedStation;

    /// <summary>Only to look at: its story has no way to close it.</summary>
    private bool isPreview;

    /// <summary>The marker that the card was opened from.</summary>
    private StationMarkerBehaviour? stationMarker;

    /// <summary>A station without AR tells its whole story on the card.</summary>
    internal bool IsTellingStory { get; private set; }

    internal bool HasStoryToClose => IsTellingStory && !isPreview && group.Interactable;

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    private static AppStatus Status => AppStatus.Instance!;

    private static bool IsOnMap => Status.appUIState == AppStatus.AppUIState.map && UserManager.CurrentPersona.Can(Access.Map)
        && Global.timebaseManager.placementMode == GuideMode.Timebase.TimebaseManager.PlacementMode.None;

    protected override void OnStarted()
    {
        Status.OnAppUIStateUpdated += FollowUIState;
        Content.OnCurrentStationChanged += TurnToStation;
        Content.OnStationsVisitedChanged += Refresh;
        Localisation.Localised += Refresh;
        Messages.Get<StartARMsg>().AddListener(Enter);
        Global.databaseManager.OnDatabaseChanged += TurnToStation;
        Global.databaseManager.OnTourEdited += Refresh;
        Global.timebaseManager.OnPlacementModeChanged += Refresh;
        TurnToStation();
    }

    protected override void OnDestroyed()
    {
        Messages.Get<StartARMsg>().RemoveListener(Enter);
        Localisation.Localised -= Refresh;
    }

    /// <summary>Remembers the station without showing anything.</summary>
    public void SkipPreview(StationRecord station)
    {
        lastPreviewedStation = station;
        Content.lastSelectedStationNr = station.GetNumber();
    }

    /// <summary>Shows the station's card; one without AR becomes current and tells its story there.</summary>
    public void ShowPanelForStation(StationRecord station, StationMarkerBehaviour? stationMarker, bool isPreview)
    {
        SkipPreview(station);
        if (!station.isARStation)
        {
            Global.currentLocationManager.EndSearch();
            Content.BeginAt(station);
            if (UserManager.CurrentPersona is Guide) Global.guideModeController.SyncedSetCurrentStation(station.stationID);
        }
        (IsTellingStory, this.stationMarker, this.isPreview) = (!station.isARStation, stationMarker, isPreview);
        Refresh();
    }

    /// <summary>The button below the story of a station without AR.</summary>
    public void OnStationPreviewFinished()
    {
        IsTellingStory = false;
        Content.currentStationFinished = true;
        Content.manuallySelectedStation = false;
        Content.AdvanceStationProgress();
        Refresh();
    }

    /// <summary>The station stays where it was on the tour.</summary>
    internal void CloseStory()
    {
        IsTellingStory = false;
        Refresh();
    }

    private void Enter() => ShowPreviewedStation(null);

    private void TurnToStation()
    {
        (IsTellingStory, stationMarker, isPreview) = (false, null, false);
        Refresh();
    }

    private void FollowUIState(AppStatus.AppUIState old, AppStatus.AppUIState now) => Refresh();

    /// <summary>Builds the card anew for what is current, or puts it away.</summary>
    private void Refresh()
    {
        closedSign?.DestroyNow();
        closedSign = null;
        bool isClosed = IsOnMap && Global.databaseManager is { isLoaded: true } tour && !tour.stations.Exists(static station => station.IsOpen());
        bool isShown = isClosed || IsOnMap && Content.currentStation is not null;
        if (isClosed) BuildClosedSign();
        else if (isShown) BuildCard(Content.currentStation!);
        Fade(isShown);
    }
}
