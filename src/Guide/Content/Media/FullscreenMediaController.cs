using PlayState = Lumavo.AR.SceneObjects.SyncedVideoPlayerHandler.PlayState;

namespace Lumavo.UI;

/// <summary>
/// Shows one picture or video over the whole screen. Whoever plays, pauses or seeks here does so for the whole group:
/// all of it goes through the video's handler.
/// </summary>
public sealed partial class FullscreenMediaController : AbstractViewController
{
    private const float SecondsWithControls = 4, FadeSeconds = 1, ToastSeconds = 8;
    private const double StartCheckSeconds = 0.25, CloseDelay = 0.25, SeekPatience = 5;

    private SyncedVideoPlayerHandler? syncedVideoPlayerHandler;
    private Timer? hideTimerRun;
    private Tween? fade;
    private double lastTime;

    /// <summary>Counts what was asked for: something that arrives late doesn't take the place of something newer.</summary>
    private int request;

    private bool isSeeking, wasVideoPlaying, _uiVisibilityOverriden, isListening;

    /// <summary>The current video's sound, and how far it comes from its place in the scene.</summary>
    private (AudioSource Source, float Spatial)? sound;

    /// <summary>The current video has stopped at its end.</summary>
    public event Action? OnPlaybackEnded;

    /// <summary>A guest's device shows its lock screen when the view closes, and leaves it for the view.</summary>
    public event Action<bool>? OnIdleScreenWanted;

    /// <summary>Shows the view as part of the camera's picture, for captures; buttons and sheets then lie above it.</summary>
    public bool forceCanvasToARCamera;

    public bool IsPlaying => videoComponent.IsPlaying;

    /// <summary>Seconds of the view's own video that are over; 0 for pictures.</summary>
    public double VideoTime => videoComponent.Time;

    private static bool HasMediaControls => UserManager.CurrentPersona.Can(Access.MediaControls);

    private static bool AlwaysGoesOn => Global.Instance.settings.LetsFilmsGoOn;

    protected override void Setup()
    {
        base.Setup();
        ClosesOnBack = true;
        if (AppStatus.Instance is { } status) status.OnARStateUpdated += CloseWithScene;
        Global.Instance.arCalibrationManager.OnARChanged += ChooseCamera;
        progressSlider.Changed += FollowFinger;
        progressSlider.Released += _ => IsDraggingSlider(false);
        OnViewWillBecomeVisible += Begin;
        OnViewDidBecomeVisible += FollowHandler;
        videoComponent.FrameReady += ShowFirstFrame;
        videoComponent.Failed += (_, _) => GiveUp();
        ScreenReader.StateChanged += FollowReader;
    }

    protected override void OnDestroyed() => ScreenReader.StateChanged -= FollowReader;

    /// <summary>The view is closed by switching its node off, so this is where everything ends.</summary>
    protected override void OnDisabled()
    {
        hideTimerRun?.Abort();
        if (MediaManager.isInstantiated && MediaManager.Instance is { } media) media.OnPauseTriggered -= PauseForOthers;
        Use(null);
        videoComponent.Stop();
        imageComponent.Texture = null;
        StopWaiting();
    }

    protected override void OnUpdate()
    {
        if (syncedVideoPlayerHandler is not { GetVideoPlayer: { IsPlaying: true, Length: > 0 } player } handler || isSeeking) return;
        if (player.Texture != imageComponent.Texture) ShowPictureOf(handler);
        ShowProgress(player);
    }

    /// <summary>A guest's device goes back to its lock screen.</summary>
    public void ShowView(bool show)
    {
        if (!show && UserManager.CurrentPersona is Guest) OnIdleScreenWanted.Raise(true);
        Show(show, null);
    }

    /// <summary>The same as its button.</summary>
    public override void GoBack() => ShowView(false);

    /// <summary>Prepares a picture; the caller opens the view.</summary>
    public void SetMedia(Texture picture)
    {
        Use(null);
        ShowTitleOfScene();
        ShowStill(picture);
    }

