namespace Lumavo.Network;

// What the guide's device answers to those who join or come back.
public sealed partial class MultipeerManager
{
    private const float MediumAfterScene = 1.05f, WholeAnswer = 2;

    private Task<(string Texts, string Tour)>? reading;

    /// <summary>Until then the voice is still as it was before the last press.</summary>
    private double voiceSettled;

    /// <summary>A guest wants to know where the films are.</summary>
    public event Action<string>? FilmsAskedFor;

    /// <summary>A guest's device wants to know something; it is answered as soon as the line can carry it.</summary>
    public void Hear(GuideQuestion question, string peer)
    {
        if (IsGuide) questions.Ask(question, peer);
    }

    private async Task Answer(GuideQuestion what, string peer)
    {
        switch (what)
        {
            case GuideQuestion.Everything:
                await TellEverything(peer);
                break;
            case GuideQuestion.Media:
                while (Clock.RealTime <= voiceSettled) await Clock.Delay(0, real: true, Alive);
                SyncAudioState(false, peer);
                FilmsAskedFor.Raise(peer);
                break;
            case GuideQuestion.Things:
                GuidedThings.TellStates(peer);
                break;
        }
    }

    private static bool IsAboutVoice(TourCommandType command) =>
        command is TourCommandType.pauseAudio or TourCommandType.seekAndPlayAudio or TourCommandType.skipAudioSeconds or TourCommandType.playAudio;

    /// <summary>Lets the others play or pause as this device does.</summary>
    public void SyncAudioState(bool forcePlay = false, string toPeer = "")
    {
        if (Global.mainAudioSource.OrNull() is not { Clip: not null } source) return;
        bool isStarted = Global.audioManager.isAudioStarted;
        // All begin together; who only asks is told at once.
        float delay = toPeer == "" ? defaultSyncDelay : 0;
        if (!forcePlay && !isStarted)
        {
            SendSyncedCommand(TourCommandType.pauseAudio, default, delay, dontRunOnSelf: toPeer != "", toPeer: toPeer);
            return;
        }
        // It goes on until the command runs; one that rests begins where it rests.
        float position = source.Time + (isStarted && GetConnectedPeerCount() > 0 ? delay : 0);
        SendSyncedCommand(TourCommandType.seekAndPlayAudio, new(Content.currentScene?.sceneID, position), delay, toPeer: toPeer);
    }

    /// <summary>Everything a joining guest needs, in the order in which it needs it; only a guide's device knows it.</summary>
    public void SendCurrentGuideSceneState(string peerID = "")
    {
        if (IsGuide) TellEverything(peerID).Forget();
    }

    /// <summary>All go on with the tour as it is here.</summary>
    public async Task SendTour()
    {
        var (texts, tour) = await ReadTour();
        SendSyncedCommand(TourCommandType.setTexts, new(texts), delay: 0, dontRunOnSelf: true);
        SendSyncedCommand(TourCommandType.setDatabase, new(tour), delay: 0, dontRunOnSelf: true);
    }

    /// <summary>The texts are sent first, so that nobody meets a place without its name.</summary>
    private static async Task<(string Texts, string Tour)> ReadTour()
    {
        var (texts, tour) = (RecordTerms.Write(), Global.databaseManager.GetCurrentDatabaseAsJsonAsync());
        return (await texts, await tour);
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
        if (reading is null or { IsCompleted: true }) reading = ReadTour();
        var tour = await reading;
        if (!this.Exists()) return;
        var told = PlaceInTour;
        Timers.After(WholeAnswer, () => CheckAnswer(told, peerID), real: true);
        Send(TourCommandType.setTexts, new(tour.Texts), 0.5f);
        Send(TourCommandType.setDatabase, new(tour.Tour), 0.5f);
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
