/*
 * Checks that the map and the current station keep up with a tour that is edited, or whose places
 * open and close by date. Edits go to Database, and KeepTourEdit then carries them to the map's
 * markers and to Content. Days are passed by shifting Clock.Offset and running the host for a
 * while, without any edit. Numbers sums up the markers, so one comparison shows order, naming and
 * identity.
 */
using System.Globalization;

namespace Lumavo.Tests.Map;

/// <summary>An author, or the calendar, changes the tour while the map shows it.</summary>
public sealed class EditedTourTests : MapTest
{
    private static General.Database.DatabaseManager Database => Found.databaseManager;

    /// <summary>
    /// The node's name is the station's position in the tour and the second part its lasting id:
    /// "1:004" is station 004 in first place.
    /// </summary>
    private static string[] Numbers => [.. Map.stationMarkers.Select(marker => $"{marker.Node.Name}:{marker.station.stationID}")];

    [Fact]
    public void Markers_order_and_card_follow_each_edit_and_the_content_stays()
    {
        Open((0, 0), (100, 0), (200, 0));
        // Counts announcements of a changed database, which must stay at 0: edits are taken over
        // without the tour being loaded anew.
        int replaced = 0;
        Database.OnDatabaseChanged += () => replaced++;

        var added = Database.CreateStation(Away(0, 300), createTerms: true, dontInvokeEvent: false);
        Database.KeepTourEdit();
        Assert.Equal(["1:001", "2:002", "3:003", "4:004"], Numbers);

        Database.stations.Remove(added);
        // Taken out and put in at the front, the station changes its position but keeps its id
        // 004.
        Database.stations.Insert(0, added);
        (added.latitude, added.longitude) = (Away(50, 0).latitude, Away(50, 0).longitude);
        Database.KeepTourEdit();
        Assert.Equal(["1:004", "2:001", "3:002", "4:003"], Numbers);
        Assert.Equal(MapPoint(added), Map.stationMarkers[0].Place);
        Assert.Equal(Database.stations, Content.currentTour!.stations);
        // Station 001 is still the selected one, but is now second, so its shown number has moved
        // from 1 to 2.
        Assert.Equal("2", Content.lastSelectedStationNr);
        Assert.Equal(0, replaced);
    }

    [Fact]
    public void The_next_open_place_takes_over_from_one_that_is_taken_away()
    {
        Open((0, 0), (100, 0), (200, 0));
        // Station 2 is closed, so when station 1 goes the choice must skip it and fall on 003.
        Station(2).active = false;
        var gone = Station(1);
        Database.RemoveScene(gone.scenes[0]);
        Database.RemoveStation(gone);
        Database.KeepTourEdit(isDeletion: true);
        Assert.Equal(("003", "s3"), (Content.currentStation?.stationID, Content.currentScene?.sceneID));

        // The copy is needed because RemoveStation changes the list that would otherwise be looped
        // over.
        foreach (var station in Database.stations.ToArray()) Database.RemoveStation(station);
        Database.KeepTourEdit(isDeletion: true);
        Assert.Null(Content.currentStation);
        Assert.Empty(Map.stationMarkers);

        // Out of an empty tour, the first new station becomes current by itself.
        var first = Database.CreateStation(Start, createTerms: true, dontInvokeEvent: false);
        Database.KeepTourEdit();
        Assert.Equal(first, Content.currentStation);
    }

    /// <summary>What keeps somebody from being led elsewhere, switched on and off.</summary>
    public static TheoryData<string, Action<bool>> Pursuits => new()
    {
        { "stands in the camera view", on => Found.arCalibrationManager.IsAREnabled = on },
        { "reads a story", on => { if (on) Found.stationVisit.Enter(Station(3)).Forget(); else Found.previewPanelController.CloseStory(); } },
        { "edits", on => { UserManager.CurrentPersona = new Creator(); Found.timebaseManager.Show(on); } },
        { "follows others", on => { if (on) FollowAnn(); else Found.networkManager.StopService().Forget(); } },
    };

