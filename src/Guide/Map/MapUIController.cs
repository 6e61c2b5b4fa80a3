using System.Globalization;

namespace Lumavo.Map;

/// <summary>The map as a view: it comes and goes with the program's state, and holds the few buttons on it.</summary>
public sealed partial class MapUIController : AbstractViewController
{
    private MapCameraMovementController movement = null!;
    private MapController map = null!;
    private Camera mapCamera = null!;

    /// <summary>Active while touches may select markers.</summary>
    private Node mapMarkerTouchInput = null!;

    /// <summary>Only where there is no map.</summary>
    private Node? picture;

    /// <summary>Opens the editor of tours.</summary>
    public Node? timebaseButton;

    public bool mapVisible = true;

    private static Global Global => Global.Instance;

    protected override void Setup()
    {
        base.Setup();
        UserManager.OnPersonaChanged += ApplyPersona;
        Messages.Get<ScenePreviewCanceledMsg>().AddListener(OnScenePreviewCanceled);
        AppStatus.Instance!.OnAppUIStateUpdated += FollowState;
        movement.OnMapDragged += map.ReleaseView;
        movement.OnMapZoomChanged += map.KillMapAnimationTweens;
        movement.Held = map.KeepWithinReach;
        map.OnMapMarkersInitialized += ShowProgress;
        map.OnFocusChanged += ShowFocus;
        Localisation.Localised += ShowProgress;
        ApplyPersona(UserManager.CurrentPersona);
        Global.contentManager.OnStationsVisitedChanged += ShowProgress;
        if (Global.settings.HasMap) return;
        mapCamera.LayerMask = 0;
        mapCamera.Enabled = !Global.settings.IsHosted;
        mapMarkerTouchInput.Active = movement.isMovementEnabled = false;
    }

    protected override void OnDestroyed()
    {
        UserManager.OnPersonaChanged -= ApplyPersona;
        Messages.Get<ScenePreviewCanceledMsg>().RemoveListener(OnScenePreviewCanceled);
        Localisation.Localised -= ShowProgress;
    }

    public void ShowMap(bool moveToUser = false, bool moveToUserAndStation = false)
    {
        if (!UserManager.CurrentPersona.Can(Access.Map) || !Global.settings.HasMap) return;
        SwitchTo(true);
        Show();
    }

    public void HideMap()
    {
        if (!mapVisible) return;
        SwitchTo(false);
        Hide();
    }

    /// <summary>Takes all buttons off the map, and touches from its markers: somebody looks for a spot on it.</summary>
    public void ShowOnlyMap(bool isBare)
    {
        mapMarkerTouchInput.Active = !isBare;
        if (isBare) Hide();
        else Show();
    }

    public void OnScenePreviewCanceled() => Global.currentLocationManager.isCameraUIStarted = false;

    private void SwitchTo(bool visible)
    {
        mapVisible = visible;
        mapCamera.Enabled = visible;
        mapMarkerTouchInput.Active = visible;
        movement.isMovementEnabled = visible;
    }

    private void FollowState(AppStatus.AppUIState old, AppStatus.AppUIState now)
    {
        picture?.Active = now == AppStatus.AppUIState.map;
        if (now == AppStatus.AppUIState.map)
        {
            // Also without a map something must clear the screen behind the other views. A host does that by itself.
            mapCamera.Enabled = !Global.settings.IsHosted;
            ShowMap();
        }
        else if (now == AppStatus.AppUIState.AR)
        {
            HideMap();
            mapCamera.Enabled = false;
        }
    }

    private void ApplyPersona(Persona persona)
    {
        if (timebaseButton.Exists()) timebaseButton.Active = persona.Can(Access.Timebase);
        if (AppStatus.Instance!.appUIState == AppStatus.AppUIState.map) ShowMap();
    }

    private void ShowFocus(bool isFollowing)
    {
        centreIcon.Name = isFollowing ? "locate-fixed" : "locate";
        centreIcon.Colour = isFollowing ? Theme.Colour("PositionColor") : Theme.Colour(ColorName.ToolButtonForegroundColor);
    }

    /// <summary>Counts the places in town that the map shows; what the visitor sets up at home has a mark of its own there.</summary>
    private void ShowProgress()
    {
        var content = Global.contentManager;
        var places = map.stationMarkers.FindAll(marker => !marker.station.isHomeStation);
        int seen = places.Count(marker => content.IsVisited(marker.station));
        buttons.Progress.Active = places.Count > 0;
        buttons.Tell(
            string.Format(CultureInfo.InvariantCulture, Global.GetTermTranslationOrTerm("Map.PlacesSeen"), seen, places.Count),
            string.Create(CultureInfo.InvariantCulture, $"{seen} / {places.Count}"));
    }
}
