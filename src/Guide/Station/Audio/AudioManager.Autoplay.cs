namespace Lumavo.Audio;

// Starting by itself: once a scene, never over the tour's introduction, never in a group.
public sealed partial class AudioManager
{
    private const float IntroPatience = 2.5f, BeforeAutoplay = 0.1f;

    private bool hasAutoPlayed;

    /// <summary>A guide with a single guest still hears voices begin by themselves; with more, the guide begins them for all.</summary>
    public static bool MayAutoplay =>
        Global.settings.autoPlaySceneAudio
        && Global.contentManager.currentScene is null or { autoPlayAudio: true }
        && !(Global.settings.useMultipeerGuideSync && MultipeerManager.Instance!.GetConnectedPeerCount() > 1);

    public void StartAudioAutoplay()
    {
        if (!MayAutoplay || hasAutoPlayed) return;
        if (introAudioSource.OrNull() is { IsPlaying: true })
        {
            Timers.After(IntroPatience, StartAudioAutoplay);
            return;
        }
        if (isAudioForCurrentSceneLoaded) OnAudioLoaded();
        else OnAudioForCurrentSceneHasLoaded += OnAudioLoaded;
        hasAutoPlayed = true;
        Global.contentManager.OnCurrentSceneChanged += SceneChanged;
        Global.arCalibrationManager.OnARChanged += SceneChanged;
    }

    public void CancelAudioAutoplay() => OnAudioForCurrentSceneHasLoaded -= OnAudioLoaded;

    public void OnAudioLoaded()
    {
        if (Source is { IsPlaying: false }) Timers.After(BeforeAutoplay, () =>
        {
            if (!isAudioStarted) OnAudioPlayButton();
        });
        CancelAudioAutoplay();
    }

    /// <summary>The visitor begins the scene anew, and so may its voice.</summary>
    public void AllowAutoplay()
    {
        if (hasAutoPlayed) SceneChanged();
    }

    private void SceneChanged()
    {
        CancelAudioAutoplay();
        Global.contentManager.OnCurrentSceneChanged -= SceneChanged;
        Global.arCalibrationManager.OnARChanged -= SceneChanged;
        hasAutoPlayed = false;
    }
}
