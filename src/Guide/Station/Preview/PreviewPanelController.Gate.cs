using CacheStatus = Lumavo.Network.UploadDownloadManager.CacheStatus;

namespace Lumavo.UI.Panels;

// The gate: who may enter a station's camera view, and what those hear who may not.
public sealed partial class PreviewPanelController
{
    private const string HomeModeShownKey = "HasShownHomeModeOnboarding";
    private const float ToastSeconds = 10, PartlyCachedSeconds = 15, LocationToastDelay = 0.5f, LongestSearch = 5, SettlingSeconds = 0.5f;

    /// <summary>Of several presses in a row only the last one leads in.</summary>
    private int presses;

    /// <summary>Checks content, network, permission and distance, then enters; the callback learns whether it could.</summary>
    public void ShowPreviewedStation(Action<bool>? callback)
    {
        if (Status.appUIState != AppStatus.AppUIState.onboarding) Check(callback).Forget();
    }

    /// <summary>Whoever wants something else before the camera is open needs none of the pages on the way there.</summary>
    internal void TurnBack()
    {
        presses++;
        Global.homeModeOnboardingViewController.Hide();
        // The device may be asking for the camera without that page, or it may be just appearing.
        var camera = Global.cameraOnboardingViewController;
        if (camera.isVisible || Global.currentLocationManager.isCameraUIStarted) camera.GoBack();
    }

    private async Task Check(Action<bool>? callback)
    {
        int press = ++presses;
        var station = lastPreviewedStation;
        var cached = station is null ? CacheStatus.NotCached : await Network.UploadDownloadManager.CheckIfStationContentCached(station);
        if (!this.Exists()) return;
        if (press != presses)
        {
            callback?.Invoke(false);
            return;
        }
        if (station is null || Content.currentStation is null || Global.databaseManager is not { stations.Count: > 0 })
            Refuse("Toast.NoStationsAvailable", Icon.Lumavo);
        else if (station.isARStation && UserManager.CurrentPersona is not (Guide or Creator) && AR.ARCalibrationManager.LacksMethodFor(station))
            AR.MissingCalibration.Tell();
        else if (!Status.internetAvailable && cached == CacheStatus.NotCached)
        {
            if (Global.settings.showNoInternetDetected) Refuse("Toast.NeedInternetConnection", Icon.NoInternet);
        }
        else if (!station.isARStation || Content.isCurrentStationUsingFreePlacement || await LetsItselfBeFound() && press == presses && IsNearOrHearsWhy())
        {
            AfterHomeModeOnboarding(() =>
            {
                if (press == presses) Continue(station, cached, callback).Forget();
                else callback?.Invoke(false);
            });
            return;
        }
        callback?.Invoke(false);
    }

    /// <summary>Whether the visitor stands near enough to the current station, where that matters.</summary>
    public bool IsUserCloseEnough() =>
        Content.currentStation is not { isARStation: true } station || Status.IsAdmin || !Global.settings.requireUserCloseEnough
        || Global.currentLocationManager.IsCloseEnoughTo(station);

    /// <summary>Who refused the location is asked again here, where it is needed; who refused for good is shown where to change that.</summary>
    private async Task<bool> LetsItselfBeFound()
    {
        var state = Permissions.StateOf(DevicePermission.Location);
        if (state == PermissionState.DeniedForGood)
        {
            Global.CreatePopup(
                "Popup.LocationOff.Title", "Popup.LocationOff.Message",
                [new("Button.OpenSettings", Permissions.OpenSettings), new("Button.NotNow")], Icon.NoLocation);
            return false;
        }
        if (state != PermissionState.Granted)
        {
            if (await Global.permissionsManager.RequestPermission(PermissionsManager.Permission.FineLocation) != PermissionAnswer.Allowed)
                return IsRefusedWithoutLocation();
            for (var end = Clock.RealTime + LongestSearch; Clock.RealTime < end && Global.currentLocationManager.IsLocationPermissionDenied;) await Clock.Delay(0.1);
        }
        return this.Exists() && (!Global.currentLocationManager.IsLocationPermissionDenied || IsRefusedWithoutLocation());
    }

