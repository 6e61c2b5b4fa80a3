/*
 * Turns building outlines, shores, posts, boards, the walls of rooms and steep banks into
 * barriers, which are line segments with a thickness, and keeps the visitor's circle out of them.
 * The constructor files them in a grid of 4-metre cells with a margin, so a query reads just the
 * cell under its point. Move cuts a step into strides and settles each by pushing the point
 * straight out of the barrier it is deepest in; what remains of the motion runs along the barrier,
 * which is the sliding.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Visit;

/// <summary>Where feet can go: walls, water and things stop the visitor, who slides along them.</summary>
public sealed class Footing
{
    public const float Girth = 0.28f;

    private const float Cell = 4;
    /// <summary>
    /// Has to stay well below Girth: a stride of 0.12 into a barrier without thickness ends on the
    /// near side, so the push leads back and not through.
    /// </summary>
    private const float Stride = 0.12f;

    private readonly Dictionary<(int, int), List<Barrier>> cells = [];
    private readonly List<Barrier> all = [];
    private readonly float reach;

    /// <param name="Radius">Half the thickness; a barrier from a point to itself is a post.</param>
    public readonly record struct Barrier(Vector2 From, Vector2 To, float Radius);

    public Footing(TownModel town)
    {
        reach = town.Reach;
        var plan = town.Place.Plan;
        foreach (var building in plan.Of(PlanKind.Building)) AddRing(Ground.Rings(building.Shape).First());
        foreach (var ring in Ground.Rings(town.Ground.Land)) AddRing(ring);
        foreach (var wall in plan.Of(PlanKind.Wall)) AddLine([.. wall.Shape.Coordinates.Select(c => new Vector2((float)c.X, (float)c.Y))], 0.2f);
        foreach (var tree in plan.Of(PlanKind.Tree)) AddPost(new Vector2((float)tree.Shape.Coordinate.X, (float)tree.Shape.Coordinate.Y), 0.2f);
        foreach (var lamp in town.Place.Lamps) AddPost(lamp.At, 0.12f);
        foreach (var prop in town.Place.Props) AddPost(prop.At, Furniture.Girth(prop));
        foreach (var board in town.Place.Boards) AddBoard(board);
        foreach (var (_, piece) in town.Rooms.Pieces())
        {
            // Doors get no barrier, which leaves a gap to walk through.
            if (!piece.IsDoor) Add(new Barrier(piece.From, piece.To, 0.06f));
        }
        AddSteepBanks(town.Terrain);
    }

    public IReadOnlyList<Barrier> Barriers => all;

    /// <summary>Goes as far as there is room, sliding along what is in the way.</summary>
    public Vector2 Move(Vector2 from, Vector2 step)
    {
        // A step of 0.3 becomes 3 strides of 0.1. A zero step gives 0 parts, so the division below
        // is not reached.
        var parts = (int)MathF.Ceiling(step.Length() / Stride);
        for (var i = 0; i < parts; i++) from = Settle(from, from + step / parts);
        return from;
    }

    /// <summary>
    /// Also false within girth of the town's edge. Cells list barriers up to 1 metre beyond their
    /// thickness, so a girth above 1 could miss some.
    /// </summary>
    public bool IsFree(Vector2 at, float girth = Girth)
    {
        foreach (var barrier in Near(at))
        {
            var room = barrier.Radius + girth;
            if (Planar.DistanceSquared(at, barrier.From, barrier.To) < room * room) return false;
        }
        return MathF.Abs(at.X) < reach - girth && MathF.Abs(at.Y) < reach - girth;
    }

    /// <summary>
    /// A push out of one barrier may lead into another, as in a corner, so it is repeated up to six
    /// times. If the point is then still more than a centimetre deep, the stride is given up and
    /// the visitor stays put.
    /// </summary>
    private Vector2 Settle(Vector2 before, Vector2 wanted)
    {
        var at = wanted;
        for (var turn = 0; turn < 6; turn++)
        {
            if (Deepest(at) is not { } push) return at;
            at += push;
        }
        return Deepest(at) is { } rest && rest.Length() > 0.01f ? before : at;
    }

    /// <summary>The way out of the barrier that is entered deepest; null when nothing is in the way.</summary>
    private Vector2? Deepest(Vector2 at)
    {
        // Depths up to half a millimetre count as free, or rounding would keep Settle pushing.
        var (depth, push) = (0.0005f, default(Vector2?));
        foreach (var barrier in Near(at))
        {
            var nearest = Planar.Nearest(at, barrier.From, barrier.To);
            var away = at - nearest;
            var distance = away.Length();
            var into = barrier.Radius + Girth - distance;
            if (into <= depth) continue;
            // A point right on the line has no direction away from it, so the barrier's left is
            // taken. The tiny offset keeps a post, whose ends coincide, from normalizing a zero
            // vector.
            var out_ = distance > 1e-4f ? away / distance : Planar.Left(Vector2.Normalize(barrier.To - barrier.From + new Vector2(1e-5f, 0)));
            (depth, push) = (into, out_ * into);
        }
        return push;
    }

    private List<Barrier> Near(Vector2 at) =>
        cells.GetValueOrDefault(((int)MathF.Floor(at.X / Cell), (int)MathF.Floor(at.Y / Cell))) ?? Nothing;

    private static readonly List<Barrier> Nothing = [];

    private void AddRing(Vector2[] ring) => AddLine(ring, 0);

    private void AddPost(Vector2 at, float radius)
    {
        // Things with no girth can be walked through.
        if (radius > 0) Add(new Barrier(at, at, radius));
    }

    private void AddLine(IReadOnlyList<Vector2> line, float radius)
    {
        for (var i = 1; i < line.Count; i++) Add(new Barrier(line[i - 1], line[i], radius));
    }

    private void AddBoard(Board board)
    {
        var (sin, cos) = MathF.SinCos(board.Faces * MathF.PI / 180);
        // Facing 0 degrees, a board 2 wide reaches from -1.1 to 1.1 along X, at right angles to
        // where it faces.
        var half = new Vector2(cos, -sin) * (board.Width / 2 + 0.1f);
        Add(new Barrier(board.At - half, board.At + half, 0.08f));
    }

    /// <summary>Where two contours almost touch, the bank between them is too steep to climb.</summary>
    private void AddSteepBanks(Terrain terrain)
    {
        foreach (var upper in terrain.All)
        {
            foreach (var lower in terrain.All)
            {
                var rise = upper.Elevation - lower.Elevation;
                if (rise <= 0.5f || !lower.Inner.Contains(upper)) continue;
                // Both lines are tested, each against the other, so the steep stretch is closed
                // from above and from below.
                AddSteep(upper.Line.ToArray(), lower, rise, terrain);
                AddSteep(lower.Line.ToArray(), upper, rise, terrain);
            }
        }
    }

    private void AddSteep(Vector2[] line, Terrain.Contour other, float rise, Terrain terrain)
    {
        for (var i = 1; i < line.Length; i++)
        {
            // Pieces are about half a metre, so just the steep part of a long edge is closed: 1.3
            // metres give 2 pieces of 0.65.
            var pieces = Math.Max(1, (int)((line[i] - line[i - 1]).Length() / 0.5f));
            for (var piece = 0; piece < pieces; piece++)
            {
                Vector2 a = Vector2.Lerp(line[i - 1], line[i], piece / (float)pieces), b = Vector2.Lerp(line[i - 1], line[i], (piece + 1) / (float)pieces);
                var middle = (a + b) / 2;
                // With a rise of 2, a piece is too steep when the other contour is nearer than
                // 1.6. Pieces under a flight of steps stay open.
                if (other.Distance(middle) < rise * 0.8f && !terrain.Flights.Any(f => f.TryHeight(middle, out _))) Add(new Barrier(a, b, 0));
            }
        }
    }

    private void Add(Barrier barrier)
    {
        all.Add(barrier);
        var room = new Vector2(barrier.Radius + 1);
        var min = (Vector2.Min(barrier.From, barrier.To) - room) / Cell;
        var max = (Vector2.Max(barrier.From, barrier.To) + room) / Cell;
        for (var x = (int)MathF.Floor(min.X); x <= (int)MathF.Floor(max.X); x++)
        {
            for (var z = (int)MathF.Floor(min.Y); z <= (int)MathF.Floor(max.Y); z++)
            {
                var middle = new Vector2(x + 0.5f, z + 0.5f) * Cell;
                // 0.71 of a cell is just over half its diagonal, so the barrier lands in any cell
                // that has a point within its thickness plus 1 metre. Near relies on this, as it
                // looks at no neighbouring cells.
                if (Planar.DistanceSquared(middle, barrier.From, barrier.To) > MathF.Pow(Cell * 0.71f + room.X, 2)) continue;
                if (!cells.TryGetValue((x, z), out var list)) cells[(x, z)] = list = [];
                list.Add(barrier);
            }
        }
    }
}
