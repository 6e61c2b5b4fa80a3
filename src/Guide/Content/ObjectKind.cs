namespace Lumavo.General.Database.Records;

/// <summary>A kind of thing that stands in a scene: how a record names it, what loads it, its pictures, and what builds it.</summary>
internal sealed record ObjectKind(ObjectAssetType Type)
{
    /// <summary>In the order in which a record's addresses count.</summary>
    public static readonly ObjectKind[] All =
    [
        new(ObjectAssetType.Image)
        {
            Icon = "image",
            AddressOf = item => item.imagePath,
            TakeAddress = (item, asset) => item.imagePath = asset.address,
            ServersGenerator = _ => new ServersThumbnailGenerator(),
            Load = UploadDownloadManager.LoadAsset<Sprite>,
            Generator = _ => new ImageThumbnailGenerator(),
            Thumbnail = (images, item, square, onProgress) => images.GetThumbnailForImage(item.imagePath, generateThumbnail: true, square, onProgress),
            Picture = async (images, item) => (await images.GetThumbnailForImage(item.imagePath, generateThumbnail: false, square: false)).texture,
            Build = (builder, item, scene, onProgress) => builder.AddVistaToScene(item, scene, onProgress),
            Telling = 0,
        },
        Film(ObjectAssetType.VideoLoop, "repeat",
            item => item.videoPath?.Contains(SceneObjectRecord.LoopingVideos, StringComparison.Ordinal) == true ? item.videoPath : null),
        Film(ObjectAssetType.Video, "film", item => item.videoPath),
        Shape<Template>(
            ObjectAssetType.Prefab, item => item.prefabPath, (item, asset) => item.prefabPath = asset.address, new PrefabThumbnailGenerator(),
            (builder, item, scene, onProgress) => builder.AddPrefabToScene(item, scene, onProgress)),
        new(ObjectAssetType.Audio)
        {
            Icon = "music",
            AddressOf = item => item.audioPath,
            TakeAddress = (item, asset) => item.audioPath = asset.address,
            Load = UploadDownloadManager.LoadAsset<AudioClip>,
            Generator = _ => new AudioThumbnailGenerator(),
            Thumbnail = (images, item, _, onProgress) => images.GetThumbnailForAudio(item.audioPath, onProgress),
            Picture = (images, item) => images.GetPictureOfSound(item.audioPath),
        },
        Shape<GltfModelType>(
            ObjectAssetType.Gltf, item => item.gltfPath, (item, asset) => item.gltfPath = asset.address, new GltfThumbnailGenerator(),
            (builder, item, scene, onProgress) => builder.AddGltfModelToScene(item, scene, onProgress)),
    ];

    /// <summary>In the author's lists.</summary>
    public required string Icon { get; init; }

    public required Func<SceneObjectRecord, string?> AddressOf { get; init; }

    /// <summary>Makes the record one of an asset of this kind.</summary>
    public required Action<SceneObjectRecord, AssetListEntry> TakeAddress { get; init; }

    public required Func<string, Action<float>?, Task<Outcome<AssetDownloadResult>>> Load { get; init; }

    /// <summary>Makes the small picture that is stored for lists.</summary>
    public required Func<SceneObjectRecord, IGenerateThumbnail> Generator { get; init; }

    /// <summary>The same for what a server hands out, if that has small pictures of its own.</summary>
    public Func<AssetListEntry, IGenerateThumbnail>? ServersGenerator { get; init; }

    /// <summary>The small picture, square or not.</summary>
    public required Func<ImageManager, SceneObjectRecord, bool, Action<float>?, Task<Picture>> Thumbnail { get; init; }

    /// <summary>For the whole screen.</summary>
    public required Func<ImageManager, SceneObjectRecord, Task<Texture?>> Picture { get; init; }

    /// <summary>None for what has no place in the scene.</summary>
    public Func<SceneBuilder, SceneObjectRecord, Node, Action<float>?, Task<PlacedObject>>? Build { get; init; }

    /// <summary>The object with the lowest stands for its scene; none never does.</summary>
    public int? Telling { get; init; }

    public static ObjectKind Of(ObjectAssetType type) => All.First(kind => kind.Type == type);

    /// <summary>An object without any address counts as a picture.</summary>
    public static ObjectKind Of(SceneObjectRecord item) => All.FirstOrDefault(kind => kind.Names(item)) ?? All[0];

    /// <summary>As what it is built; none if there is nothing to see.</summary>
    public static ObjectKind? InScene(SceneObjectRecord item) => All.FirstOrDefault(kind => kind.Build != null && kind.Names(item));

    public bool Names(SceneObjectRecord item) => !string.IsNullOrEmpty(AddressOf(item));

    private static ObjectKind Film(ObjectAssetType type, string icon, Func<SceneObjectRecord, string?> addressOf) => new(type)
    {
        Icon = icon,
        AddressOf = addressOf,
        TakeAddress = (item, asset) =>
            (item.videoPath, item.isLooping, item.isAlphaPackedVideo) = (asset.address, type == ObjectAssetType.VideoLoop, asset.isTransparentVideo),
        ServersGenerator = static asset => new ServersVideoThumbnailGenerator(asset.isTransparentVideo),
        Load = UploadDownloadManager.LoadAsset<VideoClip>,
        Generator = item => new VideoThumbnailGenerator(item.isAlphaPackedVideo),
        Thumbnail = (images, item, _, onProgress) => images.GetThumbnailForVideo(item.videoPath, square: false, onProgress, isAlphaPacked: item.isAlphaPackedVideo),
        Picture = async (images, item) => (await images.GetThumbnailForVideo(item.videoPath, square: false, isAlphaPacked: item.isAlphaPackedVideo)).texture,
        Build = (builder, item, scene, onProgress) => builder.AddVideoToScene(item, scene, onProgress),
        Telling = 2,
    };

    private static ObjectKind Shape<T>(
        ObjectAssetType type, Func<SceneObjectRecord, string> addressOf, Action<SceneObjectRecord, AssetListEntry> takeAddress, IGenerateThumbnail generator,
        Func<SceneBuilder, SceneObjectRecord, Node, Action<float>?, Task<PlacedObject>> build) => new(type)
    {
        Icon = "box",
        AddressOf = addressOf,
        TakeAddress = takeAddress,
        Load = UploadDownloadManager.LoadAsset<T>,
        Generator = _ => generator,
        Thumbnail = (images, item, square, onProgress) => images.GetThumbnailForShape<T>(addressOf(item), square, onProgress),
        Picture = (images, item) => images.GetPictureOfShape<T>(addressOf(item)),
        Build = build,
        Telling = 1,
    };
}
