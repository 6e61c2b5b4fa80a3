namespace Lumavo.Network;

/// <summary>Files that come from the server and go there.</summary>
public sealed partial class WebUploadDownloadHandler
{
    /// <summary>Ready-made objects in use; whoever switches AR off closes them all.</summary>
    public BundleShelf Bundles => downloads.Bundles;

    /// <summary>Asked for a sprite, it answers with a texture.</summary>
    public Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress) =>
        CanBeAsked(path) ? downloads.Load<T>(path, onProgress) : Task.FromResult(NoAddress());

    /// <summary>A picture of at most 512 by 512 pixels that the server makes of an image.</summary>
    public Task<Outcome<AssetDownloadResult>> DownloadThumbnail(string address, Action<float>? onProgress = null) =>
        CanBeAsked(address) ? downloads.LoadThumbnail(address, onProgress) : Task.FromResult(NoAddress());

    public Task<bool> IsOnDevice(string address) => CanBeAsked(address) ? downloads.IsOnDevice(address) : Task.FromResult(false);

    /// <summary>The server has said that it has no such asset: nobody need look for it any more.</summary>
    internal bool IsGone(string address) => client.IsGone(address);

    /// <summary>Stores a file in the folder of whoever is logged in: in the named sub-folder, or in that for its kind.</summary>
    public Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress) =>
        uploads.Upload(pathOnDisk, toSubDirectory, onProgress);

    /// <summary>
    /// Deletes a file of the catalogue with the small pictures that were made of it, there and on this device. The catalogue
    /// itself changes with the next reload.
    /// </summary>
    public async Task<Outcome> DeleteAsset(string address, Action<float>? onProgress = null)
    {
        var entry = FindAssetListEntryForUuid(address);
        if (entry.address == "" || entry.extension == "bundle") return Outcome.Failure(UploadDownloadHandlerStatus.GenericError, "Cannot find asset to delete !");
        var info = await client.GetInfo(address, AssetInfoType.Asset);
        if (!info.IsSuccess) return Outcome.Failure(UploadDownloadHandlerStatus.GenericError, $"Unable to delete asset {UploadDownloadHandlerStatus.NotFound}");

        Logger.LogToConsole($"Deleting {address}");
        var answer = await client.Delete(address);
        onProgress?.Invoke(1);
        Logger.LogToConsole(answer.IsSuccess ? "File deleted successfully" : $"Error deleting file: {answer.Error}, {answer.Text}");
        if (!answer.IsSuccess) return Outcome.Failure(UploadDownloadHandlerStatus.GenericError, answer.Error ?? "The server refused");
        foreach (var picture in StoredThumbnails.AllOf(this, entry)) await client.Delete(picture.address);
        if (CanBeAsked(address) && JsonAnswer.ReadData<CMSFileObject>(info.Text) is { } file) await CmsDownloads.Forget(file with { id = address });
        return Outcome.Success;
    }

    /// <summary>The address also becomes the name of files on this device.</summary>
    private static bool CanBeAsked(string address) => IsAddressValid(address) && Files.IsPlainName(address);

    private static Outcome<AssetDownloadResult> NoAddress() =>
        Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.ParameterError, "Parameter is not a uuid");
}
