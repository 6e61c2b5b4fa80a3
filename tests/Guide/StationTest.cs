namespace Lumavo.Tests;

/// <summary>The demo tour in its main scene, on the map, in front of the first station.</summary>
public abstract class StationTest : GuideTest
{
    protected static Global Global => Global.Instance;

    protected static StationRecord Station(string id) => Global.databaseManager.stations.Find(station => station.stationID == id)!;

    protected static string[] Toasts => [.. Global.infoOverlay.Toasts.Select(toast => toast.currentTerm ?? "")];

    /// <summary>Called from within the test, for the runner changes the context after the constructor.</summary>
    protected static void Begin(string station = "101", double metresAway = 0)
    {
        Enter("../../editions/demo");
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        AppStatus.Instance.internetAvailable = true;
        GoTo(station, metresAway);
    }

    /// <summary>Makes the station current and puts the visitor that many metres north of it.</summary>
    protected static void GoTo(string id, double metresAway = 0)
    {
        var station = Station(id);
        Global.contentManager.SetCurrentStation(station, true);
        Global.contentManager.SetCurrentScene(station.scenes.Find(scene => scene.active));
        Stand(station.latitude + metresAway / 6378137 * 180 / Math.PI, station.longitude);
    }

    protected static void Stand(double latitude, double longitude) =>
        (Global.currentLocationManager.currentLatitude, Global.currentLocationManager.currentLongitude) = (latitude, longitude);
}
