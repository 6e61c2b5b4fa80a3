namespace Lumavo.Network;

/// <summary>What the content server holds for this edition, and where in its tree of folders.</summary>
internal sealed class CmsCatalogue(CmsClient client)
{
    /// <summary>Ready-made objects stand in one folder for all.</summary>
    private const string BundleFolder = "38c07092-417f-4adf-86ef-7e7ab79b645e";

    private Dictionary<string, CmsFolderObject> folders = [];
    private bool hasFolders;

    /// <summary>False when the server doesn't answer; then no folder is known.</summary>
    public async Task<bool> LoadFolders()
    {
        var all = await client.GetFolders();
        // At once: another list may be in the making.
        var known = new Dictionary<string, CmsFolderObject>();
        foreach (var folder in all ?? []) known[folder.id] = folder;
        (folders, hasFolders) = (known, all != null);
        return hasFolders;
    }

    /// <summary>Without its folders, nobody could tell whose a file is.</summary>
    public async Task<Outcome<AssetListDownloadResult>> Load()
    {
        bool canList = hasFolders || (!client.IsSilent && await LoadFolders());
        var files = canList ? await client.GetFiles() : Outcome<List<CMSFileObject>>.Failure(UploadDownloadHandlerStatus.NotFound, "There is no answer");
        if (files.Result == null)
        {
            // A server that is silent or refuses is no error of the program.
            bool isDamaged = files.Status == UploadDownloadHandlerStatus.DataProcessingError;
            string reason = isDamaged ? "Error: can't parse list of files from CMS" : $"The content server doesn't list its files: {files.Message}";
            Logger.LogToUI(Logger.LogType.Logic, reason);
            return Outcome<AssetListDownloadResult>.Failure(files.Status, reason);
        }
        var bundles = await client.GetBundles() ?? [];
        string project = Global.Instance.settings.projectName;
        client.HasMedia = files.Result.Exists(file => Belongs(file, project));
        return await Work.Run(() => new AssetListDownloadResult
        {
            assets =
            [
                .. files.Result.Where(file => Belongs(file, project)).Select(ToEntry).DistinctBy(entry => entry.address),
                .. bundles.Where(bundle => bundle.platform_ios != "" && bundle.platform_android != "").Select(ToEntry),
            ],
        });
    }

    /// <summary>The names of all folders from the top, each with a slash behind it.</summary>
    public string PathOf(string? folderId) =>
        string.Concat(Upwards(folderId).Reverse().Select(folder => folder.name + "/"));

    /// <summary>None for a file outside any known folder.</summary>
    public CmsFolderObject? RootOf(CMSFileObject file) => Upwards(file.folder).LastOrDefault();

    /// <summary>Folders that contain each other end the walk.</summary>
    private IEnumerable<CmsFolderObject> Upwards(string? folderId)
    {
        var seen = new HashSet<string>();
        while (folderId != null && folders.TryGetValue(folderId, out var folder) && seen.Add(folderId))
        {
            yield return folder;
            folderId = folder.parent;
        }
    }

    /// <summary>Built bundles are files, too, but are listed as the objects that they hold.</summary>
    private bool Belongs(CMSFileObject file, string? project) =>
        (RootOf(file) is not { name: not "" } root || root.name == project) &&
        !AssetExtensions.Bundles.Contains(AssetExtensions.Of(file.filename_download));

    private AssetListEntry ToEntry(CMSFileObject file)
    {
        string name = Path.GetFileNameWithoutExtension(Files.ToPlainName(file.filename_download));
        string extension = AssetExtensions.Of(file.filename_disk);
        return new()
        {
            address = file.id,
            name = name,
            extension = extension,
            path = PathOf(file.folder) + name,
            fileType = file.type,
            folder = file.folder,
            modified = file.Modified,
            remoteFilePath = CmsClient.AddressOf(file.id),
            isFromWebCMS = true,
            isTransparentVideo = file.transparent,
            isGltfModel = AssetExtensions.Models.Contains(extension),
        };
    }

    private static AssetListEntry ToEntry(CmsAssetBundleObject bundle) => new()
    {
        address = bundle.id,
        name = bundle.title,
        extension = "bundle",
        path = bundle.local_path,
        fileType = "Assetbundle",
        folder = BundleFolder,
        remoteFilePath = "/",
        isFromWebCMS = true,
        createdBy = bundle.user_email,
    };
}
