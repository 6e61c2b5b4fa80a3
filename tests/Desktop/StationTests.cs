/*
 * Plays a visit to station 101 of the demo edition through the commands of a script, then checks
 * the app's state through its global managers. Enter brings both tests to the same point: camera
 * open, board found, and the way to the first scene known. From there one test walks through the
 * scenes to the end, and the other changes the station midway.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database.Records;

namespace Lumavo.Desktop.Tests;

/// <summary>The road of a visit, from a station's card to its last scene and back to the map.</summary>
public sealed class StationTests
{
    private static Global Global => Global.Instance;

    [Fact]
    public void A_station_is_entered_heard_and_finished()
    {
        using var visit = Enter();
        visit.Do("walk -66.5 -118.2");
        visit.WaitForState("ar", "sceneVisible");
        // The text 0:02 has to appear within ten seconds, which it can only do if the time shown
        // moves on.
        visit.WaitFor("0:02", 10);

        visit.Tap("Button.NextScene");
        // The state is awaited before walking on, since the next steps belong to the new scene.
        visit.WaitForState("scene", "002");
        visit.Do("walk -55 -113");
        visit.Do("walk -47 -117.5");
        visit.WaitForState("ar", "sceneVisible");
        visit.Wait(1);
        visit.Tap("Button.NextScene");
        visit.WaitForState("scene", "011");
        visit.Do("walk -71 -112.5");
        visit.WaitForState("ar", "sceneVisible");
        visit.Wait(1);
        visit.Tap("Button.Finish");
        Assert.Equal(("map", "init"), (visit.State("ui"), visit.State("ar")));
        visit.WaitForState("station", "102");
        Assert.True(Global.contentManager.IsVisited(Station("101")));
        Assert.False(Global.mainAudioSource.IsPlaying);
    }

    [Fact]
    public void Another_station_can_be_entered_from_within_the_camera()
    {
        using var visit = Enter();
        // The board in view would call the visitor back to its own station.
        visit.Do("look 0 0");
        // Called on the manager itself, not through a script's command as the other steps are.
        Global.stationVisit.ChangeStation("102");
        visit.Wait(4);
        Assert.Equal(("AR", "102", "003"), (visit.State("ui"), visit.State("station"), visit.State("scene")));
        // What was calibrated at the board of 101 must not count for 102.
        Assert.False(Global.arCalibrationManager.IsCalibrated());
        Assert.Equal("003", Global.arSceneManager.currentARSceneGO?.Name);
    }

    /// <summary>
    /// An unknown id gives null in spite of the exclamation mark, which only quiets the compiler.
    /// </summary>
    private static StationRecord Station(string id) => Global.databaseManager.stations.Find(station => station.stationID == id)!;

    private static Visit Enter()
    {
        var visit = Visit.Start("demo");
        Visit.AllowEverything();
        visit.Wait(4);
        visit.Tap("Skip the introduction");
        visit.Wait(2);
        visit.WalkTo("101");
        visit.Tap("Station.OpenCamera");
        visit.WaitForState("ui", "AR");
        visit.FindBoard();
        return visit;
    }
}
