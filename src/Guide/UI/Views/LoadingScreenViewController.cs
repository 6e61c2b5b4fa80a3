namespace Lumavo.UI;

/// <summary>Covers the screen while a station's content arrives, and says how far it is. All sound rests meanwhile.</summary>
public sealed partial class LoadingScreenViewController : AbstractViewController
{
    private const float minProgress = 0.1f;

    private bool downloading;
    private Timer? _showAfterTimeoutHandle;

    public readonly Wired onLoadingStart = new(), onLoadingComplete = new();

    private static bool MayShow =>
        Global.Instance.arCalibrationManager.IsAREnabled || !Global.Instance.settings.HasWayBack;

    /// <summary>Announces a load; the view comes only if it takes longer than this, in real time.</summary>
    public void ShowAfterTimeout(float timeout)
    {
        if (!isVisible && _showAfterTimeoutHandle is null)
        {
            _showAfterTimeoutHandle = Timers.After(timeout, () =>
            {
                if (MayShow) Show();
            }, real: true);
            downloading = true;
            progressBar.Fill = minProgress;
            share.Text = "";
            Engine.Audio.MasterVolume = 0;
        }
        loadingText.Node.Active = true;
        onLoadingStart.Raise();
    }

    public void SetProgress(float progress)
    {
        progressBar.Fill = minProgress + (1 - minProgress) * progress;
        Say(progress);
        loadingText.Node.Active = true;
    }

    /// <summary>Ends the load, whether or not the view was shown yet. Every way out of a load has to call it.</summary>
    public void HideOrAbortTimeout()
    {
        _showAfterTimeoutHandle?.Abort();
        _showAfterTimeoutHandle = null;
        if (Global.Instance.settings.loadingScreenForceManualHiding != true)
        {
            loadingText.Node.Active = false;
            Hide();
        }
        Engine.Audio.MasterVolume = 1;
        downloading = false;
        onLoadingComplete.Raise();
    }

    /// <summary>Its own node may rest while a load goes on.</summary>
    protected override void Setup()
    {
        base.Setup();
        OnViewWillBecomeVisible += TellWhatIsComing;
        App.FocusChanged += OnFocusChanged;
        App.Quitting += OnQuitting;
    }

    protected override void OnDestroyed()
    {
        App.FocusChanged -= OnFocusChanged;
        App.Quitting -= OnQuitting;
    }

    private void OnFocusChanged(bool hasFocus)
    {
        if (!hasFocus && downloading) Global.Instance.firebaseHandler.MinimizedWhileDownloadingAnalytics();
    }

    private void OnQuitting()
    {
        if (downloading) Global.Instance.firebaseHandler.ExitedWhileDownloadingAnalytics();
    }
}
