namespace Lumavo.Map;

/// <summary>A small map over the camera view while the visitor is led to a scene: what lies ahead is up, and the dots lead there.</summary>
public sealed partial class MiniMapViewController : AbstractViewController
{
    private MapRenderer map = null!;
    private MapController stations = null!;

    private (MapPoint Centre, float Zoom, float Bearing) before;
    private int saidMetres = -1;

    /// <summary>Seconds since the start, when the walk began.</summary>
    private float navigationStartTime;

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    private static bool IsLed => AppStatus.Instance!.arState == AppStatus.ARState.directingToScene;

    /// <summary>Where the visitor is led.</summary>
    internal static MapPoint? Goal => Content is { currentStation: { } station, currentScene: { } scene }
        ? scene is { latitude: 0, longitude: 0 } ? MapPoint.At(station.latitude, station.longitude) : MapPoint.At(scene.latitude, scene.longitude)
        : null;

    protected override void OnStarted()
    {
        if (!Global.settings.useMiniMap) return;
        AppStatus.Instance!.OnARStateUpdated += FollowState;
        Global.guideModeController.OnTourStateChanged += EnableMiniMap;
        Global.arCalibrationManager.OnARChanged += DisableMiniMap;
        EditToolbar.onShowToolbar += DisableMiniMap;
        Content.OnCurrentSceneChanged += ShowGoal;
    }

    protected override void OnDestroyed() => EditToolbar.onShowToolbar -= DisableMiniMap;

    public void BackToMapButtonClicked()
    {
        Messages.Get<CloseARMsg>().Send();
        Global.firebaseHandler.ARNavigationAbortedAnalytics();
    }

    private void FollowState(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now == AppStatus.ARState.directingToScene) EnableMiniMap();
        else DisableMiniMap();
    }

    private void EnableMiniMap()
    {
        if (isVisible || !IsLed || !Global.arCalibrationManager.IsAREnabled || AppStatus.Instance!.appUIState == AppStatus.AppUIState.map) return;
        if (EditToolbar.IsShown() || !UserManager.CurrentPersona.Can(Access.Minimap) || !Global.guideModeController.isTourStarted) return;
        if (Content.isCurrentStationUsingFreePlacement) return;
        Global.poiPanel.Hide(fully: true);
        before = (map.Centre, map.Zoom, map.Bearing);
        AssignMiniMapTexture();
        ShowGoal();
        NameWayBack();
        Show();
        SetCornerRadius();
        navigationStartTime = (float)Clock.Time;
    }

    private void DisableMiniMap()
    {
        if (!map.IsSmall) return;
        Logger.LogToUI(Logger.LogType.Logic, $"small map shown for {Clock.Time - navigationStartTime:0} s");
        ReleaseTexture();
        map.SetView(before.Centre, before.Zoom);
        map.Turn(before.Bearing);
        Global.closeARButton.Active |= wayBack.Active;
        Hide();
    }

    /// <summary>The station's marker stands where its scene waits, not at the board.</summary>
    private void ShowGoal()
    {
        if (!map.IsSmall || Goal is not { } goal) return;
        stations.NextMarker?.StandAt(goal);
        previousScene.Active = Content is { currentScene: { } scene } && Content.ActiveScenes.IndexOf(scene) > 0 && Network.GroupRole.MaySteer;
    }

    protected override void OnLateUpdate()
    {
        if (!map.IsSmall) return;
        Look();
        if (Clock.Frame % FramesPerPicture == 0) map.Camera.RenderOnce();
        int metres = (int)MathF.Round(Global.currentLocationManager.currentNavigationTargetDist);
        if (metres == saidMetres) return;
        saidMetres = metres;
        distance.Text = isCard && metres >= CurrentLocationManager.Arrived ? WayThere.Describe(metres) : WayThere.Metres(metres);
        distance.Node.Parent!.Active = metres > 0;
    }
}
