using Lumavo.Map;
using Lumavo.UI.Panels.POIPanel.Core;
using Lumavo.UI.IconRepository;
using Lumavo.UI.Widgets;

namespace Lumavo.General;

// Which stations the visitor has been to, and what comes at the end of the tour.
public sealed partial class ContentManager
{
    internal const string StationsVisitedKey = "stationsVisited";
    private const float PauseBeforeNextStation = 1.25f;

    /// <summary>By station id; stored at every change.</summary>
    public Dictionary<string, bool> stationsVisited = [];

    public event Action? OnStationsVisitedChanged;

    public List<int>? visitedStationsList;

    /// <summary>Numbers of the visited stations of the present login.</summary>
    public List<int> VisitedStationsList
    {
        get => visitedStationsList ??= ReadList(Preferences.GetText(VisitedListKey));
        set => visitedStationsList = value;
    }

    private static string VisitedListKey => "visitedStationsList_" + (UserManager.CurrentLogin ?? Database?.dataRoot.login ?? "guest");

    public void SaveVisitedStationsList()
    {
        if (VisitedStationsList.Count == 0) return;
        Preferences.Set(VisitedListKey, Json.Write(VisitedStationsList));
        Preferences.Save();
    }

    public void ClearStationsVisitedDictionary()
    {
        stationsVisited.Clear();
        StoreStationsVisited();
    }

    public bool IsVisited(StationRecord station) => stationsVisited.GetValueOrDefault(station.stationID);

    /// <summary>Counts the station once its last scene is reached, ends the tour after the last one, else leads on.</summary>
    public void AdvanceStationProgress()
    {
        if (Database is not { } database) return;
        var tour = database.stations.FindAll(station => station.IsOpen() && !station.isHomeStation);
        if (currentStation is { } current && IsAtLastScene(current))
        {
            stationsVisited[current.stationID] = true;
            StoreStationsVisited();
            if (!VisitedStationsList.Contains(current.stationIDInt)) VisitedStationsList.Add(current.stationIDInt);
            SaveVisitedStationsList();
            if (Global.settings.showEndOfTourPopup && current.Equals(tour.LastOrDefault())) EndTour(database);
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

    private static void EndTour(DatabaseManager database)
    {
        var done = new PromptButton(Global.GetTermTranslationOrTerm("Popup.EndOfTour.StartOverButton"));
        PromptButton[] buttons = database.projectSpecificFields.TryGetValue("podcastURL", out var address)
            ? [new(Global.GetTermTranslationOrTerm("Popup.EndOfTour.PodcastButton"), () => Links.Open(address)), done]
            : [done];
        TourEnd.Show(database.stations.FindAll(station => station.IsOpen() && !station.isHomeStation), Global.contentManager.currentStation, buttons);
        Global.firebaseHandler.TourFinishedAnalytics();
    }

    /// <summary>The next station not yet visited, from the current one on and round the end.</summary>
    private void LeadOn()
    {
        if (Database is { } database)
        {
            int from = currentStation is { } current ? database.stations.IndexOf(current) + 1 : 0;
            var next = database.stations.Skip(from).Concat(database.stations.Take(from))
                .FirstOrDefault(station => station.IsOpen() && !station.isHomeStation && !IsVisited(station));
            SetCurrentStation(next, true);
        }
        Global.poiPanel.Populate(PoiBehaviourBase.Location.All);
    }

    private void LoadStationsVisited()
    {
        if (Preferences.GetInt(AppStatus.resetTourProgressKey) != 0 || !Preferences.Has(StationsVisitedKey)) return;
        try
        {
            stationsVisited = Json.Read<Dictionary<string, bool>>(Preferences.GetText(StationsVisitedKey)) ?? [];
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            Log.Warning($"The stored progress could not be read and starts anew: {error.Message}");
        }
    }

    private void StoreStationsVisited()
    {
        OnStationsVisitedChanged.Raise();
        Preferences.Set(StationsVisitedKey, Json.Write(stationsVisited));
        Preferences.Save();
    }

    private static List<int> ReadList(string text) => text == "" ? [] : Json.Read<List<int>>(text) ?? [];
}
