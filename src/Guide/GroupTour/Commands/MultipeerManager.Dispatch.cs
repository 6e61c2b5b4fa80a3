/*
 * Turns a tour command into changes of this device's tour, scene, sound and screen. RunCommand is
 * the way in: it parks commands while a tour or its texts are being read, and otherwise lets
 * Handle act and then tells the listeners registered for that command, unless Handle has ended it.
 * Much depends on the role: guests take over tours and the idle screen, while a guide's device
 * queues questions through Hear. Take owns the waiting queue and replays it in order, so that a
 * station is looked up only once the tour that holds it has been read.
 */
namespace Lumavo.Network;

// What each command does on the device that runs it.
public sealed partial class MultipeerManager
{
    /// <summary>
    /// A skip of at most 0.1 either way counts as none given and becomes 15 forward: 0 gives 15,
    /// while -10 stays -10.
    /// </summary>
    private const float LeastSkip = 0.1f, DefaultSkip = 15;

    /// <summary>
    /// Ends keeps the command from the listeners. IsUnknown doesn't: they still hear it, and an
    /// error is told only if the command has no entry among the handlers.
    /// </summary>
    private enum Handling { GoesOn, Ends, IsUnknown }

    private static Global Global => Global.Instance;

    private static ContentManager Content => Global.contentManager;

    private static bool IsGuest => UserManager.CurrentPersona is Guest;

    /// <summary>
    /// Decided apart from IsGuest, so a device that is no guest needn't be a guide; ask for the
    /// role that is meant instead of negating the other.
    /// </summary>
    private static bool IsGuide => GroupRole.Leads;

    /// <summary>Commands that came while a tour was being read; the station they mean may only be in that one.</summary>
    private Queue<TourCommandData>? waiting;

    public void RunCommand(TourCommandData commandData)
    {
        // These two concern the peer and not a place in the tour, so they needn't wait for it.
        if (waiting is not null && commandData.command is not (TourCommandType.hello or TourCommandType.isCalibrated))
        {
            waiting.Enqueue(commandData);
            return;
        }
        var handling = Handle(commandData);
        if (handling == Handling.Ends) return;
        // The listeners are copied first, because one that registers or leaves while it runs would
        // break the loop over the live list.
        if (_tourCommandHandlers.TryGetValue(commandData.command, out var listeners))
            foreach (var listener in listeners.ToArray()) ((Action<TourCommandData>?)listener).Raise(commandData);
        else if (handling == Handling.IsUnknown) Tell("Error: command not implemented!");
    }

    private Handling Handle(TourCommandData data)
    {
        // Missing values become "", which the methods below compare with to mean "none given".
        string text = data.param.stringParam ?? "", sender = data.fromPeer ?? "";
        switch (data.command)
        {
            case TourCommandType.hello:
                Greet(sender);
                break;
            case TourCommandType.isCalibrated:
                // This device's own command runs here too, and mustn't be noted as a peer's.
                if (sender != connectionPeerId) HearFrom(sender).IsCalibrated = true;
                break;
            case TourCommandType.askForGuideMediaState:
                Hear(GuideQuestion.Media, sender);
                break;
            case TourCommandType.askForGuideSceneState:
                Hear(GuideQuestion.Everything, sender);
                break;
            case TourCommandType.setDatabase:
                if (IsGuest) Take(TakeDatabase(text)).Forget();
                break;
            case TourCommandType.setTexts:
                // The guide sends texts before the tour: this opens the queue, setDatabase is
                // parked in it, and then opens a queue of its own when it is replayed.
                if (IsGuest) Take(RecordTerms.Follow(text)).Forget();
                break;
            case TourCommandType.startTour:
                StartTour();
                break;
            case TourCommandType.stopStation:
                StopStation();
                break;
            case TourCommandType.nextScene:
            case TourCommandType.prevScene:
                StepScene(text, next: data.command == TourCommandType.nextScene);
                break;
            case TourCommandType.setCurrentStation:
                // With a receiver named, it belongs to the answer for a guest who joins or comes
                // back; without one, the whole group changes station.
                return ChangeStation(text, isForNewcomer: !string.IsNullOrEmpty(data.toPeer));
            case TourCommandType.setCurrentScene:
                ChangeScene(text);
                break;
            case TourCommandType.askDownloadedStationStatus:
                if (IsGuest) TellDownloadedStations();
                break;
            case TourCommandType.stationContentDownloaded:
                if (IsGuide) NoteDownload(text, sender);
                break;
            case TourCommandType.showIdleScreen:
                if (!IsGuest) return Handling.Ends;
                // 1 shows the screen. The default parameter carries 0 and takes it away, as at the
                // end of the answer to a newcomer once the tour has started.
                FollowIdleScreen(data.param.numParam == 1, stillShown: text);
                break;
            case TourCommandType.showFullScreenMedia:
                if (data.param.numParam == 0) CloseMedia();
                else ShowMedia(text, data.param.floatParam);
                break;
            case TourCommandType.playAudio:
                return PlayAudio(text);
            case TourCommandType.pauseAudio:
                PauseAudio();
                break;
            case TourCommandType.skipAudioSeconds:
                Global.audioManager.SkipSeconds(MathF.Abs(data.param.floatParam) > LeastSkip ? data.param.floatParam : DefaultSkip);
                break;
            case TourCommandType.seekAndPlayAudio:
                if (IsOfThisScene(text) && IsForThisDevice(data)) Global.audioManager.PlayFrom(data.param.floatParam);
                break;
            case TourCommandType.syncDoCommand:
            case TourCommandType.syncUndoCommand:
                data.param.undoActionParam?.Follow(isUndo: data.command == TourCommandType.syncUndoCommand);
                break;
            case TourCommandType.setLiveStreamMode:
                if (IsGuest) Global.livestreamModeController.SetLiveStreamMode(data.param.numParam == 1);
                break;
            // A guest returns the same parameter to the sender; run on itself as well, the reply
            // would be answered again and again. On other devices the guard fails, and the command
            // reaches the listeners by way of the default case.
            case TourCommandType.validateVideoState when IsGuest:
                // Whoever can't see the film yet joins in on arrival; the others don't wait for them.
                SendSyncedCommand(TourCommandType.validateVideoState, data.param, delay: 0, dontRunOnSelf: true, toPeer: sender);
                return Handling.Ends;
            // Named so that they count as known; otherwise a device without any film registered
            // would report them as not implemented.
            case TourCommandType.showFullscreenARVideo or TourCommandType.seekVideoImmediately or TourCommandType.seekAndPlayVideo or TourCommandType.seekAndPauseVideo:
                // The films themselves listen. Whoever is still on the way has none yet.
                break;
            default:
                return Handling.IsUnknown;
        }
        return Handling.GoesOn;
    }

