/*
 * Checks which stations get a marker on the map, what state and label it has, and how a tap or the
 * visitor's position changes the current station. Most tests lay out a tour with Open, change a
 * record, a setting or the visitor's position, and read Map.stationMarkers or
 * Content.currentStation. Markers don't follow a changed record by themselves here: the tests that
 * change one afterwards call InitMarkers. Two tests need no map and ask StationRecord.IsOpen and
 * SortStationsByTagsAndDistance directly.
 */
using static Lumavo.Map.StationMarkerBehaviour;

namespace Lumavo.Tests.Map;

public sealed class MarkerTests : MapTest
{
    [Fact]
    public void A_place_whose_coordinates_are_no_numbers_is_named_and_left_out_of_the_walk_but_stays_in_the_tour()
    {
        _ = Found;
        var named = new List<string>();
        // Attached after the start, so warnings from the start itself aren't counted.
        Log.Written += line => { if (line.Kind == LogKind.Warning) named.Add(line.Text); };
        Open((0, 0), (double.NaN, 0), (50, 0));
        Assert.Contains("002", Assert.Single(named));
        Assert.Equal([1, 3], Map.stationMarkers.Select(marker => marker.station.stationIDInt));
        // The tour is written to JSON and read again, and the broken number must survive both.
        // Assert.Equal takes NaN as equal to itself, which == would not.
        Assert.Equal(double.NaN, Json.Read<DataRoot>(Json.Write(Found.databaseManager.dataRoot))!.stations[1].longitude);
    }

    [Fact]
    public void A_tapped_marker_makes_its_station_the_next_one()
    {
        Open((0, 0), (100, 0), (0, -100));
        Assert.Equal([StationMarkerState.Next, StationMarkerState.Neutral, StationMarkerState.Neutral], Map.stationMarkers.Select(marker => marker.markerState));

        // Station 3 lies 100 metres to the south. The tap goes through the screen, so the marker
        // must be visible and uncovered at zoom 17.
        TapAt(OnScreen(Marker(3).Node));
        Assert.Equal(Station(3), Content.currentStation);
        Assert.Equal(Station(3), Found.previewPanelController.lastPreviewedStation);
        Assert.True(Content.manuallySelectedStation);
        // The stations change at once, but the states of the markers are given time to follow.
        Host.Run(0.5);
        Assert.Equal([StationMarkerState.Neutral, StationMarkerState.Neutral, StationMarkerState.Next], Map.stationMarkers.Select(marker => marker.markerState));
    }

    [Fact]
    public void A_tap_changes_nothing_while_the_camera_is_being_opened()
    {
        Open((0, 0), (100, 0));
        Found.currentLocationManager.isCameraUIStarted = true;
        TapAt(OnScreen(Marker(2).Node));
        Assert.Equal(Station(1), Content.currentStation);
        // Cancelling the preview ends the block, and the same tap now works.
        Lumavo.MessageBus.Messages.Get<Lumavo.MessageBus.ScenePreviewCanceledMsg>().Send();
        TapAt(OnScreen(Marker(2).Node));
        Assert.Equal(Station(2), Content.currentStation);
    }

    [Fact]
    public void By_ear_a_place_is_as_far_as_its_card_says()
    {
        Open((0, 100), (0, 200));
        Station(2).isHomeStation = true;
        ScreenReader.IsActive = true;
        // No position is known yet, so neither place can tell a distance.
        Assert.Equal([false, false], TellMetres());
        Stand(0, 0);
        // Station 2 is a home station and tells no distance even when the visitor's position is
        // known.
        Assert.Equal([true, false], TellMetres());
        Lumavo.MessageBus.Messages.Get<Lumavo.MessageBus.LocationPermissionDeniedMsg>().Send();
        Assert.Equal([false, false], TellMetres());

        static IEnumerable<bool> TellMetres()
        {
            // Spoken texts get a little over two seconds to follow a change. The array below fixes
            // what was heard at this moment.
            Host.Run(2.1);
            return ScreenReader.Elements.Select(static element => element.Spoken).Where(static text => text.StartsWith("Place ", StringComparison.Ordinal))
                .Select(static text => text.Contains("metres", StringComparison.Ordinal) || text.Contains("You are here", StringComparison.Ordinal)).ToArray();
        }
    }

