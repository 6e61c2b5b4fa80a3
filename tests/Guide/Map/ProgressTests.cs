/*
 * Checks which stations count as seen, how that is stored, and where the tour goes on.
 * AdvanceStationProgress marks the current station and writes it to Preferences, and loading a
 * database chooses or keeps the current station by what is marked. Records are replaced at each
 * load, so the tests ask Station again afterwards. What has to act on a load or on the start is
 * set before it.
 */
namespace Lumavo.Tests.Map;

public sealed class ProgressTests : MapTest
{
    private const string Stored = "stationsVisited";

    [Fact]
    public void Every_station_seen_is_stored_at_once_and_a_reset_stays_one()
    {
        Open((0, 0), (100, 0));
        Content.AdvanceStationProgress();
        Assert.Equal("""{"001":true}""", Preferences.GetText(Stored));
        Assert.Equal([1], Content.VisitedStationsList);
        Content.ClearStationsVisitedDictionary();
        // A reset stores an empty list and doesn't remove the entry.
        Assert.Equal("{}", Preferences.GetText(Stored));
    }

    /// <summary>
    /// Station 2 is current in both rows. The flag for a choice by hand decides whether the reset
    /// goes back to station 1.
    /// </summary>
    [Theory, InlineData(false, 1), InlineData(true, 2)]
    public void A_tour_begins_anew_at_its_first_place_unless_another_one_was_chosen(bool isChosen, int station)
    {
        Open((0, 0), (100, 0));
        Content.BeginAt(Station(2));
        Content.manuallySelectedStation = isChosen;
        Content.ClearStationsVisitedDictionary();
        Assert.Equal(Station(station), Content.currentStation);
    }

    [Fact]
    public void A_station_counts_only_at_its_last_active_scene()
    {
        Open((0, 0), (100, 0));
        Station(1).scenes.Add(new() { sceneID = "more", active = true });
        // Stands last in the list but isn't active, so "more" is the scene that completes the
        // station.
        Station(1).scenes.Add(new() { sceneID = "hidden", active = false });
        Content.AdvanceStationProgress();
        // The first scene is still current, and another active one follows.
        Assert.Empty(Content.stationsVisited);
        Content.SetNextScene(true);
        Content.AdvanceStationProgress();
        Assert.True(Content.IsVisited(Station(1)));
    }

    [Fact]
    public void Finishing_a_story_counts_whatever_its_scenes()
    {
        Open((0, 0), (100, 0));
        Station(1).isARStation = false;
        Station(1).scenes.Add(new() { sceneID = "more", active = true });
        // The station still stands at its first of two scenes, but a finished story counts without
        // them.
        Found.previewPanelController.OnStationPreviewFinished();
        Assert.True(Content.IsVisited(Station(1)));
    }

    /// <summary>In any order, and once.</summary>
    [Fact]
    public void The_tour_ends_when_all_places_in_town_are_seen()
    {
        Open((0, 0), (100, 0), (200, 0), (300, 0));
        Station(4).isHomeStation = true;
        var ended = new List<string>();
        // Station 4 is a home station and isn't needed. The fourth step completes 1, 2 and 3, and
        // going to 3 and 2 again must not end the tour a second time.
        foreach (int number in new[] { 3, 4, 1, 2, 3, 2 })
        {
            Content.BeginAt(Station(number));
            Content.AdvanceStationProgress();
            if (Found.genericPopup.currentlyActive) ended.Add($"after {number}");
            // Clears the prompt, so that one shown earlier isn't counted for the next station.
            Found.genericPopup.ResetPrompt();
        }
        Assert.Equal(["after 2"], ended);
    }

    [Fact]
    public void Another_day_begins_at_the_first_place_not_yet_seen()
    {
        // Set before Open, as loading is what chooses the first place not yet seen.
        Content.stationsVisited = new() { ["001"] = true, ["002"] = true };
        Open((0, 0), (100, 0), (200, 0));
        Assert.Equal(Station(3), Content.currentStation);
    }

    /// <summary>
    /// Stations 2 and 5 are seen. After 1 comes 3, past the seen 2. After 4 the search passes 5,
    /// starts over and finds 1.
    /// </summary>
    [Theory]
    [InlineData(1, 3), InlineData(3, 4), InlineData(4, 1)]
    public void What_comes_then_was_not_seen_yet(int station, int then)
    {
        Open((0, 0), (100, 0), (200, 0), (300, 0), (400, 0));
        Content.stationsVisited = new() { ["002"] = true, ["005"] = true };
        Assert.Equal(Station(then), Content.NextToSee(after: Station(station)));
    }

    /// <summary>
    /// One isn't JSON and the other is JSON but no list. Both are dropped, and the stored text is
    /// replaced by a proper list.
    /// </summary>
    [Theory]
    [InlineData("no json")]
    [InlineData("{}")]
    public void A_damaged_list_of_places_doesnt_stop_the_tour(string stored)
    {
        Open((0, 0), (100, 0));
        // The key has to be the one the program builds: the login, else the tour's own, else
        // "guest".
        string key = $"visitedStationsList_{UserManager.CurrentLogin ?? Found.databaseManager.dataRoot.login ?? "guest"}";
        Preferences.Set(key, stored);
        // With the list in memory gone, the damaged one has to be read from Preferences.
        Content.visitedStationsList = null;
        Content.AdvanceStationProgress();
        Assert.Equal("[1]", Preferences.GetText(key));
    }

