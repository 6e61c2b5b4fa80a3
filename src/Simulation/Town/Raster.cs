/*
 * Maps a square of ground, reaching from -reach to +reach on both axes, onto cells numbered row by
 * row, and finds the cells that polygons cover. Fill first notes where the edges cross the middle
 * line of each row, then visits the cells between pairs of crossings. The values themselves are
 * kept by the caller, who gets row * Side + column.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

/// <summary>A square grid over the place with one value per spot.</summary>
public sealed class Raster(float reach, float cell)
{
    /// <summary>Cells along each side.</summary>
    public int Side { get; } = (int)MathF.Ceiling(reach * 2 / cell);

    public Vector2 At(int column, int row) => new((column + 0.5f) * cell - reach, (row + 0.5f) * cell - reach);

    /// <summary>
    /// Floor instead of a plain cast, which would pull spots just outside into cell 0: with reach
    /// 10 and cell 0.5, x = -10.2 gives column -1, which Holds then refuses.
    /// </summary>
    public (int Column, int Row) CellOf(Vector2 at) => ((int)MathF.Floor((at.X + reach) / cell), (int)MathF.Floor((at.Y + reach) / cell));

    public bool Holds(int column, int row) => column >= 0 && row >= 0 && column < Side && row < Side;

    /// <summary>Visits every cell whose middle lies inside the rings; holes are left out.</summary>
    public void Fill(IEnumerable<Vector2[]> rings, Action<int> visit)
    {
        var crossings = new List<float>[Side];
        foreach (var ring in rings)
        {
            // No edge is drawn from the last corner to the first, so a ring must repeat its first
            // corner at the end.
            for (var i = 1; i < ring.Length; i++) Cross(ring[i - 1], ring[i], crossings);
        }
        for (var row = 0; row < Side; row++)
        {
            if (crossings[row] is not { } line) continue;
            line.Sort();
            // Sorted crossings alternate between entering and leaving, which is also how the ring
            // of a hole interrupts a row.
            for (var i = 0; i + 1 < line.Count; i += 2)
            {
                // With reach 10 and cell 1, crossings at -7.4 and -4.2 give columns 3 to 5, whose
                // middles are -6.5, -5.5 and -4.5.
                var from = Math.Max(0, (int)MathF.Ceiling((line[i] + reach) / cell - 0.5f));
                var to = Math.Min(Side - 1, (int)MathF.Floor((line[i + 1] + reach) / cell - 0.5f));
                for (var column = from; column <= to; column++) visit(row * Side + column);
            }
        }
    }

    private void Cross(Vector2 a, Vector2 b, List<float>[] crossings)
    {
        if (a.Y > b.Y) (a, b) = (b, a);
        var first = Math.Max(0, (int)MathF.Ceiling((a.Y + reach) / cell - 0.5f));
        for (var row = first; row < Side; row++)
        {
            var z = (row + 0.5f) * cell - reach;
            // The lower end counts and the upper does not, so a corner shared by two rising edges
            // is crossed once. A level edge returns here at once, before the division by its zero
            // height.
            if (z >= b.Y) return;
            (crossings[row] ??= []).Add(a.X + (b.X - a.X) * (z - a.Y) / (b.Y - a.Y));
        }
    }
}
