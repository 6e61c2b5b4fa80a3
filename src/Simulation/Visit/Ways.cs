using System.Numerics;
using System.Runtime.InteropServices;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Visit;

/// <summary>Finds ways on foot; streets and squares are preferred to yards and meadows.</summary>
public sealed class Ways
{
    private const byte Blocked = 0, Rough = 1, Paved = 2;

    /// <summary>About a square kilometre.</summary>
    private const int MostCells = 2_000_000;

    /// <summary>Metres at which a visitor stands before a place that nobody can enter, such as the middle of a hall.</summary>
    private const float Near = 40;

    /// <summary>Metres by which a wall may be grazed.</summary>
    private const float Touch = 0.03f;

    private readonly Footing footing;
    private readonly float cell, room;
    private readonly Raster raster;
    private readonly byte[] ground;

    public Ways(TownModel town, Footing footing)
    {
        this.footing = footing;
        // In whole metres, so that what stands farthest out doesn't shift the cells, and with them the ways through narrow doors.
        var reach = MathF.Ceiling(town.Reach);
        cell = Math.Clamp(reach / 400, 0.2f, 0.75f);
        room = Footing.Girth + cell * 0.2f;
        raster = new Raster(reach, cell);
        ground = new byte[raster.Side * raster.Side];
        raster.Fill(Ground.Rings(town.Ground.Land), i => ground[i] = Rough);
        raster.Fill(Ground.Rings(town.Ground.Public), i => ground[i] = ground[i] == Blocked ? Blocked : Paved);
        foreach (var building in town.Place.Plan.Of(Places.PlanKind.Building)) raster.Fill(Ground.Rings(building.Shape), i => ground[i] = Blocked);
        foreach (var barrier in footing.Barriers) Block(barrier);
    }

    /// <summary>Corners of the way, the goal last. Ends as near to the goal as feet can come; empty when there is no way at all.</summary>
    public IReadOnlyList<Vector2> Find(Vector2 from, Vector2 to)
    {
        var (x, z) = raster.CellOf(to);
        if (NearestFree(from, 6) is not { } start || !raster.Holds(x, z)) return [];
        var wanted = NearestFree(to, 12) ?? z * raster.Side + x;
        var reached = Search(start, wanted);
        var goal = reached.ContainsKey(wanted) ? wanted : reached.Keys.MinBy(at => (Middle(at) - to).LengthSquared());
        if ((Middle(goal) - to).Length() > Near) return [];

        var cells = new List<Vector2>();
        for (var at = goal; at != start; at = reached[at].Before) cells.Add(Middle(at));
        cells.Reverse();
        var last = z * raster.Side + x == goal ? to : Middle(goal);
        if (cells.Count == 0) return [last];
        cells[^1] = last;
        // Who leans on a wall first takes a step away from it.
        return IsOpen(from, from) ? Straighten(from, cells) : [Middle(start), .. Straighten(Middle(start), cells)];
    }

    /// <summary>
    /// Only what is reached takes memory: a place can be kilometres wide. Without a way there, as behind a river without a bridge, the
    /// search gives up.
    /// </summary>
    private Dictionary<int, (float Cost, int Before)> Search(int start, int goal)
    {
        var side = raster.Side;
        var reached = new Dictionary<int, (float Cost, int Before)> { [start] = (0, start) };
        var open = new PriorityQueue<int, float>();
        open.Enqueue(start, 0);
        while (open.TryDequeue(out var at, out _) && reached.Count < MostCells)
        {
            if (at == goal) break;
            var cost = reached[at].Cost;
            var (x, z) = (at % side, at / side);
            for (var dz = -1; dz <= 1; dz++)
            {
                for (var dx = -1; dx <= 1; dx++)
                {
                    var next = at + dz * side + dx;
                    if (next == at || !raster.Holds(x + dx, z + dz) || ground[next] == Blocked) continue;
                    if (dx != 0 && dz != 0 && (ground[at + dx] == Blocked || ground[at + dz * side] == Blocked)) continue;
                    var sum = cost + (dx != 0 && dz != 0 ? 1.4142f : 1) * (ground[next] == Paved ? 1 : 1.7f);
                    ref var known = ref CollectionsMarshal.GetValueRefOrAddDefault(reached, next, out var isKnown);
                    if (isKnown && sum >= known.Cost) continue;
                    known = (sum, at);
                    open.Enqueue(next, sum + Left(next, goal));
                }
            }
        }
        return reached;
    }

    private float Left(int at, int goal)
    {
        int dx = Math.Abs(at % raster.Side - goal % raster.Side), dz = Math.Abs(at / raster.Side - goal / raster.Side);
        return Math.Max(dx, dz) + 0.4142f * Math.Min(dx, dz);
    }

    /// <summary>Leaves out every corner that the one before can see past.</summary>
    private List<Vector2> Straighten(Vector2 from, List<Vector2> cells)
    {
        var way = new List<Vector2>();
        var at = from;
        for (var i = 0; i < cells.Count; i++)
        {
            if (i + 1 < cells.Count && IsOpen(at, cells[i + 1])) continue;
            at = cells[i];
            way.Add(at);
        }
        return way;
    }

    private bool IsOpen(Vector2 from, Vector2 to)
    {
        var steps = Math.Max(1, (int)((to - from).Length() / (cell * 0.4f)));
        var worst = Paved;
        for (var i = 0; i <= steps; i++)
        {
            var at = Vector2.Lerp(from, to, i / (float)steps);
            var (x, z) = raster.CellOf(at);
            if (!raster.Holds(x, z) || ground[z * raster.Side + x] == Blocked || !footing.IsFree(at, Footing.Girth - Touch)) return false;
            worst = Math.Min(worst, ground[z * raster.Side + x]);
        }
        var (column, row) = raster.CellOf(from);
        return worst == Paved || raster.Holds(column, row) && ground[row * raster.Side + column] == Rough;
    }

    private Vector2 Middle(int spot) => raster.At(spot % raster.Side, spot / raster.Side);

    private int? NearestFree(Vector2 at, float within)
    {
        var (column, row) = raster.CellOf(at);
        var (best, nearest) = (default(int?), float.MaxValue);
        var range = (int)(within / cell);
        for (var z = row - range; z <= row + range; z++)
        {
            for (var x = column - range; x <= column + range; x++)
            {
                if (!raster.Holds(x, z) || ground[z * raster.Side + x] == Blocked) continue;
                var distance = (raster.At(x, z) - at).LengthSquared();
                if (distance < nearest) (best, nearest) = (z * raster.Side + x, distance);
            }
        }
        return best;
    }

    private void Block(Footing.Barrier barrier)
    {
        var near = barrier.Radius + room;
        var (x0, z0) = raster.CellOf(Vector2.Min(barrier.From, barrier.To) - new Vector2(near));
        var (x1, z1) = raster.CellOf(Vector2.Max(barrier.From, barrier.To) + new Vector2(near));
        for (var z = Math.Max(0, z0); z <= Math.Min(raster.Side - 1, z1); z++)
        {
            for (var x = Math.Max(0, x0); x <= Math.Min(raster.Side - 1, x1); x++)
            {
                if (Planar.DistanceSquared(raster.At(x, z), barrier.From, barrier.To) < near * near) ground[z * raster.Side + x] = Blocked;
            }
        }
    }
}
