/*
 * Turns a text into a QR matrix with one cell per module, enlarges that to a square bitmap, and
 * for a texture passes the bitmap through PNG into the image decoder.
 */
using SkiaSharp;
using ZXing;
using ZXing.Common;
using ZXing.QrCode;

namespace Lumavo.Engine;

/// <summary>Paints a text as a QR code with its quiet zone.</summary>
public static class CodePicture
{
    /// <summary>
    /// Counted in modules on each side, so a code of 21 modules becomes 27 cells wide.
    /// </summary>
    private const int Quiet = 3;

    /// <summary>As a texture, sharp at any size that is a multiple of its own.</summary>
    public static Texture Of(string text, int side = 256)
    {
        using var picture = Paint(text, inverted: false, side);
        using var file = picture.Encode(SKEncodedImageFormat.Png, 100);
        return new Texture(Rendering.ImageFiles.Decode(file.ToArray(), side), mipmaps: false) { Filter = TextureFilter.Nearest };
    }

    /// <summary>
    /// The caller owns the bitmap and must dispose it.
    /// </summary>
    internal static SKBitmap Paint(string text, bool inverted, int side = 512)
    {
        // Size zero yields the smallest matrix, which leaves all scaling to Enlarge.
        var code = new QRCodeWriter().encode(text, BarcodeFormat.QR_CODE, 0, 0, new Dictionary<EncodeHintType, object>
        {
            [EncodeHintType.MARGIN] = Quiet,
            [EncodeHintType.CHARACTER_SET] = "UTF-8",
        });
        return Enlarge(code, inverted, side);
    }

    private static SKBitmap Enlarge(BitMatrix code, bool inverted, int side)
    {
        var (ink, paper) = inverted ? (SKColors.White, SKColors.Black) : (SKColors.Black, SKColors.White);
        var picture = new SKBitmap(side, side, SKColorType.Rgba8888, SKAlphaType.Opaque);
        using var canvas = new SKCanvas(picture);
        using var paint = new SKPaint { Color = ink };
        canvas.Clear(paper);
        // From here on one unit is one cell: 27 cells on 270 pixels get 10 each, on 256 about
        // 9.48.
        canvas.Scale(side / (float)code.Width);
        for (var y = 0; y < code.Height; y++)
        {
            for (var x = 0; x < code.Width; x++)
            {
                if (code[x, y]) canvas.DrawRect(x, y, 1, 1, paint);
            }
        }
        return picture;
    }
}
