namespace Lumavo.Vedir;

/// <summary>The clear view in which visitors take pictures and films of what they see, and the page that shows what came of it.</summary>
public sealed partial class VedirViewController : AbstractViewController, IUiComponent
{
    public enum VedirMode { Photo = 0, Video = 1, Loop = 2 }

    private readonly MediaCapture _mediaCapture = new();
    private readonly List<Canvas> _disabledCanvases = [];
    private VedirMode _vedirMode;
    private bool hadPlanes, hadPoints;

    /// <summary>From the first moment of its coming to the first of its going.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>A press has reached the camera; whoever shows controls in the place hides them.</summary>
    public event Action? OnCaptureStarted;

    /// <summary>The capture is over, whatever came of it.</summary>
    public event Action? OnCaptureFinished;

    private static Global Global => Global.Instance;

    private static ProjectConfiguration Settings => Global.settings;

    private static Camera? Camera => Global.arSetupManager.OrNull()?.arCamera.OrNull();

    /// <summary>From its button in the camera view.</summary>
    public void Open()
    {
        Global.firebaseHandler.VedirModeButtonAnalytics();
        Show();
    }

    public override void GoBack() => OnBackButton();

    /// <summary>From the gallery page to the camera, from there to the scene.</summary>
    public void OnBackButton()
    {
        if (galleryGroup.isVisible) ShowCamera();
        else Hide();
    }

    /// <summary>What the next press takes. A running film is given up.</summary>
    public void SetMode(int mode)
    {
        if (_mediaCapture.isRecordingVideo) EndFilm(keeps: false);
        _vedirMode = (VedirMode)mode;
    }

    protected override void Setup()
    {
        base.Setup();
        ClosesOnBack = true;
        OnViewWillBecomeVisible += ClearTheView;
        OnViewWillBecomeInvisible += EndAll;
        OnViewDidBecomeInvisible += BeginAnew;
        galleryGroup.Disable();
        galleryGroup.videoPlayer.FrameReady += galleryGroup.TakeFirstFrame;
        galleryGroup.videoPlayer.Failed += (player, _) => FindFilmAgain(player).Forget();
        galleryGroup.AspectRatioChanged += Arrange;
        Permissions.Changed += KeepWhatWaited;
    }

    protected override void OnStarted()
    {
        Global.arCalibrationManager.OnARChanged += CloseWithoutCamera;
        App.LowMemory += EndFilmForWantOfMemory;
        LoadParts().Forget();
        KeepWhatWaited(DevicePermission.AlbumWrite);
    }

    protected override void OnDestroyed()
    {
        App.LowMemory -= EndFilmForWantOfMemory;
        Permissions.Changed -= KeepWhatWaited;
        // What is still being taken lies ready for the next start.
        _mediaCapture.StopVideoRecording(atAnyTime: true)?.Forget();
    }

    private void CloseWithoutCamera()
    {
        if (!Global.arCalibrationManager.IsAREnabled) Hide();
    }

    private void ClearTheView()
    {
        IsOpen = true;
        foreach (var canvas in Global.allSceneCanvases)
        {
            if (!canvas.Exists() || !canvas.IsActiveAndEnabled) continue;
            if (canvas.Node.Layer != Layers.ByName(Canvases.CameraLayer) && canvas.Node.Layer != Layers.ByName("POI")) continue;
            canvas.Enabled = false;
            _disabledCanvases.Add(canvas);
        }
        Global.infoOverlay.RemoveAllToasts();
        (hadPlanes, hadPoints) = (ArPlanes.Current?.Template is not null, ArPoints.Current is { Enabled: true });
        Global.guideModeController.ShowPlanes(false);
        Global.guideModeController.HidePointClouds();
        Arrange();
        ShowCamera();
    }

    /// <summary>What was taken is kept; what still waits is over.</summary>
    private void EndAll()
    {
        IsOpen = false;
        StopWaiting();
        if (_mediaCapture.isRecordingVideo) EndFilm(keeps: true, shows: false);
        LetGo();
        foreach (var look in looks) look.DisableFilter();
        foreach (var canvas in _disabledCanvases)
            if (canvas.Exists()) canvas.Enabled = true;
        _disabledCanvases.Clear();
        if (hadPlanes) Global.guideModeController.ShowPlanes(true);
        if (hadPoints) Global.guideModeController.ShowPointClouds();
    }
}
