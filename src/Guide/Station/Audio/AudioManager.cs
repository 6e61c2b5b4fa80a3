namespace Lumavo.Audio;

/// <summary>Plays the audio guide: one voice at a time, in a group on all devices together.</summary>
public sealed partial class AudioManager : Component
{
    /// <summary>Seconds by which two devices may differ.</summary>
    public const float LeastApart = 0.15f;

    private const float SkipStep = 10;

    private static readonly float[] Rates = [1, 1.5f, 2];

    /// <summary>The scene's audio counts as playing.</summary>
    public bool isAudioStarted;

    /// <summary>A finger on the waveform has interrupted it.</summary>
    public bool wasPlaying;

    /// <summary>The source holds the clip that was asked for last.</summary>
    public bool isAudioForCurrentSceneLoaded;

    public event Action<bool>? OnPlayStateChanged;

    /// <summary>A clip was set, or its position found again.</summary>
    public event Action<float>? OnAudioTimeChanged;

    public event Action? OnAudioForCurrentSceneHasLoaded;

    private static Global Global => Global.Instance;

    private static AudioSource? Source => Global.Instance.mainAudioSource.OrNull();

    private static UI.GuideMode.GuideModeController Guide => Global.Instance.guideModeController;

    protected override void OnStarted()
    {
        if (Source is { } source) source.Group ??= new MixerGroup("Audio guide");
        Global.arCalibrationManager.OnARChanged += FollowAR;
        Global.databaseManager.OnDatabaseChanged += StopAllAudio;
        MediaManager.Instance!.OnPauseTriggered += PauseForOthers;
        Localisation.Localised += RestartIntro;
        Global.contentManager.OnCurrentSceneChanged += ReleaseForGuests;
    }

    protected override void OnDestroyed()
    {
        nextTry?.Abort();
        Localisation.Localised -= RestartIntro;
        if (MediaManager.Instance is { } media) media.OnPauseTriggered -= PauseForOthers;
    }

    /// <summary>A clip that ends by itself counts as stopped, so the next press plays it again.</summary>
    protected override void OnUpdate()
    {
        if (!isAudioStarted || Source is not { IsPlaying: false }) return;
        isAudioStarted = false;
        OnPlayStateChanged.Raise(false);
    }

    /// <summary>Plays or pauses, here and on the devices of a group.</summary>
    public void OnAudioPlayButton()
    {
        bool plays = !isAudioStarted;
        if (plays) Guide.SyncedPlayAndSeekAudio();
        else Guide.SyncedPauseAudio();
        OnPlayStateChanged.Raise(plays);
        CancelAudioAutoplay();
    }

    /// <summary>The others of a group hear of it, but this device doesn't wait for them.</summary>
    public void PauseAtOnce()
    {
        Guide.SyncedPauseAudio(here: false);
        Follow(false);
        CancelAudioAutoplay();
    }

    public void OnAudioSeekBackButton()
    {
        Guide.SyncedRewindAudio(SkipStep);
        Global.firebaseHandler.AudioSeekBackwardAnalytics();
    }

    public void OnAudioSeekForwardButton()
    {
        Guide.SyncedRewindAudio(-SkipStep);
        Global.firebaseHandler.AudioSeekForwardAnalytics();
    }

    public void PlayAudio()
    {
        Play(Source);
        isAudioStarted = true;
        OnPlayStateChanged.Raise(true);
    }

    public void SeekAudio(float seekTo)
    {
        if (Source is { } source) source.Time = seekTo;
    }

    /// <summary>Goes on from there, as the others of the group do. Small differences stay, for each correction can be heard.</summary>
    public void PlayFrom(float position)
    {
        if (Source is not { Clip: not null } source) return;
        if (!source.IsPlaying || MathF.Abs(source.Time - position) > LeastApart) SeekAudio(position);
        if (!source.IsPlaying) PlayAudio();
    }

    /// <summary>A positive time goes back. Past the end the clip rewinds and rests.</summary>
    public void SkipSeconds(float skipTime)
    {
        if (Source is not { Clip: { } clip } source || skipTime == 0) return;
        float target = source.Time - skipTime;
        bool isPastEnd = target >= clip.Length;
        if (isPastEnd && GroupRole.IsFollower) Follow(false);
        else if (isPastEnd) PauseAtOnce();
        source.Time = isPastEnd ? 0 : Math.Max(0, target);
        OnAudioTimeChanged.Raise(source.Time);
    }

    /// <summary>Does as the group's host does, and tells nobody.</summary>
    public void Follow(bool plays)
    {
        if (plays == isAudioStarted) return;
        if (plays)
        {
            PlayAudio();
            return;
        }
        Pause(Source);
        isAudioStarted = false;
        OnPlayStateChanged.Raise(false);
    }

    /// <summary>0 is as spoken, 1 half as fast again, 2 twice as fast; the voice keeps its pitch.</summary>
    public void SetPlaybackSpeed(int mode)
    {
        if (Source is not { } source || mode < 0 || mode >= Rates.Length) return;
        source.Pitch = Rates[mode];
        Logger.LogToConsole(FormattableString.Invariant($"Pitch: {source.Pitch}"));
        if (source.Group?.Set("pitch", 1 / Rates[mode]) != true) Log.Error("Could not set pitch");
    }

    public void StopAllAudio()
    {
        StopIntroAudio();
        CancelAudioAutoplay();
        if (UserManager.CurrentPersona is not Guest) Guide.SyncedPauseAudio();
        isAudioStarted = false;
        Pause(Source);
        OnPlayStateChanged.Raise(false);
    }

    public void Play(AudioSource? audioSource)
    {
        if (!audioSource.Exists()) return;
        MediaManager.Instance?.TriggerGlobalPause(Id);
        audioSource.Play();
    }

    public void Pause(AudioSource? audioSource) => audioSource.OrNull()?.Pause();

    public void Stop(AudioSource? audioSource) => audioSource.OrNull()?.Stop();

    /// <summary>Guests have no player that would take the old scene's voice away with it.</summary>
    private void ReleaseForGuests()
    {
        nextTry?.Abort();
        if (UserManager.CurrentPersona is Guest) ReleaseClip();
    }

    private void FollowAR()
    {
        if (Global.arCalibrationManager.IsAREnabled)
        {
            Global.settings.playIntroAudio = false;
            return;
        }
        nextTry?.Abort();
        SaveCurrentAudioPosition(previousAudioResourcePath);
        StopAllAudio();
        if (Source is { } source) source.Clip = null;
    }

    private void PauseForOthers(int player)
    {
        Logger.LogToConsole($"Global pause received by {Id}");
        if (player != Id) StopAllAudio();
    }
}
