using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Picture files that go on to others without being shown. For workers.</summary>
public static class PictureFile
{
    /// <summary>Whether nothing is missing of the picture; false also for a file that is none.</summary>
    public static bool IsWhole(string path)
    {
        using var codec = SKCodec.Create(path);
        if (codec is null) return false;
        // Every byte is read, however small the picture that comes of it.
        var size = codec.GetScaledDimensions(1 / 8f);
        using var pixels = new SKBitmap(new SKImageInfo(size.Width, size.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        return codec.GetPixels(pixels.Info, pixels.GetPixels()) == SKCodecResult.Success;
    }

    /// <summary>
    /// Writes a copy whose longer side is no longer than given: as JPEG, or as PNG if the picture can let something show
    /// through. Answers its path, which is the given one with the right extension.
    /// </summary>
    public static string WriteCopy(string path, string copy, int largestSide)
    {
        byte[] file = File.ReadAllBytes(path);
        bool hasAlpha = Texture.Inspect(file) is { HasAlpha: true };
        var picture = ImageFiles.Decode(file, largestSide);
        copy = Path.ChangeExtension(copy, hasAlpha ? "png" : "jpg");
        File.WriteAllBytes(copy, hasAlpha
            ? ImageFiles.Encode(picture, SKEncodedImageFormat.Png, 100)
            : ImageFiles.Encode(picture, SKEncodedImageFormat.Jpeg, JpegQuality));
        return copy;
    }

    private const int JpegQuality = 75;
}
