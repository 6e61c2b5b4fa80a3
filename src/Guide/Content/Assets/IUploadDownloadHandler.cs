namespace Lumavo.Network;

/// <summary>
/// A source of assets. Every request is answered once. The kinds that can be asked for are <see cref="Sprite"/>,
/// <see cref="Texture"/>, <see cref="AudioClip"/>, <see cref="VideoClip"/>, <see cref="Template"/>,
/// <see cref="GltfModelType"/> and <see cref="SmallPicture"/>.
/// </summary>
public interface IUploadDownloadHandler
{
    public readonly record struct SupportedFeatures(bool supportsUpload, bool supportsDownload, bool supportsThumbnails, bool supportsDeletion);

    SupportedFeatures GetSupportedFeatures();

    /// <summary>"Not found" and "parameter error" mean that another source is to be asked; any other failure is final.</summary>
    Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress);

    Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress);

    Task<Outcome<AssetListDownloadResult>> ListAllAssets();

    Task ReloadFileList();

    /// <summary>Whether the asset can be loaded without a network.</summary>
    Task<bool> IsOnDevice(string address) => Task.FromResult(false);
}

/// <summary>Asks for a picture that may come reduced, as long as its shorter side keeps <see cref="ShorterSide"/> pixels.</summary>
public sealed class SmallPicture
{
    public const int ShorterSide = 512;

    private SmallPicture() { }
}

/// <summary>Asks for a glTF model.</summary>
public sealed class GltfModelType
{
    private GltfModelType() { }
}
