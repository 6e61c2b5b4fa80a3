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
        if (!IsOnlyOne(server, entry) || !Files.IsPlainName(entry.name) || !MediaFolders.IsOf(login, entry.path)) return;

        string file = Path.Combine(Files.DataFolder, entry.name + SuffixOf(square) + ".png");
        if (await Work.Run(() => DiskWrite.Try(() => Files.Write(file, picture.EncodePng()))) != null) return;
        string folder = entry.path.Replace($"{Global.Instance.settings.projectName}/", "", StringComparison.Ordinal)
            .Replace($"{login}/", "", StringComparison.Ordinal).Replace($"/{entry.name}", "", StringComparison.Ordinal);
        var sent = await server.UploadAsset(file, folder, onProgress: null);
        Logger.LogToConsole(sent.IsSuccess
            ? $"Uploaded thumbnail for {address}"
            : $"Uploading thumbnail for {address} failed: {sent.Status} ({sent.Message})");
        File.Delete(file);
    }

    /// <summary>All that lie beside the medium on the server, also those of others that had its name.</summary>
    internal static IEnumerable<AssetListEntry> AllOf(WebUploadDownloadHandler server, AssetListEntry medium) =>
        new[] { SuffixSquare, SuffixThumb }.SelectMany(suffix => server.FindBeside(medium, medium.name + suffix)).Where(IsPicture);

    internal static string PathOf(string address, bool square)
    {
        string name = Path.GetFileNameWithoutExtension(address) + SuffixOf(square);
        int end = address.LastIndexOf('/');
        return end < 0 ? name : address[..(end + 1)] + name;
    }

    /// <summary>Files of the app have a path. On the server, a picture may have been made of an earlier medium with the same name.</summary>
    private static string? Find(string address, bool square)
    {
        if (UploadDownloadManager.IsOwn(address)) return PathOf(address, square) + ".png";
        if (UploadDownloadManager.GetCMSHandler() is not { AssetListDownloadResult: not null } server) return null;
        var entry = server.FindAssetListEntryForUuid(address);
        if (!IsOnlyOne(server, entry)) return null;
        var picture = server.FindBeside(entry, entry.name + SuffixOf(square)).FirstOrDefault(IsPicture);
        return picture.address is { Length: > 0 } found && picture.modified >= entry.modified ? found : null;
    }

    private static string SuffixOf(bool square) => square ? SuffixSquare : SuffixThumb;

    private static bool IsPicture(AssetListEntry entry) => entry.extension == "png";

    /// <summary>Known, and nothing else in its folder is called like it.</summary>
    private static bool IsOnlyOne(WebUploadDownloadHandler server, AssetListEntry medium) => medium.name != "" && server.FindBeside(medium, medium.name).Count() == 1;
}
