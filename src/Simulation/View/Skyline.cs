/*
 * Tells whether walls hide a box from the eye, by keeping for each of 2048 sectors around it the
 * steepest rise that a wall surely covers. Look sets the eye and sorts the walls; Hides lets Raise
 * enter those nearer than the box, then compares slopes. They share the heights and the place
 * reached among the sorted walls, so Look must come first for every new eye. Rounding goes against
 * hiding: a box is rather drawn needlessly than lost.
 */
using System.Numerics;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>How high the houses reach in each direction. What lies behind them and lower can't be seen and needn't be drawn.</summary>
internal sealed class Skyline(IReadOnlyList<HouseWall> walls)
{
    /// <summary>Directions to look into, all round.</summary>
    private const int Count = 2048;

    /// <summary>
    /// One more than Count, so that sector 2047 finds its far edge in Ways[2048], which equals
    /// Ways[0].
    /// </summary>
    private static readonly Vector2[] Ways = [.. Enumerable.Range(0, Count + 1).Select(i => WayAt(i * 4f / Count))];

    /// <summary>Rise per metre of the highest wall so far.</summary>
    private readonly float[] heights = new float[Count];

    /// <summary>
    /// Sized once, so the list of walls must not grow afterwards.
    /// </summary>
    private readonly float[] distances = new float[walls.Count];
    private readonly int[] order = new int[walls.Count];
    private Vector3 eye;
    /// <summary>
    /// next only moves forward: walls raised for a far box would wrongly hide a nearer one asked
    /// for later.
    /// </summary>
    private int known, next;

    public void Look(Vector3 from)
    {
        (eye, known, next) = (from, 0, 0);
        Array.Fill(heights, float.NegativeInfinity);
        var at = from.Flat();
        for (var i = 0; i < walls.Count; i++)
        {
            var wall = walls[i];
            // Raise relies on this: only with a rise above 0 is the smaller slope the cautious
            // one.
            if (wall.Top <= from.Y) continue;
            // The farther end counts, so a wall is used only once all of it is nearer than the
            // box.
            distances[known] = Math.Max(Vector2.DistanceSquared(wall.A, at), Vector2.DistanceSquared(wall.B, at));
            order[known++] = i;
        }
        Array.Sort(distances, order, 0, known);
    }

    /// <summary>Whether houses hide the whole box. Ask for the nearest boxes first.</summary>
    public bool Hides(Vector3 min, Vector3 max)
    {
        Vector2 low = min.Flat() - eye.Flat(), high = max.Flat() - eye.Flat();
        var nearest = Vector2.Clamp(Vector2.Zero, low, high).Length();
        if (nearest == 0) return false;
        while (next < known && distances[next] < nearest * nearest) Raise(walls[order[next++]]);

        var rise = max.Y - eye.Y;
        // The steepest view of the box's top: if above the eye, at the nearest point, otherwise at
        // the farthest. 6 m up at 30 m gives 0.2.
        rise /= rise > 0 ? nearest : Vector2.Max(Vector2.Abs(low), Vector2.Abs(high)).Length();
        var middle = Turn((low + high) / 2);
        float left = 0, right = 0;
        foreach (var corner in (ReadOnlySpan<Vector2>)[low, high, new(low.X, high.Y), new(high.X, low.Y)])
        {
            var off = Between(middle, Turn(corner));
            (left, right) = (Math.Min(left, off), Math.Max(right, off));
        }
        // Indices may be negative or pass 2047; the mask wraps them, which needs Count to be a
        // power of two.
        var last = (int)MathF.Floor((middle + right) * Count / 4);
        for (var i = (int)MathF.Floor((middle + left) * Count / 4); i <= last; i++)
            if (heights[i & Count - 1] < rise) return false;
        return true;
    }

    private void Raise(HouseWall wall)
    {
        Vector2 a = wall.A - eye.Flat(), b = wall.B - eye.Flat();
        var start = Turn(a);
        var span = Between(start, Turn(b));
        if (span < 0) (start, span) = (start + span, -span);

        // Only directions that the wall fills from side to side count.
        int first = (int)MathF.Ceiling(start * Count / 4), end = (int)MathF.Floor((start + span) * Count / 4);
        var along = b - a;
        var away = Planar.Cross(a, along);
        var rise = wall.Top - eye.Y;
        for (var i = first; i < end; i++)
        {
            var k = i & Count - 1;
            // Each quotient is 1 / distance to the wall's line along one edge of the sector. The
            // smaller belongs to the farther edge, where the wall looks lowest.
            var slowest = Math.Min(Planar.Cross(Ways[k], along) / away, Planar.Cross(Ways[k + 1], along) / away);
            heights[k] = Math.Max(heights[k], rise * slowest);
        }
    }

    /// <summary>A measure of direction from 0 to 4 that needs no trigonometry.</summary>
    private static float Turn(Vector2 way)
    {
        // (1, 0) gives 0, (0, 1) gives 1, (-1, 0) gives 2 and (0, -1) gives 3. A zero vector has
        // no direction and gives NaN.
        var share = way.Y / (MathF.Abs(way.X) + MathF.Abs(way.Y));
        return way.X < 0 ? 2 - share : way.Y < 0 ? 4 + share : share;
    }

    /// <summary>
    /// The reverse of Turn: 3.5 gives (0.5, -0.5) before normalising.
    /// </summary>
    private static Vector2 WayAt(float turn)
    {
        var up = 1 - MathF.Abs(1 - turn % 4);
        if (turn % 4 > 3) up = turn % 4 - 4;
        var across = 1 - MathF.Abs(up);
        return Vector2.Normalize(new(turn % 4 is > 1 and < 3 ? -across : across, up));
    }

    /// <summary>
    /// The shorter way round, from -2 to 2: from 3.9 to 0.1 it is 0.2, not -3.8.
    /// </summary>
    private static float Between(float from, float to)
    {
        var off = to - from;
        return off > 2 ? off - 4 : off < -2 ? off + 4 : off;
    }
}
