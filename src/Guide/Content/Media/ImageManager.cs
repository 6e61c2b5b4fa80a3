namespace Lumavo.UI;

/// <summary>A picture as a texture, as a sprite over it, or both; neither means that there is none.</summary>
public readonly record struct Picture(Texture? texture, Sprite? sprite)
{
    public static Picture None => default;

    public bool Exists => texture != null;

    internal static Picture Of(Texture? texture) => new(texture, texture == null ? null : new Sprite(texture));
}

/// <summary>
/// Pictures of scene objects, scenes and stations, for the interface and for AR. They may be shown as long as one likes
/// and need not be given back.
/// </summary>
public sealed class ImageManager : Component
{
    private const int thumbWidth = 512, thumbHeight = 384, thumbSizeSquare = 512, maxThumbnailCacheSize = 20;
    private const int fullWidth = 2048, fullHeight = 1536;
    private const int LargestVideoPicture = 2048;

    /// <summary>Opening a video may take ten seconds; its first picture then has two.</summary>
    private const double VideoPatience = 12;
    private const double ObjectPatience = 5;

    private readonly PictureCache sceneVistas = new();
    private readonly PictureCache objectItemThumbnails = new(maxThumbnailCacheSize), squareThumbnails = new(maxThumbnailCacheSize);
    private readonly Dictionary<string, Task<Texture?>> videosInProgress = [];

    /// <summary>The object's picture; an image in full size unless a thumbnail will do.</summary>
    public Task<Picture> GetImageForObject(SceneObjectRecord item, bool generateThumbnail, Action<float>? onProgress = null)
    {
        if (item.GetPathFromAssetType() == "") return Task.FromResult(Picture.None);
        if (item.imagePath != "" && !generateThumbnail) return GetFullImage(item.imagePath, onProgress);
        return ObjectKind.Of(item).Thumbnail(this, item, false, onProgress);
    }

    /// <summary>For the whole screen: models and sounds are drawn for it.</summary>
    public Task<Texture?> GetFullImageForObject(SceneObjectRecord item) =>
        item.GetPathFromAssetType() == "" ? Task.FromResult<Texture?>(null) : ObjectKind.Of(item).Picture(this, item);

    /// <summary>For backgrounds, which blur what they show.</summary>
    public Task<Texture?> GetBlurredImageForObject(SceneObjectRecord item) => GetFullImageForObject(item);

    /// <summary>That of the object whose kind says most about a scene.</summary>
    public Task<Picture> GetFirstThumbnailForScene(SceneRecord? scene, bool excludeTriggerWarning = false)
    {
        var item = scene?.objects
            .Where(item => IsTelling(item) && !(item.imagePath != "" && excludeTriggerWarning && item.needsTriggerWarning))
            .MinBy(item => ObjectKind.Of(item).Telling);
        return item == null ? Task.FromResult(Picture.None) : GetImageForObject(item, generateThumbnail: true);
    }

    /// <summary>The chosen picture of the station, or that of the first object that has one.</summary>
    public async Task<Texture?> GetStationThumbnail(StationRecord station)
    {
        if (UploadDownloadManager.GetCMSHandler() is { } server) await server.Listed;
        if (await GetSquareThumbnail(station.thumbnailObject) is { } chosen) return chosen;
        return await GetSquareThumbnail(station.scenes.SelectMany(scene => scene.objects).FirstOrDefault(IsTelling));
    }

    public async Task<Texture?> GetHomeModeThumbnail(SceneRecord scene) =>
        (await UploadDownloadManager.LoadAsset<Sprite>(scene.homeModeThumbnail)).Result?.Picture;

    /// <summary>A clip of the app or a file on this device; neither when there is no video.</summary>
    public async Task<(VideoClip? Clip, string? Path)> GetVideoForObjectRecord(SceneObjectRecord item)
    {
        if (item.videoPath == "") return default;
        var video = (await UploadDownloadManager.LoadAsset<VideoClip>(item.videoPath)).Result;
        return video?.videoClip == null ? (null, video?.videoPath) : (video.videoClip, null);
    }

    /// <summary>The small picture that stands as a file beside the asset. A missing square one is replaced by the other.</summary>
    public async Task<Picture> GetThumbnailFromFile(string address, bool square, Action<float>? onProgress = null)
    {
        if (address == "") return Picture.None;
        if (await StoredThumbnails.Load(address, square, onProgress) is { Picture: { } texture } found)
        {
            ThumbnailsOf(square).Add(address, texture);
            return new(texture, found.sprite ?? new Sprite(texture));
        }
        if (!square) return Picture.None;
        var other = await GetThumbnailFromFile(address, square: false, onProgress);
        if (other.texture is { } picture) squareThumbnails.Add(address, picture);
        return other;
    }

    public async Task<Picture> GetThumbnailForImage(string address, bool generateThumbnail, bool square, Action<float>? onProgress = null)
    {
        if (!generateThumbnail) return await GetFullImage(address, onProgress);
        if (ThumbnailsOf(square).Get(address) is { } known) return Finished(known, onProgress);
        if (!UploadDownloadManager.IsOwn(address)) return await GetServersThumbnail(address, square, onProgress);
        if (await GetThumbnailFromFile(address, square, onProgress) is { Exists: true } stored) return stored;
        return await MakeThumbnail(address, square, onProgress);
    }