    /// <summary>Loads what a scene's object shows. Ends once its video plays or its picture is there, or once the view was closed.</summary>
    /// <param name="place">How many seconds of the video are over by then; none begins it.</param>
    public Task SetMedia(SceneObjectRecord item, Func<double>? place = null) => item.videoPath == "" ? ShowPictureOf(item) : PlayVideoOf(item, place);

    private async Task ShowPictureOf(SceneObjectRecord item)
    {
        Use(null);
        Await();
        ShowTitleOfScene();
        int own = request;
        var picture = await Global.Instance.imageManager.GetFullImageForObject(item);
        if (IsDestroyed || own != request) return;
        if (picture != null) ShowStill(picture);
        else GiveUp();
    }

    private void ShowStill(Texture picture)
    {
        videoComponent.Enabled = false;
        ShowPicture(picture);
        ShowPlayback(false);
    }

    private async Task PlayVideoOf(SceneObjectRecord item, Func<double>? place)
    {
        Begin(item, isOnEveryScreen: true);
        ShowTitleOfScene();
        var handler = syncedVideoPlayerHandler;
        var loaded = await UploadDownloadManager.LoadAsset<VideoClip>(item.videoPath);

        // What is on the device is here at once; whoever asked for it may open the view only now.
        await Task.Yield();
        if (IsDestroyed || handler != syncedVideoPlayerHandler) return;
        if (loaded.Result is not { } video)
        {
            GiveUp();
            return;
        }
        Open(video.videoClip?.Path ?? video.videoPath);
        if (Node.ActiveInTree) PauseOthers();
        while (!IsDestroyed && Node.ActiveInTree && handler == syncedVideoPlayerHandler && !handler!.IsPlaying())
        {
            handler.PlayHere();
            await Clock.Delay(StartCheckSeconds);
        }
        if (place is not null && handler == syncedVideoPlayerHandler) videoComponent.Time = place();
    }

    /// <summary>Closes the view with a word of regret.</summary>
    public void GiveUp()
    {
        // What can't be played isn't tried again.
        Use(null);
        Timers.After(CloseDelay, () => ShowView(false));
        Global.Instance.infoOverlay.ShowTerm("Toast.MediaMissing", Icon.Warning, timeout: ToastSeconds);
    }

    /// <summary>Mirrors a video that already plays in the scene.</summary>
    public void SetMedia(SyncedVideoPlayerHandler? handler)
    {
        if (handler == null) return;
        videoComponent.Enabled = true;
        Use(handler);
        ShowPictureOf(handler);
        ShowTitleOfScene();
        ShowPlayback(true);
        FollowHandler();
    }

    /// <summary>Plays a clip of the program, and closes the view at its end.</summary>
    public void PlayVideoClip(VideoClip clip) => PlayVideoClip(clip.Path, clip.Name, staysOpen: AlwaysGoesOn);

    /// <summary>Plays a file or an address, and closes the view at its end.</summary>
    public void PlayVideoClip(string path) => PlayVideoClip(path, title: "", staysOpen: false);

    public void PlayPauseButton()
    {
        if (syncedVideoPlayerHandler is not { } handler) return;
        if (handler.IsPlaying()) handler.Pause();
        else
        {
            PauseOthers();
            handler.Play();
        }
        ShowControls(true);
    }

    /// <summary>The slider was taken hold of, or let go.</summary>
    public void IsDraggingSlider(bool state)
    {
        if (syncedVideoPlayerHandler is not { } handler || state == isSeeking) return;
        if (!state)
        {
            SeekTo(progressSlider.Value, handler).Forget();
            return;
        }
        isSeeking = true;
        wasVideoPlaying = handler.IsPlaying();
        handler.Pause();
    }

