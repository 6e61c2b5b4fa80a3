using System.Collections.ObjectModel;
using System.Globalization;
using Newtonsoft.Json;

namespace Lumavo.General.Database;

/// <summary>How another database stands to the one in use.</summary>
public enum DatabaseVersion
{
    Newer = 0,
    Older = 1,
    Same = 2,
    Unknown = 3,
}

/// <summary>A file in which no tour can be read, and the term that tells so. The terminal names its folder, too.</summary>
internal sealed record DamagedTour(string Term, string File, string Folder = "");

/// <summary>Owns the content of the tour while the program runs, and tells when it changes.</summary>
public sealed partial class DatabaseManager
{
    public const string databaseFileName = BackendRights.Database;

    private const string StoredMoment = "yyyy-MM-dd'T'HH-mm-ss'Z'";

    private readonly StoredDatabase stored = new();
    private readonly Turnstile loading = new();
    private DataRoot _dataRoot = new();

    /// <summary>A database has been loaded, received or created.</summary>
    public bool isLoaded { get; private set; }

    /// <summary>The last one read came from the device's own file, not from the edition's.</summary>
    public bool isLoadedFromPersistent { get; private set; }

    /// <summary>It was made from nothing and holds no tour yet.</summary>
    internal bool isBlank { get; private set; }

    /// <summary>The content was replaced. Whoever starts later than the first time reads the present state instead.</summary>
    public event Action? OnDatabaseChanged;

    /// <summary>A tour has arrived or lain here that nobody can use. What was there before stays.</summary>
    internal event Action<DamagedTour>? OnDamagedTourFound;

    /// <summary>Raised by a scene whose objects change.</summary>
    public Action<SceneRecord, ObservableCollection<SceneObjectRecord>>? OnSceneObjectsChanged;

    public static string persistentDataPathCorrected => Files.DataFolder;

    public static string persistentFilePath => Path.Combine(persistentDataPathCorrected, databaseFileName);

    public DataRoot dataRoot => _dataRoot;
    public List<SceneRecord> scenes => _dataRoot.scenes;
    public List<StationRecord> stations => _dataRoot.stations;
    public List<TourRecord> tours => _dataRoot.tours;
    public Dictionary<string, string> projectSpecificFields => _dataRoot.projectSpecificFields;

    private static bool UsesCustomTours => Global.Instance.settings.useCustomTours;

    public DataRoot GetTourData() => _dataRoot;

    /// <summary>
    /// Loads the database stored on the device or, when there is none that can be read, the one in the given file.
    /// Afterwards <see cref="isLoaded"/> tells whether there is any.
    /// </summary>
    public Task LoadJsonFile(string? fallbackFile, bool ignorePersistentFile) => loading.Run(async () =>
    {
        var (root, storedWork) = ignorePersistentFile ? (null, null) : await ReadStored();
        bool isStored = root != null;
        root ??= fallbackFile == null ? null : await ReadFallback(fallbackFile);
        if (root == null) return;
        isLoadedFromPersistent = isStored;
        isLoaded = true;
        Use(root, isStored ? storedWork! : new());
        // An earlier version of the program hasn't noted how it reads, but the next sheet may hold what another device has sent.
        if (work.IsAny) await KeepTexts();
    });

    /// <summary>Reads a database text away from the main thread; none when it is no database.</summary>
    public Task<DataRoot?> ParseJSON(string text) => Parse(() => DatabaseText.Read(text), file: null);

    /// <summary>The same for the content of a file; if it is damaged, the user gets to know.</summary>
    internal Task<DataRoot?> ParseFile(string text, DamagedTour file) => Parse(() => DatabaseText.ReadFile(text), file);

    /// <summary>Makes this the content of the tour.</summary>
    public void LoadFromParsedJSON(DataRoot? root)
    {
        if (root == null) return;
        isLoaded = true;
        Use(root, new());
    }

    /// <summary>The same for the tour that everybody is on, which its author has edited elsewhere. Nobody begins anew.</summary>
    internal void TakeEdited(DataRoot root)
    {
        Take(root, new());
        OnTourEdited.Raise();
    }

    private void Use(DataRoot root, UnsentWork work)
    {
        Take(root, work);
        TriggerDatabaseChangedEvent();
    }

