namespace Lumavo.General;

// The tour changes while somebody is on it: its author has edited it on another device.
public sealed partial class StationVisit
{
    /// <summary>
    /// Takes over the edited tour. Whoever looks through the camera at a place that is still found as before stays there, and
    /// the scene comes anew only if other things stand in it.
    /// </summary>
    public void FollowTour(DataRoot tour)
    {
        var database = Global.databaseManager;
        if (!Calibration.IsAREnabled || Content is not { currentStation: { } station, currentScene: { } scene }
            || tour.stations.Find(station.Equals) is not { } newStation || !newStation.IsFoundLike(station)
            || !newStation.scenes.Contains(scene) || tour.scenes.Find(scene.Equals) is not { } newScene)
        {
            database.LoadFromParsedJSON(tour);
            return;
        }
        bool areThingsSame = newScene.HasThingsOf(scene);
        // What stands before the visitor goes on belonging to its records.
        if (areThingsSame) newScene.objects = scene.objects;
        Content.TakeStation(newStation);
        Content.currentScene = newScene;
        database.TakeEdited(tour);
        if (areThingsSame) Global.poiPanel.Populate(UI.Panels.POIPanel.Core.PoiBehaviourBase.Location.All);
        else ShowScene(newScene.sceneID);
    }
}
