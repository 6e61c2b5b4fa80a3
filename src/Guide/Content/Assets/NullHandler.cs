/*
 * Answers each request at once without a source behind it, and logs a hint for all but the
 * question about features. UploadDownloadManager leaves this handler out when it asks its sources,
 * so the hint appears only for callers who use it directly.
 */
namespace Lumavo.Network;

/// <summary>Stands where no source of assets is configured.</summary>
public sealed class NullHandler : IUploadDownloadHandler
{
    private const string Hint = "No upload/download handler set. Please set in the Project Settings.";

    /// <summary>
    /// The default has all four features set to false.
    /// </summary>
    public IUploadDownloadHandler.SupportedFeatures GetSupportedFeatures() => default;

    public Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress)
    {
        Logger.LogToConsole(Hint);
        return Task.FromResult(Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, Hint));
    }

    public Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress)
    {
        Logger.LogToConsole(Hint);
        return Task.FromResult(Outcome.Failure(UploadDownloadHandlerStatus.GenericError, Hint));
    }

    public Task<Outcome<AssetListDownloadResult>> ListAllAssets()
    {
        Logger.LogToConsole(Hint);
        // An empty catalogue counts as a success, unlike a download or an upload, which fail here.
        return Task.FromResult<Outcome<AssetListDownloadResult>>(new AssetListDownloadResult());
    }

    public Task ReloadFileList()
    {
        Logger.LogToConsole(Hint);
        return Task.CompletedTask;
    }
}
