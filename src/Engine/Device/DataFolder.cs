namespace Lumavo.Engine;

/// <summary>Gives back the room that the program takes on the disk.</summary>
public static class DataFolder
{
    internal const string Running = "running", DeviceMemory = "device.json";

    /// <summary>
    /// Deletes all that the program has stored, but for what is named. What the device itself keeps there, and the person's
    /// album, stay; links go without what they lead to. For workers; false when something couldn't be deleted.
    /// </summary>
    public static bool Clear(params IEnumerable<string> spared)
    {
        string folder = Path.GetFullPath(Files.DataFolder);
        HashSet<string> kept = [Path.Combine(folder, Running), Path.Combine(folder, DeviceMemory), Path.GetFullPath(Album.Folder), .. spared.Select(Path.GetFullPath)];
        // Without it, an open page is drawn wrongly.
        if (Browser.IsRunning) kept.Add(Path.GetFullPath(Browser.Memory));
        return Clear(new DirectoryInfo(folder), kept);
    }

    private static bool Clear(DirectoryInfo folder, HashSet<string> kept)
    {
        bool isDone = true;
        foreach (var entry in folder.EnumerateFileSystemInfos())
            if (!kept.Contains(entry.FullName) && !IsArriving(entry)) isDone &= Delete(entry, kept);
        return isDone;
    }

    private static bool Delete(FileSystemInfo entry, HashSet<string> kept)
    {
        try
        {
            if (entry is not DirectoryInfo { LinkTarget: null } folder) entry.Delete();
            else if (!Clear(folder, kept)) return false;
            else if (!folder.EnumerateFileSystemInfos().Any()) folder.Delete();
            return true;
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{entry.Name} can't be deleted: {refusal.Message}");
            return false;
        }
    }

    /// <summary>Somebody writes it just now, and will give it its name. What nobody writes any more goes at the next start.</summary>
    private static bool IsArriving(FileSystemInfo entry) => entry.Extension == ".part";
}
