using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>
/// Covers many rectangles with a few that never overlap, so that the empty parts of a surface need no drawing:
/// on a map or a camera picture a canvas is mostly empty.
/// </summary>
internal sealed class PixelBands
{
    private const int Height = 32;

    /// <summary>Bands are joined as long as they waste less than this.</summary>
    private const int Waste = 20_000;

    private readonly List<(int Left, int Right)> rows = [];
    private SKRectI whole;

    public List<SKRectI> Areas { get; } = [];

    public void Begin(SKRectI content)
    {
        whole = content;
        rows.Clear();
        for (int y = content.Top; y < content.Bottom; y += Height) rows.Add((int.MaxValue, int.MinValue));
    }

    public void Add(SKRectI area)
    {
        int last = (area.Bottom - 1 - whole.Top) / Height;
        for (int i = (area.Top - whole.Top) / Height; i <= last; i++) rows[i] = (Math.Min(rows[i].Left, area.Left), Math.Max(rows[i].Right, area.Right));
    }

    public void End()
    {
        Areas.Clear();
        for (int i = 0; i < rows.Count; i++)
        {
            if (rows[i].Left >= rows[i].Right) continue;
            int top = whole.Top + i * Height;
            var band = new SKRectI(rows[i].Left, top, rows[i].Right, Math.Min(top + Height, whole.Bottom));
            if (Areas.Count > 0)
            {
                var joined = Pixels.Joined(Areas[^1], band);
                if (Pixels.AreaOf(joined) - Pixels.AreaOf(Areas[^1]) - Pixels.AreaOf(band) < Waste)
                {
                    Areas[^1] = joined;
                    continue;
                }
            }
            Areas.Add(band);
        }
    }
}
