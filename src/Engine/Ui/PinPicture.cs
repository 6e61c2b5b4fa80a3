/*
 * Draws the pin in fixed units of 190 by 260, scaled to the wanted height, and turns the bitmap
 * into a texture by way of an encoded PNG. Paint lays down a widened white silhouette, then the
 * coloured fill, then the icon's strokes, and this order makes the rim.
 */
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Paints a map's pin with a white icon in its head. The tip stands in the middle of the lower edge.</summary>
public static class PinPicture
{
    private const float Width = 190, Height = 260, Rim = 7, Head = Width / 2 - Rim, IconSize = 92;

    public const float Aspect = Width / Height;

    public static Texture Of(string icon, Colour colour, int height = 512)
    {
        // The width is cut to whole pixels: a height of 512 gives 374.
        using var picture = new SKBitmap((int)(height * Aspect), height, SKColorType.Rgba8888, SKAlphaType.Premul);
        using (var canvas = new SKCanvas(picture))
            Paint(canvas, icon, new SKColor((byte)(colour.R * 255), (byte)(colour.G * 255), (byte)(colour.B * 255)), height / Height);
        using var file = picture.Encode(SKEncodedImageFormat.Png, 100);
        return new Texture(Rendering.ImageFiles.Decode(file.ToArray(), height), mipmaps: true);
    }

    private static void Paint(SKCanvas canvas, string icon, SKColor colour, float scale)
    {
        canvas.Clear();
        canvas.Scale(scale);
        using var paint = new SKPaint { IsAntialias = true, Color = SKColors.White, StrokeJoin = SKStrokeJoin.Round, StrokeCap = SKStrokeCap.Round };
        using var shape = Shape();
        paint.Style = SKPaintStyle.StrokeAndFill;
        // Half of a stroke lies outside its path, so 14 leaves a rim of 7; the round join ends it
        // at the lower edge, 253 + 7 = 260.
        paint.StrokeWidth = 2 * Rim;
        canvas.DrawPath(shape, paint);
        (paint.Style, paint.Color) = (SKPaintStyle.Fill, colour);
        canvas.DrawPath(shape, paint);

        (paint.Style, paint.Color, paint.StrokeWidth) = (SKPaintStyle.Stroke, SKColors.White, 2);
        canvas.Translate((Width - IconSize) / 2, Width / 2 - IconSize / 2);
        // The stroke width of 2 counts in the icon's units and is scaled with them.
        canvas.Scale(IconSize / IconImage.Field);
        canvas.DrawPath(IconImage.PathOf(icon), paint);
    }

    /// <summary>A round head whose sides run softly down to the tip.</summary>
    private static SKPath Shape()
    {
        const float middle = Width / 2, tip = Height - Rim, turn = 0.55f * Head;
        using var outline = new SKPathBuilder();
        outline.MoveTo(middle, tip);
        // The last control point stands straight below the arc's start, both at x = 7, so side and
        // head meet without a kink.
        outline.CubicTo(middle - 8, tip - 34, middle - Head, middle + turn + 12, middle - Head, middle);
        outline.ArcTo(new SKRect(middle - Head, middle - Head, middle + Head, middle + Head), 180, 180, false);
        outline.CubicTo(middle + Head, middle + turn + 12, middle + 8, tip - 34, middle, tip);
        outline.Close();
        return outline.Detach();
    }
}
