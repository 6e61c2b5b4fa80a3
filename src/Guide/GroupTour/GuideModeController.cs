using Lumavo.Network;

namespace Lumavo.UI.GuideMode;

/// <summary>Whether the tour runs at the current station, and the actions that all devices of a group take together.</summary>
public sealed partial class GuideModeController : Component
{
    private bool _isTourStarted;

    /// <summary>Raised by every set of <see cref="isTourStarted"/>.</summary>
    public event Action? OnTourStateChanged;

    public bool isTourStarted
    {
        get => _isTourStarted;
        set
        {
            _isTourStarted = value;
            OnTourStateChanged.Raise();
        }
    }

    private static MultipeerManager Bus => MultipeerManager.Instance!;

    public void SyncedSetCurrentStation(string stationId)
    {
        if (stationId == "") return;
        Bus.SendSyncedCommand(TourCommandType.setCurrentStation, new(stationId));
        Preferences.Set("guide_state_current_station", stationId);
        Preferences.Set("guide_state_last_set", FormattableString.Invariant($"{new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds()}"));
    }

    public void SyncedChangeScene(bool next) =>
        Bus.SendSyncedCommand(next ? TourCommandType.nextScene : TourCommandType.prevScene, new(Global.Instance?.contentManager?.currentScene?.sceneID));

    public void SyncedNextScene() => SyncedChangeScene(true);

    public void SyncedPrevScene() => SyncedChangeScene(false);

    public void SyncedStartTour() => SendUnlessGuest(TourCommandType.startTour);

    public void SyncedStopStation() => SendUnlessGuest(TourCommandType.stopStation);

    /// <summary>Covers or uncovers the guests' screens.</summary>
    public void SyncedShowIdleScreen(bool state)
    {
        if (Global.Instance?.settings?.useMultipeerGuideSync != true) return;
        Bus.SendSyncedCommand(TourCommandType.showIdleScreen, new(numParam: state ? 1 : 0), delay: 0, dontRunOnSelf: true);
    }

    /// <summary>First to hear of every successful calibration.</summary>
    public void OnCalibrationSucceeded()
    {
        Device.Vibrate();
        if (!UserManager.CurrentPersona.Can(Access.Multipeer)) isTourStarted = true;
    }

    /// <summary>Whether detected planes are drawn.</summary>
    public void ShowPlanes(bool show) { }

    private static void SendUnlessGuest(TourCommandType command)
    {
        if (UserManager.CurrentPersona is not Guest) Bus.SendSyncedCommand(command, default);
    }
}
