namespace Lumavo.General;

public sealed partial class Global
{
    private const double LowMemoryPause = 60;

    private double _lastLowMemoryEventTime;

    /// <summary>Canvases that lie over everything, without those of placed content.</summary>
    public List<Canvas> allSceneCanvases = [];

    protected override void OnCreated()
    {
        BecomeInstance();
        Clock.TargetRate = settings.targetFPS;
        allSceneCanvases = [.. Scenes.FindAll<Canvas>(includeInactive: true).Where(canvas => canvas.Kind == CanvasKind.Overlay)];
    }

    /// <summary>Takes the place of the base's: a new main scene brings a new <see cref="Global"/>.</summary>
    protected override void OnStarted()
    {
        _ = SceneLoadingHelpers.Instance;
        Messages.Get<LocationOnboardingFinishedMsg>().AddListener(ShowMap);
        LoadSounds().Forget();
    }

    protected override void OnDestroyed() => Messages.Get<LocationOnboardingFinishedMsg>().RemoveListener(ShowMap);

    /// <summary>Warnings come in bursts, and often while the program still starts.</summary>
    protected override void OnLowMemory()
    {
        if (Clock.RealTime - _lastLowMemoryEventTime < LowMemoryPause) return;
        _lastLowMemoryEventTime = Clock.RealTime;
        if (arCalibrationManager.IsAREnabled)
            foreach (var station in databaseManager.stations) station.FreeCachedThumbnails();
        Resources.FreeUnused().Forget();
        CollectGarbage();
    }

    private static void ShowMap() => AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;

    /// <summary>In the background, so that no frame waits for it.</summary>
    private static void CollectGarbage() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Optimized, blocking: false);
}