    private void Take(DataRoot root, UnsentWork work)
    {
        SettleEdits();
        // Unsent words lie aside with their tour. Left here, they would be sent with another one of the same author.
        if (this.work.Id != work.Id && this.work.HasTexts) RecordTerms.TakeBack(this.work.Terms.Keys);
        (_dataRoot, this.work) = (root, work);
        isBlank = false;
        RecordTerms.LayUnsentOver();
        NumberStations();
        var known = scenes.Select(scene => scene.sceneID).ToHashSet();
        foreach (var station in stations)
        {
            if (!station.HasPlace) Log.Warning($"Station {station.stationID} isn't shown: its latitude or longitude is no place on earth.");
            foreach (var scene in station.scenes.Where(scene => !known.Contains(scene.sceneID)))
                Log.Warning($"Scene {scene.sceneID} of station {station.stationID} isn't shown: the tour has no scene of that id.");
        }
        LinkScenesInStationsAndTours();
        if (!UsesCustomTours) GenerateToursFromStations();
    }

    /// <summary>Stations are told apart by number. Where ids are no numbers, or two have the same, each gets a free one.</summary>
    private void NumberStations()
    {
        var taken = new HashSet<int> { 0 };
        foreach (var station in stations)
            if (!taken.Add(station.stationIDInt)) station.stationIDInt = 0;
        int highest = taken.Max();
        foreach (var station in stations)
            if (station.stationIDInt == 0) station.stationIDInt = ++highest;
    }

    /// <summary>Puts the database's own scenes into its stations, and its own stations into its tours; drops what it doesn't hold.</summary>
    public void LinkScenesInStationsAndTours()
    {
        var scenesById = FirstById(scenes, scene => scene.sceneID);
        foreach (var station in stations) station.scenes = Linked(station.scenes, scenesById, scene => scene.sceneID);

        var stationsById = FirstById(stations, station => station.stationID);
        foreach (var tour in tours) tour.stations = Linked(tour.stations, stationsById, station => station.stationID);
    }

    /// <summary>One tour through all stations, for editions that make none of their own.</summary>
    public void GenerateToursFromStations()
    {
        tours.Clear();
        tours.Add(new TourRecord { tourID = "001", active = true, stations = [.. stations] });
    }

    public DatabaseVersion GetDatabaseVersionComparedToCurrent(DataRoot? other)
    {
        if (!TryReadMoment(other?.timestamp, out var others) || !TryReadMoment(_dataRoot.timestamp, out var ours))
            return DatabaseVersion.Unknown;
        return ours.CompareTo(others) switch
        {
            < 0 => DatabaseVersion.Newer,
            0 => DatabaseVersion.Same,
            _ => DatabaseVersion.Older,
        };
    }

    /// <summary>Whoever saved the tour last; "" for nobody.</summary>
    public string LastLogin => _dataRoot.login ?? "";

    public bool BelongsToLogin(string? login) => _dataRoot.login != null && _dataRoot.login == login;

    public void Clear()
    {
        scenes.Clear();
        stations.Clear();
        tours.Clear();
    }

    /// <summary>Starts over with one station that has one scene.</summary>
    public void ResetToEmptyDatabase()
    {
        SettleEdits();
        (_dataRoot, work) = (new() { version = _dataRoot.version, login = _dataRoot.login, projectSpecificFields = _dataRoot.projectSpecificFields }, new());
        var global = Global.Instance;
        var start = StartOfTour(global.settings);
        var station = CreateStation(start, createTerms: false, dontInvokeEvent: false);
        var scene = CreateScene(start, createTerms: false);
        AddSceneToStation(scene, station);
        // Authors begin with it; for others there is nothing to visit.
        station.active = UserManager.CurrentPersona is Creator or Guide;
        (global.contentManager.currentStation, global.contentManager.currentScene) = station.active ? (station, scene) : (null, null);

        // Older than any other, so that every real database counts as newer.
        _dataRoot.timestamp = NowUTCFormatted(DateTime.SpecifyKind(DateTime.MinValue, DateTimeKind.Utc));
        isLoaded = isBlank = true;
        isLoadedFromPersistent = false;
        TriggerDatabaseChangedEvent();
    }

    /// <summary>A tour that was begun before anybody knew where its author is goes there, unless something has been made of it. That is no edit.</summary>
    internal void BeginWhereAuthorStands()
    {
        if (!isBlank || !work.IsUntouched) return;
        var start = StartOfTour(Global.Instance.settings);
        foreach (var station in stations) (station.latitude, station.longitude) = (start.latitude, start.longitude);
        foreach (var scene in scenes) (scene.latitude, scene.longitude) = (start.latitude, start.longitude);
        OnTourEdited.Raise();
    }