    /// <summary>What comes meanwhile waits for the tour. A command that fails keeps none behind it.</summary>
    private async Task Take(Task part)
    {
        // Held in a local as well, since a replayed command may open a new queue. With
        // setDatabase, A and B parked, setDatabase sets waiting anew, and while it reads, A and B
        // move over from this queue to that one, still in order.
        var later = waiting = [];
        try
        {
            await part;
        }
        finally
        {
            // Cleared before the replay, or RunCommand would park each command in the very queue
            // being emptied, without end.
            waiting = null;
            while (this.Exists() && later.TryDequeue(out var command)) ((Action<TourCommandData>)RunCommand).Raise(command);
        }
    }

    private static async Task TakeDatabase(string text)
    {
        var database = Global.databaseManager;
        // Blank or unreadable text leaves the present tour as it is.
        if (string.IsNullOrWhiteSpace(text) || await database.ParseJSON(text) is not { } root) return;
        // Tours that were just begun are all of the same age; a guest's has nothing to visit.
        // The one that comes with the program is as old as the server's, which names its films and pictures otherwise.
        bool isServers = database.LastLogin == "" && !string.IsNullOrEmpty(root.login) && Global.firebaseHandler.HasServer;
        // Equal age alone isn't enough to skip the tour: this device must also hold one that isn't
        // blank, and the exception for the server's tour mustn't apply.
        if (!database.isBlank && !isServers && database.GetDatabaseVersionComparedToCurrent(root) == DatabaseVersion.Same) return;
        Global.stationVisit.FollowTour(root);
        await database.SaveFile(updateTimestamp: false);
    }

    private static void StartTour()
    {
        var guide = Global.guideModeController;
        // Comes before the check, so that a repeated start still hides the buttons, but neither
        // saves the state nor chimes again.
        guide.HideDynamicButtons();
        if (guide.isTourStarted) return;
        guide.isTourStarted = true;
        guide.RememberState();
        if (guide.StartButton.audioEffect is { } chime && Global.arCalibrationManager.IsCalibrated()) Global.oneshotAudioSource.PlayOnce(chime);
    }

    private static void StopStation()
    {
        var guide = Global.guideModeController;
        // A second stop ends here, so calibration and scenes are reset once per started tour. For
        // a newcomer the idle screen is sent 0.25 earlier than the stop, so that it can already be
        // visible at the check below.
        if (!guide.isTourStarted) return;
        guide.isTourStarted = false;
        guide.RememberState();
        guide.HideDynamicButtons();
        Global.arCalibrationManager.ResetARCalibration(focusLost: false, deleteScenes: true, hideScene: true);
        // Who was out of reach when the guide left hears in one go that it rests, and that the tour is over.
        if (IsGuest && Global.idleScreen.IsVisible()) Messages.Get<CloseARMsg>().Send();
    }

