namespace Lumavo.UI;

/// <summary>
/// Small pictures that stand as files beside their assets: hall.jpg has hall_thumbnail.png and, square, hall_256x256.png.
/// </summary>
internal static class StoredThumbnails
{
    private const string SuffixSquare = "_256x256", SuffixThumb = "_thumbnail";

    /// <summary>None when there is no such file.</summary>
    public static async Task<AssetDownloadResult?> Load(string address, bool square, Action<float>? onProgress) =>
        Find(address, square) is { } file ? (await UploadDownloadManager.LoadAsset<Sprite>(file, onProgress)).Result : null;

    /// <summary>Puts a picture that was made here beside the video of whoever is logged in, for all who come later.</summary>
    public static async Task Upload(Texture picture, string address, bool square)
    {
        if (UploadDownloadManager.GetCMSHandler() is not { } server || UserManager.CurrentLogin is not { } login) return;
        var entry = server.FindAssetListEntryForUuid(address);
        if (entry.name == "" || !Files.IsPlainName(entry.name) || !MediaFolders.IsOf(login, entry.path)) return;

        string file = Path.Combine(Files.DataFolder, entry.name + (square ? SuffixSquare : SuffixThumb) + ".png");
        if (await Work.Run(() => DiskWrite.Try(() => Files.Write(file, picture.EncodePng()))) != null) return;
        string folder = entry.path.Replace($"{Global.Instance.settings.projectName}/", "", StringComparison.Ordinal)
            .Replace($"{login}/", "", StringComparison.Ordinal).Replace($"/{entry.name}", "", StringComparison.Ordinal);
        var sent = await server.UploadAsset(file, folder, onProgress: null);
        Logger.LogToConsole(sent.IsSuccess
            ? $"Uploaded thumbnail for {address}"
            : $"Uploading thumbnail for {address} failed: {sent.Status} ({sent.Message})");
        if (sent.IsSuccess) File.Delete(file);
    }

    internal static string PathOf(string address, bool square)
    {
        string name = Path.GetFileNameWithoutExtension(address) + (square ? SuffixSquare : SuffixThumb);
        int end = address.LastIndexOf('/');
        return end < 0 ? name : address[..(end + 1)] + name;
    }

    /// <summary>Files of the app have a path; those of the server are found by their names.</summary>
    private static string? Find(string address, bool square)
    {
        if (address.Contains('/')) return PathOf(address, square) + ".png";
        if (UploadDownloadManager.GetCMSHandler() is not { AssetListDownloadResult: not null } server) return null;
        var entry = server.FindAssetListEntryForUuid(address);
        return entry.name == "" ? null : server.FindUuidForAsset(PathOf(entry.name, square), "png", entry.folder);
    }
}
