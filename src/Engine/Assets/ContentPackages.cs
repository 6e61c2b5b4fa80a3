/*
 * Loads assets by key from a web host, keeps their files on the device and shares the loaded
 * objects by counting uses. Initialise or UpdateCatalogues must have read a catalogue first, since
 * every key is looked up there. Load returns an operation at once, while Finish takes the asset
 * from Loaded or has Fetch read the file, calling Download when the device lacks it. Each finished
 * load adds one use and Release takes one off; the last one destroys the asset.
 */
namespace Lumavo.Engine;

/// <summary>
/// None stands for an operation that is still running.
/// </summary>
public enum OperationStatus { None, Succeeded, Failed }

/// <summary>A load from a content package that goes on.</summary>
public sealed class PackageOperation<T> : IPackageOperation
{
    public bool IsDone => Status != OperationStatus.None;
    public OperationStatus Status { get; private set; }
    public T? Result { get; private set; }

    /// <summary>Loading and decoding, 0 to 1.</summary>
    public float Progress { get; internal set; }

    public long DownloadedBytes { get; internal set; }
    /// <summary>
    /// Fetch sets this from the catalogue. It stays 0 when the asset was already loaded, because
    /// Fetch is then skipped.
    /// </summary>
    public long TotalBytes { get; internal set; }

    /// <summary>The innermost one is the web error.</summary>
    public Exception? Error { get; private set; }

    /// <summary>
    /// Completed after Succeed or Fail has run, so whoever awaits it finds Status already set.
    /// </summary>
    public required Task<T> Task { get; init; }

    /// <summary>
    /// Lets Release get at the asset without knowing T.
    /// </summary>
    object? IPackageOperation.Result => Result;

    /// <summary>
    /// Status is assigned last, so IsDone doesn't turn true before Result is there.
    /// </summary>
    internal void Succeed(T result) => (Result, Progress, Status) = (result, 1, OperationStatus.Succeeded);

    /// <summary>
    /// Progress goes to 1 here as well, so it doesn't tell success from failure; Status does.
    /// </summary>
    internal void Fail(Exception error) => (Error, Progress, Status) = (error, 1, OperationStatus.Failed);
}

internal interface IPackageOperation
{
    object? Result { get; }
}

public sealed record PackageLocation(string Key, string Address);

/// <summary>Assets on a host, listed in a catalogue. What was loaded once stays on the device.</summary>
public static class ContentPackages
{
    private const string FullDisk = "Failed to initialize cache";
    /// <summary>
    /// The download fills Progress up to 0.9 and the rest is for decoding: half a download shows as
    /// 0.45.
    /// </summary>
    private const float ShareOfDownload = 0.9f;

    /// <summary>
    /// The type is part of the key, so one key loaded as Texture and as Sprite has two entries.
    /// </summary>
    private static readonly Dictionary<(string Key, Type Kind), object> Loaded = [];
    /// <summary>
    /// Counts by identity, so two strings with equal text are counted apart.
    /// </summary>
    private static readonly Dictionary<object, int> Uses = new(ReferenceEqualityComparer.Instance);
    private static PackageCatalogue catalogue = new();

    static ContentPackages() => Host.OnReset(Reset);

    /// <summary>
    /// Without it Initialise and UpdateCatalogues do nothing. It is also the base for the relative
    /// addresses of assets.
    /// </summary>
    public static string? CatalogueAddress { get; set; }

    private static string Folder => Path.Combine(Files.DataFolder, "packages");
    private static string StoredCatalogue => Path.Combine(Folder, "catalogue.json");

    /// <summary>Takes the catalogue that the device has; the first time it is fetched.</summary>
    public static async Task Initialise()
    {
        if (CatalogueAddress == null) return;
        var stored = await Work.Run(() => File.Exists(StoredCatalogue) ? File.ReadAllText(StoredCatalogue) : null);
        // A readable stored catalogue is used without asking the host, so newer ones arrive only
        // through UpdateCatalogues.
        if (stored == null || !TryRead(stored)) await UpdateCatalogues();
    }

