/*
 * Turns a place's ground plan and furnishings into triangle shapes, sorted into squares so that
 * each can be drawn or skipped by itself. The constructor prepares terrain, ground and rooms;
 * Build then runs the builders, which hand their work to Put. Put picks the square and runs a
 * builder twice, for a near and a far shape, and Build gathers the squares into parts. They share
 * the cells dictionary, so two builds of one model must not overlap in time. Walls, Tables and
 * PrintOf read the same plan and terrain and need no build.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using NetTopologySuite.Geometries;
using NetTopologySuite.Geometries.Prepared;
using NetTopologySuite.Index.Strtree;

namespace Lumavo.Simulation.Town;

/// <summary>A part of the town that is drawn or left out as a whole; <paramref name="Far"/> is its plainer twin.</summary>
public sealed record TownPart(Shape Near, Shape Far, Vector3 Min, Vector3 Max);

/// <summary>One side of a house, closed from the ground up to its eaves.</summary>
public readonly record struct HouseWall(Vector2 A, Vector2 B, float Top);

/// <summary>The whole place as triangles, raised from its ground plan.</summary>
public sealed class TownModel
{
    private const float PartSize = 24;
    private const float UnderTheEaves = 0.4f;

    private readonly Dictionary<(int, int), (Shape Near, Shape Far)> cells = [];

    public TownModel(PlaceData place)
    {
        Place = place;
        Reach = ReachOf(place.Plan);
        Terrain = new Terrain(place.Plan);
        // Ground is given the terrain and the reach, so both must be set by now.
        Ground = new Ground(place.Plan, Terrain, Reach);
        Rooms = new Rooms(place.Plan);
    }

    public PlaceData Place { get; }

    /// <summary>Half the side of the square that the place fills.</summary>
    public float Reach { get; }

    public Terrain Terrain { get; }

    public Ground Ground { get; }

    public Rooms Rooms { get; }

    /// <summary>Raises everything; takes a moment and may run on any thread.</summary>
    /// <returns>The parts of the town, and the hills and the sea beyond its edge.</returns>
    public (IReadOnlyList<TownPart> Parts, Shape? Backdrop) Build()
    {
        cells.Clear();
        BuildHouses();
        foreach (var wall in Place.Plan.Of(PlanKind.Wall)) BuildWall(wall);
        foreach (var tree in Place.Plan.Of(PlanKind.Tree)) BuildTree(tree);
        foreach (var lamp in Place.Lamps) Put(lamp.At, (shape, _) => Furniture.Lamp(shape, OnGround(lamp.At), lamp.Height));
        foreach (var prop in Place.Props) Put(prop.At, (shape, _) => Furniture.Build(shape, prop, FootOf(prop)));
        foreach (var board in Place.Boards) Put(board.At, (shape, _) => BoardStand.Build(shape, board, OnGround(board.At)));
        // The rooms go as one lump into the square at the origin, wherever they stand.
        Put(Vector2.Zero, (shape, _) => Rooms.Build(shape));
        var floor = Ground.Build();
        // The array is filled at once, before the cells are cleared, and the parts keep the
        // shapes. The floor is a single part for the whole place and serves as its own far twin.
        TownPart[] parts = [.. cells.Values.Select(c => PartOf(c.Near, c.Far)), PartOf(floor, floor)];
        cells.Clear();
        return (parts, Place.Reception.Indoor ? null : Horizon.Build(Reach, IsLand));
    }

    /// <summary>The walls that hide whatever stands behind them.</summary>
    public IEnumerable<HouseWall> Walls()
    {
        foreach (var building in Place.Plan.Of(PlanKind.Building))
        {
            var corners = Corners(building.Shape);
            if (building.Roof == RoofKind.Lantern || !IsConvex(corners)) continue;
            // Measured from the lowest corner, like the houses themselves: corners on ground at 1
            // and 2 and a height of 6 give a top of 6.6.
            var top = corners.Min(Terrain.Slope) + building.Height - UnderTheEaves;
            for (var i = 0; i < corners.Length; i++) yield return new HouseWall(corners[i], corners[(i + 1) % corners.Length], top);
        }
    }

    /// <summary>
    /// OfType leaves out a null from TopOf, so props without a top drop out here.
    /// </summary>
    public IEnumerable<Tabletop> Tables() => Place.Props.Select(prop => Furniture.TopOf(prop, FootOf(prop))).OfType<Tabletop>();

    public PrintPlace PrintOf(Board board) => new(board, OnGround(board.At));

    private static float ReachOf(GroundPlan plan)
    {
        var all = new Envelope();
        foreach (var feature in plan.Features) all.ExpandToInclude(feature.Shape.EnvelopeInternal);
        if (all.IsNull) return 20;
        // The square is centred on the origin, so the largest distance along either axis decides:
        // a plan from -30 to 80 gives 80. A plan without features has already left with 20.
        var furthest = new[] { all.MinX, all.MaxX, all.MinY, all.MaxY }.Max(Math.Abs);
        return (float)Math.Clamp(furthest, 5, 5000);
    }

    private bool IsLand(Vector2 at) => Ground.Land.Intersects(new Point(at.X, at.Y));

    private Vector3 OnGround(Vector2 at) => at.Up(Terrain.Height(at));

    /// <summary>
    /// What floats stands on the water level; the terrain would put it on the bottom or the shore.
    /// </summary>
    private float FootOf(Prop prop) => prop.Kind is PropKind.Boat or PropKind.Ship or PropKind.Buoy ? Ground.WaterLevel : Terrain.Height(prop.At);

    private void Put(Vector2 at, Action<Shape, bool> build)
    {
        // Floor and not a plain cast, which rounds towards zero: -5 belongs to square -1, and a
        // cast would throw it together with 5 in square 0. A thing goes whole into the square of
        // its one point, even if it juts out.
        var key = ((int)MathF.Floor(at.X / PartSize), (int)MathF.Floor(at.Y / PartSize));
        if (!cells.TryGetValue(key, out var cell)) cells[key] = cell = (new Shape(), new Shape());
        build(cell.Near, true);
        build(cell.Far, false);
    }

    private static TownPart PartOf(Shape near, Shape far)
    {
        // The bounds come from the finished near shape, so they include what juts out of the
        // square. The far twin has to fit into them too.
        var (min, max) = near.Bounds;
        return new TownPart(near, far, min, max);
    }

    private void BuildHouses()
    {
        var outlines = new STRtree<PlanFeature>();
        var buildings = Place.Plan.Of(PlanKind.Building).ToList();
        // The tree is packed at its first query and takes no more entries after that, so the
        // outlines go in before any side is judged.
        foreach (var building in buildings) outlines.Insert(building.Shape.EnvelopeInternal, building);
        var openGround = PreparedGeometryFactory.Prepare(Ground.Public);

        foreach (var building in buildings)
        {
            var corners = Corners(building.Shape);
            // The mean of the corners serves to choose the square; the house itself is built from
            // its corners.
            var middle = corners.Aggregate(Vector2.Zero, (sum, c) => sum + c) / corners.Length;
            var ground = corners.Min(Terrain.Slope);
            if (building.Roof == RoofKind.Lantern)
            {
                Put(middle, (shape, _) => shape.Append(Lighthouse.Build(building, corners, ground)));
                continue;
            }
            if (!IsConvex(corners))
            {
                Put(middle, (shape, fine) => shape.Append(FlatHouse.Build(building, corners, ground)));
                continue;
            }
            // Side i runs from corner i to the next one, and the remainder lets the last side
            // close the outline.
            var sides = corners.Select((c, i) => SideOf(building, c, corners[(i + 1) % corners.Length], outlines, openGround)).ToArray();
            var house = new House(building, corners, sides, ground);
            Put(middle, house.Build);
        }
    }

    /// <summary>
    /// Judges what a wall looks onto: a neighbour if two of three probes hit another house, else
    /// street or yard by the ground ahead of its middle. The probes lie near both ends and at the
    /// middle, so a neighbour that touches just one end doesn't count.
    /// </summary>
    private static Side SideOf(PlanFeature building, Vector2 a, Vector2 b, STRtree<PlanFeature> outlines, IPreparedGeometry openGround)
    {
        // The corners run anticlockwise, so the outside lies to the right of a wall. With the
        // other order the probes would land in the house itself.
        var outward = Planar.Right(Vector2.Normalize(b - a));
        var touching = new[] { 0.12f, 0.5f, 0.88f }.Count(share => Built(Vector2.Lerp(a, b, share) + outward * 0.25f));
        if (touching >= 2) return Side.Neighbour;
        var ahead = Vector2.Lerp(a, b, 0.5f) + outward * 1.5f;
        return openGround.Contains(new Point(ahead.X, ahead.Y)) ? Side.Street : Side.Yard;

        bool Built(Vector2 at)
        {
            var point = new Point(at.X, at.Y);
            // The query compares boxes alone, so Contains has to confirm the hit. A neighbour must
            // reach 55% of this height: beside a house of 10, one of 5 leaves the wall free.
            return outlines.Query(point.EnvelopeInternal).Any(other => other != building && other.Height >= building.Height * 0.55f && other.Shape.Contains(point));
        }
    }

    /// <summary>The outline anticlockwise, without doubled points and points on a straight line.</summary>
    private static Vector2[] Corners(Geometry outline)
    {
        // The ring ends with its first point again; that copy goes, because the callers close the
        // outline themselves.
        var ring = Town.Ground.Rings(outline).First()[..^1].ToList();
        // Backwards, so that a removal doesn't shift the corners still to be visited. It stops at
        // three corners, the fewest that enclose an area.
        for (var i = ring.Count - 1; i >= 0 && ring.Count > 3; i--)
        {
            Vector2 before = ring[(i + ring.Count - 1) % ring.Count], after = ring[(i + 1) % ring.Count];
            // Within 3 cm of the line between its neighbours a point adds no corner; a doubled
            // point is at distance 0 and goes too.
            if (MathF.Sqrt(Planar.DistanceSquared(ring[i], before, after)) < 0.03f) ring.RemoveAt(i);
        }
        return [.. ring];
    }

    private static bool IsConvex(Vector2[] corners)
    {
        for (var i = 0; i < corners.Length; i++)
        {
            Vector2 a = corners[i], b = corners[(i + 1) % corners.Length], c = corners[(i + 2) % corners.Length];
            // Going anticlockwise, a convex outline turns left at its corners, so a clear right
            // turn means a recess. The small margin forgives rounding on nearly straight corners.
            if (Planar.Cross(b - a, c - b) < -0.01f) return false;
        }
        return true;
    }

    private void BuildTree(PlanFeature tree)
    {
        var at = new Vector2((float)tree.Shape.Coordinate.X, (float)tree.Shape.Coordinate.Y);
        Put(at, (shape, fine) => Tree.Build(shape, OnGround(at), tree.Height, fine));
    }

    private void BuildWall(PlanFeature wall)
    {
        var line = wall.Shape.Coordinates.Select(c => new Vector2((float)c.X, (float)c.Y)).ToArray();
        for (var i = 1; i < line.Length; i++)
        {
            var (a, b) = (line[i - 1], line[i]);
            // Pieces of at most 4 m let the wall follow the ground and fall into the squares it
            // crosses: 10 m make three pieces. Two equal points still make one piece, which keeps
            // the divisor above zero.
            var pieces = Math.Max(1, (int)MathF.Ceiling((b - a).Length() / 4));
            for (var piece = 0; piece < pieces; piece++)
            {
                Vector2 p = Vector2.Lerp(a, b, piece / (float)pieces), q = Vector2.Lerp(a, b, (piece + 1) / (float)pieces);
                Put((p + q) / 2, (shape, _) => BuildWallPiece(shape, p, q, wall.Height));
            }
        }
    }

    private void BuildWallPiece(Shape shape, Vector2 a, Vector2 b, float height)
    {
        var heading = MathF.Atan2(b.X - a.X, b.Y - a.Y) * 180 / MathF.PI;
        var middle = (a + b) / 2;
        // The foot goes half a metre below the lower end and the top is level above the higher
        // one, so no gap opens on a slope. Ends at 1 and 2 with a height of 1 give 0.5 and 3.
        var (low, high) = (Math.Min(Terrain.Slope(a), Terrain.Slope(b)) - 0.5f, Math.Max(Terrain.Slope(a), Terrain.Slope(b)) + height);
        var length = (b - a).Length();
        // The extra 0.1 of length makes neighbouring pieces overlap at their joints. The body
        // stops 0.1 below the top, where the wider coping begins.
        shape.Box(middle.Up(low), new Vector3(0.34f, high - low - 0.1f, length + 0.1f), heading, Palette.DarkStone, Stuff.Masonry);
        shape.Box(middle.Up(high - 0.1f), new Vector3(0.46f, 0.12f, length + 0.14f), heading, Palette.Kerb);
    }
}