    /// <summary>The slider stays where it was let go until the video is there, too. One that has ended opens anew first.</summary>
    private async Task SeekTo(float time, SyncedVideoPlayerHandler handler)
    {
        handler.Seek(time);
        for (double begun = Clock.RealTime; !handler.GetVideoPlayer.CanSeek && Clock.RealTime - begun < SeekPatience;) await Clock.Delay(0, real: true, Alive);
        await Clock.Delay(0, real: true, Alive);
        if (handler != syncedVideoPlayerHandler || progressSlider.IsPressed) return;
        isSeeking = false;
        if (wasVideoPlaying)
        {
            handler.Play();
            return;
        }
        handler.Pause();
        // One that opened anew told that it plays, and stands again by now.
        FollowHandler();
    }

    /// <summary>Fades the controls; they stay while nothing runs.</summary>
    public void ShowControls(bool show)
    {
        if (_uiVisibilityOverriden) return;
        var player = syncedVideoPlayerHandler?.GetVideoPlayer;
        if (!HasMediaControls || player is not { IsPlaying: true })
        {
            fade?.Kill();
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(canvasGroup, HasMediaControls, fade: false);
            return;
        }
        if (show) lastTime = Clock.RealTime;
        if (show ? canvasGroup.Alpha >= 0.9f : canvasGroup.Alpha <= 0.1f) return;
        fade?.Kill();
        fade = canvasGroup.FadeTo(show ? 1 : 0, FadeSeconds).WhenDone(() => canvasGroup.Interactable = canvasGroup.BlocksInput = show);
    }

    /// <summary>Keeps the playback controls shown or hidden, whatever is played.</summary>
    public void EnableUIActiveOverride(bool active)
    {
        _uiVisibilityOverriden = false;
        ShowPlayback(active);
        _uiVisibilityOverriden = true;
    }

    public void DisableUIActiveOverride()
    {
        _uiVisibilityOverriden = false;
        ShowPlayback(true);
    }

    /// <summary>"01:05 / 03:07".</summary>
    internal static string FormatTime(double time, double length)
    {
        TimeSpan now = TimeSpan.FromSeconds(time), end = TimeSpan.FromSeconds(length);
        return $"{(int)now.TotalMinutes:D2}:{now.Seconds:D2} / {(int)end.TotalMinutes:D2}:{end.Seconds:D2}";
    }

    private void Begin()
    {
        if (!HasMediaControls)
        {
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(canvasGroup, false, fade: false);
            OnIdleScreenWanted.Raise(false);
            // What belongs to a station in AR comes from there, and goes back to it.
            if (Global.Instance.contentManager.currentStation is not { isARStation: true }) Global.Instance.arCalibrationManager.IsAREnabled = false;
            return;
        }
        lastTime = Clock.RealTime;
        hideTimerRun = Timers.Every(1, 1, HideControlsInTime, real: true);
        if (!AlwaysGoesOn && MediaManager.Instance is { } media) media.OnPauseTriggered += PauseForOthers;
        ShowControls(true);
    }

    /// <summary>Whoever listens to the screen finds only what is there.</summary>
    private void FollowReader()
    {
        if (Node.ActiveInTree) ShowControls(true);
    }

    private void HideControlsInTime()
    {
        if (ScreenReader.IsActive || Clock.RealTime - lastTime <= SecondsWithControls) return;
        lastTime = Clock.RealTime;
        ShowControls(false);
    }

    /// <summary>The view's own player, with a black surface until its first picture.</summary>
    private void Begin(SceneObjectRecord item, bool isOnEveryScreen = false)
    {
        videoComponent.Enabled = true;
        Await();
        Use(new SyncedVideoPlayerHandler(videoComponent, item) { NeedsNoPlace = isOnEveryScreen });
        ShowPlayback(true);
    }

    private void Open(string? source)
    {
        if (source == null) return;
        videoComponent.SoundSource = Global.Instance.mainAudioSource;
        videoComponent.Sound = videoComponent.SoundSource == null ? VideoSound.None : VideoSound.Source;
        videoComponent.Url = source;
        videoComponent.TellsFrames = true;
        videoComponent.Prepare();
    }

