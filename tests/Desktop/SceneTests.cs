/*
 * Follows a visitor of the demo edition from an aligned board at station 101 to its first scene
 * and out again. Start opens a visit that the calling test disposes, and Align brings it to the
 * point where the view knows its place. Walking to the scene then makes it visible, and the tests
 * check where it stands, that it leaves no garbage, and that leaving clears it away.
 */
using System.Numerics;
using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation.Phone;

namespace Lumavo.Desktop.Tests;

/// <summary>From the aligned camera view along the path to the scenes of a station, and away from them at any moment.</summary>
public sealed class SceneTests
{
    private static Global Global => Global.Instance;

    /// <summary>
    /// Within this class the name means the AR scene manager, not the engine's Scenes that other
    /// tests use.
    /// </summary>
    private static ARSceneManager Scenes => Global.arSceneManager;

    /// <summary>
    /// The cast holds only while the simulated phone is the current AR device.
    /// </summary>
    private static SessionSpace Space => ((SimulatedPhone)ArDevice.Current!).Space;

    [Fact]
    public void The_path_leads_to_the_scene_which_stands_in_its_place()
    {
        using var visit = Start();
        Align(visit);
        visit.WaitForState("ar", "directingToScene");
        Assert.False(Scenes.CurrentSceneNodeIsVisible());

        visit.Do("walk -66.3 -117.4");
        visit.WaitForState("ar", "sceneVisible");
        visit.Wait(2);
        // The board hangs at (-62, -117) and faces north, so what stands to its right stands west of it.
        AssertStandsAt(new(-62 - 4.5f + 1.9f, -117 - 3.5f - 1.6f), "landing");

        // Walks off while looking away and then turns back: the item must still be at (-64.6,
        // -122.1), the sum of the numbers above, so it may not drift with the camera.
        visit.Do("look 350 5");
        visit.Do("walk -64 -113");
        visit.Do("look 190 5");
        visit.Wait(1);
        AssertStandsAt(new(-62 - 4.5f + 1.9f, -117 - 3.5f - 1.6f), "landing");
    }

    [Fact]
    public void A_running_view_leaves_nothing_to_the_garbage_collector()
    {
        using var visit = Start();
        Align(visit);
        visit.Do("walk -66.3 -117.4");
        visit.WaitForState("ar", "sceneVisible");
        visit.Wait(8);
        Assert.Equal(0, FrameGarbage.Usual());
    }

    [Fact]
    public void Leaving_while_a_scene_appears_or_goes_leaves_nothing_behind()
    {
        using var visit = Start();
        // The first three moments leave while the scene is still appearing. Only 2.5 is above 1,
        // so only there is the scene told to go first, and leaving falls into its disappearance.
        // All rounds share one visit, so anything left behind would also meet the next round.
        foreach (double moment in new[] { 0, 0.3, 1, 2.5 })
        {
            Align(visit);
            visit.Do("walk -66.3 -117.4");
            visit.WaitForState("ar", "sceneVisible");
            visit.Wait(moment);
            if (moment > 1) Scenes.ShowARScene(Scenes.currentARSceneGO, false);
            Global.stationVisit.Leave();
            visit.Wait(0.1);
            Assert.Empty(Global.objectsOrigin.Children);
            Assert.Equal("map", visit.State("ui"));
        }
    }

    private static void AssertStandsAt(Vector2 expected, string item)
    {
        // The pose is turned into the coordinates of the place, and only X and Z are compared; the
        // height plays no part.
        var place = Space.ToPlace(Scenes.currentARSceneGO!.FindNode(item)!.WorldPose).Position;
        Assert.InRange(Vector2.Distance(expected, new(place.X, place.Z)), 0, 0.1f);
    }

    private static Visit Start()
    {
        var visit = Visit.Start("demo");
        Visit.AllowEverything();
        visit.Wait(6);
        return visit;
    }

    /// <summary>
    /// The order matters: the scene is taken from the current station, so the station is set first,
    /// and both are set before AR starts and the board is looked for.
    /// </summary>
    private static void Align(Visit visit)
    {
        visit.WalkTo("101");
        var content = Global.contentManager;
        content.SetCurrentStation(Global.databaseManager.stations.Find(one => one.stationID == "101"), true);
        content.SetCurrentScene(content.currentStation!.scenes[0]);
        Global.arCalibrationManager.StartAR();
        visit.FindBoard();
    }
}
