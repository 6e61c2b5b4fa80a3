namespace Lumavo.Scripts.Helpers.LanguageEventTrigger;

/// <summary>Something that a film sets off, each time or only once.</summary>
public sealed class VideoEvent
{
    [Setting] public Wired sceneEvent = new();
    [Setting] public bool invokeOnlyOnce;

    private bool hasBeenInvoked;

    public void Invoke()
    {
        if (invokeOnlyOnce && hasBeenInvoked) return;
        hasBeenInvoked = true;
        sceneEvent.Raise();
    }
}

/// <summary>Tells when the film of its node starts, comes to rest, and begins again.</summary>
[Content("VideoEventTrigger")]
public sealed class VideoEventTrigger : Component
{
    [Setting] public VideoEvent? onVideoStarted, onVideoStopped, onVideoLoopPointReached;

    private VideoPlayer? _videoPlayer;

    protected override void OnCreated()
    {
        _videoPlayer = Node.Get<VideoPlayer>();
        if (_videoPlayer == null) return;
        _videoPlayer.Started += OnVideoStarted;
        _videoPlayer.EndReached += _ => onVideoLoopPointReached?.Invoke();
        _videoPlayer.FrameReady += OnFirstFrame;
    }

    private void OnVideoStarted(VideoPlayer player)
    {
        onVideoStarted?.Invoke();
        player.TellsFrames = true;
    }

    /// <summary>A film that was never seen never stops.</summary>
    private void OnFirstFrame(VideoPlayer player, long frame)
    {
        player.TellsFrames = false;
        StartRoutine(WaitForEnd(player));
    }

    private System.Collections.IEnumerator WaitForEnd(VideoPlayer player)
    {
        yield return Wait.While(() => player.IsPlaying || !player.IsPrepared);
        onVideoStopped?.Invoke();
    }
}
