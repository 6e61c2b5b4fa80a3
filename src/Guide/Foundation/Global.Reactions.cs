using Lumavo.UI.Widgets;

namespace Lumavo.General;

/// <summary>What the whole program does when the camera view, the tour or the screen changes.</summary>
public sealed partial class Global
{
    public Node? closeARButton;
    public Node? vedirButton;
    public Node? resetHomeModeButton;
    public Node? guestModeSettingsButton;
    public Node? arBackToMapButton;

    private void React()
    {
        if (arCalibrationManager is { } calibration)
        {
            calibration.OnARChanged += ShowButtonsOfPersona;
            calibration.OnARChanged += CollectGarbage;
            calibration.OnCalibrationSuccess += ShowWayBackToMap;
        }
        if (databaseManager is { } database) database.OnDatabaseChanged += CollectGarbage;
        if (settings?.appFlow == AppFlow.SelfGuidedWithoutMap) Timers.NextFrame(CoverUntilTourIsThere);
        if (settings is { projectName: "Brisko" or "Dunvale" }) AppStatus.Instance!.OnAppUIStateUpdated += AskWhereTheVisitorIs;
    }

    private void ShowButtonsOfPersona()
    {
        bool isGuest = UserManager.CurrentPersona is Guest;
        Show(guestModeSettingsButton, isGuest);
        Show(arBackToMapButton, !isGuest && settings?.appFlow != AppFlow.SelfGuidedWithoutMap);
    }

    private void ShowWayBackToMap() => Show(arBackToMapButton, projectManager?.settings?.showBackToMapButtonInAR == true);

    private static void Show(Node? button, bool visible)
    {
        if (button.Exists()) button.Active = visible;
    }

    /// <summary>Once, on the way to the first map.</summary>
    private void AskWhereTheVisitorIs(AppStatus.AppUIState old, AppStatus.AppUIState now)
    {
        if (now != AppStatus.AppUIState.map || old is AppStatus.AppUIState.map or AppStatus.AppUIState.AR) return;
        if (poiPanel.Exists())
        {
            poiPanel.dontAllowShowing = true;
            poiPanel.Hide(fully: true);
        }
        PromptButton[] choices =
        [
            new(GetTermTranslationOrTerm("Popup.ModeSelector.OnLocation"), () => EnterMode(atHome: false)),
            new(GetTermTranslationOrTerm("Popup.ModeSelector.AtHome"), () => EnterMode(atHome: true)),
        ];
        CreatePopup(GetTermTranslationOrTerm("Popup.ModeSelector.Title"), GetTermTranslationOrTerm("Popup.ModeSelector.Description"), choices);
    }

    /// <summary>The mode holds even if the newest tour can't be had.</summary>
    private async void EnterMode(bool atHome)
    {
        await databaseManager!.DownloadDatabase(userEmail: null);
        if (!this.Exists()) return;
        settings!.showOnlyHomeModeStations = atHome;
        mapController?.Display(atHome ? Map.MapController.StationDisplayType.HomeMode : Map.MapController.StationDisplayType.OnSite);
        infoOverlay.OrNull()?.RemoveAllToasts();
        if (poiPanel.Exists()) poiPanel.dontAllowShowing = false;
        previewPanelController.OrNull()?.ShowPreviewedStation(null);
    }
}
