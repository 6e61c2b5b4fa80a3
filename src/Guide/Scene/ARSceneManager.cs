namespace Lumavo.AR;

/// <summary>Outcome of loading one object or a whole scene.</summary>
public enum DownloadStatus { Success = 0, PartialSuccess = 1, Failure = 2 }

/// <summary>Places the current scene's objects under the objects origin, shows, hides and removes them.</summary>
public sealed partial class ARSceneManager : Component
{
    public const string SceneTag = "zozezizovuDcenePrefab", ObjectTag = "sceneObjectPrefab", NavigationTargetTag = "navigationTargetObject";
    public const string NavigationTargetName = "NavigationTargetObject", SceneOriginName = "SceneOrigin";

    public const string SceneLayer = "ZozeZizovud";

    /// <summary>The current scene is being placed; the other flag says that it has been, at least in part.</summary>
    public bool areARscenesInitializing, areARscenesInitialized;

    /// <summary>The current scene was last asked to show itself, not to hide.</summary>
    public bool isCurrentSceneVisible;

    /// <summary>The current scene's node, or none.</summary>
    public Node? currentARSceneGO;

    /// <summary>What an author holds in the hand.</summary>
    public Node? currentlyPickedupGO;

    /// <summary>An author is putting the whole scene down, so the tools for single objects rest.</summary>
    public bool isOnFreePlacementMode;

    /// <summary>Ids of stations whose content has arrived whole.</summary>
    public readonly HashSet<string> downloadedContentPerStation = [];

    /// <summary>Placing the current scene has ended, at least in part with success.</summary>
    public event Action? OnARScenesInitialized;

    /// <summary>The visitor has put the scene down where it shall stand.</summary>
    public event Action? OnSceneContentPlaced;

    /// <summary>The current scene's node was looked up anew.</summary>
    public event Action? OnUpdateCurrentARSceneGO;

    /// <summary>Makes what stands in a scene.</summary>
    public SceneBuilder Builder { get; }

    public ARSceneManager() => Builder = new(this);

    private static Global Global => Global.Instance;

    private static SceneRecord? CurrentScene => Global.contentManager.currentScene;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    protected override void OnStarted()
    {
        Calibration.OnARChanged += Reset;
        Global.databaseManager.OnSceneRemoved += DeleteOrphans;
    }

    protected override void OnDestroyed()
    {
        Global.Instance.arCalibrationManager.OnARChanged -= Reset;
        Global.Instance.databaseManager.OnSceneRemoved -= DeleteOrphans;
        placing?.Cancel();
    }
}
