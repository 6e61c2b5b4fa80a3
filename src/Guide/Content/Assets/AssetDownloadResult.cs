namespace Lumavo.Network;

/// <summary>One loaded asset. Its user gives it back when done with it.</summary>
public sealed class AssetDownloadResult
{
    private Action? giveBack;

    public Sprite? sprite;
    public VideoClip? videoClip;

    /// <summary>A file on this device, as a path or as a file address.</summary>
    public string? videoPath;

    public AudioClip? audioClip;
    public Texture? texture;

    /// <summary>Every node made from it belongs to whoever made it.</summary>
    public Template? sceneNode;

    public bool isFromContentPackage;
    public bool isFromWebCMS;
    public string address = "";

    /// <summary>The right half of the video holds its transparency.</summary>
    public bool isTransparentVideo;

    public bool isGltfModel;

    /// <summary>The picture, whichever way it came.</summary>
    public Texture? Picture => texture ?? sprite?.Texture;

    /// <summary>Returns the asset to where it came from. Others who loaded the same one keep it.</summary>
    public void GiveBack()
    {
        var action = giveBack;
        giveBack = null;
        action?.Invoke();
    }

    /// <summary>For the source: what giving back means.</summary>
    internal AssetDownloadResult GivenBackBy(Action action)
    {
        giveBack = action;
        return this;
    }

    /// <summary>The same asset for a further user, who gives it back for themselves.</summary>
    internal AssetDownloadResult Share(Action action) => ((AssetDownloadResult)MemberwiseClone()).GivenBackBy(action);
}
