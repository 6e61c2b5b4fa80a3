namespace Lumavo.UI.GuideMode;

// The actions that all devices of a group take together, and a single one alone.
public sealed partial class GuideModeController
{
    private const float AfterStop = 0.1f;

    public void SyncedSetCurrentStation(string stationId)
    {
        if (stationId == "") return;
        Bus.SendSyncedCommand(TourCommandType.setCurrentStation, new(stationId));
    }

    public void SyncedChangeScene(bool next) =>
        Bus.SendSyncedCommand(next ? TourCommandType.nextScene : TourCommandType.prevScene, new(Global.contentManager.currentScene?.sceneID));

    public void SyncedNextScene() => SyncedChangeScene(true);

    public void SyncedPrevScene() => SyncedChangeScene(false);

    public void SyncedPlayAndSeekAudio() => Bus.SyncAudioState(forcePlay: true);

    /// <param name="here">On this device, too.</param>
    public void SyncedPauseAudio(bool here = true) => Bus.SendSyncedCommand(TourCommandType.pauseAudio, default, dontRunOnSelf: !here);

    /// <summary>A positive time goes back.</summary>
    public void SyncedRewindAudio(float seconds) => Bus.SendSyncedCommand(TourCommandType.skipAudioSeconds, new(floatParam: seconds));

    public void SyncedStartTour() => SendUnlessGuest(TourCommandType.startTour);

    public void SyncedStopStation()
    {
        if (UserManager.CurrentPersona is Guest) return;
        Bus.SendSyncedCommand(TourCommandType.stopStation, default);
        // After it, so that the guests' cameras close as well; the next place's content must not take this one's board.
        if (GroupRole.Leads && MultipeerManager.IsGuideSyncOn)
            Bus.SendSyncedCommand(TourCommandType.showIdleScreen, new(numParam: 1), MultipeerManager.defaultSyncDelay + AfterStop, dontRunOnSelf: true);
        if (UserManager.CurrentPersona is Guide && MultipeerManager.IsGuideSyncOn && IsAREnabled) startTourButton.Active = true;
    }

    /// <summary>At once: by the moment at which all run it, this device may have left.</summary>
    public void SyncIsCalibrated() => Bus.SendSyncedCommand(TourCommandType.isCalibrated, default, delay: 0, sendReliably: false);

    /// <inheritdoc cref="SyncIsCalibrated"/>
    public void SyncedHello() => Bus.SendSyncedCommand(TourCommandType.hello, default, delay: 0, sendReliably: false);

    /// <summary>Covers or uncovers the guests' screens.</summary>
    public void SyncedShowIdleScreen(bool state)
    {
        if (MultipeerManager.IsGuideSyncOn) Bus.SendSyncedCommand(TourCommandType.showIdleScreen, new(numParam: state ? 1 : 0), delay: 0, dontRunOnSelf: true);
    }

    private static void SendUnlessGuest(TourCommandType command)
    {
        if (UserManager.CurrentPersona is not Guest) Bus.SendSyncedCommand(command, default);
    }
}
