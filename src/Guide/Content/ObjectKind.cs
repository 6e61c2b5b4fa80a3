namespace Lumavo.General.Database.Records;

/// <summary>A kind of thing that stands in a scene: how a record names it, what loads it, its pictures, and what builds it.</summary>
internal sealed record ObjectKind(ObjectAssetType Type)
{
    /// <summary>In the order in which a record's addresses count.</summary>
    public static readonly ObjectKind[] All =
    [
        new(ObjectAssetType.Image)
        {
            AddressOf = item => item.imagePath,
            Load = UploadDownloadManager.LoadAsset<Sprite>,
            Generator = _ => new ImageThumbnailGenerator(),
            Thumbnail = (images, item, square, onProgress) => images.GetThumbnailForImage(item.imagePath, generateThumbnail: true, square, onProgress),
            Picture = async (images, item) => (await images.GetThumbnailForImage(item.imagePath, generateThumbnail: false, square: false)).texture,
            Build = (builder, item, scene, onProgress) => builder.AddVistaToScene(item, scene, onProgress),
            Telling = 0,
        },
        Film(ObjectAssetType.VideoLoop, item => item.videoPath?.Contains(SceneObjectRecord.LoopingVideos, StringComparison.Ordinal) == true ? item.videoPath : null),
        Film(ObjectAssetType.Video, item => item.videoPath),
        Shape<Template>(ObjectAssetType.Prefab, item => item.prefabPath, new PrefabThumbnailGenerator(), (builder, item, scene, onProgress) => builder.AddPrefabToScene(item, scene, onProgress)),
        new(ObjectAssetType.Audio)
        {
            AddressOf = item => item.audioPath,
            Load = UploadDownloadManager.LoadAsset<AudioClip>,
            Generator = _ => new AudioThumbnailGenerator(),
            Thumbnail = (images, item, _, onProgress) => images.GetThumbnailForAudio(item.audioPath, onProgress),
            Picture = (images, item) => images.GetPictureOfSound(item.audioPath),
        },
        Shape<GltfModelType>(ObjectAssetType.Gltf, item => item.gltfPath, new GltfThumbnailGenerator(), (builder, item, scene, onProgress) => builder.AddGltfModelToScene(item, scene, onProgress)),
    ];

    public required Func<SceneObjectRecord, string?> AddressOf { get; init; }

    public required Func<string, Action<float>?, Task<Outcome<AssetDownloadResult>>> Load { get; init; }

    /// <summary>Makes the small picture that is stored for lists.</summary>
    public required Func<SceneObjectRecord, IGenerateThumbnail> Generator { get; init; }

    /// <summary>The small picture, square or not.</summary>
    public required Func<ImageManager, SceneObjectRecord, bool, Action<float>?, Task<Picture>> Thumbnail { get; init; }

    /// <summary>For the whole screen.</summary>
    public required Func<ImageManager, SceneObjectRecord, Task<Texture?>> Picture { get; init; }

    /// <summary>None for what has no place in the scene.</summary>
    public Func<SceneBuilder, SceneObjectRecord, Node, Action<float>?, Task<PlacedObject>>? Build { get; init; }

    /// <summary>The object with the lowest stands for its scene; none never does.</summary>
    public int? Telling { get; init; }

    /// <summary>An object without any address counts as a picture.</summary>
    public static ObjectKind Of(SceneObjectRecord item) => All.FirstOrDefault(kind => kind.Names(item)) ?? All[0];

    /// <summary>As what it is built; none if there is nothing to see.</summary>
    public static ObjectKind? InScene(SceneObjectRecord item) => All.FirstOrDefault(kind => kind.Build != null && kind.Names(item));

    public bool Names(SceneObjectRecord item) => !string.IsNullOrEmpty(AddressOf(item));

    private static ObjectKind Film(ObjectAssetType type, Func<SceneObjectRecord, string?> addressOf) => new(type)
    {
        AddressOf = addressOf,
        Load = UploadDownloadManager.LoadAsset<VideoClip>,
        Generator = item => new VideoThumbnailGenerator(item.isAlphaPackedVideo),
        Thumbnail = (images, item, _, onProgress) => images.GetThumbnailForVideo(item.videoPath, square: false, onProgress, isAlphaPacked: item.isAlphaPackedVideo),
        Picture = async (images, item) => (await images.GetThumbnailForVideo(item.videoPath, square: false, isAlphaPacked: item.isAlphaPackedVideo)).texture,
        Build = (builder, item, scene, onProgress) => builder.AddVideoToScene(item, scene, onProgress),
        Telling = 2,
    };

    private static ObjectKind Shape<T>(
        ObjectAssetType type, Func<SceneObjectRecord, string> addressOf, IGenerateThumbnail generator,
        Func<SceneBuilder, SceneObjectRecord, Node, Action<float>?, Task<PlacedObject>> build) => new(type)
    {
        AddressOf = addressOf,
        Load = UploadDownloadManager.LoadAsset<T>,
        Generator = _ => generator,
        Thumbnail = (images, item, square, onProgress) => images.GetThumbnailForShape<T>(addressOf(item), square, onProgress),
        Picture = (images, item) => images.GetPictureOfShape<T>(addressOf(item)),
        Build = build,
        Telling = 1,
    };
}
