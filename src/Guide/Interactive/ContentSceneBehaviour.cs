namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>A piece that hears when its scene is shown and hidden. It has nothing to load, so nobody waits for it.</summary>
public abstract class ContentSceneBehaviour : AbstractSceneObjectBehaviour
{
    public override Task<Results> DownloadContent(Action<float>? onProgress)
    {
        onProgress?.Invoke(1);
        return Task.FromResult(Results.Success);
    }
}
