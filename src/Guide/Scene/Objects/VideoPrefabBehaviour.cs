/*
 * Loads a video onto a surface in the scene and decides when it plays, rests or shows a still
 * picture. DownloadContent makes the synced handler, without which Begin does nothing, so the film
 * can start whether the download or the activation ends last. Begin chooses between a still,
 * playing beside the audio guide and playing after other media are told to pause. The flag
 * _waitsForStill links SetFirstFrame, ShowPicture and OnPlayStateChanged: it marks a start that
 * only fetches a picture.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>A video with controls of its own, in the place or filling the screen.</summary>
public sealed partial class VideoPrefabBehaviour(MeshRenderer frontRenderer, VideoPlayer videoPlayer) : VideoSurfaceBehaviour(frontRenderer, videoPlayer)
{
    private const double BeforeAutoplay = 0.5;

    private SyncedVideoPlayerHandler? _syncedVideoPlayerHandler;

    private Timer? _beginRun;

    /// <summary>The next picture shall stand still.</summary>
    private bool _waitsForStill;

    /// <summary>Its moment in the audio guide hasn't come, or is over.</summary>
    private bool IsAway => Surface is { Visible: false };

    protected override Colour Back => ObjectRecord!.showBackside ? Colour.White : Colour.Clear;

    /// <summary>While pictures are taken, nothing lies over the film.</summary>
    private static VedirViewController? CaptureView => Global.isInstantiated ? Global.Instance.vedirViewController : null;

    protected override void OnCreated()
    {
        EditToolbar.onShowToolbar += SetUIVisible;
        EditToolbar.onHideToolbar += SetUIVisible;
        if (CaptureView is { } capture)
        {
            capture.OnViewWillBecomeVisible += SetUIVisible;
            capture.OnViewDidBecomeInvisible += SetUIVisible;
        }
        Fullscreen.Listen();
        if (MediaManager.Instance is { } media) media.OnPauseTriggered += PauseForOthers;
        ScreenReader.StateChanged += ShowUI;
        OnDropped += ShowFromStart;
    }

    /// <summary>
    /// Takes back the handlers given to static and shared events, which would otherwise keep this
    /// object referenced and call it after its end.
    /// </summary>
    protected override void OnDestroyed()
    {
        EditToolbar.onShowToolbar -= SetUIVisible;
        EditToolbar.onHideToolbar -= SetUIVisible;
        if (CaptureView is { } capture)
        {
            capture.OnViewWillBecomeVisible -= SetUIVisible;
            capture.OnViewDidBecomeInvisible -= SetUIVisible;
        }
        ScreenReader.StateChanged -= ShowUI;
        Fullscreen.Dispose();
        if (MediaManager.isInstantiated && MediaManager.Instance is { } media) media.OnPauseTriggered -= PauseForOthers;
    }

    protected override void OnEnabled()
    {
        // The base hooks up ShowPicture, which must be listening before SetFirstFrame plays, or
        // nothing would stop the film at its first picture.
        base.OnEnabled();
        SetUIVisible();
        SetFirstFrame();
    }

    /// <summary>Buttons are for those who stand before the picture.</summary>
    protected override void OnUpdate()
    {
        // Forward points away from the viewer: a camera two units straight before the picture
        // gives -2 and keeps the buttons, one as far behind gives 2 and loses them.
        if (PlaceCamera.Current is { } camera) _controls.Sheet.Enabled = Vector3.Dot(camera.Node.Position - Node.Position, Node.Forward) < 0;
    }

    public override async Task<Results> DownloadContent(Action<float>? onProgress)
    {
        if (await LoadVideo(onProgress) == Results.Failure) return Results.Failure;
        _syncedVideoPlayerHandler = new SyncedVideoPlayerHandler(Player, ObjectRecord!);
        _syncedVideoPlayerHandler.OnPlayStateChanged += OnPlayStateChanged;
        // A scene that was never shown is destroyed without a callback, but its token always ends.
        Alive.Register(_syncedVideoPlayerHandler.Dispose);
        SetUIVisible();
        if (IsActiveAndEnabled) Begin();
        return Results.Success;
    }

    public override void OnAddedToScene()
    {
        SetOpacity(1);
        Player.Play();
    }

    public override void OnSceneActivated()
    {
        ResetUI();
        base.OnSceneActivated();
        _beginRun = Timers.After(BeforeAutoplay, Begin);
    }

    public override void OnSceneDeactivated()
    {
        // Leaving within the half second drops the pending start, which could otherwise follow the
        // pause.
        _beginRun?.Abort();
        Player.Pause();
        RestUI();
    }

    public override void OnKeyframeEnter(float currentTime)
    {
        // Read first, since the base call may show the surface; a film already in sight isn't
        // begun anew.
        bool wasAway = IsAway;
        base.OnKeyframeEnter(currentTime);
        // They went with it when its last moment was over.
        ShowUI();
        if (wasAway) Begin();
    }

    public override void OnKeyframeExit(float currentTime)
    {
        FadeUI(0);
        base.OnKeyframeExit(currentTime);
    }

    public void OnVideoRePlayButton()
    {
        if (_syncedVideoPlayerHandler is not { IsValidating: false } video || !HasMediaControls) return;
        if (video.IsPlaying()) PauseSyncedVideo();
        else PlaySyncedVideo();
    }

    public void SkipSeconds(float seconds) => _syncedVideoPlayerHandler?.Seek((float)Player.Time + seconds);

    protected override void ShowPicture(VideoPlayer player, long frame)
    {
        base.ShowPicture(player, frame);
        // Only a start made for the still is paused. The flag falls before the pause, so
        // OnPlayStateChanged no longer ignores what follows.
        if (!_waitsForStill) return;
        _waitsForStill = false;
        player.Pause();
    }

    /// <summary>A film that waits for its moment is neither heard nor steered.</summary>
    protected override void ShowSurface(bool show)
    {
        base.ShowSurface(show);
        // Full screen uses the same handler, so hiding the surface must not pause the film there;
        // ResumeARVideo does it afterwards.
        if (!show && !Fullscreen.IsOpen) PauseSyncedVideo();
        SetUIVisible();
    }

    private void Begin()
    {
        if (!IsActiveAndEnabled || _syncedVideoPlayerHandler == null) return;
        // A film that is away gets only its still; OnKeyframeEnter calls Begin again when its
        // moment comes.
        if (!ObjectRecord!.autoPlay || IsAway) SetFirstFrame();
        // At its moment it belongs to what the audio guide tells, which goes on.
        else if (IsKeyframeActive) PlayBesideOthers();
        else PlaySyncedVideo();
    }

    private void SetFirstFrame()
    {
        // OnEnabled and Begin may both ask for the still: a player that runs or is paused keeps
        // its state.
        if (Player.Url == null || Player.IsPlaying || Player.IsPaused) return;
        _waitsForStill = true;
        Player.Play();
    }

    private void PlaySyncedVideo()
    {
        PlayBesideOthers();
        // The Id goes along so that PauseForOthers spares the film that sent it.
        MediaManager.Instance?.OnPauseTriggered.Raise(Id);
    }

    private void PlayBesideOthers()
    {
        // Cleared before playing, or the next picture would pause a film that is meant to run.
        _waitsForStill = false;
        _syncedVideoPlayerHandler?.Play();
    }

    private void PauseSyncedVideo() => _syncedVideoPlayerHandler?.Pause();

    private void PauseForOthers(int playing)
    {
        if (playing != Id) PauseSyncedVideo();
    }

    private void ShowFromStart()
    {
        ShowUI();
        Player.Time = 0;
        Player.Pause();
    }
}