    /// <summary>The first picture of the video. One that has to be made is stored beside the video for others.</summary>
    public async Task<Picture> GetThumbnailForVideo(
        string address, bool square, Action<float>? onProgress = null, bool onlyCheckCache = false, bool isAlphaPacked = false)
    {
        if (ThumbnailsOf(square).Get(address) is { } known) return Finished(known, onProgress);
        if (onlyCheckCache) return Finished(null, onProgress);
        if (await GetThumbnailFromFile(address, square, onProgress) is { Exists: true } stored) return stored;

        if (!videosInProgress.TryGetValue(address, out var making)) making = videosInProgress[address] = Make();
        try { return Picture.Of(await making); }
        finally { videosInProgress.Remove(address); }

        async Task<Texture?> Make()
        {
            var loaded = await UploadDownloadManager.LoadAsset<VideoClip>(address, onProgress);
            if (loaded.Result is not { } video) return null;
            var frame = await AssetPictures.OfVideo(video, isAlphaPacked, LargestVideoPicture, VideoPatience);
            video.GiveBack();
            if (frame == null) return null;
            objectItemThumbnails.Add(address, frame);
            if (!UploadDownloadManager.IsOwn(address)) StoredThumbnails.Upload(frame, address, square).Forget();
            return frame;
        }
    }

    /// <summary>After AR ends. Pictures that are still shown stay until they no longer are.</summary>
    public void ClearFullImageCaches()
    {
        sceneVistas.Clear();
        Resources.FreeUnused().Forget();
    }

    public void RemoveImageFromCache(string imagePath) => sceneVistas.Remove(imagePath);

    private static bool IsTelling(SceneObjectRecord item) => item.GetPathFromAssetType() != "" && ObjectKind.Of(item).Telling != null;

    private async Task<Texture?> GetSquareThumbnail(SceneObjectRecord? item) =>
        item != null && IsTelling(item) ? (await ObjectKind.Of(item).Thumbnail(this, item, true, null)).texture : null;

    private async Task<Picture> GetFullImage(string address, Action<float>? onProgress)
    {
        if (sceneVistas.Get(address) is { } known) return Finished(known, onProgress);
        var loaded = await UploadDownloadManager.LoadAsset<Sprite>(address, onProgress);
        if (loaded.Result is not { Picture: { } full } asset) return Picture.None;
        sceneVistas.Add(address, full);
        return new(full, asset.sprite ?? new Sprite(full));
    }

    /// <summary>Drawn from the model or ready-made object unless a file stands beside it.</summary>
    internal async Task<Picture> GetThumbnailForShape<T>(string address, bool square, Action<float>? onProgress = null)
    {
        if (ThumbnailsOf(square).Get(address) is { } known) return Finished(known, onProgress);
        if (await GetThumbnailFromFile(address, square, onProgress) is { Exists: true } stored) return stored;
        if (await AssetPictures.OfObject<T>(address, thumbWidth, square ? thumbSizeSquare : thumbHeight, ObjectPatience, onProgress) is not { } picture)
            return Picture.None;
        ThumbnailsOf(square).Add(address, picture);
        return Picture.Of(picture);
    }

    internal Task<Texture?> GetPictureOfShape<T>(string address) => AssetPictures.OfObject<T>(address, fullWidth, fullHeight, ObjectPatience);

    internal Task<Texture?> GetPictureOfSound(string address) => DrawSound(address, fullWidth, Colour.White);

    internal async Task<Picture> GetThumbnailForAudio(string address, Action<float>? onProgress)
    {
        if (objectItemThumbnails.Get(address) is { } known) return Finished(known, onProgress);
        if (await DrawSound(address, thumbWidth, Colour.Black, onProgress) is not { } picture) return Picture.None;
        objectItemThumbnails.Add(address, picture);
        return Picture.Of(picture);
    }

    private static async Task<Texture?> DrawSound(string address, int width, Colour colour, Action<float>? onProgress = null)
    {
        var loaded = await UploadDownloadManager.LoadAsset<AudioClip>(address, onProgress);
        if (loaded.Result is not { audioClip: { } clip } sound) return null;
        var picture = await AssetPictures.OfSound(clip, width, width / 2, colour);
        sound.GiveBack();
        return picture;
    }

    private async Task<Picture> MakeThumbnail(string address, bool square, Action<float>? onProgress)
    {
        // A long line that grew to that height would fill the memory.
        var picture = await AssetPictures.OfImage(address, full => full.Height <= thumbSizeSquare
            ? (full.Width, full.Height)
            : (Math.Max(1, (int)MathF.Round((float)full.Width * thumbSizeSquare / full.Height, MidpointRounding.ToEven)), thumbSizeSquare), onProgress);
        if (picture != null) ThumbnailsOf(square).Add(address, picture);
        return Picture.Of(picture);
    }

    /// <summary>Where the server doesn't answer, a picture that is kept on the device is made small here. None is fetched for that.</summary>
    private async Task<Picture> GetServersThumbnail(string address, bool square, Action<float>? onProgress)
    {
        if (UploadDownloadManager.GetCMSHandler() is not { } server) return Picture.None;
        var loaded = await server.DownloadThumbnail(address, onProgress);
        if (loaded.IsSuccess) return Picture.Of(loaded.Result?.texture);
        Logger.LogToConsole($"Error: Failed to load CMS thumbnail for {address} ({loaded.Status}, {loaded.Message})");
        return await server.IsOnDevice(address) ? await MakeThumbnail(address, square, onProgress) : Picture.None;
    }

    private PictureCache ThumbnailsOf(bool square) => square ? squareThumbnails : objectItemThumbnails;

    private static Picture Finished(Texture? texture, Action<float>? onProgress)
    {
        onProgress?.Invoke(1);
        return Picture.Of(texture);
    }
}
