/*
 * Jumps to a station on request, in two stages. ChangeStation finds the station by its ID, settles
 * which one may be shown, locks the loading screen and the points panel, clears the old scenes and
 * starts placing the new content. Since placing takes a while, a timer then calls Land until
 * Scenes no longer reports that it is initializing. Land undoes the locks and, if placing
 * succeeded, turns AR on with a made-up calibration.
 */
namespace Lumavo.General;

/// <summary>Jumps straight to what a station shows in the camera, without the walk and without looking for its board.</summary>
public sealed class DebugStationChange : Component
{
    private const string First = "001", Second = "002";
    private const double BetweenLooks = 0.1;

    public string stationId = "";

    private Timer? jump;

    private static Global Global => Global.Instance;

    private static ARSceneManager Scenes => Global.arSceneManager;

    public void ChangeStation(string stationId)
    {
        this.stationId = stationId;
        ChangeStation();
    }

    public void ChangeStation()
    {
        if (Scenes.areARscenesInitializing)
        {
            Log.Warning("Station content is already initializing");
            return;
        }
        if (Global.databaseManager.stations.Find(candidate => candidate.stationID == stationId) is not { } station)
        {
            Log.Warning("Station not found");
            return;
        }
        // A bound visitor reloads the current station instead of the chosen one. From 001 a jump
        // to 003 loads 001 again, while 002 is let through; from 002 a jump to 003 works only once
        // the scene is visible.
        if (Global.contentManager.currentStation is { } current && IsBound(current.stationID))
        {
            Log.Info("Not allowed to switch to Cloud Anchor station before having calibrated for station 002");
            station = current;
        }
        Global.settings.loadingScreenForceManualHiding = true;
        Global.poiPanel.dontAllowShowing = true;
        Global.poiPanel.Hide(fully: true);
        Global.loadingScreen.Show();
        Global.arCalibrationManager.IsAREnabled = false;
        Scenes.DeleteAllScenes();

        Global.contentManager.SetCurrentStation(station, true);
        Global.contentManager.SetCurrentScene(station.scenes.FirstOrDefault());
        var location = Global.currentLocationManager;
        Scenes.InitializeARContentForCurrentStation(location.lastGlobalLatitude, location.lastGlobalLongitude, Global.settings.ignoreMemoryChecks);
        // Only the newest jump may have a timer, or two would open the same locks.
        jump?.Abort();
        jump = Timers.Every(BetweenLooks, BetweenLooks, Land);
    }

    protected override void OnDestroyed() => jump?.Abort();

    /// <summary>The second station's board is what those behind it go by.</summary>
    private bool IsBound(string current) =>
        current == First && stationId != Second || current == Second && AppStatus.Instance!.arState != AppStatus.ARState.sceneVisible;

    /// <summary>However the placing ends, nothing stays locked.</summary>
    private void Land()
    {
        if (Scenes.areARscenesInitializing) return;
        // Stopped before anything else, so that the rest runs once for each jump.
        jump!.Abort();
        Global.settings.loadingScreenForceManualHiding = false;
        Global.poiPanel.dontAllowShowing = false;
        Global.loadingScreen.HideOrAbortTimeout();
        // Placing ended without content: the locks are open again by now, but AR stays off.
        if (!Scenes.areARscenesInitialized) return;
        Global.arCalibrationManager.IsAREnabled = true;
        Global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: true);
    }
}
