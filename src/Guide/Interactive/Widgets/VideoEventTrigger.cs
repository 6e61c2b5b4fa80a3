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

/// <summary>Tells when the film of its node starts, reaches its end, also between two rounds, and stops. A pause is none of these.</summary>
[Content("VideoEventTrigger")]
public sealed class VideoEventTrigger : Component
{
    [Setting] public VideoEvent? onVideoStarted, onVideoStopped, onVideoLoopPointReached;

    private VideoPlayer? _videoPlayer;

    /// <summary>A film that was never seen never stops.</summary>
    private bool isRunning;

    protected override void OnCreated()
    {
        _videoPlayer = Node.Get<VideoPlayer>();
        if (_videoPlayer == null) return;
        _videoPlayer.Started += _ => onVideoStarted?.Invoke();
        _videoPlayer.EndReached += _ => onVideoLoopPointReached?.Invoke();
    }

    protected override void OnDisabled() => isRunning = false;

    /// <summary>A film that nobody plays may show its first picture, too, and one that opens anew may go on at once in another language.</summary>
    protected override void OnUpdate()
    {
        if (!_videoPlayer.Exists()) return;
        if (_videoPlayer.IsPlaying) isRunning |= _videoPlayer.Frame >= 0;
        else if (isRunning && !_videoPlayer.IsPaused && !_videoPlayer.IsOpening)
        {
            isRunning = false;
            onVideoStopped?.Invoke();
        }
    }
}