    private static bool IsRefusedWithoutLocation()
    {
        Timers.After(LocationToastDelay, () =>
        {
            const string reason = "Toast.LocationServicesNotEnabled";
            // What already says that the location is off takes up the words.
            if (Global.currentLocationManager.gpsToast is not { } notice || Global.infoOverlay.UpdateToastIfExisting(notice, reason, ToastSeconds) != true)
                Refuse(reason, Icon.NoLocation, Permissions.OpenSettings);
        });
        return false;
    }

    private bool IsNearOrHearsWhy()
    {
        if (IsUserCloseEnough()) return true;
        Refuse("Toast.TooFarFromStation", Icon.WalkingFeet);
        return false;
    }

    /// <summary>The first time, the visitor hears how a scene is placed at home; the way in goes on when that closes.</summary>
    private static void AfterHomeModeOnboarding(Action enter)
    {
        if (!Content.isCurrentStationUsingFreePlacement || Preferences.GetInt(HomeModeShownKey) != 0)
        {
            enter();
            return;
        }
        var view = Global.homeModeOnboardingViewController;
        view.OnViewDidBecomeInvisible += GoOn;
        Preferences.Set(HomeModeShownKey, 1);
        Messages.Get<ShowHomeModeOnboarding>().Send();

        void GoOn()
        {
            view.OnViewDidBecomeInvisible -= GoOn;
            enter();
        }
    }

    private async Task Continue(StationRecord station, CacheStatus cached, Action<bool>? callback)
    {
        if (!station.isARStation)
        {
            bool isTold = await Global.stationVisit.Enter(station);
            callback?.Invoke(isTold);
            return;
        }
        if (WhyNot(station) is { } reason)
        {
            Global.CreatePopup("Popup.Error.Title", reason, new PromptButton("Button.Okay"), Icon.Warning);
            callback?.Invoke(false);
            return;
        }
        if (cached == CacheStatus.PartiallyCached) Tell("Toast.StationOnlyPartiallyCached", Icon.NoInternet, PartlyCachedSeconds);

        Content.lastSelectedStationNr = station.GetNumber();
        bool hasEntered = await Global.stationVisit.EnterTogether(station);
        if (hasEntered)
        {
            await Clock.Delay(SettlingSeconds);
            Global.Instance.guideModeController.SyncedShowIdleScreen(false);
        }
        callback?.Invoke(hasEntered);
    }

    /// <summary>What keeps a visitor out who has passed all checks of the surroundings.</summary>
    private static string? WhyNot(StationRecord station)
    {
        if (station.scenes.Count == 0 && !Global.settings.OpensStationsWithoutScenes) return "Popup.Error.StationHasNoScenes";

        if (!AR.ARCalibrationManager.UseCloudAnchorsForStation(station) || !station.HasECA()) return null;
        if (Content.isCurrentStationUsingFreePlacement || Global.currentLocationManager.IsUserCloseEnoughForECA()) return null;
        double distance = Global.currentLocationManager.DistanceTo(station);
        return Translate("Popup.Error.CantEnterStation").Replace("{stationName}", station.GetTitle(), StringComparison.Ordinal)
            + " " + Translate("Popup.Error.TooFarFromStation").Replace("{distance}", CurrentLocationManager.FormatDistance(distance), StringComparison.Ordinal);
    }

    /// <summary>Comes anew each time, so that every press has its answer.</summary>
    private static void Refuse(string term, Icon icon, Action? remedy = null)
    {
        var overlay = Global.infoOverlay;
        if (overlay.Toasts.FirstOrDefault(toast => toast.currentTerm == term) is { } old) overlay.RemoveToast(old.id, instantly: true);
        overlay.ShowTerm(term, icon, timeout: ToastSeconds, onShowComplete: id =>
        {
            if (remedy is not null) overlay.LeadTo(id, remedy);
        });
    }

    private static void Tell(string term, Icon icon, float seconds) => Global.Instance.infoOverlay.ShowTerm(term, icon, timeout: seconds);

    private static string Translate(string term) => Global.GetTermTranslationOrTerm(term);
}
