using System.Globalization;

namespace Lumavo.General;

/// <summary>
/// Where captures lie until they are in the album, or on somebody's own phone. What a run had to leave behind, the next one
/// brings into the album.
/// </summary>
internal static class CaptureFolder
{
    private const string Settled = ".settled.mp4";

    private static string Folder => Path.Combine(Files.DataFolder, "captures");

    public static bool MayKeep => Permissions.StateOf(DevicePermission.AlbumWrite) == PermissionState.Granted;

    public static string NewFile(string extension)
    {
        Directory.CreateDirectory(Folder);
        string time = Clock.Now.ToString("ddMMyyHHmmss", CultureInfo.InvariantCulture);
        while (true)
        {
            string path = Path.Combine(Folder, $"{time}_{Random.Shared.Next(1000)}.{extension}");
            if (!File.Exists(path)) return path;
        }
    }

    /// <summary>Moves a capture into the album; for workers. Answers its place there.</summary>
    public static string Keep(string file) =>
        Album.Keep(file, IsFilm(file) ? "Vedir.mp4" : $"Vedir_{Path.GetFileNameWithoutExtension(file).Split('_')[0]}.jpg");

    /// <summary>Brings what lies here into the album, but for what is still being used.</summary>
    public static Task KeepLeftovers(IReadOnlyCollection<string> used) => !MayKeep ? Task.CompletedTask : Work.Run(() =>
    {
        if (!Directory.Exists(Folder)) return;
        foreach (string file in Directory.GetFiles(Folder).Except(used))
        {
            try
            {
                if (file.EndsWith(Settled, StringComparison.Ordinal)) File.Delete(file);
                else
                {
                    if (IsFilm(file)) Recorder.SettleLeftOver(file);
                    Keep(file);
                }
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"{Path.GetFileName(file)} waits for another time: {fault.Message}");
            }
        }
    });

    private static bool IsFilm(string file) => file.EndsWith(".mp4", StringComparison.Ordinal);
}
