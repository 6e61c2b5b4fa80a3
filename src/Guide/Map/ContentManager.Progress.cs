namespace Lumavo.General;

// Which stations the visitor has been to, and what comes at the end of the tour.
public sealed partial class ContentManager
{
    internal const string StationsVisitedKey = "stationsVisited";
    private const float PauseBeforeNextStation = 1.25f;

    /// <summary>By station id, on the tour of a link with its owner before it; stored at every change.</summary>
    public Dictionary<string, bool> stationsVisited = [];

    /// <summary>
    /// Whose tour a link has brought; its places have the numbers of others. All tours without a link share one progress: whoever logs in
    /// or out keeps it.
    /// </summary>
    private string? tourOwner;

    public event Action? OnStationsVisitedChanged;

    public List<int>? visitedStationsList;

    /// <summary>Numbers of the visited stations of the present login.</summary>
    public List<int> VisitedStationsList
    {
        get => visitedStationsList ??= ReadStored<List<int>>(VisitedListKey);
        set => visitedStationsList = value;
    }

    private static string VisitedListKey => "visitedStationsList_" + (UserManager.CurrentLogin ?? Database.dataRoot.login ?? "guest");

    public void SaveVisitedStationsList()
    {
        if (VisitedStationsList.Count == 0) return;
        Preferences.Set(VisitedListKey, Json.Write(VisitedStationsList));
        Preferences.Save();
    }

    /// <summary>The tour begins anew. Who is busy with a place, or has chosen one, keeps it.</summary>
    public void ClearStationsVisitedDictionary()
    {
        stationsVisited.Clear();
        StoreStationsVisited();
        if (currentStation is null) return;
        if (!manuallySelectedStation && !MapController.IsVisitorBusy) BeginAtFirst();
        UpdateStationMarkersStates(false);
    }

    /// <summary>The next place may get its number, and nobody has been there.</summary>
    internal void Forget(StationRecord station)
    {
        if (stationsVisited.Remove(KeyOf(station))) StoreStationsVisited();
        if (!VisitedStationsList.Remove(station.stationIDInt)) return;
        Preferences.Set(VisitedListKey, Json.Write(VisitedStationsList));
        Preferences.Save();
    }

    public bool IsVisited(StationRecord station) => stationsVisited.GetValueOrDefault(KeyOf(station));

    /// <summary>Counts the station once it is finished or its last scene reached, ends the tour when all are seen, and leads on.</summary>
    public void AdvanceStationProgress()
    {
        if (Database is not { } database) return;
        if (currentStation is { } current && (currentStationFinished || IsAtLastScene(current)))
        {
            bool isNew = !IsVisited(current);
            stationsVisited[KeyOf(current)] = true;
            StoreStationsVisited();
            if (!VisitedStationsList.Contains(current.stationIDInt)) VisitedStationsList.Add(current.stationIDInt);
            SaveVisitedStationsList();
            var tour = database.stations.FindAll(IsInTown);
            if (isNew && Global.settings.showEndOfTourPopup && tour.Contains(current) && tour.TrueForAll(IsVisited)) EndTour(database, tour);
        }
        UpdateStationMarkersStates(false);
        if (!Global.settings.advanceStationProgress) return;
        // Whoever has chosen another station meanwhile keeps it.
        var left = currentStation;
        Timers.After(PauseBeforeNextStation, () =>
        {
            if (left is null || left.Equals(currentStation)) LeadOn();
        });
    }

    /// <summary>Shows on the map which station is next and where the visitor has been; on request the next one becomes current first.</summary>
    public void UpdateStationMarkersStates(bool gotoNextStation)
    {
        if (!Global.settings.advanceStationProgress) return;
        if (gotoNextStation) LeadOn();
        foreach (var marker in Global.mapController.stationMarkers)
            marker.SetState(
                marker.station.Equals(currentStation) ? StationMarkerBehaviour.StationMarkerState.Next
                : IsVisited(marker.station) ? StationMarkerBehaviour.StationMarkerState.Visited : StationMarkerBehaviour.StationMarkerState.Neutral);
    }

    private bool IsAtLastScene(StationRecord station) =>
        station.scenes.FindLast(scene => scene.active) is not { } last || last.Equals(currentScene);

    private static void EndTour(DatabaseManager database, List<StationRecord> tour)
    {
        var done = new PromptButton("Popup.EndOfTour.StartOverButton");
        PromptButton[] buttons = database.projectSpecificFields.TryGetValue("podcastURL", out var address)
            ? [new("Popup.EndOfTour.PodcastButton", () => Links.Open(address)), done]
            : [done];
        TourEnd.Show(tour, Global.contentManager.currentStation, buttons);
        Global.firebaseHandler.TourFinishedAnalytics();
    }

    /// <summary>The next station not yet visited, from the current one on and round the end.</summary>
    private void LeadOn()
    {
        SetCurrentStation(NextToSee(), true);
        Global.poiPanel.Populate(PoiBehaviourBase.Location.All);
    }

    private StationRecord? NextToSee() =>
        NextToSee(after: currentStation) ?? (currentStation is { } current && IsWaiting(current) ? current : null);

    /// <summary>The first that waits for the visitor beyond this one and round the end; never this one itself.</summary>
    internal StationRecord? NextToSee(StationRecord? after)
    {
        var stations = Database.stations;
        int from = after is null ? 0 : stations.IndexOf(after) + 1;
        return stations.Skip(from).Concat(stations.Take(from)).FirstOrDefault(station => IsWaiting(station) && !station.Equals(after));
    }

    /// <summary>A place waits for the visitor, or opens later today.</summary>
    internal bool HasMoreToday =>
        NextToSee(after: null) is not null || Database.stations.Exists(static station => station.OpensNext(Clock.Now)?.Date == Clock.Now.Date);

    /// <summary>The visitor is on the map, and nobody else leads them.</summary>
    private static bool MayMoveOn => !MapController.IsVisitorBusy && GroupRole.MaySteer;

    /// <summary>Something new waits for whoever had seen everything, and hasn't chosen to be where they are.</summary>
    private bool HasMoreToSeeElsewhere =>
        Global.settings.advanceStationProgress && currentStation is { } current && IsVisited(current) && !manuallySelectedStation
        && MayMoveOn && NextToSee(after: current) is not null;

    private string KeyOf(StationRecord station) => tourOwner is null ? station.stationID : $"{tourOwner}/{station.stationID}";

    private bool IsWaiting(StationRecord station) => IsInTown(station) && !IsVisited(station);

    /// <summary>What belongs to the walk, today.</summary>
    private static bool IsInTown(StationRecord station) => station.IsOpen() && !station.isHomeStation;

    private void LoadStationsVisited()
    {
        if (Preferences.GetInt(AppStatus.resetTourProgressKey) == 0) stationsVisited = ReadStored<Dictionary<string, bool>>(StationsVisitedKey);
    }

    private void StoreStationsVisited()
    {
        OnStationsVisitedChanged.Raise();
        Preferences.Set(StationsVisitedKey, Json.Write(stationsVisited));
        Preferences.Save();
    }

    /// <summary>What is damaged counts as empty, or nothing would ever be stored again.</summary>
    private static T ReadStored<T>(string key) where T : new()
    {
        try
        {
            return Json.Read<T>(Preferences.GetText(key)) ?? new T();
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            Log.Warning($"The stored progress \"{key}\" could not be read and starts anew: {error.Message}");
            return new T();
        }
    }
}
