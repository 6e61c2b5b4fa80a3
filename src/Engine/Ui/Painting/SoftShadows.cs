using System.Numerics;
using System.Runtime.InteropServices;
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
        var info = new SKImageInfo(width + kind.Reach * 2, height + kind.Reach * 2, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        if (width <= kind.Depth * 2 || height <= kind.Depth * 2)
        {
            using var surface = SKSurface.Create(info);
            using var paint = new SKPaint { Color = colour.ToSkia() };
            using var small = Blur(kind, width, height);
            surface.Canvas.DrawImage(small, 0, 0, paint);
            return surface.Snapshot();
        }
        if (!Corners.TryGetValue(kind, out var corners)) corners = Corners[kind] = Blur(kind, kind.Depth * 2 + 1, kind.Depth * 2 + 1);
        using var pixels = new SKBitmap(info);
        using var source = corners.PeekPixels();
        Spread(source, pixels, colour.ToSkia());
        pixels.SetImmutable();
        return SKImage.FromBitmap(pixels);
    }

    /// <summary>Copies the corners and repeats what lies between them: all drawn together, each of the many pixels would be weighed anew.</summary>
    private static void Spread(SKPixmap corners, SKBitmap picture, SKColor colour)
    {
        Span<uint> tints = stackalloc uint[256];
        for (int alpha = 0; alpha < tints.Length; alpha++) tints[alpha] = (uint)SKPMColor.PreMultiply(colour.WithAlpha((byte)(alpha * colour.Alpha / 255)));

        int middle = corners.Width / 2, width = picture.Width, height = picture.Height;
        var source = corners.GetPixelSpan<byte>();
        var target = MemoryMarshal.Cast<byte, uint>(picture.GetPixelSpan());
        for (int y = 0; y < corners.Height; y++)
        {
            var from = source.Slice(y * corners.RowBytes, corners.Width);
            var to = target.Slice((y <= middle ? y : height - corners.Height + y) * width, width);
            for (int x = 0; x < middle; x++) (to[x], to[width - 1 - x]) = (tints[from[x]], tints[from[^(x + 1)]]);
            to[middle..^middle].Fill(tints[from[middle]]);
        }
        var even = target.Slice(middle * width, width);
        for (int y = middle + 1; y < height - middle; y++) even.CopyTo(target.Slice(y * width, width));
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
