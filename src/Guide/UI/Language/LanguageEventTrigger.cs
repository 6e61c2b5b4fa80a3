namespace Lumavo.Scripts.Helpers.LanguageEventTrigger;

/// <summary>What happens in one language; "Fallback" stands for all that have nothing of their own.</summary>
public readonly record struct LanguageEvent(string language, Action sceneEvent);

/// <summary>Does something else in each language while the camera view is on.</summary>
public sealed class LanguageEventTrigger : Component
{
    private const string Fallback = "Fallback";

    public bool invokeAgainOnLanguageChanged = true;
    public List<LanguageEvent> languageEvents = [];

    protected override void OnEnabled()
    {
        if (invokeAgainOnLanguageChanged) Localisation.Localised += Trigger;
    }

    protected override void OnDisabled() => Localisation.Localised -= Trigger;

    public void Trigger()
    {
        if (!Global.Instance.arCalibrationManager.IsAREnabled) return;
        int found = languageEvents.FindIndex(entry => entry.language == Localisation.CurrentLanguage);
        if (found < 0) found = languageEvents.FindIndex(entry => entry.language == Fallback);
        if (found >= 0) languageEvents[found].sceneEvent();
    }
}

/// <summary>Something that a film sets off, each time or only once.</summary>
public sealed class VideoEvent(Action sceneEvent, bool invokeOnlyOnce = false)
{
    private bool hasBeenInvoked;

    public void Invoke()
    {
        if (invokeOnlyOnce && hasBeenInvoked) return;
        hasBeenInvoked = true;
        sceneEvent();
    }
}

/// <summary>Tells when the film of its node starts, comes to rest, and begins again.</summary>
public sealed class VideoEventTrigger : Component
{
    private VideoPlayer _videoPlayer = null!;

    public VideoEvent? onVideoStarted, onVideoStopped, onVideoLoopPointReached;

    protected override void OnCreated()
    {
        _videoPlayer = Node.Get<VideoPlayer>()!;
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
        StartRoutine(WaitForEnd());
    }

    private System.Collections.IEnumerator WaitForEnd()
    {
        yield return Wait.While(() => _videoPlayer.IsPlaying || !_videoPlayer.IsPrepared);
        onVideoStopped?.Invoke();
    }
}
