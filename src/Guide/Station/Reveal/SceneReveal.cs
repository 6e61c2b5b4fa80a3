/*
 * Takes the visitor from a found place to a visible scene. Begin runs on calibration, or once the
 * scenes are initialised if calibration came first, and starts LeadTo, which sets the guiding line
 * to the scene's target. Arrive then reveals the scene, or in a lobby reports the arrival and
 * leaves the reveal to OnUpdate. The run is kept in Location.showSceneRun, so that Begin and
 * Cancel can stop it.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>Once content and place agree: leads the visitor to the scene, and shows it when they are there.</summary>
public sealed partial class SceneReveal : NetworkedComponent
{
    /// <summary>
    /// Seconds between two searches for the scene's node.
    /// </summary>
    private const double BetweenLooks = 1;

    /// <summary>
    /// Set while the visitor is being led; OnUpdate measures the distance to it until Reveal,
    /// LoseWay or Forget clears it.
    /// </summary>
    private Node? target;

    /// <summary>This visitor has arrived, and others of the group haven't.</summary>
    private bool waitsForOthers;

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    private static ARSceneManager Scenes => Global.arSceneManager;

    private static CurrentLocationManager Location => Global.currentLocationManager;

    private static SceneRecord? CurrentScene => Global.contentManager.currentScene;

    /// <summary>Nobody waits for the old scene any more.</summary>
    public void Cancel()
    {
        // Stops a search for the scene that is still going on. The target stays as it is; Forget
        // clears that as well.
        Location.showSceneRun?.Stop();
        Location.showSceneRun = null;
        waitsForOthers = false;
        Location.calibratedUsers.Clear();
    }

    protected override void OnStarted()
    {
        Calibration.OnCalibrationSuccess += Begin;
        Calibration.OnARChanged += Forget;
        Scenes.OnARScenesInitialized += BeginIfCalibrated;
        // At the next scene everybody is awaited anew.
        Global.contentManager.OnCurrentSceneWillChange += Location.calibratedUsers.Clear;
        AppStatus.Instance!.OnARStateUpdated += LoseWay;
        AppStatus.Instance.OnARStateUpdated += FollowARState;
        EditToolbar.onShowToolbar += ShowToAuthor;
    }

    /// <summary>
    /// This event is static and would go on calling the component after its end.
    /// </summary>
    protected override void OnDestroyed() => EditToolbar.onShowToolbar -= ShowToAuthor;

    protected override void OnUpdate()
    {
        // Asked on each update, because messages, departures and the end of the lobby can all end
        // the waiting.
        if (waitsForOthers && (!IsInLobby || HaveAllArrived)) Reveal();
        if (!target.Exists() || Camera.Main is not { } camera) return;
        var way = target.Position - camera.Node.Position;
        // Height is left out: a way of 3 across, 2 up and 4 ahead counts as 5.
        Location.currentNavigationTargetDist = new Vector2(way.X, way.Z).Length();
        Location.CheckNavigationTargetDistanceChanged();
    }

    private void BeginIfCalibrated()
    {
        if (Calibration.IsCalibrated()) Begin();
    }

    private void Begin()
    {
        // Only one run may lead at a time; an older one could still arrive at its own scene.
        Location.showSceneRun?.Stop();
        waitsForOthers = false;
        // A board is found once for its print and once for its code.
        if (Scenes.IsCurrentSceneShown)
        {
            Global.stationVisit.SceneShown();
            return;
        }
        Global.stationVisit.WayBegun();
        // With free placement there is no way to walk, so the scene shows at once, without LeadTo.
        if (Global.contentManager.isCurrentStationUsingFreePlacement)
        {
            Reveal();
            Scenes.isCurrentSceneVisible = true;
            return;
        }
        Scenes.HideAllScenes();
        if (CurrentScene is { } scene) Location.showSceneRun = Timers.Run(LeadTo(scene));
    }

    private IEnumerator LeadTo(SceneRecord scene)
    {
        Node? Find() => Global.objectsOrigin.Children.FirstOrDefault(child => child.Name == scene.sceneID);
        // When this turns false, the search ends without a result. That covers scenes not yet
        // initialised, too: their event calls BeginIfCalibrated and starts anew.
        bool IsAwaited() => Calibration.IsAREnabled && Calibration.IsCalibrated() && Scenes.areARscenesInitialized && scene.Equals(CurrentScene);

        while (Find() is null && IsAwaited()) yield return Wait.Seconds(BetweenLooks);
        if (Find() is not { } node) yield break;

        target = node.Children.FirstOrDefault(child => child.Name == ARSceneManager.NavigationTargetName);
        // While the edit toolbar is open, or without a target, nobody is led and the visitor
        // counts as arrived at once.
        if (target is not null && !EditToolbar.IsShown())
        {
            Global.guidingSplineManager.SetTarget(target, scene.showSceneDistance, Arrive);
            yield break;
        }
        if (target is null) Log.Warning($"Navigation target object {ARSceneManager.NavigationTargetName} not found in scene {scene.sceneID}");
        Arrive();
    }

    /// <summary>Whoever changes a scene sees it, however far away its place is.</summary>
    private void ShowToAuthor()
    {
        if (!target.Exists()) return;
        // Takes the line and its callback away first, so that walking on can't cause a second
        // arrival.
        Global.guidingSplineManager.SetTarget(null, 0, null);
        Arrive();
    }

    private void Arrive()
    {
        // In a lobby even the last to arrive only reports; the next OnUpdate finds the group
        // complete and reveals.
        if (IsInLobby) ReportArrival();
        else Reveal();
    }

    private void Reveal()
    {
        // Cleared before the distance is set to 0, or the next OnUpdate would measure it again.
        target = null;
        Location.currentNavigationTargetDist = 0;
        waitsForOthers = false;
        Scenes.ShowCurrentScene(true);
        Global.stationVisit.SceneShown();
        if (!IsInLobby) Panel?.SetGroupModeUserIndicatorActive(false);
    }

    /// <summary>Nobody arrives at a scene whose place is no longer known.</summary>
    private void LoseWay(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now == AppStatus.ARState.init) (target, waitsForOthers, Location.currentNavigationTargetDist) = (null, false, 0);
    }

    private void Forget()
    {
        Cancel();
        target = null;
        Location.currentNavigationTargetDist = 0;
        // A mere change of calibration with AR still on leaves this flag alone.
        if (!Calibration.IsAREnabled) Scenes.isCurrentSceneVisible = false;
    }
}
