using Lumavo.AR;

namespace Lumavo.UI;

/// <summary>Marks what the arrow at the screen's edge will point to once it may be found.</summary>
public sealed class ForceIndicatorTarget : AbstractSceneObjectBehaviour
{
    public bool startWithScene = true;

    public override Task<Results> DownloadContent(Action<float>? onProgress)
    {
        onProgress?.Invoke(1);
        return Task.FromResult(Results.Success);
    }
}
