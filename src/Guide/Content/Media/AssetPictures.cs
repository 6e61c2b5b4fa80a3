using System.Numerics;

namespace Lumavo.General;

/// <summary>Pictures of assets that are none themselves.</summary>
internal static class AssetPictures
{
    private static readonly Vector3 FromAbove = new(-1, -1, 1);
    private static Turnstile images, videos, objects;

    static AssetPictures()
    {
        Reset();
        Host.OnReset(Reset);
    }

    /// <summary>The picture in the size that is made of its own. Some wait for the next frame while the cores work on others; more would only fill the memory.</summary>
    public static Task<Texture?> OfImage(string address, Func<Texture, (int Width, int Height)> sizeOf, Action<float>? onProgress = null) => images.Run(async () =>
    {
        var loaded = await UploadDownloadManager.LoadAsset<SmallPicture>(address, onProgress);
        if (loaded.Result is not { Picture: { } picture } asset) return null;
        var size = sizeOf(picture);
        if (size == (picture.Width, picture.Height)) return picture;
        var scaled = await TextureScale.TextureGPUResize(picture, size.Width, size.Height);
        asset.GiveBack();
        return scaled;
    });

    /// <summary>
    /// The first picture, at most as high as given; for a transparent video with its transparency. The content server
    /// marks such videos itself, others are known by their record. None if it takes too long.
    /// </summary>
    public static Task<Texture?> OfVideo(AssetDownloadResult video, bool isAlphaPacked, int largestSide, double patience) => videos.Run(async () =>
    {
        if ((video.videoClip?.Path ?? video.videoPath) is not { } source) return null;
        using var late = new CancellationTokenSource();
        var limit = Timers.After(patience, late.Cancel, real: true);
        try
        {
            var frame = await VideoPicture.First(source, late.Token);
            if (video.isFromWebCMS ? video.isTransparentVideo : isAlphaPacked) frame = await MergeAlpha(frame);
            return Math.Max(frame.Width, frame.Height) <= largestSide
                ? frame
                : await TextureScale.TextureGPUResize(frame, (int)((float)frame.Width / frame.Height * largestSide), largestSide, mipmap: true);
        }
        catch (Exception error) when (error is InvalidDataException or OperationCanceledException)
        {
            Logger.LogToConsole($"There is no picture of the video: {error.Message}");
            return null;
        }
        finally
        {
            limit.Abort();
        }
    });

    /// <summary>One bar per column, mirrored at the middle.</summary>
    public static async Task<Texture> OfSound(AudioClip clip, int width, int height, Colour colour)
    {
        int samples = clip.Samples;
        byte[] pixels = await Work.Run(() =>
        {
            var values = new float[samples];
            int read = clip.Read(values, 0);
            return DrawBars(values.AsSpan(0, Math.Min(read, samples)), width, height, colour);
        });
        var picture = new Texture(width, height);
        picture.SetBytes(pixels);
        picture.Apply();
        return picture;
    }

    /// <summary>
    /// Loads the object, draws it alone and gives it back. One at a time, as models are large; the others wait for it only
    /// as long as its patience says.
    /// </summary>
    public static Task<Texture?> OfObject<T>(string address, int width, int height, double patience, Action<float>? onProgress = null) => objects.Run(async () =>
    {
        if (!Preview.CanDraw) return null;
        var loaded = await UploadDownloadManager.LoadAsset<T>(address, onProgress);
        if (loaded.Result is not { sceneNode: { } template } asset) return null;
        var node = template.Create(active: false);
        // Both take long; together they would hold up a frame.
        await Task.Yield();
        var picture = Preview.ShowsAnything(node) ? Preview.Render(node, FromAbove, width, height, readable: true) : null;
        node.DestroyNow();
        asset.GiveBack();
        return picture;
    }, patience);

    [System.Diagnostics.CodeAnalysis.MemberNotNull(nameof(images), nameof(videos), nameof(objects))]
    private static void Reset()
    {
        images = new(places: 4 * Environment.ProcessorCount);
        videos = new(places: Environment.ProcessorCount);
        objects = new();
    }

    internal static byte[] DrawBars(ReadOnlySpan<float> samples, int width, int height, Colour colour)
    {
        const float highest = 0.75f;
        byte[] pixels = new byte[width * height * 4];
        ReadOnlySpan<byte> ink = [(byte)(colour.R * 255), (byte)(colour.G * 255), (byte)(colour.B * 255), (byte)(colour.A * 255)];
        int step = samples.Length / width + 1;
        for (int column = 0; column < width; column++)
        {
            float loudness = column * step < samples.Length ? MathF.Tanh(2 * MathF.Abs(samples[column * step])) : 0;
            int half = (int)(height * highest * loudness);
            for (int y = Math.Max(0, height / 2 - half); y <= Math.Min(height - 1, height / 2 + half); y++)
                ink.CopyTo(pixels.AsSpan((y * width + column) * 4));
        }
        return pixels;
    }

    /// <summary>The left half has the colours; the red of the right half tells how much of them is seen.</summary>
    private static async Task<Texture> MergeAlpha(Texture packed)
    {
        int width = packed.Width / 2, height = packed.Height, stride = packed.Width * 4;
        byte[] source = packed.Bytes;
        byte[] merged = await Work.Run(() =>
        {
            byte[] pixels = new byte[width * height * 4];
            for (int y = 0; y < height; y++)
            {
                var row = pixels.AsSpan(y * width * 4, width * 4);
                source.AsSpan(y * stride, width * 4).CopyTo(row);
                for (int x = 0; x < width; x++) row[x * 4 + 3] = source[y * stride + (width + x) * 4];
            }
            return pixels;
        });
        var picture = new Texture(width, height);
        picture.SetBytes(merged);
        picture.Apply();
        return picture;
    }
}
