namespace Lumavo.Network;

// What the guide's device answers to those who join or come back.
public sealed partial class MultipeerManager
{
    private const float MediumAfterScene = 1.05f, WholeAnswer = 2;

    private Task<string>? reading;

    /// <summary>A guest wants to know where the films are.</summary>
    public event Action<string>? FilmsAskedFor;

    /// <summary>A guest's device wants to know something; it is answered as soon as the line can carry it.</summary>
    public void Hear(GuideQuestion question, string peer)
    {
        if (IsGuide) questions.Ask(question, peer);
    }

    private Task Answer(GuideQuestion what, string peer)
    {
        switch (what)
        {
            case GuideQuestion.Everything:
                return TellEverything(peer);
            case GuideQuestion.Media:
                SyncAudioState(false, peer);
                FilmsAskedFor.Raise(peer);
                break;
            case GuideQuestion.Things:
                GuidedThings.TellStates(peer);
                break;
        }
        return Task.CompletedTask;
    }

    /// <summary>Lets the others play or pause as this device does.</summary>
    public void SyncAudioState(bool forcePlay = false, string toPeer = "")
    {
        if (Global.mainAudioSource.OrNull() is not { Clip: not null } source) return;
        bool isStarted = Global.audioManager.isAudioStarted;
        if (!forcePlay && !isStarted)
        {
            SendSyncedCommand(TourCommandType.pauseAudio, default, toPeer: toPeer);
            return;
        }
        // It goes on until the command runs; one that rests begins where it rests.
        float position = source.Time + (isStarted && GetConnectedPeerCount() > 0 ? defaultSyncDelay : 0);
        SendSyncedCommand(TourCommandType.seekAndPlayAudio, new(Content.currentScene?.sceneID, position), toPeer: toPeer);
    }

    /// <summary>Everything a joining guest needs, in the order in which it needs it; only a guide's device knows it.</summary>
    public void SendCurrentGuideSceneState(string peerID = "")
    {
        if (IsGuide) TellEverything(peerID).Forget();
    }

    private (string? Station, string? Scene, bool IsStarted, string Medium) PlaceInTour =>
        (Content.currentStation?.stationID, Content.currentScene?.sceneID, Global.guideModeController.isTourStarted, shownMedium);

    /// <summary>What the guide did while the answer was on its way has reached the guest before it.</summary>
    private void CheckAnswer((string?, string?, bool, string) told, string peer)
    {
        if (this.Exists() && told != PlaceInTour && connectedPeers.ContainsKey(peer)) Hear(GuideQuestion.Everything, peer);
    }

    private async Task TellEverything(string peerID)
    {
        const float d = defaultSyncDelay;
        bool isStarted = Global.guideModeController.isTourStarted;
        Send(TourCommandType.setLiveStreamMode, new(numParam: Global.livestreamModeController.liveStreamModeEnabled ? 1 : 0), d);
        if (!isStarted)
        {
            Send(TourCommandType.showIdleScreen, new(shownMedium, numParam: Global.arCalibrationManager.IsAREnabled ? 0 : 1), d);
            Send(TourCommandType.stopStation, default, d + 0.25f);
        }
        Send(TourCommandType.askDownloadedStationStatus, default, d);

        // Read once for all who join together.
        if (reading is null or { IsCompleted: true }) reading = Global.databaseManager.GetCurrentDatabaseAsJsonAsync();
        string database = await reading;
        if (!this.Exists()) return;
        var told = PlaceInTour;
        Timers.After(WholeAnswer, () => CheckAnswer(told, peerID), real: true);
        Send(TourCommandType.setDatabase, new(database), 0.5f);
        if (Content.currentStation is { } station)
        {
            Send(TourCommandType.setCurrentStation, new(station.stationID), d + 0.75f);
            if (Content.currentScene is { } scene) Send(TourCommandType.setCurrentScene, new(scene.sceneID), d + 1);
        }
        if (shownMedium != "") Send(TourCommandType.showFullScreenMedia, new(shownMedium, (float)Viewer.VideoTime + d + MediumAfterScene, 1), d + MediumAfterScene);
        if (!Global.guideModeController.isTourStarted) return;
        Send(TourCommandType.startTour, default, d + 1.25f);
        Send(TourCommandType.showIdleScreen, default, d + 1.5f);

        void Send(TourCommandType command, TourCommandParam param, float delay) =>
            SendSyncedCommand(command, param, delay, dontRunOnSelf: true, toPeer: peerID);
    }
}
