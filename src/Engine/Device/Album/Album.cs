namespace Lumavo.Engine;

/// <summary>
/// The pictures and films that a person keeps on the device. The program adds to them and reads them; it never deletes or
/// overwrites one.
/// </summary>
public static class Album
{
    public const string FolderName = "album";

    public static string Folder => Host.Options.AlbumFolder ?? Path.Combine(Files.DataFolder, FolderName);

    /// <summary>Paths of all pictures and films, the newest first.</summary>
    public static IReadOnlyList<string> Entries =>
        !Directory.Exists(Folder) ? []
        : [.. new DirectoryInfo(Folder).EnumerateFiles()
            .Where(file => Mime.OfExtension(file.Name) is var type
                && (type.StartsWith("image/", StringComparison.Ordinal) || type.StartsWith("video/", StringComparison.Ordinal)))
            .OrderByDescending(file => file.LastWriteTimeUtc).ThenByDescending(file => file.Name, StringComparer.Ordinal)
            .Select(file => file.FullName)];

    /// <summary>A small picture of a picture file or of a film's beginning; an <see cref="InvalidDataException"/> when it has none.</summary>
    public static Task<Texture> SmallPicture(string path, int largestSide, CancellationToken token = default) => SmallPictures.Of(path, largestSide, token);

    /// <summary>
    /// Moves a file into the album, with a number behind its name where another has that name already. Answers its new path.
    /// Throws an <see cref="IOException"/> or <see cref="UnauthorizedAccessException"/> when it can't; then it is where it was.
    /// For workers.
    /// </summary>
    public static string Keep(string file, string name)
    {
        string place;
        using (var copy = new ArrivingFile(Path.Combine(Folder, name)))
        {
            using (var original = File.OpenRead(file)) original.CopyTo(copy.Content);
            File.SetLastWriteTimeUtc(copy.Content.SafeFileHandle, File.GetLastWriteTimeUtc(file));
            place = copy.FinishAt(NamesLike(name).Select(free => Path.Combine(Folder, free)));
        }
        File.Delete(file);
        return place;
    }

    private static IEnumerable<string> NamesLike(string name)
    {
        yield return name;
        for (var number = 2; ; number++) yield return $"{Path.GetFileNameWithoutExtension(name)} ({number}){Path.GetExtension(name)}";
    }
}
