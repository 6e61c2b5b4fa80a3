namespace Lumavo.AR;

/// <summary>
/// Carries the saved maps of places from an author's device to all others. No device that this program knows can match
/// them with what its camera sees, so their places aren't found by them.
/// </summary>
public sealed class ARWorldMapController
{
    private const string FolderName = "worldmaps";

    /// <summary>The current station's map and the camera's picture fit together.</summary>
    public bool worldmapMatched => false;

    private static Global Global => Global.Instance;

    private static FirebaseHandler Backend => Global.firebaseHandler;

    private static bool AreWanted => Global.settings.useWorldmapsForCalibration;

    /// <summary>Where this device keeps all maps.</summary>
    public static string Folder => Path.Combine(Files.DataFolder, FolderName);

    /// <summary>Where this device keeps a station's map; none without a map. A tour can't name any other file.</summary>
    public static string? PathOf(StationRecord station)
    {
        string name = station.worldmapFilename;
        if (name == "") return null;
        if (Files.IsPlainName(name)) return Path.Combine(Folder, name);
        Log.Warning($"Station {station.stationID} names \"{name}\", which is no world map.");
        return null;
    }

    /// <summary>Sends the tour and, where the edition wants them, the maps that lie here. Answers whether the server has it all.</summary>
    public async Task<bool> UploadAll()
    {
        if (!await Global.databaseManager.UploadDatabase(allowNotLoggedIn: false)) return false;
        return !AreWanted || await Carry("upload", (path, name) => File.Exists(path) ? Backend.UploadFromFile(path, name) : Task.FromResult(Outcome.Success));
    }

    /// <summary>Fetches the maps of all stations, where the edition wants them. Answers whether they are all here.</summary>
    public async Task<bool> DownloadWorldmaps()
    {
        if (!AreWanted) return true;
        Directory.CreateDirectory(Folder);
        return await Carry("download", static (path, name) => Backend.DownloadToFile(name, path));
    }

    private static async Task<bool> Carry(string verb, Func<string, string, Task<Outcome>> transfer)
    {
        bool isWhole = true;
        foreach (var station in Global.databaseManager.stations.ToArray())
        {
            if (PathOf(station) is not { } path) continue;
            var outcome = await transfer(path, station.worldmapFilename);
            if (outcome.IsSuccess) continue;
            isWhole = false;
            Logger.LogToConsole($"Can't {verb} the world map of station {station.stationID}: {outcome.Message}");
        }
        return isWhole;
    }
}
