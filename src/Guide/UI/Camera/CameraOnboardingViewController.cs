namespace Lumavo.UI;

/// <summary>Says what the camera is for before the device asks, the first time that a place is entered.</summary>
public sealed partial class CameraOnboardingViewController : AbstractViewController
{
    /// <summary>What stands on any floor may have an introduction of its own.</summary>
    private const string PlaceText = "CameraOnboarding.Text", GroundText = "CameraOnboarding.Ground.Text";

    private HelpScreenOpener? helpScreenOpener;
    private RichLabel text = null!;

    /// <summary>Rests until the view is shown.</summary>
    private Film film = null!;

    private static Global Global => Global.Instance;

    protected override void Setup()
    {
        base.Setup();
        OnViewWillBecomeVisible += () =>
        {
            film.Enabled = true;
            bool isOnGround = Global.contentManager.isCurrentStationUsingFreePlacement && Global.GetTermTranslationOrEmpty(GroundText).Length > 0;
            text.SetTerm(isOnGround ? GroundText : PlaceText);
            LeaveHintsBehind();
        };
        OnViewDidBecomeVisible += LeaveHintsBehind;
        helpScreenOpener = Node.Find<HelpScreenOpener>(includeInactive: true);
    }

    public bool CheckIfCameraOnboardingNeedsToBeShown() =>
        !Global.settings.permissionBasedOnboarding && Preferences.GetInt(AppStatus.camOnboardingShownKey) == 0;

    /// <summary>Asks for the camera; the way to the place goes on once it is allowed.</summary>
    public async void OnCameraOnboardingDone()
    {
        var location = Global.currentLocationManager;
        location.isCameraUIStarted = true;
        var answer = await Global.permissionsManager.RequestPermission(PermissionsManager.Permission.Camera);
        // The visitor may have left while the device asked.
        if (!this.Exists() || !location.isCameraUIStarted) return;
        if (answer != PermissionAnswer.Allowed && UserManager.CurrentPersona is Guest)
        {
            GoBack();
            return;
        }
        if (answer != PermissionAnswer.Allowed)
        {
            // Behind the help this view still offers both ways.
            if (isVisible) location.isCameraUIStarted = false;
            else Global.stationVisit.Leave();
            helpScreenOpener?.Show();
            return;
        }
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Preferences.Set(AppStatus.lastCamKey, "cam");
        Messages.Get<CameraOnboardingFinishedMsg>().Send();
        Hide();
    }

    /// <summary>What they say belongs to the map; some come while this view appears.</summary>
    private static void LeaveHintsBehind() => Global.infoOverlay.RemoveAllToastsInstantly();

    public override void GoBack()
    {
        Global.stationVisit.Leave();
        Hide();
        Global.guestWithoutCamera.Rest();
    }
}
