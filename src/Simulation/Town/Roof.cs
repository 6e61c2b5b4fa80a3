/*
 * Builds a roof from planes that rise inwards from the eaves, taking at each spot the lowest
 * plane. Depth, the distance inwards from an edge, drives everything: times the pitch it gives the
 * height, and where two depths are equal lies a ridge or hip. Build first widens the outline by
 * the overhangs, then lays a slope and a board for each eave, and last the boards along free
 * gables. Widened keeps the numbering of the corners, so an edge index means the same edge in both
 * outlines.
 */
using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>
/// A roof over an outline without dents: every eave carries a slope, and each spot of the roof belongs to the lowest of them.
/// Edges without an eave become gables by themselves.
/// </summary>
public sealed class Roof
{
    private const float Overhang = 0.38f;
    private const float GableOverhang = 0.16f;
    private const float Board = 0.16f;

    private readonly Vector2[] corners;
    private readonly bool[] eaves;
    private readonly bool[] joined;
    private readonly float wallTop;
    private readonly float pitch;

    /// <param name="corners">The outline, anticlockwise on the map.</param>
    /// <param name="eaves">Which edges carry a slope.</param>
    /// <param name="joined">Which edges touch a neighbour, so that nothing may stick out.</param>
    /// <param name="pitch">Rise per metre.</param>
    public Roof(Vector2[] corners, bool[] eaves, bool[] joined, float wallTop, float pitch) =>
        (this.corners, this.eaves, this.joined, this.wallTop, this.pitch) = (corners, eaves, joined, wallTop, pitch);

    /// <summary>
    /// Needs at least one eave, or no plane limits the height. With walls of 3 m, pitch 0.8 and
    /// eaves 8 m apart, the middle has depth 4 and height 6.2. Beyond the walls the depth is
    /// negative and the roof drops below wallTop.
    /// </summary>
    public float HeightAt(Vector2 at)
    {
        var nearest = float.MaxValue;
        for (var i = 0; i < corners.Length; i++)
        {
            if (eaves[i]) nearest = Math.Min(nearest, Depth(i, at));
        }
        return wallTop + nearest * pitch;
    }

    public void Build(Shape shape, Rgb tiles, Rgb boards)
    {
        var outline = Widened();
        for (var i = 0; i < corners.Length; i++)
        {
            if (!eaves[i]) continue;
            BuildSlope(shape, outline, i, tiles);
            BuildEave(shape, outline, i, boards);
        }
        // Only edges without a slope and without a neighbour get boards here; a joined one must
        // stay flush.
        for (var i = 0; i < corners.Length; i++)
        {
            if (!eaves[i] && !joined[i]) BuildRake(shape, outline, i, boards);
        }
    }

    /// <summary>The line along which the roof ends on the wall of a gable: distance along the wall, height.</summary>
    public IReadOnlyList<Vector2> Profile(int edge) => Profile(corners[edge], corners[(edge + 1) % corners.Length]);

    private void BuildSlope(Shape shape, Vector2[] outline, int edge, Rgb tiles)
    {
        IReadOnlyList<Vector2> part = outline;
        for (var other = 0; other < corners.Length; other++)
        {
            if (other == edge || !eaves[other]) continue;
            var towards = Inward(edge) - Inward(other);
            // Keeps the side where this edge's depth is at most the other's. Depth(edge, p) ≤
            // Depth(other, p), with the terms in p gathered on the left, is exactly dot(p,
            // towards) ≤ this limit.
            part = Planar.Cut(part, towards, Vector2.Dot(corners[edge], Inward(edge)) - Vector2.Dot(corners[other], Inward(other)));
        }
        // Nothing is left when other slopes are lower everywhere.
        if (part.Count < 3) return;
        // The outline runs anticlockwise on the map, but front sides are clockwise as seen, so it
        // is reversed to face the sky.
        var lifted = part.Select(p => p.Up(wallTop + Depth(edge, p) * pitch)).Reverse().ToArray();
        var slope = Inward(edge) * -pitch;
        shape.Fan(lifted, Vector3.Normalize(new Vector3(slope.X, 1, slope.Y)), tiles, Stuff.Tiles);
    }

