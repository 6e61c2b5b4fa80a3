namespace Lumavo.AR;

/// <summary>Places the current scene's objects under the objects origin, shows, hides and removes them.</summary>
public sealed partial class ARSceneManager : Component
{
    public bool areARscenesInitialized, areARscenesInitializing, isCurrentSceneVisible;

    /// <summary>The current scene's node, or none.</summary>
    public Node? currentARSceneGO;

    /// <summary>What an author holds in the hand.</summary>
    public Node? currentlyPickedupGO;

    /// <summary>Ids of stations whose content has arrived whole.</summary>
    public readonly HashSet<string> downloadedContentPerStation = [];

    /// <summary>Placing the current scene has ended, at least in part with success.</summary>
    public event Action? OnARScenesInitialized;

    public event Action? OnSceneContentPlaced;
    public event Action? OnUpdateCurrentARSceneGO;

    public Node? FindCurrentSceneGO()
    {
        OnUpdateCurrentARSceneGO.Raise();
        return currentARSceneGO;
    }

    public void InitializeARContentForCurrentStation(double atLatitude, double atLongitude, bool ignoreMemoryChecks)
    {
        if (!areARscenesInitialized) InitializeContentForCurrentScene();
    }

    public void InitializeContentForCurrentScene()
    {
        areARscenesInitialized = true;
        OnARScenesInitialized.Raise();
    }

    public void DeleteAllScenes() => areARscenesInitialized = false;

    public void ShowARScene(Node sceneNode, bool show) => OnSceneContentPlaced.Raise();

    /// <summary>Once its node, its placement and the calibration are ready.</summary>
    public void ShowCurrentScene(bool show) { }

    public void HideAllScenes() { }

    public void AddAdminColliders(Node node) { }
}
