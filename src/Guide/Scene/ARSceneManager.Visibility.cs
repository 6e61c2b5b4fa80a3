using System.Numerics;

namespace Lumavo.AR;

// Whether the visitor looks at the scene, and which of its pictures lies before which.
public sealed partial class ARSceneManager
{
    private const int FirstTransparentQueue = 3000;

    private readonly List<AbstractSceneObjectBehaviour> _transparentObjects = [];
    private Renderer? sceneRenderer;

    /// <summary>As of the last look.</summary>
    public bool currentSceneVisibleForCamera { get; private set; }

    /// <summary>When the camera first saw the current scene, on the program's clock; -1 until then.</summary>
    public double currentSceneVisibleSince { get; private set; } = -1;

    /// <summary>By which the scene counts as seen: its first looping video, else its first picture.</summary>
    public Renderer? GetCurrentSceneVisibilityTargetRenderer()
    {
        if (sceneRenderer.Exists() || currentARSceneGO.OrNull() is not { } scene) return sceneRenderer.OrNull();
        return sceneRenderer = scene.Find<LoopingVideoBehaviour>()?.visibilityCheckRenderer ?? scene.Find<VistaPrefabBehaviour>()?.Surface;
    }

    /// <summary>Looks whether the camera sees the scene. One without pictures counts as seen at once.</summary>
    public void UpdateCurrentSceneVisibility()
    {
        if (!currentARSceneGO.Exists())
        {
            FindCurrentSceneGO();
            return;
        }
        if (!Global.arSetupManager.Exists()) return;
        bool isMeasured = GetCurrentSceneVisibilityTargetRenderer() != null && PlaceCamera.Current != null;
        if (isMeasured) currentSceneVisibleForCamera = sceneRenderer!.IsVisibleFrom(PlaceCamera.Current!);
        else if (currentSceneVisibleSince <= 0) currentSceneVisibleForCamera = true;
        if (currentSceneVisibleForCamera && currentSceneVisibleSince <= 0) currentSceneVisibleSince = Clock.Time;
    }

    /// <summary>See-through pictures hide each other rightly only in the order of their distance.</summary>
    internal void SortByDistance(AbstractSceneObjectBehaviour picture)
    {
        if (!_transparentObjects.Contains(picture)) _transparentObjects.Add(picture);
    }

    /// <summary>Far ones are drawn first, however large they are.</summary>
    public void SortTransparentObjectsByDistanceToCamera()
    {
        if (_transparentObjects.Count == 0 || PlaceCamera.Current is not { } camera) return;
        _transparentObjects.RemoveAll(item => !item.Exists());
        var eye = camera.Node.Position;
        int queue = FirstTransparentQueue;
        foreach (var item in _transparentObjects.OrderByDescending(item => Vector3.DistanceSquared(item.Node.Position, eye)))
            if (item is TimedSurfaceBehaviour { Surface.Material: { } material }) material.Queue = ++queue;
    }

    private void ForgetVisibility()
    {
        _transparentObjects.Clear();
        sceneRenderer = null;
        (currentSceneVisibleForCamera, currentSceneVisibleSince) = (false, -1);
    }
}
