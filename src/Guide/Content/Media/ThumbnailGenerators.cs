namespace Lumavo.General;

/// <summary>Makes a small picture of an asset. The texture belongs to the caller; none means that there is no picture.</summary>
public interface IGenerateThumbnail
{
    Task<Texture?> GenerateThumbnail(string uuid, int width, int height);
}

/// <summary>The picture itself, with its shorter side as asked.</summary>
public sealed class ImageThumbnailGenerator : IGenerateThumbnail
{
    /// <summary>A thinner line is drawn thicker: in its own shape it would fill the memory.</summary>
    private const float Thinnest = 1 / 16f;

    public Task<Texture?> GenerateThumbnail(string uuid, int width, int height) => AssetPictures.OfImage(uuid, picture =>
    {
        float aspect = Math.Clamp((float)picture.Width / picture.Height, Thinnest, 1 / Thinnest);
        return aspect > 1 ? ((int)(aspect * height), height) : (width, (int)(width / aspect));
    });
}

/// <summary>The small picture that the content server makes of a large one, so that lists needn't fetch the large ones.</summary>
public sealed class ServersThumbnailGenerator : IGenerateThumbnail
{
    public async Task<Texture?> GenerateThumbnail(string uuid, int width, int height) =>
        UploadDownloadManager.GetCMSHandler() is { } server ? (await server.DownloadThumbnail(uuid)).Result?.texture : null;
}

/// <summary>The first picture of a video, in its own size.</summary>
public sealed class VideoThumbnailGenerator(bool isAlphaPacked = false) : IGenerateThumbnail
{
    private const int LargestSide = 1024;
    private const double Patience = 10;

    public async Task<Texture?> GenerateThumbnail(string uuid, int width, int height)
    {
        var loaded = await UploadDownloadManager.LoadAsset<VideoClip>(uuid);
        if (loaded.Result is not { } asset) return null;
        var picture = await AssetPictures.OfVideo(asset, isAlphaPacked, LargestSide, Patience);
        asset.GiveBack();
        return picture;
    }
}

/// <summary>The first picture of a film on the content server; whose film it is stores it there, so that others needn't fetch the whole film for it.</summary>
public sealed class ServersVideoThumbnailGenerator(bool isAlphaPacked) : IGenerateThumbnail
{
    public async Task<Texture?> GenerateThumbnail(string uuid, int width, int height)
    {
        if ((await Global.Instance.imageManager.GetThumbnailForVideo(uuid, square: false, isAlphaPacked: isAlphaPacked)).texture is not { } frame) return null;
        float scale = MathF.Min((float)width / frame.Width, (float)height / frame.Height);
        return scale >= 1 ? frame : await TextureScale.TextureGPUResize(frame, (int)(frame.Width * scale), (int)(frame.Height * scale));
    }
}

/// <summary>How loud a sound is over its time.</summary>
public sealed class AudioThumbnailGenerator : IGenerateThumbnail
{
    public async Task<Texture?> GenerateThumbnail(string uuid, int width, int height)
    {
        var loaded = await UploadDownloadManager.LoadAsset<AudioClip>(uuid);
        if (loaded.Result is not { audioClip: { } clip } asset) return null;
        var picture = await AssetPictures.OfSound(clip, width, height / 2, Colour.Black);
        asset.GiveBack();
        return picture;
    }
}

/// <summary>A ready-made object, seen from above at an angle.</summary>
public sealed class PrefabThumbnailGenerator : IGenerateThumbnail
{
    internal const double Patience = 10;

    public Task<Texture?> GenerateThumbnail(string uuid, int width, int height) => AssetPictures.OfObject<Template>(uuid, width, height, Patience);
}

/// <summary>A 3D model, seen from above at an angle.</summary>
public sealed class GltfThumbnailGenerator : IGenerateThumbnail
{
    public Task<Texture?> GenerateThumbnail(string uuid, int width, int height) =>
        AssetPictures.OfObject<GltfModelType>(uuid, width, height, PrefabThumbnailGenerator.Patience);
}
