using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>
/// Blurred rounded rectangles. Blurring is slow, so each kind is blurred once, no larger than its corners need, and kept;
/// what lies between the corners is stretched.
/// </summary>
internal static class SoftShadows
{
    /// <summary>How far a shadow reaches, in shares of its softness: three standard deviations, each half of it.</summary>
    public const float Reach = 1.5f;

    private const long MostBytes = 48 << 20;

    /// <summary>Up to so many pixels the whole shadow is kept: to copy it is quicker still than to stretch it.</summary>
    private const int MostAreaKept = 512 * 512;

    private static readonly Dictionary<(Kind, int Width, int Height, Colour), SKImage> Kept = [];
    private static readonly SKPaint Plain = new();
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
        var picture = width * height <= MostAreaKept ? Get(kind, width, height, colour) : GetCorners(kind, width, height, colour);
        var whole = new SKRectI(-kind.Reach, -kind.Reach, width + kind.Reach, height + kind.Reach);
        canvas.Save();
        if (isCovered) Uncover(canvas, size, corners);
        if (matrix is { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 })
        {
            canvas.ResetMatrix();
            whole.Offset((int)MathF.Round(matrix.TransX + offset.X * scale), (int)MathF.Round(matrix.TransY + offset.Y * scale));
            Stretch(canvas, picture, whole);
        }
        else
        {
            canvas.Translate(offset.X, offset.Y);
            canvas.Scale(1 / scale);
            var (x, y) = (picture.Width / 2, picture.Height / 2);
            canvas.DrawImageNinePatch(picture, new(x, y, x + 1, y + 1), whole, SKFilterMode.Linear, Plain);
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

    /// <summary>Corners are copied pixel by pixel. All nine parts drawn together would take ten times as long.</summary>
    private static void Stretch(SKCanvas canvas, SKImage picture, SKRectI whole)
    {
        if (picture.Info.Size == whole.Size)
        {
            canvas.DrawImage(picture, whole.Left, whole.Top, SKSamplingOptions.Default, Plain);
            return;
        }
        int x = picture.Width / 2, y = picture.Height / 2, right = picture.Width - x - 1, below = picture.Height - y - 1;
        ReadOnlySpan<int> fromX = [0, x, x + 1, picture.Width], fromY = [0, y, y + 1, picture.Height];
        ReadOnlySpan<int> toX = [whole.Left, whole.Left + x, whole.Right - right, whole.Right], toY = [whole.Top, whole.Top + y, whole.Bottom - below, whole.Bottom];
        for (int row = 0; row < 3; row++)
            for (int column = 0; column < 3; column++)
                canvas.DrawImage(
                    picture, new SKRect(fromX[column], fromY[row], fromX[column + 1], fromY[row + 1]),
                    new SKRect(toX[column], toY[row], toX[column + 1], toY[row + 1]), new SKSamplingOptions(SKFilterMode.Nearest), Plain);
    }

    /// <summary>The corners with one pixel between them, or the whole where there is no more room than that.</summary>
    private static SKImage GetCorners(Kind kind, int width, int height, Colour colour) =>
        Get(kind, Math.Min(width, kind.Depth * 2 + 1), Math.Min(height, kind.Depth * 2 + 1), colour);

    private static SKImage Get(Kind kind, int width, int height, Colour colour)
    {
        var key = (kind, width, height, colour);
        if (Kept.TryGetValue(key, out var known)) return known;
        var info = new SKImageInfo(width + kind.Reach * 2, height + kind.Reach * 2, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        if (Math.Max(width, height) > kind.Depth * 2 + 1) Stretch(surface.Canvas, GetCorners(kind, width, height, colour), info.Rect);
        else Blur(surface.Canvas, kind, width, height, colour);
        if (keptBytes + info.BytesSize > MostBytes) Clear();
        keptBytes += info.BytesSize;
        return Kept[key] = surface.Snapshot();
    }

    private static void Blur(SKCanvas canvas, Kind kind, int width, int height, Colour colour)
    {
        int reach = kind.Reach;
        using var blur = kind.Softness > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, kind.Softness / 2f) : null;
        using var paint = new SKPaint { IsAntialias = true, MaskFilter = blur, Color = colour.ToSkia() };
        using var outline = Shapes.Outline(new(reach, reach, reach + width, reach + height), new(kind.TopLeft, kind.TopRight, kind.BottomRight, kind.BottomLeft));
        canvas.DrawRoundRect(outline, paint);
    }

    private static void Clear()
    {
        foreach (var picture in Kept.Values) picture.Dispose();
        Kept.Clear();
        keptBytes = 0;
    }
}