    /// <summary>The catalogues that have changed.</summary>
    public static async Task<IReadOnlyList<string>> UpdateCatalogues()
    {
        if (CatalogueAddress is not { } address) return [];
        var answer = await Http.SendPatiently(new("GET", address));
        if (!answer.IsSuccess) throw Failure("The catalogue can't be fetched.", answer.Error ?? $"The server answered {answer.Status}.");
        // Must be read before TryRead, which replaces the catalogue.
        var before = catalogue.Version;
        if (!TryRead(answer.Text)) throw Failure("The catalogue can't be read.", "Its text is damaged.");
        // An unchanged version still goes on to be written, and is reported, when the device has
        // no stored file.
        if (catalogue.Version == before && File.Exists(StoredCatalogue)) return [];
        // Written only after the text could be read, so a damaged answer doesn't replace the
        // stored catalogue.
        await Work.Run(() => Files.Write(StoredCatalogue, answer.Body));
        return [address];
    }

    /// <summary>
    /// Asks only the catalogue in memory. A label without assets gives a failed task, not an empty
    /// list.
    /// </summary>
    public static Task<IReadOnlyList<PackageLocation>> Locations(string label)
    {
        var labelled = catalogue.Assets.Where(entry => entry.Labels.Contains(label));
        IReadOnlyList<PackageLocation> found = [.. labelled.Select(entry => new PackageLocation(entry.Key, AddressOf(entry)))];
        return found.Count > 0
            ? Task.FromResult(found)
            : Task.FromException<IReadOnlyList<PackageLocation>>(new KeyNotFoundException($"No package has anything labelled \"{label}\"."));
    }

    /// <summary>Kinds: Texture, Sprite, AudioClip, VideoClip, Template, string.</summary>
    public static PackageOperation<T> Load<T>(string key) where T : class
    {
        var result = new TaskCompletionSource<T>();
        var operation = new PackageOperation<T> { Task = result.Task };
        // Not awaited, because Finish catches every error and hands it to the operation and its
        // task. If the asset is already loaded nothing is waited for, and the operation is done
        // when Load returns.
        _ = Finish(key, operation, result);
        return operation;
    }

    /// <summary>0 when stored on the device; an unknown key is an error.</summary>
    public static Task<long> DownloadSize(string key) =>
        catalogue.Assets.Find(entry => entry.Key == key) is not { } entry ? Task.FromException<long>(Unknown(key))
        : Work.Run(() => File.Exists(PathOf(entry)) ? 0 : entry.Size);

    /// <summary>Gives back an operation, an asset or a node made from one.</summary>
    public static void Release(object loaded)
    {
        if (loaded is Node node) node.Destroy();
        // A failed operation has no Result, so releasing it changes nothing. A node is destroyed
        // above and ends here unless it is itself counted.
        if ((loaded is IPackageOperation operation ? operation.Result : loaded) is not { } asset || !Uses.TryGetValue(asset, out var uses)) return;
        Uses[asset] = uses - 1;
        // After two loads of one key the count is 2: the first Release leaves 1 and returns, the
        // second goes on to destroy the asset.
        if (uses > 1) return;
        Uses.Remove(asset);
        // Loops over a copy because entries are removed on the way. For a sprite it is the texture
        // that gets destroyed below; a string has nothing to destroy.
        foreach (var (key, known) in Loaded.ToArray())
            if (known == asset) Loaded.Remove(key);
        ((asset as Sprite)?.Texture ?? asset as EngineObject)?.Destroy();
    }

    private static async Task Finish<T>(string key, PackageOperation<T> operation, TaskCompletionSource<T> result) where T : class
    {
        try
        {
            var asset = Known<T>(key) ?? await Fetch(key, operation);
            // Another load of the same key may have finished during the await. Its asset is then
            // taken, so both callers share one object with a count of 2.
            asset = Known<T>(key) ?? asset;
            Loaded[(key, typeof(T))] = asset;
            Uses[asset] = Uses.GetValueOrDefault(asset) + 1;
            operation.Succeed(asset);
            result.SetResult(asset);
        }
        catch (Exception error)
        {
            operation.Fail(error);
            result.SetException(error);
        }
    }

