namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Tells by folder, extension and origin what an asset is, and picks out what an author may use.</summary>
internal static class MediaSorting
{
    private const string Prefabs = "_Object Prefabs/", UnfinishedPrefabs = "_Object Prefabs_Development/";
    private const string Pictures = "_Vista Images/", Videos = "_Videos/", LoopingVideos = "_VideosLooping/", Sounds = "_Audio/";

    private static readonly string[] TypeFolders = [Prefabs, Pictures, Videos, LoopingVideos, Sounds];

    /// <summary>One entry for each medium, in the order of the catalogue. For workers.</summary>
    /// <param name="limitedTo">Who sees only what is theirs, everybody's or allowed to them; none sees all.</param>
    public static List<ObjectItemData> Sort(IReadOnlyCollection<AssetListEntry> assets, string? limitedTo, Func<string, bool> isAllowed)
    {
        // A server may have begun with what ships with the edition. Authors may call their own media alike.
        var servers = assets.Where(asset => asset.isFromWebCMS).ToList();
        var served = servers.Select(asset => asset.address).Concat(servers.Where(asset => MediaFolders.IsForAll(asset.path)).Select(asset => asset.name)).ToHashSet();
        // What ships with the edition may come in content packages, too.
        var listed = new HashSet<(ObjectAssetType, string)>();
        return
        [
            .. from asset in assets
               where IsMedium(asset) && (asset.isFromWebCMS || !IsServed(asset)) && (limitedTo is null || MaySee(asset, limitedTo, isAllowed))
               let kind = KindOf(asset)
               where kind != null && listed.Add((kind.Value, asset.address))
               select ToItem(asset, kind.Value),
        ];

        bool IsServed(AssetListEntry shipped) => served.Contains(shipped.name) || served.Contains(ShippedMedia.IdOf(shipped.address));
    }

    private static bool IsMedium(AssetListEntry asset) =>
        asset.address != "" && AssetExtensions.All.Contains(asset.extension) && !IsThumbnail(asset.name)
        && (IsServersBundle(asset) || asset.path == "" || TypeFolders.Any(folder => Lies(asset, folder)));

    /// <summary>Made by the program beside the medium that it shows.</summary>
    internal static bool IsThumbnail(string name) =>
        name.Contains("_256x256", StringComparison.Ordinal) || name.Contains("_thumbnail", StringComparison.OrdinalIgnoreCase);

    /// <summary>What ships with the edition is there for all who use it.</summary>
    private static bool MaySee(AssetListEntry asset, string login, Func<string, bool> isAllowed) =>
        !asset.isFromWebCMS || asset.path == "" || MediaFolders.IsOf(login, asset.path) || MediaFolders.IsForAll(asset.path) || isAllowed(asset.path)
        || (IsServersBundle(asset) && asset.createdBy == login);

    private static ObjectAssetType? KindOf(AssetListEntry asset)
    {
        bool isServersModel = asset.isFromWebCMS && AssetExtensions.Models.Contains(asset.extension);
        if (isServersModel) return ObjectAssetType.Gltf;
        if (IsServersBundle(asset) || Lies(asset, Prefabs) || Lies(asset, UnfinishedPrefabs)) return ObjectAssetType.Prefab;
        bool isAnywhere = asset.path == "";
        if (AssetExtensions.Videos.Contains(asset.extension) && (isAnywhere || Lies(asset, Videos) || Lies(asset, LoopingVideos)))
            return Lies(asset, LoopingVideos) || asset.address.Contains(LoopingVideos, StringComparison.Ordinal) ? ObjectAssetType.VideoLoop : ObjectAssetType.Video;
        if (AssetExtensions.Images.Contains(asset.extension) && (isAnywhere || Lies(asset, Pictures))) return ObjectAssetType.Image;
        return AssetExtensions.Audio.Contains(asset.extension) ? ObjectAssetType.Audio : null;
    }

    private static ObjectItemData ToItem(AssetListEntry asset, ObjectAssetType kind) => new()
    {
        type = kind,
        description = asset.path == "" ? asset.name : asset.path,
        sceneObject = ToRecord(asset, kind),
        bundleName = kind is ObjectAssetType.Prefab or ObjectAssetType.Gltf ? asset.name : "",
        assetAddress = asset.address,
        extension = asset.extension,
        isFromCMS = asset.isFromWebCMS,
        rootUserFolder = MediaFolders.OwnerOf(asset.path),
    };

    private static SceneObjectRecord ToRecord(AssetListEntry asset, ObjectAssetType type)
    {
        var (record, kind) = (new SceneObjectRecord { objectID = asset.name }, ObjectKind.Of(type));
        kind.TakeAddress(record, asset);
        if (asset.isFromWebCMS) record.ThumbnailGenerator = kind.ServersGenerator?.Invoke(asset);
        return record;
    }

    private static bool IsServersBundle(AssetListEntry asset) => asset.isFromWebCMS && AssetExtensions.Bundles.Contains(asset.extension);

    private static bool Lies(AssetListEntry asset, string folder) => asset.path.Contains(folder, StringComparison.Ordinal);
}
