namespace Lumavo.AR.SceneObjects;

/// <summary>
/// Plays, pauses and seeks the video of one scene object, for its controls here and in full screen alike. What the guide
/// of a group does happens on all its devices.
/// </summary>
public sealed partial class SyncedVideoPlayerHandler : IDisposable
{
    public enum PlayState { Playing = 0, Paused = 1, Stopped = 2, Validating = 3 }

    private readonly SceneObjectRecord _sceneObjectRecord;
    private readonly (TourCommandType Command, Action<TourCommandData> Reaction)[] _reactions;

    public SyncedVideoPlayerHandler(VideoPlayer videoPlayer, SceneObjectRecord record)
    {
        GetVideoPlayer = videoPlayer;
        _sceneObjectRecord = record;
        videoPlayer.Started += TellPlaying;
        videoPlayer.EndReached += OnVideoPlayerLoopPointReached;
        _reactions =
        [
            (TourCommandType.seekVideoImmediately, OnCommandSeekVideoImmediately),
            (TourCommandType.seekAndPlayVideo, OnCommandSeekAndPlayVideo),
            (TourCommandType.seekAndPauseVideo, OnCommandSeekAndPauseVideo),
            (TourCommandType.validateVideoState, OnCommandValidateVideoState),
        ];
        if (MultipeerManager.Instance is not { } bus) return;
        foreach (var (command, reaction) in _reactions) bus.AddCommandListener(command, reaction);
        bus.FilmsAskedFor += TellPlace;
    }

    public event Action<PlayState>? OnPlayStateChanged;

    public VideoPlayer GetVideoPlayer { get; }

    public string objectId => _sceneObjectRecord.objectID;

    /// <summary>A station without AR shows it on every screen; nobody has to find a board first.</summary>
    public bool NeedsNoPlace { get; init; }

    public SceneObjectRecord GetObjectRecord() => _sceneObjectRecord;

    public bool IsPlaying() => GetVideoPlayer.Exists() && GetVideoPlayer.IsPlaying;

    public void Play()
    {
        if (!GetVideoPlayer.Exists() || GetVideoPlayer.IsPlaying || IsValidating) return;
        if (LeadsGroup) PlayTogether().Forget();
        else PlayHere();
    }

    public void Pause()
    {
        if (!IsPlaying() || IsValidating) return;
        GetVideoPlayer.Pause();
        if (LeadsGroup) PauseOthers();
        OnPlayStateChanged.Raise(PlayState.Paused);
    }

    /// <summary>
    /// A guide's own device seeks with the others, so the callback then has nothing to tell. A guest who looks elsewhere
    /// stands still there until the guide goes on.
    /// </summary>
    public void Seek(float time, Action? onSeekComplete = null)
    {
        if (!GetVideoPlayer.Exists() || IsValidating) return;
        if (LeadsGroup)
        {
            SeekTogether(time);
            return;
        }
        if (OtherDevices > 0 && GetVideoPlayer.CanSeek) GetVideoPlayer.Pause();
        SeekHere(time, IsPlaying(), onSeekComplete).Forget();
    }

    public void Dispose()
    {
        GetVideoPlayer.Started -= TellPlaying;
        GetVideoPlayer.EndReached -= OnVideoPlayerLoopPointReached;
        _syncPlayTimer?.Abort();
        if (!MultipeerManager.isInstantiated || MultipeerManager.Instance is not { } bus) return;
        foreach (var (command, reaction) in _reactions) bus.RemoveCommandListener(command, reaction);
        bus.FilmsAskedFor -= TellPlace;
    }

    /// <summary>The others begin by themselves, or aren't to see it.</summary>
    public void PlayHere()
    {
        bool isResuming = GetVideoPlayer.IsPaused;
        GetVideoPlayer.Play();
        if (isResuming) TellPlaying(GetVideoPlayer);
    }

    /// <summary>A player that isn't ready yet has to run for a moment before it knows its places.</summary>
    private async Task SeekHere(float time, bool staysPlaying, Action? onSeekComplete)
    {
        var player = GetVideoPlayer;
        if (!player.CanSeek)
        {
            player.Play();
            while (player.Exists() && player.IsOpening) await Clock.Delay(0, real: true, player.Alive);
            if (!staysPlaying) player.Pause();
        }
        player.Time = time;
        onSeekComplete?.Invoke();
    }

    private void TellPlaying(VideoPlayer player)
    {
        if (!IsValidating) OnPlayStateChanged.Raise(PlayState.Playing);
    }

    private void OnVideoPlayerLoopPointReached(VideoPlayer player)
    {
        if (player.Loops) return;
        // Whoever hears of it may begin anew.
        player.Stop();
        OnPlayStateChanged.Raise(PlayState.Stopped);
    }
}