    /// <summary>Where the edition begins; where its author stands if that is far away.</summary>
    private static GeoLocation StartOfTour(ProjectConfiguration settings)
    {
        const double far = 1000;
        var start = new GeoLocation(ReadDegrees(settings.mapStartingLat), ReadDegrees(settings.mapStartingLon));
        if (Engine.Location.Status != LocationStatus.Running) return start;
        var here = Engine.Location.Fix;
        return CurrentLocationManager.GeoDistance(here.Latitude, here.Longitude, start.latitude, start.longitude) > far ? new(here.Latitude, here.Longitude) : start;
    }

    public void TriggerDatabaseChangedEvent() => OnDatabaseChanged.Raise();

    /// <summary>A moment as it is stored and as it may stand in file names: 2024-06-01T09-05-30Z.</summary>
    public static string NowUTCFormatted(DateTime? when = null)
    {
        var moment = when ?? Clock.UtcNow;
        if (moment.Kind != DateTimeKind.Utc)
            moment = TimeZoneInfo.ConvertTimeToUtc(DateTime.SpecifyKind(moment, DateTimeKind.Unspecified), Clock.TimeZone);
        return moment.ToString(StoredMoment, CultureInfo.InvariantCulture);
    }

    /// <summary>Reads stored moments and the usual ways to write a date; throws for anything else.</summary>
    public static DateTime FromUTCFormatted(string text) =>
        TryReadMoment(text, out var moment) ? moment : throw new FormatException($"\"{text}\" is no date.");

    /// <summary>The folder of a login on the server. None stands for whoever is logged in; blank for the folder of all.</summary>
    public static string GetDatabaseRemotePath(string? login)
    {
        login ??= UserManager.CurrentLogin;
        return string.IsNullOrWhiteSpace(login) ? "/" : $"{BackendRights.LoginFolders}/{login}/";
    }

    private async Task<(DataRoot?, UnsentWork?)> ReadStored()
    {
        var (text, storedWork) = await stored.Read();
        if (string.IsNullOrEmpty(text))
        {
            Logger.LogToUI(Logger.LogType.Scenes, "No Database found in persistent storage.");
            return (null, null);
        }
        Logger.LogToUI(Logger.LogType.Scenes, "Loading Database from persistent storage.");
        string ending = "unreadable-" + NowUTCFormatted();
        var root = await ParseFile(text, new("Popup.Error.StoredTourDamaged", $"{databaseFileName}.{ending}", persistentDataPathCorrected));

        // The next save would replace the file, and somebody's work may still be found in it.
        if (root == null) await stored.PutAside(ending);
        return (root, storedWork);
    }

    private async Task<DataRoot?> ReadFallback(string file)
    {
        Logger.LogToUI(Logger.LogType.Scenes, "Loading Database from Assets.");
        var damaged = new DamagedTour("Popup.Error.TourDamaged", Path.GetFileName(file), Path.GetDirectoryName(file)!);
        try
        {
            return await ParseFile(await Work.Run(() => File.ReadAllText(file)), damaged);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The edition's database can't be read: {error.Message}");
            Tell(damaged, error);
            return null;
        }
    }

    private async Task<DataRoot?> Parse(Func<DataRoot> read, DamagedTour? file)
    {
        try
        {
            return await Work.Run(read);
        }
        catch (JsonException error)
        {
            Log.Error($"Can't parse JSON: {error}");
            if (file != null) Tell(file with { File = $"{file.File}:{DatabaseText.LineOf(error)}" }, error);
            return null;
        }
    }

    /// <summary>Below the error's long trace, whoever has edited the file by hand finds where to mend it.</summary>
    private void Tell(DamagedTour tour, Exception error)
    {
        Log.Warning($"{Path.Combine(tour.Folder, tour.File)}: no tour can be read there; mend the file. {error.Message.Split('\n')[0]}");
        OnDamagedTourFound.Raise(tour);
    }

    private static Dictionary<string, T> FirstById<T>(List<T> records, Func<T, string> idOf)
    {
        var byId = new Dictionary<string, T>(records.Count);
        foreach (var record in records) byId.TryAdd(idOf(record), record);
        return byId;
    }

    private static List<T> Linked<T>(List<T> copies, Dictionary<string, T> originals, Func<T, string> idOf)
    {
        var linked = new List<T>(copies.Count);
        foreach (var copy in copies)
            if (originals.TryGetValue(idOf(copy), out var original)) linked.Add(original);
        return linked;
    }

    private static double ReadDegrees(string text) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out double degrees) ? degrees : 0;

    internal static bool TryReadMoment(string? text, out DateTime moment)
    {
        const DateTimeStyles utc = DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal;
        return DateTime.TryParseExact(text, StoredMoment, CultureInfo.InvariantCulture, utc, out moment) ||
               DateTime.TryParse(text, CultureInfo.InvariantCulture, utc, out moment);
    }
}
