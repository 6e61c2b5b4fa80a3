using Lumavo.Network;

namespace Lumavo.UI.GuideMode;

// The actions that all devices of a group take together, and a single one alone.
public sealed partial class GuideModeController
{
    private const long RestorableMilliseconds = 299999;
    private const double PauseBeforeStart = 1;

    private const string LastSetKey = "guide_state_last_set", StartedKey = "guide_state_station_started",
        StationKey = "guide_state_current_station";
    internal const string SceneKey = "guide_state_current_scene";

    public void SyncedSetCurrentStation(string stationId)
    {
        if (stationId == "") return;
        Bus.SendSyncedCommand(TourCommandType.setCurrentStation, new(stationId));
        Remember(StationKey, stationId);
    }

    public void SyncedChangeScene(bool next) =>
        Bus.SendSyncedCommand(next ? TourCommandType.nextScene : TourCommandType.prevScene, new(Global.contentManager.currentScene?.sceneID));

    public void SyncedNextScene() => SyncedChangeScene(true);

    public void SyncedPrevScene() => SyncedChangeScene(false);

    public void SyncedPlayAndSeekAudio() => Bus.SyncAudioState(forcePlay: true);

    public void SyncedPauseAudio() => Bus.SendSyncedCommand(TourCommandType.pauseAudio, default);

    /// <summary>A positive time goes back.</summary>
    public void SyncedRewindAudio(float seconds) => Bus.SendSyncedCommand(TourCommandType.skipAudioSeconds, new(floatParam: seconds));

    public void SyncedStartTour() => SendUnlessGuest(TourCommandType.startTour);

    public void SyncedStopStation()
    {
        SendUnlessGuest(TourCommandType.stopStation);
        if (UserManager.CurrentPersona is Guide && IsGuideSyncOn && IsAREnabled) startTourButton.Active = true;
    }

    public void SyncIsCalibrated() => Bus.SendSyncedCommand(TourCommandType.isCalibrated, default, sendReliably: false);

    public void SyncedHello() => Bus.SendSyncedCommand(TourCommandType.hello, default, sendReliably: false);

    /// <summary>Covers or uncovers the guests' screens.</summary>
    public void SyncedShowIdleScreen(bool state)
    {
        if (IsGuideSyncOn) Bus.SendSyncedCommand(TourCommandType.showIdleScreen, new(numParam: state ? 1 : 0), delay: 0, dontRunOnSelf: true);
    }

    /// <summary>Takes the tour up where the guide's device left it some minutes ago.</summary>
    public void RestoreSavedGuideState()
    {
        if (Now - long.Parse(Preferences.GetText(LastSetKey, "0"), System.Globalization.CultureInfo.InvariantCulture) > RestorableMilliseconds) return;
        var (content, database) = (Global.contentManager, Global.databaseManager);
        Logger.LogToUI(Logger.LogType.Logic, "Restoring the guide's scene state from stored preferences");
        content.SetCurrentStation(database.stations.Find(station => station.stationID == Preferences.GetText(StationKey)), true);
        content.SetCurrentScene(database.scenes.Find(scene => scene.sceneID == Preferences.GetText(SceneKey)));
        if (Preferences.GetInt(StartedKey) == 1)
            Timers.After(PauseBeforeStart, () =>
            {
                Global.guideModeController.isTourStarted = true;
                Global.stationVisit.Resume();
            });
        Bus.SendCurrentGuideSceneState();
    }

    internal static void Remember(string key, string value)
    {
        Preferences.Set(key, value);
        Preferences.Set(LastSetKey, FormattableString.Invariant($"{Now}"));
    }

    private static bool IsGuideSyncOn => Global.settings.useMultipeerGuideSync;

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    private static void SendUnlessGuest(TourCommandType command)
    {
        if (UserManager.CurrentPersona is not Guest) Bus.SendSyncedCommand(command, default);
    }
}
