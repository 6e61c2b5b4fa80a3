/*
 * Lends out one shared SKPaint, draws and clips rounded rectangles, and turns engine values into
 * SkiaSharp's. Each brush first clears what the one before left on the paint, so a shape must be
 * drawn before the next brush is asked for. Nothing locks the paint or the shared radii, so calls
 * must not overlap.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>The one paint that all graphics share, made ready for the next shape. Nobody keeps what he gets.</summary>
internal static class Brushes
{
    private static readonly SKPaint Paint = new() { IsAntialias = true };

    public static SKPaint Of(Colour colour)
    {
        Clean();
        Paint.Color = colour.ToSkia();
        return Paint;
    }

    /// <summary>Takes the shader over and ends it with the next brush.</summary>
    public static SKPaint Of(SKShader shader)
    {
        Clean();
        Paint.Color = SKColors.Black;
        Paint.Shader = shader;
        return Paint;
    }

    /// <summary>For pictures: the colour is multiplied with theirs.</summary>
    public static SKPaint Tint(Colour colour)
    {
        Clean();
        // Alpha goes on the paint and the colour, made opaque, into the filter; otherwise alpha
        // would count twice. Full white changes nothing and needs no filter.
        Paint.Color = SKColors.White.WithAlpha(colour.ToSkia().Alpha);
        if (colour is not { R: >= 1, G: >= 1, B: >= 1 }) Paint.ColorFilter = SKColorFilter.CreateBlendMode(colour.WithAlpha(1).ToSkia(), SKBlendMode.Modulate);
        return Paint;
    }

    private static void Clean()
    {
        // Shader and filter are taken off before they are disposed, so the paint never refers to a
        // dead one.
        if (Paint.Shader is { } shader)
        {
            Paint.Shader = null;
            shader.Dispose();
        }
        if (Paint.ColorFilter is { } filter)
        {
            Paint.ColorFilter = null;
            filter.Dispose();
        }
    }
}

/// <summary>Rectangles with rounded corners.</summary>
internal static class Shapes
{
    private static readonly SKPoint[] Radii = new SKPoint[4];

    public static void Fill(SKCanvas canvas, Vector2 size, Corners corners, SKPaint paint)
    {
        var area = new SKRect(0, 0, size.X, size.Y);
        corners = corners.Within(size);
        if (corners.IsSquare) canvas.DrawRect(area, paint);
        else if (corners == new Corners(corners.TopLeft)) canvas.DrawRoundRect(area, corners.TopLeft, corners.TopLeft, paint);
        else
        {
            using var outline = Outline(area, corners);
            canvas.DrawRoundRect(outline, paint);
        }
    }

    public static void Clip(SKCanvas canvas, SKRect area, Corners corners)
    {
        if (corners.IsSquare)
        {
            canvas.ClipRect(area, antialias: true);
            return;
        }
        using var outline = Outline(area, corners);
        canvas.ClipRoundRect(outline, antialias: true);
    }

    /// <summary>
    /// The caller owns the outline and must dispose it. SkiaSharp expects the radii clockwise from
    /// the top left.
    /// </summary>
    public static SKRoundRect Outline(SKRect area, Corners corners)
    {
        Radii[0] = new(corners.TopLeft, corners.TopLeft);
        Radii[1] = new(corners.TopRight, corners.TopRight);
        Radii[2] = new(corners.BottomRight, corners.BottomRight);
        Radii[3] = new(corners.BottomLeft, corners.BottomLeft);
        var outline = new SKRoundRect();
        outline.SetRectRadii(area, Radii);
        return outline;
    }
}

internal static class SkiaValues
{
    public static SKColor ToSkia(this Colour colour) => new(Byte(colour.R), Byte(colour.G), Byte(colour.B), Byte(colour.A));

    /// <summary>
    /// Matrix3x2 multiplies row vectors and SKMatrix column vectors, so M12 and M21 change places.
    /// </summary>
    public static SKMatrix ToSkia(this in Matrix3x2 matrix) =>
        new(matrix.M11, matrix.M21, matrix.M31, matrix.M12, matrix.M22, matrix.M32, 0, 0, 1);

    /// <summary>
    /// Clamping comes first, as a part above 1 wouldn't fit into a byte: 1.2 becomes 255, 0.5
    /// becomes 128.
    /// </summary>
    private static byte Byte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