    [Fact]
    public void The_tour_goes_on_to_places_not_yet_seen_and_ends_after_the_last_one()
    {
        Open((0, 0), (100, 0), (200, 0), (300, 0), (400, 0));
        // Open on a single day long past, so the tour has to skip station 2.
        Station(2).fromDateTime = Station(2).toDateTime = "2001/01/01";
        Station(5).isHomeStation = true;
        Content.stationsVisited["003"] = true;

        Content.AdvanceStationProgress();
        // The tour moves on after a delay. Station 2 is closed and 3 is seen, which leaves 4.
        Host.Run(1.5);
        Assert.Equal(Station(4), Content.currentStation);
        Assert.False(Found.genericPopup.currentlyActive);

        Content.SetCurrentScene(Station(4).scenes[0]);
        Content.AdvanceStationProgress();
        Host.Run(1.5);
        Assert.True(Found.genericPopup.currentlyActive);
        // Just the home station is left, and it doesn't keep the tour going: the prompt comes and
        // the station stays.
        Assert.Equal(Station(4), Content.currentStation);
    }

    [Fact]
    public void A_new_database_keeps_the_visitors_place_and_tells_nobody()
    {
        Open((0, 0), (100, 0));
        Content.SetCurrentStation(Station(2), true);
        int told = 0;
        Content.OnCurrentStationChanged += () => told++;
        var old = Station(2);
        Found.databaseManager.LoadFromParsedJSON(new()
        {
            stations = [new() { stationIDInt = 1, stationID = "001" }, new() { stationIDInt = 2, stationID = "002" }],
        });
        // The place is kept by the station's number, not by its record: the current station must
        // be the new object.
        Assert.NotSame(old, Content.currentStation);
        Assert.Same(Station(2), Content.currentStation);
        Assert.Same(Station(2), Found.previewPanelController.lastPreviewedStation);
        Assert.Equal(0, told);

        Found.databaseManager.LoadFromParsedJSON(new() { stations = [new() { stationIDInt = 7, stationID = "007" }] });
        // Station 2 is gone, so the preview falls back to the first in the list. Station(1) is the
        // one numbered 7 here.
        Assert.Same(Station(1), Found.previewPanelController.lastPreviewedStation);
    }

    /// <summary>
    /// The newer tour turns station 2 off. The visitor is led to station 1, but not while the
    /// camera view is on.
    /// </summary>
    [Theory]
    [InlineData(false, 1), InlineData(true, 2)]
    public void A_newer_tour_leads_on_from_a_place_that_it_closes_unless_somebody_is_there(bool isInCamera, int station)
    {
        Open((0, 0), (100, 0));
        Content.BeginAt(Station(2));
        if (isInCamera) Found.arCalibrationManager.IsAREnabled = true;
        Found.databaseManager.LoadFromParsedJSON(new()
        {
            stations = [new() { stationIDInt = 1, stationID = "001" }, new() { stationIDInt = 2, stationID = "002", active = false }],
        });
        Assert.Equal(Station(station), Content.currentStation);
    }

    /// <summary>
    /// Both old stations are seen and the newer tour adds a third. It becomes the current one
    /// unless station 2 was chosen by hand or the camera view is on.
    /// </summary>
    [Theory]
    [InlineData(false, false, 3), InlineData(true, false, 2), InlineData(false, true, 2)]
    public void Who_has_seen_all_is_led_to_what_is_new_unless_they_want_to_be_where_they_are(bool isChosen, bool isInCamera, int station)
    {
        Open((0, 0), (100, 0));
        Content.stationsVisited = new() { ["001"] = true, ["002"] = true };
        Content.BeginAt(Station(2));
        if (isInCamera) Found.arCalibrationManager.IsAREnabled = true;
        Content.manuallySelectedStation = isChosen;
        Found.databaseManager.LoadFromParsedJSON(new()
        {
            stations = [.. Enumerable.Range(1, 3).Select(number => new StationRecord { stationIDInt = number, stationID = $"{number:000}" })],
        });
        Assert.Equal(Station(station), Content.currentStation);
    }

    /// <summary>
    /// A stored false doesn't count as seen, a reset of 1 drops what is stored, and text that gives
    /// no list leaves the tour unseen without stopping the start.
    /// </summary>
    [Theory]
    [InlineData("""{"001":true,"002":false}""", 0, true)]
    [InlineData("""{"001":true}""", 1, false)]
    [InlineData("no json", 0, false)]
    [InlineData("null", 0, false)]
    public void Progress_comes_back_at_the_next_start(string stored, int reset, bool isVisited)
    {
        // Both are written before Content is first asked for, as that starts the program, which
        // reads them.
        Preferences.Set(Stored, stored);
        Preferences.Set(AppStatus.resetTourProgressKey, reset);
        // The record isn't from the database: its stationID alone decides.
        Assert.Equal(isVisited, Content.IsVisited(new StationRecord { stationID = "001" }));
    }
}