    /// <summary>At the first position and on the way, until they choose by hand; a step between two places changes nothing.</summary>
    [Fact]
    public void The_nearest_place_follows_the_visitor()
    {
        Open((0, 0), (100, 0), (200, 0));
        // The setting, the permission and the started service all come before the first position,
        // which is the one that must already choose a station.
        Settings.autoSetClosestStationCurrent = true;
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        Found.mapLocationService.TryStart();
        Stand(north: 0, east: 190);
        Host.Run(1);
        Assert.Equal(Station(3), Content.currentStation);
        // At 149 metres station 2 is 49 metres away and station 3 is 51. A lead of 2 metres is too
        // small to switch.
        Stand(north: 0, east: 149);
        Assert.Equal(Station(3), Content.currentStation);
        Stand(north: 0, east: 110);
        // Now it is 10 metres against 90, and the nearer place takes over.
        Assert.Equal(Station(2), Content.currentStation);
        // A choice by hand ends the following: even right at station 3 the visitor keeps station
        // 1.
        Marker(1).OnStationMarkerTouch(selectEvenIfMarkerNotVisible: true);
        Stand(north: 0, east: 200);
        Assert.Equal(Station(1), Content.currentStation);
    }

    [Fact]
    public void Visited_places_stay_marked_and_markers_follow_the_database_and_the_persona()
    {
        Open((0, 0), (100, 0));
        // Open gives a station one scene, so a single step completes station 1. It shows as
        // visited once station 2 is the next.
        Content.AdvanceStationProgress();
        Content.SetCurrentStation(Station(2), true);
        Assert.Equal(StationMarkerState.Visited, Marker(1).markerState);

        Open((0, 0), (100, 0), (200, 0));
        // Three and not five: loading replaces the markers of the tour before.
        Assert.Equal(3, Map.stationMarkers.Count);
        UserManager.CurrentPersona = new Guest();
        Map.InitMarkers(true);
        Assert.Empty(Map.stationMarkers);
    }

    [Fact]
    public void While_the_camera_view_is_on_the_markers_rest()
    {
        Open((0, 0), (100, 0));
        Found.arCalibrationManager.IsAREnabled = true;
        int told = 0;
        Map.OnMapMarkersInitialized += () => told++;
        Content.SetCurrentStation(Station(2), true);
        // The change of station is held back while the camera view is on and told once, when it
        // goes off.
        Assert.Equal(0, told);
        Found.arCalibrationManager.IsAREnabled = false;
        Assert.Equal(1, told);
    }

    [Fact]
    public void Without_clusters_only_the_current_station_stays_on_a_wide_map()
    {
        Settings.markerHidingMethod = MarkerHidingMethod.FadeOut;
        // Two stations just 2 metres apart both stay visible at zoom 17, as nothing gathers them
        // into one.
        Open((0, 0), (2, 0), (200, 0));
        Assert.All(Map.stationMarkers, marker => Assert.True(marker.markerIsVisible));
        View.SetView(Start, Settings.fadeOutAtZoomLevel - 0.1f);
        Host.Run(0.1);
        Assert.Equal([true, false, false], Map.stationMarkers.Select(marker => marker.markerIsVisible));
    }

