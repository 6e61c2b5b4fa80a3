namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

// The buttons before the film, and the film over the whole screen.
public partial class ContentLocalization
{
    private const double SecondsWithControls = 3;
    private const float ControlsFadeSeconds = 0.5f;

    private CanvasGroup? _uiCanvasGroup;
    private SharedFullscreen? fullscreen;
    private Tween? controlsFade;
    private Timer? hiding;

    /// <summary>While pictures are taken, nothing lies over the film.</summary>
    private static VedirViewController? CaptureView => Global.isInstantiated ? Global.Instance.vedirViewController : null;

    private SharedFullscreen Fullscreen => fullscreen ??= new(this, EnterFullscreenMode, LeaveFullscreen);

    [Operation]
    public void EnterFullscreenMode()
    {
        if (Global.Instance.arSceneManager.areARscenesInitializing || Global.Instance.loadingScreen.isVisible) return;
        if (!Fullscreen.Open(_syncedVideoPlayerHandler, playOnAwake)) return;
        EnterFullScreen.Raise(true);
        if (playOnAwake) PlaySynced();
    }

    /// <summary>The film alone, without anybody hearing of it.</summary>
    [Operation]
    public void PlayVideoInFullscreen()
    {
        if (videoPlayer?.Clip is { } film) Global.Instance.fullscreenMediaViewController.PlayVideoClip(film);
    }

    [Operation]
    public void ShowUI()
    {
        if (CaptureView is { IsOpen: true } || !UserManager.CurrentPersona.Can(Access.MediaControls))
        {
            ForceHideUI();
            return;
        }
        FadeControls(1);
        hiding?.Abort();
        hiding = Timers.After(SecondsWithControls, HideUI);
    }

    /// <summary>A film at rest keeps its controls, and so does one before somebody who listens to the screen.</summary>
    [Operation]
    public void HideUI()
    {
        if (!IsDestroyed && videoPlayer.OrNull() is { IsPlaying: true } && !ScreenReader.IsActive) ForceHideUI();
    }

    [Operation]
    public void ForceHideUI() => FadeControls(0);

    private void LeaveFullscreen()
    {
        ExitFullScreen.Raise(false);
        if (onlyFullscreen) PauseVideo();
        if (!videoPlayer.Exists()) return;
        PutOnPlane(videoPlayer.Texture);
        // On its way to the whole screen, a film may have run for a moment.
        MarkPlaying(videoPlayer.IsPlaying);
    }

    private void MarkPlaying(bool isPlaying)
    {
        if (playButton.Exists()) playButton.Active = !isPlaying;
        if (pauseButton.Exists()) pauseButton.Active = isPlaying;
    }

    private void FadeControls(float alpha)
    {
        if (!_uiCanvasGroup.Exists()) return;
        _uiCanvasGroup.Interactable = _uiCanvasGroup.BlocksInput = alpha > 0;
        controlsFade?.Kill();
        controlsFade = _uiCanvasGroup.FadeTo(alpha, ControlsFadeSeconds);
    }
}
