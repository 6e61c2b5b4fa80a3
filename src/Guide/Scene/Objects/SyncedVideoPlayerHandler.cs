namespace Lumavo.AR.SceneObjects;

/// <summary>Plays, pauses and seeks the video of one scene object, for its controls here and in full screen alike.</summary>
public sealed class SyncedVideoPlayerHandler : IDisposable
{
    public enum PlayState { Playing = 0, Paused = 1, Stopped = 2, Validating = 3 }

    private readonly SceneObjectRecord _sceneObjectRecord;

    public SyncedVideoPlayerHandler(VideoPlayer videoPlayer, SceneObjectRecord record)
    {
        GetVideoPlayer = videoPlayer;
        _sceneObjectRecord = record;
        videoPlayer.Started += TellPlaying;
        videoPlayer.EndReached += OnVideoPlayerLoopPointReached;
    }

    public event Action<PlayState>? OnPlayStateChanged;

    public VideoPlayer GetVideoPlayer { get; }

    public SceneObjectRecord GetObjectRecord() => _sceneObjectRecord;

    public bool IsPlaying() => GetVideoPlayer.Exists() && GetVideoPlayer.IsPlaying;

    public void Play()
    {
        if (!GetVideoPlayer.Exists() || GetVideoPlayer.IsPlaying) return;
        bool isResuming = GetVideoPlayer.IsPaused;
        GetVideoPlayer.Play();
        if (isResuming) TellPlaying(GetVideoPlayer);
    }

    public void Pause()
    {
        if (!IsPlaying()) return;
        GetVideoPlayer.Pause();
        OnPlayStateChanged.Raise(PlayState.Paused);
    }

    public void Seek(float time)
    {
        if (GetVideoPlayer.Exists()) GetVideoPlayer.Time = time;
    }

    public void Dispose()
    {
        GetVideoPlayer.Started -= TellPlaying;
        GetVideoPlayer.EndReached -= OnVideoPlayerLoopPointReached;
    }

    private void TellPlaying(VideoPlayer player) => OnPlayStateChanged.Raise(PlayState.Playing);

    private void OnVideoPlayerLoopPointReached(VideoPlayer player)
    {
        if (player.Loops) return;
        OnPlayStateChanged.Raise(PlayState.Stopped);
        player.Stop();
    }
}
