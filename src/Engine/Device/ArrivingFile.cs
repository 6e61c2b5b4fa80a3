namespace Lumavo.Engine;

/// <summary>A file that nobody sees under its name before it is whole. Until then it lies beside its place, and goes if it is never finished.</summary>
internal sealed class ArrivingFile : IDisposable
{
    private const string Ending = ".part";

    private readonly string place;

    public ArrivingFile(string path, UnixFileMode? mode = null)
    {
        (place, PathNow) = (path, NameBeside(path));
        // It stays open until it has its name: so other programs know that somebody still writes it.
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write, Share = FileShare.ReadWrite | FileShare.Delete };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = mode;
        Content = new FileStream(PathNow, options);
    }

    public FileStream Content { get; }

    /// <summary>Where it lies now, for other programs that write it.</summary>
    public string PathNow { get; }

    /// <summary>Takes the place of what lies there.</summary>
    public void Finish()
    {
        Content.Flush(flushToDisk: true);
        File.Move(PathNow, place, overwrite: true);
    }

    /// <summary>Takes the first free one of these places, and answers it.</summary>
    public string FinishAt(IEnumerable<string> places)
    {
        Content.Flush(flushToDisk: true);
        return places.First(free =>
        {
            if (File.Exists(free)) return false;
            try
            {
                File.Move(PathNow, free, overwrite: false);
                return true;
            }
            catch (IOException) when (File.Exists(free) && File.Exists(PathNow))
            {
                // Another program was quicker; the next place is free, or the one after it.
                return false;
            }
        });
    }

    public void Dispose()
    {
        try
        {
            Content.Dispose();
        }
        finally
        {
            File.Delete(PathNow);
        }
    }

    /// <summary>Removes what programs were still writing when they were ended, but nothing that one writes just now or that isn't ours.</summary>
    public static void RemoveAbandoned(string folder)
    {
        var all = new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true, AttributesToSkip = FileAttributes.ReparsePoint };
        foreach (var file in Directory.EnumerateFiles(folder, "*" + Ending, all).Where(IsOurs))
        {
            try
            {
                using var last = new FileStream(file, FileMode.Open, FileAccess.Write, FileShare.None, 1, FileOptions.DeleteOnClose);
            }
            catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
            {
                Log.Info($"{Path.GetFileName(file)} stays, for somebody may still write it: {refusal.Message}");
            }
        }
    }

    /// <summary>A free name in the same folder.</summary>
    private static string NameBeside(string path)
    {
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        return $"{path}.{Guid.NewGuid():N}{Ending}";
    }

    /// <summary>Others call unfinished files so as well, but don't put such a number before it.</summary>
    private static bool IsOurs(string file) => Guid.TryParse(Path.GetFileNameWithoutExtension(file).Split('.')[^1], out _);
}