    /// <summary>
    /// If 84 metres are taken as one minute, 126 and 210 are 1.5 and 2.5 minutes. Both read "2
    /// min", as rounding a half to the even number gives. 7,560 metres are then 90 minutes and read
    /// "1 h", so hours are cut off, not rounded up.
    /// </summary>
    [Theory]
    [InlineData(40, "Close by")]
    [InlineData(84, "1 min")]
    [InlineData(126, "2 min")]
    [InlineData(210, "2 min")]
    [InlineData(7_560, "1 h")]
    [InlineData(126_000, "1 day")]
    [InlineData(247_000, "2 days")]
    public void The_next_marker_says_how_long_the_walk_takes(double metres, string expected)
    {
        Settings.showMarkerDistanceLabel = true;
        Open((0, 0), (100, 0));
        // Straight south of station 1, so the distance to its marker is the row's number. Station
        // 2 isn't next and shows no label.
        Stand(-metres, 0);
        Assert.Equal(expected, Marker(1).distanceLabelText!.Text);
        Assert.Equal((true, false), (Marker(1).distanceLabelParent!.Active, Marker(2).distanceLabelParent!.Active));
    }

    /// <summary>
    /// Asked for the evening of 31 May 2024. The last day counts in full, and a start that has
    /// passed opens a station whose flag is off, while an end alone doesn't. A start still to come
    /// or an end gone by closes one whose flag is on. A start that can't be read doesn't keep the
    /// station closed.
    /// </summary>
    [Theory]
    [InlineData(true, "", "", true)]
    [InlineData(false, "", "2030/01/01", false)]
    [InlineData(false, "2024/05/01", "2024/05/31", true)]
    [InlineData(true, "2024/05/01", "2024/05/30", false)]
    [InlineData(true, "2024/06/01", "2024/07/01", false)]
    [InlineData(false, "2024/05/01", "", true)]
    [InlineData(true, "2024/06/01", "", false)]
    [InlineData(false, "whenever", "2024/06/01", true)]
    public void A_station_is_open_on_its_days_and_keeps_its_flag(bool active, string from, string to, bool isOpen)
    {
        var station = new StationRecord { active = active, fromDateTime = from, toDateTime = to };
        Assert.Equal(isOpen, station.IsOpen(new DateTime(2024, 5, 31, 18, 0, 0)));
        // IsOpen works out its answer and must not write it into the record.
        Assert.Equal(active, station.active);
    }

    [Theory]
    [InlineData(MapController.StationDisplayType.All, "1 2 3")]
    [InlineData(MapController.StationDisplayType.HomeMode, "2")]
    [InlineData(MapController.StationDisplayType.OnSite, "1 3")]
    public void The_map_can_show_only_places_for_home_or_only_those_on_site(MapController.StationDisplayType type, string expected)
    {
        Open((0, 0), (100, 0), (200, 0));
        // Open tags all stations as on site, so it is the calibration mode that makes this one a
        // place for home.
        Station(2).calibrationMode = CalibrationMode.FreePlacement;
        Map.stationDisplayType = type;
        Map.InitMarkers(true);
        Assert.Equal(expected, string.Join(" ", Map.stationMarkers.Select(marker => marker.Node.Name)));
    }

    /// <summary>
    /// The order changes somewhere between 900 and 1001. Below, distance alone counts: 1, 2, 3
    /// belong to stations 3, 2, 1. Above, station 1, just for home, comes before station 2, which
    /// is for both, though it is farther away.
    /// </summary>
    [Theory]
    [InlineData(900, "3 2 1")]
    [InlineData(1001, "1 2 3")]
    public void Far_from_the_tour_places_for_home_come_first(float closestOnSite, string expected)
    {
        Open((0, 0), (100, 0), (200, 0));
        Station(1).tags = [Tag.HomeMode];
        Station(2).tags = [Tag.OnSite, Tag.HomeMode];
        (Station(1).calibrationMode, Station(2).calibrationMode) = (CalibrationMode.FreePlacement, CalibrationMode.FreePlacement);
        // The distance is the key, so no two stations may have the same one.
        var byDistance = new Dictionary<float, StationRecord> { [3] = Station(1), [2] = Station(2), [1] = Station(3) };
        var ordered = byDistance.ToList();
        Map.SortStationsByTagsAndDistance(ref ordered, byDistance, closestOnSite);
        Assert.Equal(expected, string.Join(" ", ordered.Select(entry => entry.Value.stationIDInt)));
    }
}