    /// <summary>
    /// Each pursuit is a label for the failure message and an action that begins it with true and
    /// ends it with false. The editing one leaves the visitor a Creator afterwards.
    /// </summary>
    [Theory, MemberData(nameof(Pursuits))]
    public void Places_open_and_close_on_their_days_but_disturb_nobody(string who, Action<bool> pursue)
    {
        Open((0, 0), (100, 0), (200, 0));
        // Both days are written down before the clock is shifted, so "tomorrow" becomes the
        // present day below.
        string today = Day(0), tomorrow = Day(1);
        (Station(1).fromDateTime, Station(1).toDateTime) = (today, today);
        (Station(2).fromDateTime, Station(2).toDateTime) = (tomorrow, tomorrow);
        (Station(3).fromDateTime, Station(3).toDateTime, Station(3).isARStation) = (today, today, false);
        Database.KeepTourEdit();
        // Station 2 opens tomorrow and has no marker, yet the third keeps its number 3.
        Assert.Equal(["1:001", "3:003"], Numbers);
        pursue(true);
        var current = Content.currentStation;

        Clock.Offset = TimeSpan.FromDays(1);
        Host.Run(25);
        // By the calendar 1 and 3 are now closed and 2 is open, but as long as the pursuit lasts
        // both the markers and the current station stay.
        Assert.True(Content.currentStation == current && Map.stationMarkers.Count == 2, $"Whoever {who} is led elsewhere.");
        pursue(false);
        // Once the pursuit is over, the change that was held back takes place without a further
        // edit.
        Host.Run(25);
        Assert.Equal(["2:002"], Numbers);
        Assert.Equal(("002", "s2"), (Content.currentStation?.stationID, Content.currentScene?.sceneID));

        // All three days are past now, so no marker and no current station remain.
        Clock.Offset = TimeSpan.FromDays(2);
        Host.Run(25);
        Assert.Empty(Numbers);
        Assert.Null(Content.currentStation);

        // In a custom date format "/" stands for the culture's own separator, so the invariant
        // culture is needed to get a real slash.
        static string Day(int later) => Clock.Now.AddDays(later).ToString("yyyy/MM/dd", CultureInfo.InvariantCulture);
    }

    [Fact]
    public void A_tour_whose_ids_are_no_numbers_can_be_opened_and_goes_on_with_free_ones()
    {
        _ = Found;
        Database.LoadFromParsedJSON(new()
        {
            stations = { Named("gate"), Named("mill"), Named("003") },
            scenes = { new() { sceneID = "prologue" }, new() { sceneID = "0007" } },
        });
        Host.Run(0.1);
        Assert.Equal(["1:gate", "2:mill", "3:003"], Numbers);
        Content.SetCurrentStation(Station(2), true);
        Assert.Equal("mill", Content.currentStation?.stationID);
        // Ids that are no numbers are passed over. The highest number, 003, leads to 004, and
        // among the scenes 0007 leads to 008, written with three digits.
        Assert.Equal("004", Database.CreateStation(Start, createTerms: true, dontInvokeEvent: false).stationID);
        Assert.Equal("008", Database.CreateScene(Start, createTerms: true).sceneID);

        static StationRecord Named(string id) => new() { stationID = id, latitude = Start.latitude, longitude = Start.longitude };
    }

    private static void FollowAnn()
    {
        var group = new PlayedGroup { Present = { "ann" } };
        // The group takes the place of the guide's network manager, so that the StopService call
        // which ends this pursuit reaches it.
        Found.networkManager = new Node("Group").Add(group);
        group.StartService().Forget();
        Host.Run(0.1);
        group.ChooseHost("ann");
    }

    /// <summary>
    /// In this class the method's name hides the type MapPoint in expressions, hence the full name
    /// in the call.
    /// </summary>
    private static Lumavo.Map.MapPoint MapPoint(StationRecord station) => Lumavo.Map.MapPoint.At(station.latitude, station.longitude);
}
