namespace Lumavo.Network;

/// <summary>The names under which the server's files are kept in the data folder.</summary>
internal static class CmsCache
{
    public static string Info(string id) => InFolder(id + ".txt");
    public static string Image(string id) => InFolder(id + ".texture");
    public static string Thumbnail(string id) => InFolder(id + "_thumbnail.texture");
    public static string Audio(string id) => InFolder(id + ".audio");
    public static string Bundle(string fileId) => InFolder(fileId + ".bundle");
    public static string Bundle(CmsAssetBundleObject item) => Bundle(item.platform_ios);

    /// <summary>Stands beside a file that is known to be whole and usable.</summary>
    public static string Metadata(string path) => path + ".metadata";

    /// <summary>
    /// Videos and models bear the name that the server gave them. None when that is no medium's plain name: it could
    /// lead out of the folder or mean one of the app's own files.
    /// </summary>
    public static string? Media(CMSFileObject file)
    {
        string extension = AssetExtensions.Of(file.filename_disk);
        bool isMedium = AssetExtensions.Videos.Contains(extension) || AssetExtensions.Models.Contains(extension);
        return isMedium && Files.IsPlainName(file.filename_disk) ? InFolder(file.filename_disk) : null;
    }

    /// <summary>Whatever the device may have of it.</summary>
    public static IEnumerable<string> AllOf(CMSFileObject file)
    {
        string[] kept = [Info(file.id), Image(file.id), Thumbnail(file.id), Audio(file.id), .. Media(file) is { } medium ? [medium] : Array.Empty<string>()];
        return kept.SelectMany(path => new[] { path, Metadata(path) });
    }

    private static string InFolder(string name) => Path.Combine(Files.DataFolder, name);
}
