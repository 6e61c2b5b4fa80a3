namespace Lumavo.Engine;

/// <summary>
/// The pictures and films that a person keeps on the device. The program adds to them and reads them; it never deletes or
/// overwrites one.
/// </summary>
public static class Album
{
    /// <summary>So long after its last byte a copy that never got its name belongs to a program that was ended.</summary>
    private static readonly TimeSpan Abandoned = TimeSpan.FromHours(1);

    public static string Folder => Host.Options.AlbumFolder ?? Path.Combine(Files.DataFolder, "album");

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
        string folder = Folder;
        Directory.CreateDirectory(folder);
        RemoveAbandoned(folder);
        var beside = Files.NameBeside(Path.Combine(folder, name));
        try
        {
            File.Copy(file, beside);
            using (var copy = File.OpenHandle(beside, FileMode.Open, FileAccess.ReadWrite)) RandomAccess.FlushToDisk(copy);
            var place = TakeFreeName(beside, folder, name);
            File.Delete(file);
            return place;
        }
        catch
        {
            File.Delete(beside);
            throw;
        }
    }

    private static string TakeFreeName(string beside, string folder, string name)
    {
        for (var number = 1; ; number++)
        {
            var free = number == 1 ? name : $"{Path.GetFileNameWithoutExtension(name)} ({number}){Path.GetExtension(name)}";
            var place = Path.Combine(folder, free);
            if (File.Exists(place)) continue;
            try
            {
                File.Move(beside, place, overwrite: false);
                return place;
            }
            catch (IOException) when (File.Exists(place) && File.Exists(beside))
            {
                // Another program was quicker; the next number is free, or the one after it.
            }
        }
    }

    private static void RemoveAbandoned(string folder)
    {
        foreach (var file in new DirectoryInfo(folder).EnumerateFiles("*.part"))
            if (DateTime.UtcNow - file.LastWriteTimeUtc > Abandoned) file.Delete();
    }
}
