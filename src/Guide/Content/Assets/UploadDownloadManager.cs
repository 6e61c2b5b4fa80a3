namespace Lumavo.Network;

/// <summary>The one way to all assets: asks their sources in the order in which they were registered.</summary>
public static class UploadDownloadManager
{
    /// <summary>How much of a station's media is on this device.</summary>
    public enum CacheStatus
    {
        NotCached = 0,
        Cached = 1,
        PartiallyCached = 2,
    }

    static UploadDownloadManager() => Host.OnReset(() =>
    {
        handlers.Clear();
        toldMissing.Clear();
    });

    /// <summary>Filled when the main scene starts.</summary>
    public static readonly List<IUploadDownloadHandler> handlers = [];

    private static readonly HashSet<string> toldMissing = [];

    private static IEnumerable<IUploadDownloadHandler> Sources => handlers.Where(handler => handler is not NullHandler).ToArray();

    /// <summary>Loads the asset from the first source that has it. Progress starts again when the next source is asked.</summary>
    public static async Task<Outcome<AssetDownloadResult>> LoadAsset<T>(string path, Action<float>? onProgress = null)
    {
        Outcome damaged = Outcome.Success;
        foreach (var source in Sources)
        {
            var answer = await Ask<T>(source, path, onProgress);
            if (answer.Error is DamagedFileException) damaged = answer;
            if (MeansElsewhere(answer)) continue;
            TellWhatUserCanMend(answer);
            return answer;
        }
        TellWhatUserCanMend(damaged);
        return Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, "Asset not found in any handler");
    }

    /// <summary>The catalogues of all sources, joined. A source that has nothing to list is passed over.</summary>
    public static async Task<Outcome<AssetListDownloadResult>> LoadAllAssets()
    {
        var all = new AssetListDownloadResult();
        foreach (var source in Sources)
        {
            var answer = await source.ListAllAssets();
            if (answer.Result is { } list)
            {
                all.assets.AddRange(list.assets);
                continue;
            }
            if (answer.Status != UploadDownloadHandlerStatus.ParameterError)
                Logger.LogToConsole($"Failed to load all assets using {source.GetType().Name} (Reason: {answer.Status}, Exception: {answer.Error}).");
            if (!MeansElsewhere(answer)) return answer;
        }
        return all;
    }

    public static async Task ReloadFileList()
    {
        foreach (var source in Sources) await source.ReloadFileList();
    }

    /// <summary>None when the edition doesn't use the content server.</summary>
    public static WebUploadDownloadHandler? GetCMSHandler() => handlers.OfType<WebUploadDownloadHandler>().FirstOrDefault();

    /// <summary>Its author has deleted it.</summary>
    internal static bool IsGone(string address) => GetCMSHandler()?.IsGone(address) == true;

    /// <summary>It has a path, as what ships with the tour; on the server, media have ids.</summary>
    internal static bool IsOwn(string address) => address.Contains('/');

    /// <summary>
    /// After something of a visit couldn't be loaded: where it is the tour's own, its author may have mistyped the name. Each is
    /// named once.
    /// </summary>
    internal static async Task TellIfMissing(string address)
    {
        if (IsOwn(address) && !await IsOnDevice(address) && toldMissing.Add(address))
            Log.Warning($"\"{address}\" is missing: this tour has no file of that name, or it is of a kind that can't be read.");
    }

    /// <summary>Whether the media of all scenes of a station can be shown without a network.</summary>
    public static async Task<CacheStatus> CheckIfStationContentCached(StationRecord station)
    {
        var objects = station.scenes.SelectMany(scene => scene.objects).Distinct().ToList();
        int cached = 0;
        foreach (var item in objects)
            if (await IsOnDevice(item.GetPathFromAssetType())) cached++;
        // Where nothing is to be fetched, all is there.
        if (cached == objects.Count) return CacheStatus.Cached;
        return cached == 0 ? CacheStatus.NotCached : CacheStatus.PartiallyCached;
    }

    /// <summary>Whether a visitor will miss nothing there without a network, not even the voice.</summary>
    public static async Task<bool> HasAllOf(StationRecord station)
    {
        foreach (var medium in station.Media)
            if (!await IsOnDevice(medium.GetPathFromAssetType())) return false;
        return true;
    }

    /// <summary>Whoever waits for an asset gets an answer, whatever happens in its source.</summary>
    private static async Task<Outcome<AssetDownloadResult>> Ask<T>(IUploadDownloadHandler source, string path, Action<float>? onProgress)
    {
        try
        {
            return await source.DownloadAsset<T>(path, onProgress);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            return new(UploadDownloadHandlerStatus.GenericError, null, error);
        }
    }

    private static void TellWhatUserCanMend(Outcome answer)
    {
        if (answer.Status == UploadDownloadHandlerStatus.OutOfDiskSpace) ContentPopups.ShowDiskIsFull();
        if (answer.Error is DamagedFileException damaged) ContentPopups.ShowDamaged(damaged.File);
        bool isTooLarge = answer.Status == UploadDownloadHandlerStatus.DataProcessingError && answer.Message.Contains("too large", StringComparison.Ordinal);
        if (isTooLarge && EditToolbar.IsShown()) ContentPopups.ShowError("Popup.Error.VistaIsTooLarge");
    }

    private static async Task<bool> IsOnDevice(string address)
    {
        foreach (var source in Sources)
            if (await source.IsOnDevice(address)) return true;
        return false;
    }

    private static bool MeansElsewhere(Outcome answer) =>
        answer.Status is UploadDownloadHandlerStatus.NotFound or UploadDownloadHandlerStatus.ParameterError;
}
