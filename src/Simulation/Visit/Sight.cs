/*
 * Finds the nearest thing a ray meets by asking walls, then tables, then the ground, each searched
 * just as far as the nearest hit so far. The constructor gathers upright walls from buildings,
 * rooms and free-standing walls, files their numbers in a grid of 8-metre cells, and marks on a
 * raster what is water. Distances count in lengths of the ray's direction, so they are metres when
 * it is a unit vector. A look writes to shared marks, so looks on one instance must not run at the
 * same time.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Visit;

/// <summary>What a line of sight meets: a wall of a building, the top of a table, the ground, or nothing near.</summary>
/// <param name="Surface">Its number: from 0 for walls, −1 for the ground, less for tables.</param>
public readonly record struct Glimpse(Vector3 At, Vector3 Normal, float Distance, int Surface)
{
    public bool IsWall => Surface >= 0;
}

/// <summary>Follows lines of sight through the place.</summary>
public sealed class Sight
{
    private const float Cell = 8;
    private const float BeforeWall = 0.1f;

    private readonly Terrain terrain;
    private readonly Rooms rooms;
    private readonly Tabletop[] tables;
    private readonly List<Wall> walls = [];
    private readonly Dictionary<(int, int), List<int>> cells = [];
    private readonly Raster raster;
    private readonly bool[] water;
    /// <summary>
    /// For each wall, the number of the look that last tested it; a wall filed in several cells is
    /// thus tested once per look, with nothing to clear between looks.
    /// </summary>
    private readonly int[] lookedAt;
    private int look;

    /// <summary>An upright surface; whoever sees it has its start on the left.</summary>
    /// <param name="IsOfRoom">A room beyond it has a wall of its own there.</param>
    private readonly record struct Wall(Vector2 From, Vector2 To, float Bottom, float Top, bool IsOfRoom = false);

    public Sight(TownModel town)
    {
        (terrain, rooms, tables) = (town.Terrain, town.Rooms, [.. town.Tables()]);
        raster = new Raster(town.Reach, 1);
        water = new bool[raster.Side * raster.Side];
        Array.Fill(water, true);
        raster.Fill(Ground.Rings(town.Ground.Land), i => water[i] = false);
        foreach (var building in town.Place.Plan.Of(PlanKind.Building))
        {
            var ring = Ground.Rings(building.Shape).First();
            // The lowest ground along the outline carries the whole building, and starting 1 metre
            // below it leaves no gap on a slope.
            var ground = ring.Min(terrain.Slope);
            for (var i = 1; i < ring.Length; i++) Add(new Wall(ring[i - 1], ring[i], ground - 1, ground + building.Height));
        }
        // The ends are swapped so that the wall faces into its room. Of a door, just the part
        // above the opening blocks sight.
        foreach (var (room, piece) in town.Rooms.Pieces()) Add(new Wall(piece.To, piece.From, piece.IsDoor ? piece.Top : 0, room.Height, IsOfRoom: true));
        foreach (var wall in town.Place.Plan.Of(PlanKind.Wall))
        {
            var line = wall.Shape.Coordinates.Select(c => new Vector2((float)c.X, (float)c.Y)).ToArray();
            for (var i = 1; i < line.Length; i++)
            {
                var ground = Math.Min(terrain.Slope(line[i - 1]), terrain.Slope(line[i]));
                Add(new Wall(line[i - 1], line[i], ground - 1, ground + wall.Height));
            }
        }
        // Needs the final number of walls, so it comes after the last Add.
        lookedAt = new int[walls.Count];
    }

    public bool IsOpen(Vector3 from, Vector3 to)
    {
        var way = to - from;
        var length = way.Length();
        // Stops 5 centimetres short, so a surface on which the target lies does not hide it.
        return length < 0.01f || Look(new Ray(from, way / length), length - 0.05f) == null;
    }

    public Glimpse? Look(Ray ray, float furthest)
    {
        var nearest = LookAtWalls(ray, furthest);
        nearest = LookAtTables(ray, nearest?.Distance ?? furthest) ?? nearest;
        // A later search returns something only if it is nearer than the limit it was given, so
        // its answer takes precedence.
        return LookAtGround(ray, nearest?.Distance ?? furthest) ?? nearest;
    }

    private Glimpse? LookAtWalls(Ray ray, float furthest)
    {
        Glimpse? best = null;
        var start = ray.Origin.Flat();
        var way = ray.Direction.Flat();
        var speed = way.Length();
        // A ray straight up or down meets no upright wall, and its speed on the plan would be a
        // divisor near zero.
        if (speed < 1e-4f) return null;
        look++;
        // Moves 4 metres on the plan at a time, half a cell, whatever the ray's tilt.
        for (var at = 0f; at <= furthest + Cell; at += Cell * 0.5f / speed)
        {
            // A hit ends the search only once the samples are a full cell beyond it, as a nearer
            // wall may be filed in a cell reached later.
            if (best is { } found && found.Distance < at - Cell / speed) break;
            var point = start + way * at;
            var (x, z) = ((int)MathF.Floor(point.X / Cell), (int)MathF.Floor(point.Y / Cell));
            // Covers the cell and its eight neighbours: i = 5 is x + 1, z + 0.
            for (var i = 0; i < 9; i++)
            {
                if (!cells.TryGetValue((x + i % 3 - 1, z + i / 3 - 1), out var near)) continue;
                foreach (var wall in near)
                {
                    if (lookedAt[wall] == look) continue;
                    lookedAt[wall] = look;
                    if (Hit(ray, way, wall) is { } hit && hit.Distance < furthest && (best == null || hit.Distance < best.Value.Distance)) best = hit;
                }
            }
        }
        return best;
    }

    private Glimpse? Hit(Ray ray, Vector2 way, int number)
    {
        var wall = walls[number];
        var along = wall.To - wall.From;
        var turn = Planar.Cross(way, along);
        if (MathF.Abs(turn) < 1e-7f) return null;
        var offset = wall.From - ray.Origin.Flat();
        // Solves origin + way * distance = From + along * share. From (0, 0) along (0, 1), a wall
        // from (-1, 5) to (1, 5) gives distance 5 and share 0.5.
        var distance = Planar.Cross(offset, along) / turn;
        var share = Planar.Cross(offset, way) / turn;
        if (distance <= 0.01f || share is < 0 or > 1) return null;
        var at = ray.At(distance);
        if (at.Y < wall.Bottom || at.Y > wall.Top) return null;
        var out_ = Planar.Right(Vector2.Normalize(along));
        // Seen from behind, the normal is flipped towards the viewer. If the spot just before the
        // wall lies in a room, that room's own wall is the one to report.
        if (Vector2.Dot(out_, way) > 0)
        {
            out_ = -out_;
            if (wall.IsOfRoom && rooms.Hold(at.Flat() + out_ * BeforeWall)) return null;
        }
        return new Glimpse(at, new Vector3(out_.X, 0, out_.Y), distance, number);
    }

    /// <summary>From above; their undersides interest nobody.</summary>
    private Glimpse? LookAtTables(Ray ray, float furthest)
    {
        Glimpse? best = null;
        if (ray.Direction.Y >= 0) return best;
        for (var i = 0; i < tables.Length; i++)
        {
            var distance = (tables[i].Middle.Y - ray.Origin.Y) / ray.Direction.Y;
            // Shrinking furthest with each hit leaves the nearest table; the first has surface -2,
            // the next -3.
            if (distance <= 0 || distance >= furthest || !tables[i].Holds(ray.At(distance).Flat())) continue;
            (best, furthest) = (new Glimpse(ray.At(distance), Vector3.UnitY, distance, -2 - i), distance);
        }
        return best;
    }

    private Glimpse? LookAtGround(Ray ray, float furthest)
    {
        const float step = 0.5f;
        var above = ray.Origin.Y - terrain.Height(ray.Origin.Flat());
        if (above < 0 || ray.Direction.Y > 0.5f) return null;
        var last = 0f;
        // Strides grow with the height above ground: 5 metres up, the next is 2 metres long. The
        // last sample falls exactly on furthest.
        for (var at = step; last < furthest; at += Math.Max(step, above * 0.4f))
        {
            at = Math.Min(at, furthest);
            var point = ray.At(at);
            var next = point.Y - terrain.Height(point.Flat());
            if (next <= 0)
            {
                // Between the last point above ground and the first below, the crossing is taken
                // as linear: 0.3 above at 2 and 0.1 below at 2.5 give 2.375.
                var distance = last + (at - last) * above / (above - next);
                var spot = ray.At(distance);
                // Water gives no glimpse of its own, so Look falls back on the wall or table it
                // had.
                if (IsWater(spot.Flat())) return null;
                return new Glimpse(spot, terrain.Normal(spot.Flat(), 0.6f), distance, -1);
            }
            (above, last) = (next, at);
        }
        return null;
    }

    private bool IsWater(Vector2 at)
    {
        var (x, z) = raster.CellOf(at);
        // Outside the raster nothing counts as water.
        return raster.Holds(x, z) && water[z * raster.Side + x];
    }

    private void Add(Wall wall)
    {
        // Slivers are dropped before numbering, so a wall's number stays its index in walls.
        if ((wall.To - wall.From).Length() < 0.02f) return;
        var number = walls.Count;
        walls.Add(wall);
        // Samples lie less than a cell apart: 10 metres give 3 of them, 5 apart. A cell that is
        // merely clipped at a corner may be left out, which the search of neighbours makes up for.
        var steps = Math.Max(1, (int)((wall.To - wall.From).Length() / (Cell * 0.5f)));
        for (var i = 0; i <= steps; i++)
        {
            var at = Vector2.Lerp(wall.From, wall.To, i / (float)steps);
            var key = ((int)MathF.Floor(at.X / Cell), (int)MathF.Floor(at.Y / Cell));
            if (!cells.TryGetValue(key, out var list)) cells[key] = list = [];
            if (!list.Contains(number)) list.Add(number);
        }
    }
}