    /// <summary>
    /// An asset destroyed elsewhere counts as not loaded, so the next load reads it again and
    /// replaces the entry.
    /// </summary>
    private static T? Known<T>(string key) where T : class =>
        Loaded.TryGetValue((key, typeof(T)), out var known) && known is not EngineObject { IsDestroyed: true } ? (T)known : null;

    private static async Task<T> Fetch<T>(string key, PackageOperation<T> operation) where T : class
    {
        var entry = catalogue.Assets.Find(candidate => candidate.Key == key) ?? throw Unknown(key);
        var path = PathOf(entry);
        operation.TotalBytes = entry.Size;
        // A file that is already there is used without a request.
        if (!await Work.Run(() => File.Exists(path))) await Download(entry, path, operation);
        // Set for stored files too, so DownloadedBytes equals TotalBytes even when nothing was
        // fetched.
        operation.DownloadedBytes = entry.Size;
        operation.Progress = ShareOfDownload;
        try
        {
            return (T)await ResourceKind.Of(typeof(T)).ReadLater(path, typeof(T), null, default);
        }
        catch (InvalidDataException error)
        {
            throw Failure($"\"{key}\" is no {typeof(T).Name}.", error.Message);
        }
    }

    private static async Task Download<T>(PackageEntry entry, string path, PackageOperation<T> operation)
    {
        var answer = await Http.SendPatiently(new HttpCall("GET", AddressOf(entry))
        {
            SaveTo = path,
            Progress = share => (operation.Progress, operation.DownloadedBytes) = (share * ShareOfDownload, (long)(share * entry.Size)),
        });
        // Checked before the general failure so that trouble with storing gets its own message,
        // with the FullDisk text in the innermost error.
        if (answer.Outcome == HttpOutcome.DataError) throw Failure($"\"{entry.Key}\" can't be stored.", $"{FullDisk}: {answer.Error}");
        if (!answer.IsSuccess) throw Failure($"\"{entry.Key}\" can't be fetched.", answer.Error ?? $"The server answered {answer.Status}.");
        if (await Work.Run(() => entry.IsGenuine(path))) return;
        // A rejected file must go, or the next load would find it on the device and use it.
        await Work.Run(() => File.Delete(path));
        throw Failure($"\"{entry.Key}\" can't be used.", "It is not the file that was published.");
    }

    /// <summary>
    /// A relative File is resolved against the catalogue's address, while an absolute one stands
    /// for itself.
    /// </summary>
    private static string AddressOf(PackageEntry entry) =>
        Uri.TryCreate(new Uri(CatalogueAddress!), entry.File, out var address) ? address.AbsoluteUri : entry.File;

    private static string PathOf(PackageEntry entry) => entry.StoredIn(Folder, AddressOf(entry));

    /// <summary>
    /// On unreadable text the catalogue in use stays, because the exception comes before the
    /// assignment.
    /// </summary>
    private static bool TryRead(string text)
    {
        try
        {
            catalogue = Json.Read<PackageCatalogue>(text) ?? new();
            return true;
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            Log.Warning($"A catalogue of content packages can't be read: {error.Message}");
            return false;
        }
    }

    private static KeyNotFoundException Unknown(string key) => new($"No package has \"{key}\".");

    /// <summary>What failed, who failed, and why.</summary>
    private static IOException Failure(string what, string why) => new(what, new IOException("The host of the content packages failed.", new IOException(why)));

    /// <summary>
    /// Forgets what is in memory only; stored files stay, and loaded assets aren't destroyed here.
    /// </summary>
    private static void Reset()
    {
        CatalogueAddress = null;
        catalogue = new();
        Loaded.Clear();
        Uses.Clear();
    }
}
