namespace Lumavo.AR;

/// <summary>Base of everything that is placed in a scene.</summary>
public abstract class AbstractSceneObjectBehaviour : Component
{
    public enum Results { Success = 0, Failure = 1 }

    private const double SecondsBetweenAttempts = 10;

    private bool _cancelDownloadAttempt;

    /// <summary>An author took the object up, or put it down.</summary>
    public Action? OnPickedUp, OnDropped;

    /// <summary>The database's own record, so that edits are seen at once.</summary>
    public SceneObjectRecord? ObjectRecord { get; private set; }

    public SceneObjectRecord? GetSceneObjectRecord() => ObjectRecord;

    /// <summary>What it shows has arrived.</summary>
    public bool HasContent { get; private set; }

    /// <summary>Answers how the first attempt went. What failed is tried again until it succeeds or AR is switched.</summary>
    public async Task<Results> Initialize(SceneObjectRecord record, Action<float>? onProgress = null)
    {
        ObjectRecord = record;
        Alive.Register(() => Tweens.Kill(Node));
        var result = await Download(onProgress);
        if (result == Results.Failure && !IsDestroyed) TryDownloadContent(onProgress).Forget();
        return result;
    }

    /// <summary>Loads what the object shows, and shows it.</summary>
    public abstract Task<Results> DownloadContent(Action<float>? onProgress);

    /// <summary>An author has just made it and put it into the scene.</summary>
    public virtual void OnAddedToScene() { }

    public virtual void OnSceneActivated() { }

    public virtual void OnSceneDeactivated() { }

    private async Task<Results> Download(Action<float>? onProgress)
    {
        var result = await DownloadContent(onProgress);
        HasContent = result == Results.Success;
        return result;
    }

    private async Task TryDownloadContent(Action<float>? onProgress)
    {
        var calibration = Global.Instance.arCalibrationManager;
        if (calibration != null) calibration.OnARChanged += CancelDownloadAttempt;
        try
        {
            do await Clock.Delay(SecondsBetweenAttempts, token: Alive);
            while (await Download(onProgress) == Results.Failure && !_cancelDownloadAttempt && !IsDestroyed);
        }
        finally
        {
            if (calibration != null) calibration.OnARChanged -= CancelDownloadAttempt;
        }
    }

    private void CancelDownloadAttempt() => _cancelDownloadAttempt = true;
}
