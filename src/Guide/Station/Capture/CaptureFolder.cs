using System.Globalization;

namespace Lumavo.General;

/// <summary>
/// Where captures lie until they are in the album, or on somebody's own phone. What a run had to leave behind, the next one
/// brings into the album.
/// </summary>
internal static class CaptureFolder
{
    /// <summary>What this run takes, writes, shows or sends.</summary>
    private static readonly HashSet<string> InHand = [];

    static CaptureFolder() => Host.OnReset(() =>
    {
        lock (InHand) InHand.Clear();
    });

    private static string Folder => Path.Combine(Files.DataFolder, "captures");

    public static bool MayKeep => Permissions.StateOf(DevicePermission.AlbumWrite) == PermissionState.Granted;

    /// <summary>A name for the next capture, which is in hand until it is put down.</summary>
    public static string NewFile(string extension)
    {
        Directory.CreateDirectory(Folder);
        string time = Clock.Now.ToString("ddMMyyHHmmss", CultureInfo.InvariantCulture);
        while (true)
        {
            string path = Path.Combine(Folder, $"{time}_{Random.Shared.Next(1000)}.{extension}");
            if (File.Exists(path)) continue;
            lock (InHand)
                if (InHand.Add(path)) return path;
        }
    }

    /// <summary>Nobody looks after it any more: it waits until it may be kept.</summary>
    public static void PutDown(string file)
    {
        lock (InHand) InHand.Remove(file);
    }

    /// <summary>Moves a capture into the album; for workers. Answers its place there.</summary>
    public static string Keep(string file) =>
        Album.Keep(file, IsFilm(file) ? "Vedir.mp4" : $"Vedir_{Path.GetFileNameWithoutExtension(file).Split('_')[0]}.jpg");

    /// <summary>Brings what lies here into the album, but for what is in hand or not yet whole.</summary>
    public static Task KeepLeftovers() => !MayKeep ? Task.CompletedTask : Work.Run(() =>
    {
        if (!Directory.Exists(Folder)) return;
        foreach (string file in Directory.GetFiles(Folder))
        {
            string capture = file.Replace(Recorder.InPieces, "", StringComparison.Ordinal);
            if (IsInHand(capture) || !IsFilm(capture) && !IsPhoto(capture)) continue;
            try
            {
                if (file == capture || Recorder.FinishLeftOver(file) is not null) Keep(capture);
                else Log.Info($"{Path.GetFileName(file)} ended in its first moments, and is gone.");
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"{Path.GetFileName(file)} waits for another time: {fault.Message}");
            }
        }
    });

    private static bool IsInHand(string file)
    {
        lock (InHand) return InHand.Contains(file);
    }

    private static bool IsFilm(string file) => file.EndsWith(".mp4", StringComparison.Ordinal);

    private static bool IsPhoto(string file) => file.EndsWith(".jpg", StringComparison.Ordinal);
}
