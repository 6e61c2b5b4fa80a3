using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>
/// Blurred rounded rectangles. Blurring is slow, so each kind of corner is blurred once and stretched as nine slices
/// to the sizes that are needed; these pictures are kept and copied pixel by pixel.
/// </summary>
internal static class SoftShadows
{
    /// <summary>How far a shadow reaches, in shares of its softness: three standard deviations, each half of it.</summary>
    public const float Reach = 1.5f;

    private const long MostBytes = 48 << 20;

    private static readonly Dictionary<Kind, SKImage> Corners = [];
    private static readonly Dictionary<(Kind, int Width, int Height, Colour), SKImage> Kept = [];
    private static long keptBytes;

    /// <summary>All in whole pixels, so that nearly equal shadows share a picture.</summary>
    private readonly record struct Kind(int Softness, int TopLeft, int TopRight, int BottomRight, int BottomLeft)
    {
        public int Reach => (int)MathF.Ceiling(Softness * SoftShadows.Reach) + 1;

        /// <summary>Pixels from an edge to where the shadow is even.</summary>
        public int Depth => Reach + Math.Max(Math.Max(TopLeft, TopRight), Math.Max(BottomRight, BottomLeft));
    }

    /// <param name="offset">From the shape to its shadow, y down.</param>
    /// <param name="isCovered">Whether the shape lies opaque on its shadow, so that the middle needs no painting.</param>
    public static void Paint(SKCanvas canvas, Vector2 size, Corners corners, Vector2 offset, float softness, Colour colour, bool isCovered)
    {
        var matrix = canvas.TotalMatrix;
        float scale = MathF.Sqrt(MathF.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        if (scale < 1e-4f) return;

        int width = Math.Max(1, (int)MathF.Round(size.X * scale)), height = Math.Max(1, (int)MathF.Round(size.Y * scale));
        corners = corners.Within(size);
        var kind = new Kind(Round(softness), Round(corners.TopLeft), Round(corners.TopRight), Round(corners.BottomRight), Round(corners.BottomLeft));
        var picture = Get(kind, width, height, colour);
        canvas.Save();
        if (isCovered) Uncover(canvas, size, corners);
        if (matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 })
        {
            canvas.ResetMatrix();
            canvas.DrawImage(picture, MathF.Round(matrix.TransX + offset.X * scale) - kind.Reach, MathF.Round(matrix.TransY + offset.Y * scale) - kind.Reach);
        }
        else
        {
            canvas.Translate(offset.X, offset.Y);
            canvas.Scale(1 / scale);
            canvas.DrawImage(picture, -kind.Reach, -kind.Reach, new SKSamplingOptions(SKFilterMode.Linear));
        }
        canvas.Restore();

        int Round(float length) => (int)MathF.Round(length * scale);
    }

    /// <summary>Leaves out the largest upright rectangle that the shape surely covers.</summary>
    private static void Uncover(SKCanvas canvas, Vector2 size, Corners corners)
    {
        const float cornerShare = 0.3f;
        float inset = cornerShare * Math.Max(Math.Max(corners.TopLeft, corners.TopRight), Math.Max(corners.BottomRight, corners.BottomLeft)) + 3;
        if (size.X > inset * 2 && size.Y > inset * 2) canvas.ClipRect(new(inset, inset, size.X - inset, size.Y - inset), SKClipOperation.Difference);
    }

    private static SKImage Get(Kind kind, int width, int height, Colour colour)
    {
        var key = (kind, width, height, colour);
        if (Kept.TryGetValue(key, out var known)) return known;
        long bytes = (width + kind.Reach * 2L) * (height + kind.Reach * 2L) * 4;
        if (keptBytes + bytes > MostBytes) Clear();
        keptBytes += bytes;
        return Kept[key] = Stretch(kind, width, height, colour);
    }

    private static SKImage Stretch(Kind kind, int width, int height, Colour colour)
    {
        int reach = kind.Reach, middle = kind.Reach + kind.Depth;
        using var surface = SKSurface.Create(new SKImageInfo(width + reach * 2, height + reach * 2, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var paint = new SKPaint { Color = colour.ToSkia() };
        if (width <= kind.Depth * 2 || height <= kind.Depth * 2)
        {
            using var small = Blur(kind, width, height);
            surface.Canvas.DrawImage(small, 0, 0, paint);
            return surface.Snapshot();
        }
        if (!Corners.TryGetValue(kind, out var corners)) corners = Corners[kind] = Blur(kind, kind.Depth * 2 + 1, kind.Depth * 2 + 1);
        surface.Canvas.DrawImageNinePatch(
            corners, new(middle, middle, middle + 1, middle + 1), new(0, 0, width + reach * 2, height + reach * 2),
            SKFilterMode.Nearest, paint);
        return surface.Snapshot();
    }

    private static SKImage Blur(Kind kind, int width, int height)
    {
        int reach = kind.Reach;
        using var surface = SKSurface.Create(new SKImageInfo(width + reach * 2, height + reach * 2, SKColorType.Alpha8, SKAlphaType.Premul));
        using var blur = kind.Softness > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, kind.Softness / 2f) : null;
        using var paint = new SKPaint { IsAntialias = true, MaskFilter = blur };
        using var outline = Shapes.Outline(new(reach, reach, reach + width, reach + height), new(kind.TopLeft, kind.TopRight, kind.BottomRight, kind.BottomLeft));
        surface.Canvas.DrawRoundRect(outline, paint);
        return surface.Snapshot();
    }

    private static void Clear()
    {
        foreach (var picture in Kept.Values) picture.Dispose();
        foreach (var picture in Corners.Values) picture.Dispose();
        Kept.Clear();
        Corners.Clear();
        keptBytes = 0;
    }
}
