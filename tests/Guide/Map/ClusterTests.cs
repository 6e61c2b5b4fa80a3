/*
 * Checks how markers on the map are gathered into clusters and parted again. Open lays out a tour
 * from offsets in metres around Start, with stations numbered from 1 in that order and the first
 * one current. SetView then fixes the zoom, and Host.Run lets the clusters form before anything is
 * asserted or tapped. The last two tests need no map and call the grouping and the visibility rule
 * directly.
 */
using System.Numerics;

namespace Lumavo.Tests.Map;

public sealed class ClusterTests : MapTest
{
    private static StationClusteringManager Clusters => Found.stationClusteringManager;

    [Fact]
    public void Markers_that_would_touch_become_a_cluster_and_a_tap_opens_it_with_the_next_place_in_view()
    {
        // Leaves room to zoom in from 16 until places 15 to 25 metres apart no longer touch.
        Settings.maxMapZoom = 20;
        Open((0, -50), (0, 0), (20, 0), (20, 15), (400, 0));
        View.SetView(Start, 16);
        Host.Run(0.2);
        var cluster = Assert.Single(Clusters.Clusters);
        Assert.Equal([2, 3, 4], cluster.stations.Select(marker => marker.station.stationIDInt));
        Assert.Equal("3", cluster.clusterMarkerBehaviour!.clusterText!.Text);
        // Stations 2 to 4 give way to their cluster, while station 1, 50 metres off, and station
        // 5, much farther away, keep their markers.
        Assert.Equal([true, false, false, false, true], Map.stationMarkers.Select(marker => marker.markerIsVisible));

        // The name is taken before the tap, because the cluster is gone by the time it is
        // compared.
        var (name, opened) = (cluster.clusterMarkerBehaviour.Node.Name, "");
        Clusters.OnSplitAfterClusteringClick += told => opened = told;
        TapAt(OnScreen(cluster.clusterMarkerBehaviour.Node));
        Host.Run(2);
        Assert.Equal(name, opened);
        Assert.Empty(Clusters.Clusters);
        Assert.All([2, 3, 4], number => Assert.True(Marker(number).markerIsVisible));
        // Station 1 is the current one and was not in the cluster, yet the zoom must keep it in
        // view.
        Assert.True(Screen.Holds(OnScreen(Marker(1).Node)));
    }

    [Fact]
    public void The_current_station_never_hides_in_a_cluster()
    {
        Open((0, 0), (5, 0), (0, 5));
        View.SetView(Start, 15);
        Host.Run(0.2);
        Assert.Equal([true, false, false], Map.stationMarkers.Select(marker => marker.markerIsVisible));
        // The visible marker changes with the current station although neither the view nor the
        // places have moved.
        Content.SetCurrentStation(Station(2), true);
        Host.Run(0.2);
        Assert.Equal([false, true, false], Map.stationMarkers.Select(marker => marker.markerIsVisible));
    }

    [Fact]
    public void Stations_at_one_place_stand_round_it_when_tapped_until_the_ground_is()
    {
        Open((0, -150), (0, 0), (0, 0), (0, 0), (0, 0));
        // At the greatest zoom, four markers on one spot cannot be parted by zooming, so the tap
        // has to spread them.
        View.SetView(Start, Settings.maxMapZoom);
        Host.Run(0.2);
        TapAt(OnScreen(Assert.Single(Clusters.Clusters).clusterMarkerBehaviour!.Node));
        Host.Run(1);
        int[] pile = [2, 3, 4, 5];
        Assert.All(pile, one => Assert.All(pile.Where(other => other != one), other =>
            Assert.True(Vector3.Distance(Marker(one).Node.Position, Marker(other).Node.Position) > 1.05f)));

        TapAt(OnScreen(Marker(4).Node));
        Assert.Equal(Station(4), Content.currentStation);
        // Choosing station 4 folds the pile up again within this second, so the cluster has to be
        // tapped anew.
        Host.Run(1);
        TapAt(OnScreen(Assert.Single(Clusters.Clusters).clusterMarkerBehaviour!.Node));
        Host.Run(1);
        Assert.True(Marker(2).markerIsVisible);
        // 500 pixels from the marker lies bare ground, and tapping it closes the spread.
        TapAt(OnScreen(Marker(2).Node) + new Vector2(0, 500));
        Host.Run(0.2);
        Assert.False(Marker(2).markerIsVisible);
    }

    /// <summary>
    /// The second station stands on the same spot or about 2.2 metres off (the root of 2² + 1²),
    /// far too close at zoom 17 for markers to stay apart by their places alone.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(2, -1)]
    public void The_next_stations_marker_covers_no_other(double east, double north)
    {
        Open((0, 0), (east, north));
        View.SetView(Start, 17);
        Host.Run(1);
        Assert.True(Vector2.Distance(OnScreen(Marker(1).Node), OnScreen(Marker(2).Node)) > 100 * Lumavo.Engine.Screen.UnitScale);
        TapAt(OnScreen(Marker(2).Node));
        Assert.Equal(Station(2), Content.currentStation);
    }

    [Fact]
    public void Groups_hold_what_lies_near_wherever_the_places_are()
    {
        MapPoint[] places = [new(-1, 0), new(0.5, 0), new(50, 50), new(1.2, 0.5), new(50.5, 50.5), new(-90, 7)];
        // Groups are numbered as they first appear. The points at x = -1, 0.5 and 1.2 are at most
        // about 2.3 apart, within 3, so lying on both sides of zero does not part them.
        Assert.Equal([0, 0, 1, 0, 1, 2], new MarkerGrouping().Group(places, 3, out int groups));
        Assert.Equal(3, groups);
        // A reach of 0 leaves each place in a group of its own.
        new MarkerGrouping().Group(places, 0, out groups);
        Assert.Equal(places.Length, groups);
    }

    /// <summary>
    /// The screen runs from 0 to 1, so -0.5 and 1.5 are the last values that count. Depth must be
    /// above 0: a point at z = 0 is not seen even in the middle.
    /// </summary>
    [Theory]
    [InlineData(1.5f, -0.5f, 0.01f, true)]
    [InlineData(1.51f, 0.5f, 1, false)]
    [InlineData(0.5f, 0.5f, 0, false)]
    public void Half_a_screen_round_the_view_still_counts_as_seen(float x, float y, float z, bool isSeen) =>
        Assert.Equal(isSeen, StationClusteringManager.IsOnScreen(new(x, y, z)));
}
