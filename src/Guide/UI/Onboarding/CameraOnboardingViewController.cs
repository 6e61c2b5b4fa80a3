using Lumavo.UI.IconRepository;
using Lumavo.UI.Widgets;

namespace Lumavo.UI;

/// <summary>Says what the camera is for before the device asks for it, the first time a place is entered.</summary>
public sealed partial class CameraOnboardingViewController : AbstractViewController
{
    private static Global Global => Global.Instance!;

    public bool CheckIfCameraOnboardingNeedsToBeShown() =>
        Global.settings is { permissionBasedOnboarding: false } && Preferences.GetInt(AppStatus.camOnboardingShownKey) == 0;

    /// <summary>Asks for the camera and goes on into AR once it is allowed.</summary>
    public void OnCameraOnboardingDone() => MainThread.Run(Ask);

    private async Task Ask()
    {
        var location = Global.currentLocationManager!;
        location.isCameraUIStarted = true;
        var answer = await Global.permissionsManager!.RequestPermission(PermissionsManager.Permission.Camera);
        // The visitor may have left while the device asked.
        if (!this.Exists() || !location.isCameraUIStarted) return;
        if (answer != PermissionAnswer.Allowed)
        {
            location.isCameraUIStarted = false;
            SayHowToAllow();
            return;
        }
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Preferences.Set(AppStatus.lastCamKey, "cam");
        Messages.Get<CameraOnboardingFinishedMsg>().Send();
        Hide();
    }

    protected override void OnStarted()
    {
        if (Global.stationVisit is { } visit) visit.OnCloseAR += Hide;
        // What they say belongs to the map.
        OnViewWillBecomeVisible += () => Global.infoOverlay?.RemoveAllToastsInstantly();
    }

    private static void SayHowToAllow() => Global.CreatePopup(
        Global.GetTermTranslationOrTerm("Popup.CameraNeeded.Title"), Global.GetTermTranslationOrTerm("Popup.CameraNeeded.Message"),
        [
            new PromptButton(Global.GetTermTranslationOrTerm("Button.OpenSettings"), Permissions.OpenSettings),
            new PromptButton(Global.GetTermTranslationOrTerm("Button.Close")),
        ], Icon.Camera);
}
