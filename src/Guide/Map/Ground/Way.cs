/*
 * Keeps the points of a line with the length run up to each, from which At finds a place between
 * two points and Part cuts out a stretch.
 */
using SkiaSharp;

namespace Lumavo.Map.Ground;

/// <summary>A bent line that can be walked by its length.</summary>
internal sealed class Way
{
    private readonly SKPoint[] points;
    private readonly float[] lengths;

    public Way(SKPoint[] points)
    {
        this.points = points;
        lengths = new float[points.Length];
        // Points (0, 0), (3, 4) and (3, 10) give 0, 5 and 11.
        for (int i = 1; i < points.Length; i++) lengths[i] = lengths[i - 1] + SKPoint.Distance(points[i - 1], points[i]);
    }

    public float Length => lengths[^1];

    /// <summary>The point after a length and the direction there.</summary>
    public (SKPoint Point, SKPoint Direction) At(float length)
    {
        // Needs two points. A length beyond either end goes straight on along the outermost piece.
        int end = 1;
        while (end < points.Length - 1 && lengths[end] < length) end++;
        // The least value keeps two equal points from dividing by zero.
        float part = Math.Max(1e-6f, lengths[end] - lengths[end - 1]), share = (length - lengths[end - 1]) / part;
        var (from, to) = (points[end - 1], points[end]);
        return (new(from.X + (to.X - from.X) * share, from.Y + (to.Y - from.Y) * share), new((to.X - from.X) / part, (to.Y - from.Y) / part));
    }

    public SKPoint[] Part(float from, float to)
    {
        var part = new List<SKPoint> { At(from).Point };
        // Points exactly at either end are left out, as At adds them.
        for (int i = 0; i < points.Length; i++)
            if (lengths[i] > from && lengths[i] < to) part.Add(points[i]);
        part.Add(At(to).Point);
        return [.. part];
    }
}
