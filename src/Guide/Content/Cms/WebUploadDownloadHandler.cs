namespace Lumavo.Network;

/// <summary>
/// The content server as a source of assets: its catalogue, its files, kept on the device once fetched, and the place
/// for what authors make. An address is the id of a file or of a ready-made object.
/// </summary>
public sealed partial class WebUploadDownloadHandler : IUploadDownloadHandler
{
    private const double LongestListing = 10;

    private readonly CmsClient client = new();
    private readonly CmsCatalogue catalogue;
    private readonly CmsDownloads downloads;
    private readonly CmsUploads uploads;

    private AssetListDownloadResult? _assetListDownloadResult;
    private string? _lastUserEmail;

    public WebUploadDownloadHandler()
    {
        catalogue = new(client);
        downloads = new(client);
        uploads = new(client);
    }

    /// <inheritdoc cref="CmsClient.OnAssetGone"/>
    internal event Action<string>? OnAssetGone
    {
        add => client.OnAssetGone += value;
        remove => client.OnAssetGone -= value;
    }

    /// <summary>After each reload that worked.</summary>
    public event Action? OnAssetListDownloaded;

    /// <summary>None until the server listed its assets.</summary>
    public AssetListDownloadResult? AssetListDownloadResult => _assetListDownloadResult;

    /// <summary>When it was last asked for its assets, it didn't answer or refused.</summary>
    internal bool HasRefusedList { get; private set; }

    /// <summary>Ends when there is a catalogue, and at the latest when a server that doesn't answer has had its time.</summary>
    public Task Listed { get; private set; } = Task.CompletedTask;

    public Task InitHandler()
    {
        Global.Instance.userManager.OnUserLogin += () => ReloadFileList().Forget();
        return Listed = Task.WhenAny(ReloadFileList(), Clock.Delay(LongestListing, real: true));
    }

    public IUploadDownloadHandler.SupportedFeatures GetSupportedFeatures() =>
        new(supportsUpload: true, supportsDownload: true, supportsThumbnails: true, supportsDeletion: true);

    public async Task ReloadFileList()
    {
        Logger.LogToConsole("Updating CMS file list ...");
        _assetListDownloadResult = null;
        HasRefusedList = !(await catalogue.LoadFolders() && (await ListAllAssets()).IsSuccess);
        if (!HasRefusedList) OnAssetListDownloaded.Raise();
    }

    /// <summary>A catalogue made for another user isn't served.</summary>
    public async Task<Outcome<AssetListDownloadResult>> ListAllAssets()
    {
        string? login = UserManager.CurrentLogin;
        if (_assetListDownloadResult is { } known && (login == null || login == _lastUserEmail)) return known;
        var loaded = await catalogue.Load();
        HasRefusedList = !loaded.IsSuccess;
        if (loaded.Result is { } list) (_assetListDownloadResult, _lastUserEmail) = (list, login);
        return loaded;
    }

    public static bool IsAddressValid(string? address) => !string.IsNullOrEmpty(address) && !address.Contains('/');

    /// <summary>An empty entry when the catalogue doesn't hold the asset.</summary>
    public AssetListEntry FindAssetListEntryForUuid(string uuid)
    {
        var found = _assetListDownloadResult?.assets.FindAll(entry => entry.address == uuid) ?? [];
        if (found.Count > 1) Log.Error("Found multiple assets with the same uuid!");
        return found.Count > 0 ? found[0] : new();
    }

    /// <summary>The folder decides between assets of the same name.</summary>
    public string? FindUuidForAsset(string assetName, string assetExtension, string? parentFolder)
    {
        if (_assetListDownloadResult == null)
        {
            Logger.LogToConsole("Error: Can't find UUID, asset list not yet downloaded");
            return null;
        }
        var found = _assetListDownloadResult.assets.FindAll(entry => entry.name == assetName && entry.extension == assetExtension);
        if (found.Count == 1) return found[0].address;
        if (found.Count > 1 && !string.IsNullOrEmpty(parentFolder))
            return found.Find(entry => entry.folder == parentFolder) is { address: not "" } match ? match.address : null;
        Logger.LogToConsole(found.Count == 0
            ? $"Error: Asset {assetName}.{assetExtension} not found"
            : $"Error: Can't find unique asset with {assetName} (no parent name given)");
        return null;
    }

    /// <summary>What lies beside the medium under the given name, the newest first.</summary>
    internal IEnumerable<AssetListEntry> FindBeside(AssetListEntry medium, string name) =>
        (_assetListDownloadResult?.assets ?? []).Where(entry => entry.folder == medium.folder && entry.name == name).OrderByDescending(entry => entry.modified);

    public string GetPathForFolder(string? folderID) => catalogue.PathOf(folderID);
}
