using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Blurred rounded rectangles. Blurring is slow, so each kind of corner is blurred once and stretched as nine slices.</summary>
internal static class SoftShadows
{
    /// <summary>How far a shadow reaches, in shares of its softness: three standard deviations, each half of it.</summary>
    public const float Reach = 1.5f;

    private const int MostKept = 200;

    private static readonly Dictionary<Key, SKImage> Kept = [];

    /// <summary>All in whole pixels, so that nearly equal shadows share a picture; a size of 0 stretches.</summary>
    private readonly record struct Key(int Softness, int TopLeft, int TopRight, int BottomRight, int BottomLeft, int Width, int Height);

    public static void Paint(SKCanvas canvas, Vector2 size, Corners corners, float softness, Colour colour)
    {
        var matrix = canvas.TotalMatrix;
        float scale = MathF.Sqrt(MathF.Abs(matrix.ScaleX * matrix.ScaleY - matrix.SkewX * matrix.SkewY));
        if (scale < 1e-4f) return;

        var pixels = size * scale;
        corners = corners.Within(size);
        int blur = (int)MathF.Round(softness * scale), reach = (int)MathF.Ceiling(blur * Reach) + 1;
        var key = new Key(blur, Round(corners.TopLeft), Round(corners.TopRight), Round(corners.BottomRight), Round(corners.BottomLeft), 0, 0);
        int inside = reach + Math.Max(Math.Max(key.TopLeft, key.TopRight), Math.Max(key.BottomRight, key.BottomLeft));
        bool isSmall = pixels.X < inside * 2 + 1 || pixels.Y < inside * 2 + 1;
        if (isSmall) key = key with { Width = Math.Max(1, (int)MathF.Round(pixels.X)), Height = Math.Max(1, (int)MathF.Round(pixels.Y)) };

        var picture = Get(key, reach, inside);
        canvas.Save();
        canvas.Scale(1 / scale);
        var area = new SKRect(-reach, -reach, pixels.X + reach, pixels.Y + reach);
        int middle = reach + inside;
        if (isSmall) canvas.DrawImage(picture, area, new SKSamplingOptions(SKFilterMode.Linear), Brushes.Of(colour));
        else canvas.DrawImageNinePatch(picture, new(middle, middle, middle + 1, middle + 1), area, SKFilterMode.Nearest, Brushes.Of(colour));
        canvas.Restore();

        int Round(float radius) => (int)MathF.Round(radius * scale);
    }

    private static SKImage Get(Key key, int reach, int inside)
    {
        if (Kept.TryGetValue(key, out var known)) return known;
        if (Kept.Count >= MostKept) Clear();
        int width = key.Width > 0 ? key.Width : inside * 2 + 1, height = key.Height > 0 ? key.Height : inside * 2 + 1;
        using var surface = SKSurface.Create(new SKImageInfo(width + reach * 2, height + reach * 2, SKColorType.Alpha8, SKAlphaType.Premul));
        using var blur = key.Softness > 0 ? SKMaskFilter.CreateBlur(SKBlurStyle.Normal, key.Softness / 2f) : null;
        using var paint = new SKPaint { IsAntialias = true, MaskFilter = blur };
        using var outline = Shapes.Outline(new(reach, reach, reach + width, reach + height), new(key.TopLeft, key.TopRight, key.BottomRight, key.BottomLeft));
        surface.Canvas.DrawRoundRect(outline, paint);
        return Kept[key] = surface.Snapshot();
    }

    private static void Clear()
    {
        foreach (var picture in Kept.Values) picture.Dispose();
        Kept.Clear();
    }
}
