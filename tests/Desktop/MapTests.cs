/*
 * Uses the demo edition's map as a visitor does: choosing a place, walking towards it, and opening
 * a marker that stands for several places. GoToMap takes each visit past the introduction and the
 * permission first, since the map can't be reached before that.
 */
using System.Numerics;
using Lumavo.General;

namespace Lumavo.Desktop.Tests;

public sealed class MapTests
{
    [Theory]
    [InlineData("tablet"), InlineData("phone")]
    public void The_visitor_chooses_a_place_on_the_map_and_sees_the_way_grow_shorter(string device)
    {
        using var visit = Visit.Start(edition: "demo", device);
        GoToMap(visit);
        // Two places share the market: the first tap comes closer.
        visit.Tap("2");
        visit.Wait(1);
        visit.Tap("2");
        visit.WaitFor("The weighed whale");
        Assert.Equal("102", visit.State("station"));
        Assert.Contains("1 min", visit.Texts);

        visit.WalkTo(station: "The weighed whale", stopAt: 10);
        visit.WaitFor("You are here");
        // The walk stops about 10 m before the place at (-62, -24), so 5 to 15 leaves 5 m either
        // way.
        Assert.InRange(Vector2.Distance(new(-62, -24), visit.Position), 5, 15);
    }

    [Fact]
    public void Places_gather_when_the_map_is_small_and_part_at_a_tap()
    {
        using var visit = Visit.Start(edition: "demo");
        GoToMap(visit);
        // The limit is set before the pinches, which together ask for 0.05 × 0.05, a
        // four-hundredth of the scale.
        Global.Instance.settings.minMapZoom = 14;
        visit.Do("pinch 0.05");
        visit.Do("pinch 0.05");
        visit.Wait(0.5);
        var cluster = Global.Instance.stationClusteringManager.Clusters[0];
        var inside = cluster.stations[0];
        Assert.False(inside.markerIsVisible);
        // The marker is tapped by its node's name, and the station hidden in it must then show its
        // own.
        visit.Tap(cluster.clusterMarkerBehaviour!.Node.Name);
        visit.Wait(2);
        Assert.True(inside.markerIsVisible);
    }

    private static void GoToMap(Visit visit)
    {
        visit.WaitFor("Skip the introduction");
        visit.Wait(1);
        visit.Tap("Skip the introduction");
        visit.WaitFor("Allow");
        visit.Tap("Allow");
        visit.Wait(1.5);
    }
}
