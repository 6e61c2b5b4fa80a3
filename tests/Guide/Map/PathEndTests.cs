/*
 * Checks that the small map and the path on the floor end at the same place, by comparing the way
 * from the visitor in metres on the map with the one seen from the camera.
 */
using System.Numerics;

namespace Lumavo.Tests.Map;

public sealed class PathEndTests() : ArTest(seesCamera: true)
{
    /// <summary>An author has moved the end of the way far from the scene.</summary>
    [Fact]
    public void The_small_map_leads_where_the_path_on_the_floor_ends()
    {
        const float heading = 90;
        Lumavo.Engine.Location.Feed(new(54.611, 10.955, 0, 4, 4, Clock.UtcNow), heading);
        SwitchOn(change: station => station.scenes[0].navigationTargetX = 15);
        FindFloor();
        SeePrint(new(0, 0, 3), Angles.ToRotation(-90, 0, 0));
        // The path's end and its distance don't come at the same moment, so both are awaited.
        Assert.True(Host.RunUntil(() => Global.mapController.PathEnd is not null && Global.currentLocationManager.currentNavigationTargetDist > 0, 20));

        var visitor = MapPoint.At(Global.currentLocationManager.GetCurrentLocation());
        // Map units are stretched, so dividing by the stretch at the visitor gives metres on the
        // ground.
        var way = (Global.mapController.PathEnd!.Value - visitor) * (1 / visitor.Stretch);
        var seen = Global.arSceneManager.GetNavigationTarget(onlyIfMoved: false)!.Position - PlaceCamera.Current!.Node.Position;
        // Whoever looks east has north to the left.
        Assert.Equal(new Vector2(seen.Z, -seen.X), new Vector2((float)way.X, (float)way.Y), (a, b) => Vector2.Distance(a, b) < 1);
        Assert.Equal(Global.currentLocationManager.currentNavigationTargetDist, way.Length, 1.0);
        Assert.Equal(0, FrameGarbage.Usual());
    }
}