    private void BuildEave(Shape shape, Vector2[] outline, int edge, Rgb boards)
    {
        Vector2 a = outline[edge], b = outline[(edge + 1) % outline.Length];
        Vector2 wallA = corners[edge], wallB = corners[(edge + 1) % corners.Length];
        // Both ends lie outside the wall by the overhang, so their depth is negative and the board
        // hangs lower than wallTop.
        float topA = wallTop + Depth(edge, a) * pitch, topB = wallTop + Depth(edge, b) * pitch;
        shape.Quad(a.Up(topA - Board), a.Up(topA), b.Up(topB), b.Up(topB - Board), boards);
        // Closes the gap between wall and board from below, a little darker than the board.
        shape.Quad(wallA.Up(topA - Board), a.Up(topA - Board), b.Up(topB - Board), wallB.Up(topB - Board), boards * 0.9f);
    }

    private void BuildRake(Shape shape, Vector2[] outline, int edge, Rgb boards)
    {
        Vector2 a = outline[edge], b = outline[(edge + 1) % outline.Length];
        var along = Vector2.Normalize(b - a);
        var inward = Inward(edge) * GableOverhang;
        // Taken along the widened edge, not the wall, so that the boards follow the roof's real
        // border. Between two stops the height is a straight line, so one strip each is enough.
        var profile = Profile(a, b);
        for (var i = 1; i < profile.Count; i++)
        {
            Vector3 p = (a + along * profile[i - 1].X).Up(profile[i - 1].Y), q = (a + along * profile[i].X).Up(profile[i].Y);
            Vector3 down = new(0, -Board, 0), back = new(inward.X, 0, inward.Y);
            shape.Quad(p + down, p, q, q + down, boards);
            shape.Quad(p + down + back, p + down, q + down, q + down + back, boards * 0.9f);
        }
    }

    private List<Vector2> Profile(Vector2 a, Vector2 b)
    {
        var length = (b - a).Length();
        var along = (b - a) / length;
        // Sorted and without repeats, since several pairs of eaves may meet at the same spot.
        var stops = new SortedSet<float> { 0, length };
        for (var i = 0; i < corners.Length; i++)
        {
            for (var j = i + 1; j < corners.Length; j++)
            {
                if (!eaves[i] || !eaves[j]) continue;
                var change = Vector2.Dot(along, Inward(i) - Inward(j));
                if (MathF.Abs(change) < 1e-4f) continue;
                // Depths change evenly along the line, so two are equal where their difference at
                // the start is used up. On a gable 8 m wide between two eaves the depths start at
                // 0 and 8 and close by 2 per metre: the ridge is at 4. A stop where a third slope
                // is lower does no harm, as HeightAt takes the lowest anyway.
                var at = (Depth(j, a) - Depth(i, a)) / change;
                if (at > 0.01f && at < length - 0.01f) stops.Add(at);
            }
        }
        return [.. stops.Select(s => new Vector2(s, HeightAt(a + along * s)))];
    }

    private Vector2[] Widened()
    {
        var outline = new Vector2[corners.Length];
        for (var i = 0; i < corners.Length; i++)
        {
            var before = (i + corners.Length - 1) % corners.Length;
            Vector2 a = corners[i] - Inward(before) * OverhangOf(before), b = corners[i] - Inward(i) * OverhangOf(i);
            // Each corner moves to where its two shifted edges meet. Neighbours in one straight
            // line never meet, so the corner is just pushed outwards.
            outline[i] = Planar.Meet(a, Along(before), b, Along(i)) ?? b;
        }
        return outline;
    }

    private float OverhangOf(int edge) => joined[edge] ? 0 : eaves[edge] ? Overhang : GableOverhang;

    private Vector2 Along(int edge) => Vector2.Normalize(corners[(edge + 1) % corners.Length] - corners[edge]);

    private Vector2 Inward(int edge) => Planar.Left(Along(edge));

    private float Depth(int edge, Vector2 at) => Vector2.Dot(at - corners[edge], Inward(edge));
}
