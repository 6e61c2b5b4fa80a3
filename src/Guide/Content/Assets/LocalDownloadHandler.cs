/*
 * Serves media from the edition's resources. Find first settles under which path a resource is
 * known and of what kind it is; loading, the check for presence and the file times all start from
 * that. The catalogue is built from the folders in the index file and kept until ReloadFileList
 * drops it. What can't be found or loaded is answered with NotFound, so that UploadDownloadManager
 * can try another source.
 */
namespace Lumavo.General;

/// <summary>The media that ship with the edition, by their path among its resources, with or without extension.</summary>
public sealed class LocalDownloadHandler : IUploadDownloadHandler
{
    private const string NoUpload = "UploadAsset not implemented", Missing = "Resource not found";

    /// <summary>
    /// Null means that the catalogue has to be built at the next request. Callers get this same
    /// object, so they must not change its list.
    /// </summary>
    private AssetListDownloadResult? _assetListDownloadResult;

    /// <summary>Names the folders that the catalogue lists, one a line.</summary>
    public string ContentIndexFilePath => "LocalContentIndex.txt";

    public Task InitHandler() => ReloadFileList();

    public IUploadDownloadHandler.SupportedFeatures GetSupportedFeatures() =>
        new(supportsUpload: false, supportsDownload: true, supportsThumbnails: true, supportsDeletion: false);

    /// <summary>
    /// The kind of the resource decides which field is filled, not T: whoever asks for a Sprite
    /// gets a texture, which Picture returns as well. T matters only for small pictures and for the
    /// glTF mark. The address in the result is the path as Find knows it, perhaps without its
    /// extension.
    /// </summary>
    public async Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress)
    {
        (path, var kind) = Find(path);
        if (kind == null) return Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, Missing);

        var result = new AssetDownloadResult { address = path, isGltfModel = typeof(T) == typeof(GltfModelType) };
        if (kind == typeof(Texture) && typeof(T) == typeof(SmallPicture)) result.texture = await LoadSmall(path);
        else if (kind == typeof(Texture)) result.texture = await Resources.LoadLater<Texture>(path, onProgress);
        else if (kind == typeof(AudioClip)) result.audioClip = await Resources.LoadLater<AudioClip>(path, onProgress);
        else if (kind == typeof(VideoClip)) result.videoClip = await Resources.LoadLater<VideoClip>(path, onProgress);
        else if (kind == typeof(Template)) result.sceneNode = await Resources.LoadLater<Template>(path, onProgress);
        else
        {
            Log.Warning($"Unsupported asset type: {kind.Name}");
            return new AssetDownloadResult();
        }
        bool isLoaded = result is not { texture: null, audioClip: null, videoClip: null, sceneNode: null };
        if (isLoaded) return result;
        // The resource exists, or Find would have given no kind, yet nothing could be loaded.
        // DamagedFileException carries the file's name, which the manager shows to the user if no
        // other source has the asset.
        string file = Path.GetFileName(Resources.FindFile(path)) ?? path;
        return new(UploadDownloadHandlerStatus.NotFound, null, new DamagedFileException(file, Missing));
    }

    /// <summary>Many pictures at once must not fill the memory with what nobody sees.</summary>
    private static async Task<Texture?> LoadSmall(string path)
    {
        // Called only for a path that Find knows as a texture; the lookup relies on that.
        string file = Resources.FindFile(path)!;
        if (Texture.Inspect(file) is not { } size) return null;
        // The limit is meant for the longer side. A picture of 4000 by 3000 has the shape 1.333,
        // which gives 682.7 and is rounded up to 683, so that the shorter side doesn't fall below
        // 512.
        float shape = (float)Math.Max(size.Width, size.Height) / Math.Min(size.Width, size.Height);
        try
        {
            return await Texture.Load(file, (int)MathF.Ceiling(SmallPicture.ShorterSide * shape));
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            Log.Error($"The picture \"{path}\" can't be used: {error.Message}");
            // DownloadAsset turns this null into a DamagedFileException.
            return null;
        }
    }

    public Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress)
    {
        Log.Warning(NoUpload);
        return Task.FromResult(Outcome.Failure(UploadDownloadHandlerStatus.GenericError, NoUpload));
    }

    /// <summary>A missing index is told once; until the next reload the catalogue is then empty.</summary>
    public Task<Outcome<AssetListDownloadResult>> ListAllAssets()
    {
        if (_assetListDownloadResult is { } known) return Task.FromResult<Outcome<AssetListDownloadResult>>(known);
        // Stored before the index is read. That is why a missing index fails only the first
        // request and later ones find an empty list.
        var list = _assetListDownloadResult = new();
        if (Resources.Load<string>(Path.GetFileNameWithoutExtension(ContentIndexFilePath)) is not { } index)
            return Task.FromResult(Outcome<AssetListDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, "Content index not found"));

        foreach (string folder in index.Split('\n', StringSplitOptions.RemoveEmptyEntries))
            foreach (var (path, kind) in Resources.List(folder))
                if (ExtensionOf(kind) is { } extension) list.assets.Add(Entry(path, extension));
                else Log.Warning($"Unsupported asset type: {kind.Name}");
        return Task.FromResult<Outcome<AssetListDownloadResult>>(list);
    }

    public async Task ReloadFileList()
    {
        Log.Info("Updating resources file list ...");
        // This has to come first, as ListAllAssets would otherwise return the old catalogue.
        _assetListDownloadResult = null;
        await ListAllAssets();
        Log.Info("Resources file list updated");
    }

    public Task<bool> IsOnDevice(string address) => Task.FromResult(Find(address).Kind != null);

    /// <summary>When the file was changed, or each one in a bundle's folder; nothing for what doesn't ship with the edition.</summary>
    internal static IEnumerable<long> TimesOf(string address)
    {
        string? file = Resources.FindFile(Find(address).Path);
        // A bundle is a folder, and all files below it count. An unknown address gives an empty
        // sequence.
        string[] files = Directory.Exists(file) ? Directory.GetFiles(file, "*", SearchOption.AllDirectories) : file is null ? [] : [file];
        // The file system promises no order, so sorting by path makes the times of an unchanged
        // folder comparable between calls.
        return files.Order(StringComparer.Ordinal).Select(static path => File.GetLastWriteTimeUtc(path).Ticks);
    }

    private static AssetListEntry Entry(string path, string extension)
    {
        string name = path[(path.LastIndexOf('/') + 1)..];
        return new() { address = path, path = path, name = name, extension = extension };
    }

    /// <summary>
    /// Resources are listed by kind, so each kind gets one fixed extension, whatever the file
    /// itself has: a PNG picture is listed as "jpg" too. Null makes the catalogue leave the entry
    /// out with a warning.
    /// </summary>
    private static string? ExtensionOf(Type kind)
    {
        if (kind == typeof(Template)) return "prefab";
        if (kind == typeof(AudioClip)) return "mp3";
        if (kind == typeof(VideoClip)) return "mp4";
        return kind == typeof(Texture) ? "jpg" : null;
    }

    /// <summary>A name may hold dots itself, so the extension is taken off only when nothing has the whole name.</summary>
    private static (string Path, Type? Kind) Find(string path)
    {
        // "maps/v1.2" is taken as it is if a resource has that name. "maps/hall.png" is unknown as
        // a whole, loses its four last characters and is sought as "maps/hall". The kind is null
        // when both attempts fail.
        if (Resources.KindOf(path) is { } kind) return (path, kind);
        path = path[..^Path.GetExtension(path).Length];
        return (path, Resources.KindOf(path));
    }
}
