using System.Numerics;

namespace Lumavo.AR;

// What stands where.
public sealed partial class ARSceneManager
{
    /// <summary>The current scene's node, looked up again when another scene has become current.</summary>
    public Node? FindCurrentSceneGO()
    {
        if (currentARSceneGO.Exists() && (CurrentScene is not { } scene || currentARSceneGO.Name == scene.sceneID)) return currentARSceneGO;
        currentARSceneGO = CurrentScene is { } current ? Global.objectsOrigin.FindNode(current.sceneID) : null;
        OnUpdateCurrentARSceneGO.Raise();
        return currentARSceneGO;
    }

    /// <summary>The object that arrived last.</summary>
    public Node? FindFirstObjectInScene() => currentARSceneGO.OrNull()?.Children.LastOrDefault();

    /// <summary>Answers as soon as the current scene has an object.</summary>
    public async Task<Node> FindFirstObjectInSceneAsync(CancellationToken token = default)
    {
        while (currentARSceneGO.OrNull()?.Name != CurrentScene?.sceneID || FindFirstObjectInScene() is null)
        {
            token.ThrowIfCancellationRequested();
            await Task.Yield();
        }
        return FindFirstObjectInScene()!;
    }

    public Node? FindClosestSceneObject(Node location) => currentARSceneGO.OrNull()?.Children
        .Where(child => child.Tag == ObjectTag && child.Name != SceneOriginName)
        .MinBy(child => Vector3.DistanceSquared(child.Position, location.Position));

    /// <summary>Where the way to the scene ends; on request only if it was moved from the scene's origin.</summary>
    public Node? GetNavigationTarget(bool onlyIfMoved) =>
        currentARSceneGO.OrNull()?.FindNode(NavigationTargetName) is { } target && !(onlyIfMoved && target.LocalPosition == Vector3.Zero) ? target : null;

    public bool CurrentSceneNodeIsVisible() => currentARSceneGO is { IsDestroyed: false, Active: true };

    /// <summary>It stands where it belongs, or is on its way in.</summary>
    internal bool IsCurrentSceneShown => isCurrentSceneVisible && CurrentSceneNodeIsVisible() && currentARSceneGO!.Name == CurrentScene?.sceneID;
}
