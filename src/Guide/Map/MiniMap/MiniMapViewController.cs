namespace Lumavo.Map;

/// <summary>A small map over the camera view while the visitor is led to a scene: what lies ahead is up, and the dots lead there.</summary>
public sealed partial class MiniMapViewController : AbstractViewController
{
    private MapRenderer map = null!;
    private MapController stations = null!;

    private readonly PathEnd pathEnd = new();
    private (MapPoint Centre, float Zoom, float Bearing) before;
    private int saidDecimetres = -1;

    /// <summary>Seconds since the start, when the walk began.</summary>
    private float navigationStartTime;

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    private static bool IsLed => AppStatus.Instance!.arState == AppStatus.ARState.directingToScene;

    protected override void OnStarted()
    {
        if (!Global.settings.useMiniMap) return;
        AppStatus.Instance!.OnARStateUpdated += FollowState;
        Global.guideModeController.OnTourStateChanged += EnableMiniMap;
        Global.arCalibrationManager.OnARChanged += DisableMiniMap;
        EditToolbar.onShowToolbar += DisableMiniMap;
        Content.OnCurrentSceneChanged += ShowGoal;
    }

    /// <summary>As its own way back does, for those who have one.</summary>
    public override void GoBack() => BackToMapButtonClicked();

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
        if (map.IsSmall || !IsLed || !Global.arCalibrationManager.IsAREnabled || AppStatus.Instance!.appUIState == AppStatus.AppUIState.map) return;
        if (EditToolbar.IsShown() || !UserManager.CurrentPersona.Can(Access.Minimap) || !Global.guideModeController.isTourStarted) return;
        if (Content.isCurrentStationUsingFreePlacement) return;
        Global.poiPanel.Hide(fully: true);
        stations.KillMapAnimationTweens();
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
        map.Camera.Target = null;
        map.SmallHeight = null;
        map.SetView(before.Centre, before.Zoom);
        map.Turn(before.Bearing);
        Global.closeARButton.Active |= wayBack.Active;
        // It fades away with its last picture.
        Hide(ReleasePicture);
    }

    private void ShowGoal()
    {
        if (!map.IsSmall) return;
        // The board may have been that of another station.
        stations.ShowMarkers();
        Lead();
        previousScene.Active = Content is { currentScene: { } scene } && Content.ActiveScenes.IndexOf(scene) > 0 && Network.GroupRole.MaySteer;
    }

    /// <summary>The dots lead there, and the station's marker stands there, not at the board.</summary>
    private void Lead()
    {
        pathEnd.Look();
        stations.PathEnd = pathEnd.Place;
        if (pathEnd.Place is { } end && stations.NextMarker is { } marker && marker.Place != end) marker.StandAt(end);
    }

    protected override void OnLateUpdate()
    {
        if (!map.IsSmall) return;
        if (pathEnd.IsLookDue) Lead();
        Look();
        if (Clock.Frame % FramesPerPicture == 0) map.Camera.RenderOnce();
        Say(Global.currentLocationManager.currentNavigationTargetDist);
    }

    /// <summary>As the signs in the place do; where there is room, also how long it takes.</summary>
    private void Say(float metres)
    {
        int decimetres = (int)MathF.Round(metres * 10);
        if (decimetres == saidDecimetres) return;
        saidDecimetres = decimetres;
        string way = CurrentLocationManager.FormatDistance(metres);
        distance.Text = isCard && metres >= CurrentLocationManager.Arrived ? $"{way} · {WayThere.Minutes(metres)}" : way;
        distance.Node.Parent!.Active = metres > 0;
    }
}
