namespace Lumavo.General;

/// <summary>What the whole program does when the camera view, the tour or the screen changes.</summary>
public sealed partial class Global
{
    public Node closeARButton { get => Given(field); set; } = null!;
    public Node arBackToMapButton { get => Given(field); set; } = null!;

    /// <summary>Takes pictures.</summary>
    public Node vedirButton { get => Given(field); set; } = null!;

    /// <summary>Only in editions that can be placed at home.</summary>
    public Node? resetHomeModeButton;

    /// <summary>Only in editions with a mode for guests.</summary>
    public Node? guestModeSettingsButton;

    /// <summary>Joins the rooms when all of them stand; a scene with only some of them does without.</summary>
    public sealed class Reactions : Component
    {
        protected override void OnStarted() => Instance.React();
    }

    /// <summary>Visitors have a way out of the camera unless a guide leads them. Those who edit have theirs in the menu at the top.</summary>
    public static bool OffersWayOut => !Network.GroupRole.IsLed && !ToggleTopMenu.IsForThisPersona;

    private void React()
    {
        if (!onboardingController.Exists()) Timers.NextFrame(Messages.Get<LocationOnboardingFinishedMsg>().Send);
        arCalibrationManager.OnARChanged += InternetChecker.Instance!.ClearCameraView;
        arCalibrationManager.OnARChanged += infoOverlay.RemoveAllToasts;
        arCalibrationManager.OnARChanged += ShowButtonsOfPersona;
        arCalibrationManager.OnARChanged += CollectGarbage;
        arCalibrationManager.OnCalibrationSuccess += ShowWayBackToMap;
        databaseManager.OnDatabaseChanged += CollectGarbage;
        mapLocationService.OnLocationInited += databaseManager.BeginWhereAuthorStands;
        fullscreenMediaViewController.OnIdleScreenWanted += show => idleScreen.ShowIdleScreen(show, dontFade: true, null);
        if (relayTransport is { } group)
        {
            group.OnLedChanged += FollowGuide;
            stationVisit.HasLeft += RestAsGuest;
        }
        if (!settings.HasWayBack) Timers.NextFrame(CoverUntilTourIsThere);
        if (settings.AsksWhereTheVisitorIs) AppStatus.Instance!.OnAppUIStateUpdated += AskWhereTheVisitorIs;
    }

    private void ShowButtonsOfPersona()
    {
        bool isGuest = UserManager.CurrentPersona is Guest;
        Show(guestModeSettingsButton, isGuest);
        Show(arBackToMapButton, !isGuest && settings.HasWayBack && OffersWayOut);
    }

    private void ShowWayBackToMap() => Show(arBackToMapButton, projectManager.settings?.showBackToMapButtonInAR == true && OffersWayOut);

    /// <summary>Guests whose guide is gone for good find their own way again.</summary>
    private void FollowGuide()
    {
        Show(arBackToMapButton, OffersWayOut);
        if (!Network.GroupRole.IsLed) livestreamModeController.DisableMode();
        poiPanel.Refresh();
    }

    /// <summary>A guest has no map to come back to.</summary>
    private void RestAsGuest()
    {
        if (UserManager.CurrentPersona is Guest) idleScreen.ShowIdleScreen(true, dontFade: false, null);
    }

    private static void Show(Node? button, bool visible)
    {
        if (button.Exists()) button.Active = visible;
    }

    /// <summary>Once, on the way to the first map.</summary>
    private void AskWhereTheVisitorIs(AppStatus.AppUIState old, AppStatus.AppUIState now)
    {
        if (now != AppStatus.AppUIState.map || old is AppStatus.AppUIState.map or AppStatus.AppUIState.AR) return;
        poiPanel.dontAllowShowing = true;
        poiPanel.Hide(fully: true);
        PromptButton[] choices =
        [
            new("Popup.ModeSelector.OnLocation", () => EnterMode(atHome: false)),
            new("Popup.ModeSelector.AtHome", () => EnterMode(atHome: true)),
        ];
        CreatePopup("Popup.ModeSelector.Title", "Popup.ModeSelector.Description", choices);
    }

    /// <summary>The mode holds even if the newest tour can't be had.</summary>
    private async void EnterMode(bool atHome)
    {
        await databaseManager.DownloadDatabase(userEmail: null);
        if (!this.Exists()) return;
        settings.showOnlyHomeModeStations = atHome;
        mapController.Display(atHome ? Map.MapController.StationDisplayType.HomeMode : Map.MapController.StationDisplayType.OnSite);
        infoOverlay.RemoveAllToasts();
        poiPanel.dontAllowShowing = false;
        previewPanelController.ShowPreviewedStation(null);
    }
}
