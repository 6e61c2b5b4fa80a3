/*
 * Loads media from content packages by key and lists what the packages offer. DownloadAsset picks
 * the asset type and the field to fill, and the private Load does the work for each type: it
 * follows the progress, fills the result and ties the release of the operation to GiveBack.
 * Failures other than a cancellation come back as NotFound, which makes UploadDownloadManager ask
 * the next source. InitHandler prepares the packages before it looks for newer catalogues.
 */
namespace Lumavo.Network;

/// <summary>Media that are published apart from the program, in packages on a host. An address is a package key.</summary>
public sealed class ContentPackageDownloadHandler : IUploadDownloadHandler
{
    private const string Label = "objects";
    /// <summary>
    /// ShareOf stretches what lies above this share over the whole bar. Of 1000 bytes, 100 and 250
    /// both give 0, 625 gives (0.625 - 0.25) / 0.75 = 0.5, and 1000 gives 1. A total of 0 is
    /// answered with 0 before it can be divided by.
    /// </summary>
    private const float UncountedShare = 0.25f;

    public async Task InitHandler()
    {
        // An IOException here is only logged, and the catalogues are looked for all the same.
        try { await ContentPackages.Initialise(); }
        catch (IOException error) { Logger.LogToConsole($"The content packages aren't ready: {error.Message}"); }
        await ReloadFileList();
    }

    public IUploadDownloadHandler.SupportedFeatures GetSupportedFeatures() =>
        new(supportsUpload: false, supportsDownload: true, supportsThumbnails: false, supportsDeletion: false);

    public async Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress)
    {
        var result = new AssetDownloadResult { isFromContentPackage = true, address = path };
        // A sprite fills the texture field too, so users who read only that field also find the
        // picture.
        if (typeof(T) == typeof(Sprite)) return await Load<Sprite>(path, onProgress, result, sprite => (result.sprite, result.texture) = (sprite, sprite.Texture));
        // A small picture comes in full size here; the request allows a reduced one but doesn't
        // demand it.
        if (typeof(T) == typeof(Texture) || typeof(T) == typeof(SmallPicture)) return await Load<Texture>(path, onProgress, result, texture => result.texture = texture);
        if (typeof(T) == typeof(AudioClip)) return await Load<AudioClip>(path, onProgress, result, clip => result.audioClip = clip);
        if (typeof(T) == typeof(VideoClip)) return await Load<VideoClip>(path, onProgress, result, clip => result.videoClip = clip);
        if (typeof(T) == typeof(Template)) return await Load<Template>(path, onProgress, result, template => result.sceneNode = template);
        // Requests for GltfModelType end here. NotFound, unlike GenericError, lets the manager go
        // on to another source.
        return Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, $"Content packages hold no {typeof(T).Name}");
    }

    public Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress)
    {
        const string reason = "Content packages can't be changed from here";
        Logger.LogToConsole(reason);
        return Task.FromResult(Outcome.Failure(UploadDownloadHandlerStatus.GenericError, reason));
    }

    public async Task<Outcome<AssetListDownloadResult>> ListAllAssets()
    {
        try
        {
            var locations = await ContentPackages.Locations(Label);
            // Entries are compared by value, so a location that is reported twice with the same
            // key and address is listed once.
            return new AssetListDownloadResult { assets = [.. locations.Select(ToEntry).Distinct()] };
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            TellIfDiskIsFull(error);
            return new(UploadDownloadHandlerStatus.NotFound, null, error);
        }
    }

    public async Task ReloadFileList()
    {
        Logger.LogToConsole("Looking for catalog updates");
        int updated = 0;
        try { updated = (await ContentPackages.UpdateCatalogues()).Count; }
        catch (IOException error) { Logger.LogToConsole($"The catalogs stay as they are: {error.Message}"); }
        Logger.LogToUI(Logger.LogType.Logic, updated > 0 ? $"updating {updated} catalog(s)" : "no catalogs to update");
    }

    /// <summary>A key that no package has is an error, not a download of nothing.</summary>
    public async Task<bool> IsOnDevice(string address)
    {
        // A size of 0 means that nothing is left to fetch for this key.
        try { return await ContentPackages.DownloadSize(address) == 0; }
        catch (Exception error) when (error is IOException or KeyNotFoundException) { return false; }
    }

    private static async Task<Outcome<AssetDownloadResult>> Load<T>(string key, Action<float>? onProgress, AssetDownloadResult result, Action<T> fill) where T : class
    {
        var operation = ContentPackages.Load<T>(key);
        // The byte counts are polled each frame while the load is awaited. Without a listener no
        // timer is started, and the finally block stops it however the load ends, even by
        // cancellation.
        var reports = onProgress == null ? null : Timers.EveryFrame(() => onProgress(ShareOf(operation.DownloadedBytes, operation.TotalBytes)));
        try
        {
            fill(await operation.Task);
            onProgress?.Invoke(1);
            // The operation is held until the user calls GiveBack. Only then is it released, so
            // the asset stays loaded as long as the result is in use.
            return result.GivenBackBy(() => ContentPackages.Release(operation));
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            // A failure also reports 1, so that whoever shows the progress sees it come to an end.
            onProgress?.Invoke(1);
            TellIfDiskIsFull(error);
            return new(UploadDownloadHandlerStatus.NotFound, null, error);
        }
        finally
        {
            reports?.Abort();
        }
    }

    /// <summary>The first quarter counts as nothing, so that no bar flashes for what is here at once.</summary>
    internal static float ShareOf(long downloaded, long total) =>
        total == 0 ? 0 : Math.Clamp(((float)downloaded / total - UncountedShare) / (1 - UncountedShare), 0, 1);

    private static AssetListEntry ToEntry(PackageLocation location)
    {
        // Without a slash LastIndexOf gives -1, and the slice starts at 0 with the whole address.
        // "media/fox.png" gives the file "fox.png" and the name "fox".
        string file = location.Address[(location.Address.LastIndexOf('/') + 1)..];
        return new()
        {
            address = location.Key,
            name = Path.GetFileNameWithoutExtension(file),
            extension = AssetExtensions.Of(file),
            path = location.Address,
            fileType = Mime.OfExtension(file),
            folder = file,
        };
    }

    /// <summary>
    /// The message may sit in a wrapped exception, so the whole chain of inner ones is searched.
    /// The first match ends the search, and the popup is shown once.
    /// </summary>
    private static void TellIfDiskIsFull(Exception error)
    {
        for (var cause = error; cause != null; cause = cause.InnerException)
            if (cause.Message.Contains("Failed to initialize cache", StringComparison.Ordinal))
            {
                ContentPopups.ShowDiskIsFull();
                return;
            }
    }
}
