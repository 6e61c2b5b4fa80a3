/*
 * Lets a guide's device start, pause and seek a film together with the others. PlayTogether brings
 * up the first picture, holds all devices on it and measures the slowest answer, from which
 * StartTogether picks one moment shortly ahead for everyone. The OnCommand methods carry out what
 * was sent, on the guide's own device too unless the sender excludes it. IsValidating spans the
 * asking and keeps Play, Pause and Seek out meanwhile; _syncPlayTimer holds the one pending start,
 * which a newer seek, start or pause aborts.
 */
namespace Lumavo.AR.SceneObjects;

// A guide first asks whether all have the video at hand; then every device starts it at the same moment.
public sealed partial class SyncedVideoPlayerHandler
{
    private const double Patience = 2, BeforeNextAttempt = 0.5;
    private const int MostAttempts = 10;
    private const long Allowance = 250, AfterPause = 50;
    private const float PauseDelay = 0.6f;

    /// <summary>
    /// Milliseconds each peer took to answer the current question; a second answer from the same
    /// peer replaces its first.
    /// </summary>
    private readonly Dictionary<string, long> _replies = [];
    private int _playAttempts;
    /// <summary>
    /// Both are Unix milliseconds, comparable with Now.
    /// </summary>
    private long _pauseMoment, _startMoment;
    private Timer? _syncPlayTimer;

    /// <summary>The others are being asked whether they are ready.</summary>
    public bool IsValidating { get; private set; }

    private static MultipeerManager Bus => MultipeerManager.Instance!;

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    /// <summary>Those who can see the film.</summary>
    private int OtherDevices => !MultipeerManager.isInstantiated ? 0 : NeedsNoPlace ? Bus.GetConnectedPeerCount() : Bus.GetCalibratedPeerCount();

    private bool LeadsGroup => UserManager.CurrentPersona is Guide && OtherDevices > 0;

    private async Task PlayTogether()
    {
        // Must be set before the player runs for its first picture, or its Started event would
        // already announce Playing.
        IsValidating = true;
        OnPlayStateChanged.Raise(PlayState.Validating);
        if (!await ShowFirstPicture())
        {
            IsValidating = false;
            OnPlayStateChanged.Raise(PlayState.Paused);
            return;
        }
        GetVideoPlayer.Pause();
        PauseOthers();
        long? slowest = await AskOthers();
        // Cleared before going on, since Play returns at once while it is set and TryAgain could
        // then never start another round.
        IsValidating = false;
        if (!GetVideoPlayer.Exists()) return;
        if (slowest is { } reply) StartTogether(reply);
        else await TryAgain();
    }

    /// <summary>False when the film can't be played.</summary>
    private async Task<bool> ShowFirstPicture()
    {
        var player = GetVideoPlayer;
        // Runs the film until a frame is there. The wait also ends when the player neither opens
        // nor plays any more, which counts as failure.
        player.Play();
        while (player.Frame < 0 && (player.IsOpening || player.IsPlaying)) await Clock.Delay(0, real: true, player.Alive);
        return player.Frame >= 0;
    }

    /// <summary>Milliseconds until the slowest device answered, or none when one didn't.</summary>
    private async Task<long?> AskOthers()
    {
        _replies.Clear();
        Bus.SendSyncedCommand(TourCommandType.validateVideoState, new(objectId, 0, Now), delay: 0, dontRunOnSelf: true);
        double until = Clock.Time + Patience;
        // The number of devices is read anew on each pass, so one that leaves is no longer waited
        // for.
        while (_replies.Count < OtherDevices)
        {
            if (Clock.Time > until) return null;
            await Clock.Delay(0, real: true, GetVideoPlayer.Alive);
        }
        // With nobody left to answer this is 0, not null, so the film starts instead of being
        // tried again.
        return _replies.Values.DefaultIfEmpty().Max();
    }

    /// <summary>The pause on the first picture is still on its way; a start before it would be undone.</summary>
    private void StartTogether(long slowestReply)
    {
        long untilPaused = Math.Max(0, _pauseMoment + AfterPause - Now);
        // If the pause was sent 200 ms ago and the slowest answer took 200 ms, untilPaused is 600
        // + 50 - 200 = 450, and the start lies 450 + 200 + 250 = 900 ms ahead. The command goes
        // with a delay of 0.45 s, which leaves 450 ms for it to arrive.
        _startMoment = Now + untilPaused + slowestReply + Allowance;
        var start = new TourCommandParam(objectId, (float)GetVideoPlayer.Time, _startMoment);
        Bus.SendSyncedCommand(TourCommandType.seekAndPlayVideo, start, delay: untilPaused / 1000f);
        OnPlayStateChanged.Raise(PlayState.Playing);
    }