    /// <summary>The id is that of the sender's scene before the step, so that all step from the same one.</summary>
    private static void StepScene(string id, bool next)
    {
        if (id == "") return;
        // Aligns this device with the sender first. With scenes A, B, C, a guest still at A and a
        // step onward from B, it goes to B and then to C; from C, the last, it stays.
        if (id != Content.currentScene?.sceneID) Content.SetCurrentScene(FindScene(id));

        var scenes = Content.ActiveScenes;
        var boundary = next ? scenes.LastOrDefault() : scenes.FirstOrDefault();
        if (boundary is null || boundary.Equals(Content.currentScene))
        {
            Log.Warning($"Not changing to scene {id}, we're already at the first/last scene of station.");
            return;
        }
        Content.SetNextScene(next);
        if (Global.arCalibrationManager.IsCalibrated()) Global.stationVisit.PlaceFound();
        Global.guideModeController.RememberState();
    }

    /// <summary>The way in for a guide and those who walk along. Who comes back to the station where they stand keeps the scene.</summary>
    private static Handling ChangeStation(string id, bool isForNewcomer)
    {
        if (Global.databaseManager.stations.Find(candidate => candidate.stationID == id) is not { } station)
        {
            Tell("Error: can't change to station " + id);
            return Handling.GoesOn;
        }
        // Listeners aren't told of a station without AR, though they are told of an unknown one.
        if (!station.isARStation) return Handling.Ends;

        Tell($"Changing to station {id} from command");
        bool isInCamera = Global.arCalibrationManager.IsAREnabled, isHere = station.Equals(Content.currentStation);
        if (isForNewcomer && isHere && (isInCamera || Global.idleScreen.IsVisible())) return Handling.GoesOn;
        // Whoever is there already only hears the scene anew; guests whose guide holds them back stay behind their idle screen.
        if (isInCamera ? isHere : Global.idleScreen.IsVisible()) Content.BeginAt(station);
        else Global.stationVisit.Enter(station);
        Global.guideModeController.RememberState();
        return Handling.GoesOn;
    }

    private void ChangeScene(string id)
    {
        // The scene already shown isn't loaded again. A guest who kept it on coming back asks
        // instead where voice, films and things now stand, as these may have moved on meanwhile.
        if (id != Content.currentScene?.sceneID) Global.stationVisit.ShowScene(id);
        else if (IsGuest && Global.arSceneManager.currentARSceneGO is { Active: true })
        {
            SendSyncedCommand(TourCommandType.askForGuideMediaState, default);
            Global.relayTransport?.AskForThings();
            Global.cameraAdjustmentController.Activate();
        }
    }

    private void TellDownloadedStations()
    {
        foreach (string id in Global.arSceneManager.downloadedContentPerStation)
            SendSyncedCommand(TourCommandType.stationContentDownloaded, new(id), dontRunOnSelf: true);
    }

    private void NoteDownload(string station, string sender)
    {
        HearFrom(sender).DownloadedContentPerStation.Add(station);
        // Whoever has just loaded the current station can now join its voice and films, so the
        // guide answers as if asked. Reports of other stations are only noted.
        if (string.IsNullOrWhiteSpace(station) || station == Content.currentStation?.stationID) Hear(GuideQuestion.Media, sender);
    }

    private Handling PlayAudio(string forPeer)
    {
        // Checked before the receiver, so listeners here still hear a command meant for another
        // peer if the voice already plays or nothing is calibrated.
        if (Global.audioManager.isAudioStarted || !Global.arCalibrationManager.IsCalibrated()) return Handling.GoesOn;
        if (forPeer != "" && forPeer != connectionPeerId) return Handling.Ends;
        // Only a voice near its beginning fades in: at 0.2 it rises from silence, at 12 it resumes
        // at the volume it has.
        if (Global.mainAudioSource is { Time: < 0.5f } source)
        {
            source.Volume = 0;
            source.VolumeTo(1, 2);
        }
        Global.audioManager.PlayAudio();
        return Handling.GoesOn;
    }

    private static void PauseAudio()
    {
        var audio = Global.audioManager;
        if (!audio.isAudioStarted) return;
        Global.mainAudioSource.Pause();
        // PlayAudio and SyncAudioState go by this flag, not by the source; left set, it would keep
        // the voice from being started again.
        audio.isAudioStarted = false;
    }

    /// <summary>Who hasn't come there yet asks for its voice on arrival.</summary>
    private static bool IsOfThisScene(string id) => id == "" || id == Content.currentScene?.sceneID;

    /// <summary>
    /// Searches the whole tour, not just the current station's scenes; null if the id isn't in it.
    /// </summary>
    private static SceneRecord? FindScene(string id) => Global.databaseManager.scenes.Find(scene => scene.sceneID == id);
}
