using SkiaSharp;

namespace Lumavo.ContentServer;

/// <summary>Pictures in the size that a device asks for.</summary>
internal static class PictureScaler
{
    private const int LargestSide = 2048;

    /// <summary>A hundred million take 400 MB while they are scaled.</summary>
    private const long MostPixels = 100_000_000;

    /// <summary>Fills the size and cuts off what stands over. Without a size, the whole picture up to the largest side.</summary>
    public static byte[] Cover(string path, int width, int height, SKEncodedImageFormat format)
    {
        using var picture = Read(path);
        if (width <= 0 || height <= 0) return Encode(Fit(picture, LargestSide, LargestSide), format);
        (width, height) = (Math.Min(width, LargestSide), Math.Min(height, LargestSide));
        float scale = Math.Max((float)width / picture.Width, (float)height / picture.Height);
        var part = SKRect.Create((picture.Width - width / scale) / 2, (picture.Height - height / scale) / 2, width / scale, height / scale);
        return Encode(Draw(picture, part, width, height), format);
    }

    /// <summary>Keeps the proportions; nothing is enlarged.</summary>
    public static byte[] Inside(string path, int width, int height, SKEncodedImageFormat format)
    {
        using var picture = Read(path);
        return Encode(Fit(picture, Math.Clamp(width, 1, LargestSide), Math.Clamp(height, 1, LargestSide)), format);
    }

    /// <summary>JPEG can't hold transparency.</summary>
    public static SKEncodedImageFormat FormatOf(string type) => type switch
    {
        "image/jpeg" => SKEncodedImageFormat.Jpeg,
        "image/webp" => SKEncodedImageFormat.Webp,
        _ => SKEncodedImageFormat.Png,
    };

    private static SKImage Read(string path)
    {
        using var encoded = SKImage.FromEncodedData(path) ?? throw new InvalidDataException("The file is no picture.");
        if ((long)encoded.Width * encoded.Height > MostPixels) throw new InvalidDataException("The picture is too large.");
        // Drawn as it is, a damaged one would leave nothing but an empty picture.
        return encoded.ToRasterImage(ensurePixelData: true) ?? throw new InvalidDataException("The picture is damaged.");
    }

    private static SKImage Fit(SKImage picture, int width, int height)
    {
        float scale = Math.Min(1, Math.Min((float)width / picture.Width, (float)height / picture.Height));
        int toWidth = Math.Max(1, (int)MathF.Round(picture.Width * scale)), toHeight = Math.Max(1, (int)MathF.Round(picture.Height * scale));
        return Draw(picture, SKRect.Create(picture.Width, picture.Height), toWidth, toHeight);
    }

    private static SKImage Draw(SKImage picture, SKRect part, int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        surface.Canvas.DrawImage(picture, part, SKRect.Create(width, height), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return surface.Snapshot();
    }

    private static byte[] Encode(SKImage picture, SKEncodedImageFormat format)
    {
        const int quality = 92;
        using (picture)
        using (var data = picture.Encode(format, quality)) return data.ToArray();
    }
}