    private void PlayVideoClip(string source, string title, bool staysOpen)
    {
        if (!isVisible) Show();
        Begin(new SceneObjectRecord { objectID = Guid.NewGuid().ToString(), videoPath = source, titleTerm = title });
        mediaTitleText.SetTerm(title);
        Open(source);
        PlayPauseButton();
        if (staysOpen) return;
        OnPlaybackEnded += Close;
        OnViewWillBecomeInvisible += Forget;

        void Close() => Hide();

        void Forget()
        {
            OnPlaybackEnded -= Close;
            OnViewWillBecomeInvisible -= Forget;
        }
    }

    private void ShowFirstFrame(VideoPlayer player, long frame)
    {
        player.TellsFrames = false;
        if (syncedVideoPlayerHandler is { } handler) ShowPictureOf(handler);
    }

    /// <summary>Listens to the current handler only, and only while the view is open.</summary>
    private void Use(SyncedVideoPlayerHandler? handler)
    {
        if (isListening) syncedVideoPlayerHandler!.OnPlayStateChanged -= FollowState;
        if (syncedVideoPlayerHandler is { } old && old != handler && old.GetVideoPlayer == videoComponent) old.Dispose();
        syncedVideoPlayerHandler = handler;
        isListening = handler != null;
        isSeeking = false;
        request++;
        if (handler != null) handler.OnPlayStateChanged += FollowState;
        HearFromScreen(handler?.GetVideoPlayer.SoundSource);
    }

    /// <summary>Whatever fills the screen is heard from there. What was there before is back in its place.</summary>
    private void HearFromScreen(AudioSource? source)
    {
        if (sound is (var last, var spatial)) last.Spatial = spatial;
        sound = source is null ? null : (source, source.Spatial);
        source?.Spatial = 0;
    }

    private void FollowHandler()
    {
        if (syncedVideoPlayerHandler?.GetVideoPlayer is not { } player) return;
        ShowState(player.IsPlaying ? PlayState.Playing : player.IsPaused ? PlayState.Paused : PlayState.Stopped);
    }

    private void FollowState(PlayState state)
    {
        ShowState(state);
        if (!Node.ActiveInTree) return;
        if (state == PlayState.Stopped) OnPlaybackEnded.Raise();
        if (state is PlayState.Stopped or PlayState.Paused && !IsLeaving) ShowControls(true);
    }

    private void ShowState(PlayState state)
    {
        if (!Node.ActiveInTree || state == PlayState.Validating || syncedVideoPlayerHandler is not { } handler) return;
        ShowPlayFace(isPlaying: state == PlayState.Playing);
        if (state == PlayState.Playing) ShowPictureOf(handler);
        else ShowProgress(handler.GetVideoPlayer);
        if (state == PlayState.Stopped) ShowThumbnail(handler).Forget();
    }

    private async Task ShowThumbnail(SyncedVideoPlayerHandler handler)
    {
        var record = handler.GetObjectRecord();
        if (record.videoPath == "") return;
        var picture = await Global.Instance.imageManager.GetThumbnailForVideo(record.videoPath, square: false, isAlphaPacked: record.isAlphaPackedVideo);
        if (picture.Exists && handler == syncedVideoPlayerHandler && !handler.IsPlaying()) ShowPicture(picture.texture!);
    }

    /// <summary>The audio guide makes way, as for a film in the scene. One that is mirrored from there hears of it, too, so it is asked before it begins.</summary>
    private void PauseOthers() => MediaManager.Instance?.OnPauseTriggered.Raise(Id);

    /// <summary>The video itself moves when the finger lets go: a new place takes it a moment.</summary>
    private void FollowFinger(float time)
    {
        if (!progressSlider.IsPressed) return;
        IsDraggingSlider(true);
        ShowTime(time, progressSlider.Maximum);
    }

    private void PauseForOthers(int playing)
    {
        Logger.LogToConsole($"Global pause received by {Id}");
        if (playing != Id) syncedVideoPlayerHandler?.Pause();
    }

    private void CloseWithScene(AppStatus.ARState before, AppStatus.ARState now)
    {
        if (before == AppStatus.ARState.sceneVisible) Hide();
    }
}