    private async Task TryAgain()
    {
        if (++_playAttempts <= MostAttempts)
        {
            await Clock.Delay(BeforeNextAttempt, token: GetVideoPlayer.Alive);
            // Play decides afresh: if the other devices have gone by now, the film simply starts
            // here alone.
            Play();
            return;
        }
        var global = Global.Instance;
        global.CreatePopup(
            "Popup.Error.FailedToPlayVideo.Title", "Popup.Error.FailedToPlayVideo.Message",
            new PromptButton("Button.Okay"), Icon.Warning);
        OnPlayStateChanged.Raise(PlayState.Paused);
    }

    private void PauseOthers()
    {
        _pauseMoment = Now + (long)(PauseDelay * 1000);
        Bus.SendSyncedCommand(TourCommandType.seekAndPauseVideo, new(objectId, 0, GetVideoPlayer.Frame), PauseDelay);
    }

    /// <summary>A guest has come late, or comes back. While all are being asked whether they are ready, that tells it enough.</summary>
    private void TellPlace(string peer)
    {
        if (!GetVideoPlayer.Exists() || IsValidating || GetVideoPlayer.Frame < 0) return;
        bool plays = IsPlaying() || _startMoment > Now;
        // Before the common start a latecomer gets that same moment; afterwards it gets Now and
        // the place the film has reached.
        var place = plays ? new TourCommandParam(objectId, (float)GetVideoPlayer.Time, Math.Max(Now, _startMoment)) : new(objectId, 0, GetVideoPlayer.Frame);
        Bus.SendSyncedCommand(plays ? TourCommandType.seekAndPlayVideo : TourCommandType.seekAndPauseVideo, place, delay: 0, dontRunOnSelf: true, toPeer: peer);
    }

    private void SeekTogether(float time) =>
        Bus.SendSyncedCommand(TourCommandType.seekVideoImmediately, new(objectId, time), delay: 0, sendReliably: false);

    /// <summary>Whether the command names this video, and the visitor can see it.</summary>
    private bool IsMeant(TourCommandData command) =>
        !string.IsNullOrEmpty(command.param.stringParam) && command.param.stringParam == objectId && GetVideoPlayer.Exists()
        && (NeedsNoPlace || Global.Instance.arSceneManager.isCurrentSceneVisible && Global.Instance.arCalibrationManager.IsCalibrated());

    private void OnCommandSeekVideoImmediately(TourCommandData command)
    {
        if (!IsMeant(command)) return;
        // A start still pending would otherwise set the film running again after the seek.
        _syncPlayTimer?.Abort();
        GetVideoPlayer.Pause();
        SeekHere(command.param.floatParam, staysPlaying: false, null).Forget();
    }

    private void OnCommandSeekAndPlayVideo(TourCommandData command)
    {
        if (!IsMeant(command)) return;
        _syncPlayTimer?.Abort();
        GetVideoPlayer.Time = command.param.floatParam;
        double wait = (command.param.numParam - Now) / 1000.0;
        // A moment 900 ms ahead sets a timer of 0.9 s; one already past starts the film at once
        // from the given time, without skipping ahead for the delay.
        if (wait <= 0) GetVideoPlayer.Play();
        else _syncPlayTimer = Timers.After(wait, GetVideoPlayer.Play, real: true);
    }

    private void OnCommandSeekAndPauseVideo(TourCommandData command)
    {
        if (!IsMeant(command)) return;
        _syncPlayTimer?.Abort();
        // Setting the frame only when it differs spares a seek to the picture already shown.
        if (GetVideoPlayer.Frame != command.param.numParam) GetVideoPlayer.Frame = command.param.numParam;
        GetVideoPlayer.Pause();
    }

    /// <summary>The answer of a guest's device.</summary>
    private void OnCommandValidateVideoState(TourCommandData command)
    {
        // Answers that come after the asking has ended are dropped. The number in the command is
        // the time the question was sent, so the difference covers the way there and back.
        if (IsValidating && IsMeant(command) && command.fromPeer is { } peer) _replies[peer] = Now - command.param.numParam;
    }
}
