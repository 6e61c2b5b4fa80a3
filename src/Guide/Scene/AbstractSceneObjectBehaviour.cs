/*
 * Kinds of scene objects supply their own loading and their own response to being seen or put to
 * rest; ARSceneManager raises OnSceneActivated and OnSceneDeactivated on those it finds under the
 * scene's node.
 */
namespace Lumavo.AR;

/// <summary>Base of everything that is placed in a scene.</summary>
public abstract partial class AbstractSceneObjectBehaviour : Component
{
    public enum Results { Success = 0, Failure = 1 }

    public SceneObjectRecord? ObjectRecord { get; protected set; }

    public SceneObjectRecord? GetSceneObjectRecord() => ObjectRecord;

    public abstract void DownloadContent(Action<Results>? onComplete, Action<float>? onProgress);
    public abstract void OnAddedToScene();
    public abstract void OnSceneActivated();
    public abstract void OnSceneDeactivated();
}
