/*
 * Turns the plan of a town into the mesh of its ground. The constructor joins the plan's areas
 * into water, decks, land and public space; Build then lays the surface layers, the banks with the
 * water, and the steps. Layers cuts the areas so that they do not overlap, Lay splits each into
 * flat and hilly parts, and both end as triangles. Everything goes into one Shape held by the
 * object, so Build is meant to be called once: another call would add to the same mesh. The small
 * set operations at the end accept empty areas.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using NetTopologySuite.Geometries;
using NetTopologySuite.Operation.Overlay;
using NetTopologySuite.Operation.OverlayNG;
using NetTopologySuite.Operation.Union;
using NetTopologySuite.Triangulate.Polygon;

namespace Lumavo.Simulation.Town;

/// <summary>The floor of the place: each spot belongs to the topmost layer of the plan, and no two layers overlap.</summary>
public sealed class Ground
{
    /// <summary>
    /// The flat ground lies at 0, so this is how far below it the water stands.
    /// </summary>
    public const float WaterLevel = -1.35f;

    /// <summary>
    /// Side of the grid squares into which LayHilly cuts sloping ground; smaller squares follow the
    /// hills more closely and cost more vertices.
    /// </summary>
    private const float Cell = 5;
    /// <summary>
    /// A scale of 1000 rounds the results of the overlays to a thousandth of a unit, so edges
    /// shared by several areas keep the same points.
    /// </summary>
    private static readonly PrecisionModel Millimetres = new(1000);
    private static readonly GeometryFactory Factory = new();

    private readonly GroundPlan plan;
    private readonly Terrain terrain;
    private readonly Geometry water, decks;
    private readonly Shape shape = new();

    public Ground(GroundPlan plan, Terrain terrain, float reach)
    {
        (this.plan, this.terrain) = (plan, terrain);
        Extent = Factory.ToGeometry(new Envelope(-reach, reach, -reach, reach));
        water = Union(plan, PlanKind.Water);
        decks = Union(Union(plan, PlanKind.Jetty), Union(plan, PlanKind.Mole));
        // Decks are added after the water is taken away, because jetties and moles stand within it
        // and would otherwise be lost as ground.
        Land = Union(Minus(Extent, water), decks);
        Public = Union(Union(Union(plan, PlanKind.Street), Union(plan, PlanKind.Square)), Union(Union(plan, PlanKind.Quay), Union(plan, PlanKind.Path)));
    }

    /// <summary>All that is drawn, water included.</summary>
    public Geometry Extent { get; }

    /// <summary>Where feet find ground.</summary>
    public Geometry Land { get; }

    /// <summary>Streets, squares, quays and paths: what front doors look at.</summary>
    public Geometry Public { get; }

    public Shape Build()
    {
        // The order matters within BuildBanks, which lowers the water it has just laid; the steps
        // may follow since they touch no earlier vertices.
        foreach (var layer in Layers()) Lay(layer);
        BuildBanks(Minus(water, decks));
        foreach (var flight in terrain.Flights) BuildSteps(flight);
        return shape;
    }

    private sealed record Layer(Geometry Area, Rgb Colour, Stuff Stuff);

    /// <summary>From the topmost down.</summary>
    private List<Layer> Layers()
    {
        // Streets from 7 wide get kerbs and pavements, narrower ones are cobbled from edge to
        // edge.
        var wide = Union([.. plan.Of(PlanKind.Street).Where(s => s.Width >= 7).Select(s => s.Area)]);
        var lanes = Union([.. plan.Of(PlanKind.Street).Where(s => s.Width < 7).Select(s => s.Area)]);
        var quay = Union(plan, PlanKind.Quay);
        var squares = Union(plan, PlanKind.Square);
        // A layer gets what those above it leave, so bands arise by stacking a smaller area over a
        // larger one. A street 7 wide is cobbled in its middle 3.1; the kerb below shows 0.2 on
        // either side, and the pavement the outer 1.75. The meadow comes last and fills the rest.
        List<Layer> top =
        [
            new(Union(plan, PlanKind.Steps), Palette.Stone, Stuff.Matte),
            new(Floors(FloorKind.Planks), Palette.Timber, Stuff.Planks),
            new(Floors(FloorKind.Tiles), Palette.Tiles, Stuff.Slabs),
            new(Floors(FloorKind.Stone), Palette.Quay, Stuff.Slabs),
            new(Union(plan, PlanKind.Jetty), Palette.Timber, Stuff.Planks),
            new(Union(plan, PlanKind.Mole), Palette.Quay, Stuff.Slabs),
            new(Ring(quay, 0.45f), Palette.Kerb, Stuff.Matte),
            new(quay, Palette.Quay, Stuff.Slabs),
            new(wide.Buffer(-1.95), Palette.Street, Stuff.Cobbles),
            new(wide.Buffer(-1.75), Palette.Kerb, Stuff.Matte),
            new(Ring(squares, 0.35f), Palette.Kerb, Stuff.Matte),
            new(squares, Palette.Square, Stuff.Slabs),
            new(wide, Palette.Pavement, Stuff.Slabs),
            new(lanes, Palette.Street, Stuff.Cobbles),
            new(Union(plan, PlanKind.Path), Palette.Gravel, Stuff.Gravel),
            new(Union(plan, PlanKind.Green), Palette.Grass, Stuff.Grass),
            new(Union(plan, PlanKind.Block), Palette.Yard, Stuff.Gravel),
            new(Extent, Palette.Meadow, Stuff.Grass),
        ];

        var layers = new List<Layer>();
        // Open water counts as taken from the start, which keeps every layer off it. Decks are
        // left out of it so that their planks and slabs can be laid.
        var taken = Minus(water, decks);
        foreach (var layer in top)
        {
            var rest = Minus(Common(layer.Area, Extent), taken);
            taken = Union(taken, layer.Area);
            if (!rest.IsEmpty) layers.Add(layer with { Area = rest });
        }
        // Where there are flights, BuildSteps draws the stairs, and a flat surface would cut
        // through them. The layer goes only now, after its area was taken, so nothing else fills
        // the gap. It is known by its colour, so no other layer in the list may use that one.
        layers.RemoveAll(l => terrain.Flights.Count > 0 && l.Colour == Palette.Stone);
        return layers;
    }

    private void Lay(Layer layer)
    {
        var rest = layer.Area;
        // Each contour takes its share of the layer and is then cut out of the rest, so
        // overlapping contours do not lay a spot twice. What lies outside them is flat at height
        // 0.
        foreach (var contour in terrain.All.Reverse())
        {
            var inside = Common(rest, contour.Outline);
            if (inside.IsEmpty) continue;
            LayParts(inside, layer, hilly: true);
            rest = Minus(rest, contour.Outline);
        }
        LayParts(rest, layer, hilly: false);
    }

    private void LayParts(Geometry area, Layer layer, bool hilly)
    {
        for (var i = 0; i < area.NumGeometries; i++)
        {
            // Skips leftovers of the cutting: anything but polygons, and slivers below 0.01 in
            // area, a square of 0.1 by 0.1.
            if (area.GetGeometryN(i) is not Polygon { IsEmpty: false } part || part.Area < 0.01) continue;
            foreach (var corners in Triangles(part))
            {
                if (hilly) LayHilly(corners, layer);
                else shape.Fan([corners[0].Up(0), corners[1].Up(0), corners[2].Up(0)], Vector3.UnitY, layer.Colour, layer.Stuff);
            }
        }
    }

    /// <summary>Cuts the triangle along a grid, so that the ground can bend inside it.</summary>
    private void LayHilly(Vector2[] triangle, Layer layer)
    {
        var (min, max) = (triangle.Aggregate(Vector2.Min), triangle.Aggregate(Vector2.Max));
        // The grid starts at a multiple of the cell size and not at the triangle: from 7 it begins
        // at 5, from -3 at -5. Neighbouring triangles are thus cut along the same lines.
        for (var x = MathF.Floor(min.X / Cell) * Cell; x < max.X; x += Cell)
        {
            // Two cuts leave the strip from x to x + Cell. The negated axis and limit turn the
            // first into a lower bound.
            var column = Planar.Cut(Planar.Cut(triangle, -Vector2.UnitX, -x), Vector2.UnitX, x + Cell);
            if (column.Count < 3) continue;
            // The second coordinate on the map is z in the world.
            for (var z = MathF.Floor(min.Y / Cell) * Cell; z < max.Y; z += Cell)
            {
                var part = Planar.Cut(Planar.Cut(column, -Vector2.UnitY, -z), Vector2.UnitY, z + Cell);
                if (part.Count >= 3) LayPatch(part, layer);
            }
        }
    }

    private void LayPatch(List<Vector2> corners, Layer layer)
    {
        var lifted = corners.Select(c => c.Up(terrain.Slope(c))).ToArray();
        var flat = Facing(lifted);
        // A patch without area has no direction to face and is left out.
        if (flat == Vector3.Zero) return;
        // Steeper than about 52 degrees, a rise of some 6.3 over one cell, the ground becomes a
        // stone wall with one flat normal, whatever the layer was.
        if (flat.Y < 0.62f)
        {
            shape.Fan(lifted, flat, Palette.Stone, Stuff.Masonry);
            return;
        }
        // Gentle ground takes its normals from the terrain at each corner. They depend on the
        // place alone, so neighbouring patches agree and the shading shows no seams. Indices count
        // from the vertices already there, and the corners are joined as a fan around the first.
        var first = shape.Vertices.Length;
        foreach (var corner in lifted) shape.Add(new Vertex(corner, terrain.Normal(corner.Flat()), layer.Colour, layer.Stuff));
        for (var i = 2; i < lifted.Length; i++) shape.Join(first, first + i - 1, first + i);
    }

    private static Vector3 Facing(Vector3[] corners)
    {
        // Adds up the normals of the fan's triangles, weighted by their area, so a bent patch gets
        // a mean direction. A sum near zero is returned as zero, since it cannot be normalised.
        var sum = Vector3.Zero;
        for (var i = 2; i < corners.Length; i++) sum += Vector3.Cross(corners[i - 1] - corners[0], corners[i] - corners[0]);
        return sum.LengthSquared() < 1e-10f ? Vector3.Zero : Vector3.Normalize(sum);
    }

    /// <summary>Quays drop straight into the water, natural shores run out gently; the water itself lies between.</summary>
    private void BuildBanks(Geometry open)
    {
        if (open.IsEmpty) return;
        var built = Union(Union(plan, PlanKind.Quay), decks);
        var jetties = Union(plan, PlanKind.Jetty);
        foreach (var ring in Rings(Land))
        {
            // Rings end on their first point, so walking the pairs also covers the closing edge.
            for (var i = 1; i < ring.Length; i++) BuildBank(ring[i - 1], ring[i], built, jetties);
        }
        // The water is laid at height 0 like other flat ground and lowered right afterwards.
        // Nothing may be added between the two calls, because SinkWater looks for it at the end of
        // the mesh.
        LayParts(open, new Layer(open, Palette.Water, Stuff.Water), hilly: false);
        SinkWater();
    }

    private void BuildBank(Vector2 a, Vector2 b, Geometry built, Geometry jetties)
    {
        // Leaves out very short edges and those along the border of the extent, where the map ends
        // and no shore lies.
        if ((b - a).Length() < 0.01f || Extent.EnvelopeInternal is var e && !Within(e, (a + b) / 2)) return;
        // Land is on the left of the ring, so right points to the water.
        var out_ = Planar.Right(Vector2.Normalize(b - a));
        var middle = Factory.CreatePoint(new Coordinate((a.X + b.X) / 2, (a.Y + b.Y) / 2));
        const float foot = WaterLevel - 0.8f;
        // Jetties are tested first because they are part of the built area too and would otherwise
        // get a quay wall.
        if (!jetties.IsEmpty && jetties.Distance(middle) < 0.1)
        {
            shape.Quad(a.Up(-0.3f), a.Up(0), b.Up(0), b.Up(-0.3f), Palette.Timber * 0.85f);
            // Roughly a post for every 5 along the edge, both ends included: an edge of 12 has two
            // spans and three posts, a short one still has two posts.
            var posts = Math.Max(1, (int)((b - a).Length() / 5));
            for (var i = 0; i <= posts; i++)
            {
                var at = Vector2.Lerp(a, b, i / (float)posts) + out_ * 0.1f;
                shape.Post(at.Up(foot), at.Up(0.55f), 0.13f, 0.12f, 7, Palette.DarkTimber);
            }
            return;
        }
        if (!built.IsEmpty && built.Distance(middle) < 0.5)
        {
            shape.Quad(a.Up(-0.28f), a.Up(0), b.Up(0), b.Up(-0.28f), Palette.Kerb);
            shape.Quad(a.Up(foot), a.Up(-0.28f), b.Up(-0.28f), b.Up(foot), Palette.DarkStone, Stuff.Masonry);
            return;
        }
        var sand = Rgb.Parse("#E2D3AE");
        // A natural shore falls by 2.15 over a distance of 5 outwards, ending 0.8 below the water
        // level.
        shape.Quad((a + out_ * 5).Up(foot), a.Up(0), b.Up(0), (b + out_ * 5).Up(foot), sand, Stuff.Gravel);
        // Where the shore turns away from the water, the slopes of two edges part like a fan. This
        // triangle at the end of the edge reaches into that gap.
        shape.Fan([b.Up(0), (b + out_ * 5).Up(foot), (b + (out_ + Vector2.Normalize(b - a) * 0.6f) * 5).Up(foot)], sand, Stuff.Gravel);
    }

    private static bool Within(Envelope extent, Vector2 at) =>
        at.X > extent.MinX + 0.1 && at.X < extent.MaxX - 0.1 && at.Y > extent.MinY + 0.1 && at.Y < extent.MaxY - 0.1;

    private void SinkWater()
    {
        var vertices = shape.Vertices;
        // Walks back from the last vertex and stops at the first that is not water.
        for (var i = vertices.Length - 1; i >= 0 && vertices[i].Stuff == Stuff.Water; i--)
            shape.Replace(i, vertices[i] with { Position = vertices[i].Position with { Y = WaterLevel } });
    }

    private void BuildSteps(Terrain.Flight flight)
    {
        var rise = flight.High - flight.Low;
        // Picks the number of steps whose height comes closest to 0.165: a rise of 1.5 gives 9
        // steps of about 0.167. There is at least one, which also avoids dividing by zero.
        var count = Math.Max(1, (int)MathF.Round(MathF.Abs(rise) / 0.165f));
        var aside = Planar.Right(flight.Along) * (flight.Width / 2);
        for (var i = 0; i < count; i++)
        {
            var (a, b) = (Vector2.Lerp(flight.From, flight.To, i / (float)count), Vector2.Lerp(flight.From, flight.To, (i + 1) / (float)count));
            float low = flight.Low + rise * i / count, high = flight.Low + rise * (i + 1) / count;
            // First the upright face at the near edge, then the tread at its upper end. The last
            // tread thus lies at the flight's upper height.
            shape.Quad((a - aside).Up(low), (a - aside).Up(high), (a + aside).Up(high), (a + aside).Up(low), Palette.Stone * 0.84f);
            shape.Quad((a - aside).Up(high), (b - aside).Up(high), (b + aside).Up(high), (a + aside).Up(high), Palette.Stone * 1.06f);
        }
        foreach (var side in new[] { -1, 1 })
        {
            // Moves the wall's middle 0.15 beyond the edge of the steps. It is 0.16 thick to
            // either side, so it overlaps the steps by 0.01 and leaves no crack.
            var offset = aside * (1 + 0.3f / flight.Width) * side;
            BuildCheek(flight, flight.From + offset, flight.To + offset);
        }
    }

    /// <summary>The low wall beside a flight of steps.</summary>
    private void BuildCheek(Terrain.Flight flight, Vector2 a, Vector2 b)
    {
        var along = Vector2.Normalize(b - a);
        var half = Planar.Right(along) * 0.16f;
        // The wall goes 1 below the lower end, so that its foot stays in the ground.
        float below = Math.Min(flight.Low, flight.High) - 1;
        const int parts = 8;
        for (var i = 0; i < parts; i++)
        {
            Vector2 p = Vector2.Lerp(a, b, i / (float)parts), q = Vector2.Lerp(a, b, (i + 1) / (float)parts);
            float top = Top(p, i / (float)parts), next = Top(q, (i + 1) / (float)parts);
            shape.Quad((p + half).Up(below), (p + half).Up(top), (q + half).Up(next), (q + half).Up(below), Palette.Stone, Stuff.Masonry);
            shape.Quad((q - half).Up(below), (q - half).Up(next), (p - half).Up(top), (p - half).Up(below), Palette.Stone, Stuff.Masonry);
            shape.Quad((p - half).Up(top), (q - half).Up(next), (q + half).Up(next), (p + half).Up(top), Palette.Kerb);
            // The two ends are closed only on the first and the last part; between them they would
            // be hidden.
            if (i == 0) shape.Quad((p - half).Up(below), (p - half).Up(top), (p + half).Up(top), (p + half).Up(below), Palette.Stone, Stuff.Masonry);
            if (i == parts - 1) shape.Quad((q + half).Up(below), (q + half).Up(next), (q - half).Up(next), (q - half).Up(below), Palette.Stone, Stuff.Masonry);
        }

        // Follows the line of the stairs or the ground, whichever is higher, and adds 0.42, so
        // that a hill beside the steps does not bury the wall at these points.
        float Top(Vector2 at, float share) => Math.Max(flight.Low + (flight.High - flight.Low) * share, terrain.Slope(at)) + 0.42f;
    }

    /// <summary>The area in triangles, clockwise on the map.</summary>
    public static IEnumerable<Vector2[]> Triangles(Geometry area)
    {
        foreach (var triangle in new ConstrainedDelaunayTriangulator(area).GetTriangles())
        {
            Vector2[] corners = [Point(triangle.GetCoordinate(0)), Point(triangle.GetCoordinate(1)), Point(triangle.GetCoordinate(2))];
            // A positive cross product means anticlockwise. Reversed, the triangle faces upwards
            // once it is lifted into the world.
            if (Planar.Cross(corners[1] - corners[0], corners[2] - corners[0]) > 0) Array.Reverse(corners);
            yield return corners;
        }
    }

    private static Vector2 Point(Coordinate c) => new((float)c.X, (float)c.Y);

    /// <summary>The rings of an area with the land on their left.</summary>
    public static IEnumerable<Vector2[]> Rings(Geometry area)
    {
        for (var i = 0; i < area.NumGeometries; i++)
        {
            if (area.GetGeometryN(i) is not Polygon part) continue;
            // Outer rings run anticlockwise and holes clockwise, which puts the area on the left
            // of both. BuildBank relies on this to find the water.
            yield return Ring(part.ExteriorRing, true);
            for (var hole = 0; hole < part.NumInteriorRings; hole++) yield return Ring(part.GetInteriorRingN(hole), false);
        }

        static Vector2[] Ring(LineString line, bool anticlockwise)
        {
            var ring = line.Coordinates.Select(Point).ToArray();
            if (NetTopologySuite.Algorithm.Orientation.IsCCW(line.Coordinates) != anticlockwise) Array.Reverse(ring);
            return ring;
        }
    }

    /// <summary>
    /// The strip of the given width inside the edge. An area too narrow for it shrinks to nothing,
    /// and all of it becomes the strip: with 0.45, a quay less than 0.9 wide is kerb throughout.
    /// </summary>
    private static Geometry Ring(Geometry area, float width) => area.IsEmpty ? area : Minus(area, area.Buffer(-width));

    private Geometry Floors(FloorKind floor) => Union([.. plan.Of(PlanKind.Room).Where(room => room.Floor == floor).Select(room => room.Area)]);

    private static Geometry Union(GroundPlan plan, PlanKind kind) => Union([.. plan.Of(kind).Select(f => f.Area)]);

    private static Geometry Union(List<Geometry> areas) =>
        areas.Count == 0 ? Factory.CreatePolygon() : UnaryUnionOp.Union(areas);

    /// <summary>
    /// An empty side skips the overlay and hands back the other one as it is.
    /// </summary>
    private static Geometry Union(Geometry a, Geometry b) => a.IsEmpty ? b : b.IsEmpty ? a : Overlay(a, b, SpatialFunction.Union);

    private static Geometry Minus(Geometry a, Geometry b) => a.IsEmpty || b.IsEmpty ? a : Overlay(a, b, SpatialFunction.Difference);

    private static Geometry Common(Geometry a, Geometry b) => a.IsEmpty || b.IsEmpty ? Factory.CreatePolygon() : Overlay(a, b, SpatialFunction.Intersection);

    /// <summary>Areas only: a line along which two of them touch, or to which a very narrow one shrinks, fits no further sum.</summary>
    private static Geometry Overlay(Geometry a, Geometry b, SpatialFunction sum) => new OverlayNG(a, b, Millimetres, sum) { StrictMode = true }.GetResult();
}
