using System.Text.Json;
using Mapsui;
using Mapsui.Layers;
using Mapsui.Nts;
using NetTopologySuite.Features;
using NetTopologySuite.Geometries;
using NetTopologySuite.Geometries.Utilities;
using NetTopologySuite.IO.Converters;
using PlanThing = NetTopologySuite.Features.IFeature;

namespace Lumavo.Map.Ground;

/// <summary>Makes a printed city map of a plan: what lies lowest comes first, names come last.</summary>
internal sealed class CityPlan
{
    /// <summary>How far land, water and streets at the plan's edge go on beyond it, in metres.</summary>
    private const double Beyond = 20_000, EdgeWidth = 1;

    /// <summary>The share of a side along which land and water have to end.</summary>
    private const double LeastCut = 0.5;

    /// <summary>A house or a square at the edge ends where it ends.</summary>
    private static readonly string[] Endless = ["block", "green", "water", "quay", "street", "path"];

    private const float RoomWallWidth = 2;

    private const double ThinnestTree = 1.2, TreeShare = 0.28, ShadowShare = 0.16;

    private static readonly JsonSerializerOptions Format = new() { Converters = { new GeoJsonConverterFactory() } };

    /// <summary>As the town itself reads the same file.</summary>
    private static readonly JsonDocumentOptions ByHand = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    private readonly MapColours colours;
    private readonly MapPoint middle;
    private readonly double stretch;
    private readonly Envelope edge = new();
    private readonly Geometry everywhere;
    private readonly Dictionary<string, List<Thing>> kinds = [];

    /// <summary>What the plan holds of it, and the same going on where the plan ends.</summary>
    private sealed record Thing(Geometry Mapped, Geometry Shape, IAttributesTable Facts);

    private CityPlan(string geoJson, MapColours colours)
    {
        this.colours = colours;
        var flat = Flat(geoJson, Log.Warning).ToList();
        foreach (var (shape, _) in flat) edge.ExpandToInclude(shape.EnvelopeInternal);
        middle = flat.Count > 0 ? new(edge.Centre.X, edge.Centre.Y) : default;
        stretch = middle.Stretch;
        everywhere = GeometryFactory.Default.ToGeometry(new(middle.X - Beyond * 2, middle.X + Beyond * 2, middle.Y - Beyond * 2, middle.Y + Beyond * 2));
        var cut = CutSides([.. flat.Where(thing => Endless.Contains(KindOf(thing.Facts)) && thing.Shape is IPolygonal).Select(thing => thing.Shape)]);
        foreach (var (shape, facts) in flat)
        {
            string kind = KindOf(facts);
            if (!kinds.TryGetValue(kind, out var list)) kinds[kind] = list = [];
            list.Add(new(shape, Endless.Contains(kind) ? GoOn(shape, cut) : shape, facts));
        }
    }

    /// <summary>Takes long enough to belong on a worker.</summary>
    public static IReadOnlyList<ILayer> Read(string geoJson, MapColours colours) =>
        [.. new CityPlan(geoJson, colours).Layers()];

    /// <summary>What the plan holds, in metres of the flat map; the map itself names what has to be left out.</summary>
    public static IEnumerable<(string Kind, string Name, Geometry Shape)> Shapes(string geoJson) =>
        Flat(geoJson, warn: null).Select(thing => (KindOf(thing.Facts), NameOf(thing.Facts), thing.Shape));

    private static IEnumerable<(Geometry Shape, IAttributesTable Facts)> Flat(string geoJson, Action<string>? warn)
    {
        using var plan = JsonDocument.Parse(geoJson, ByHand);
        if (!plan.RootElement.TryGetProperty("features", out var things)) yield break;
        int number = 0;
        foreach (var thing in things.EnumerateArray())
        {
            number++;
            if (Read(thing, fault => warn?.Invoke($"Feature {number} of the map is left out: {fault}")) is { Geometry: { IsEmpty: false } shape, Attributes: { } facts })
                yield return (Flatten(shape), facts);
        }
    }

    /// <summary>None when it makes no sense, such as an outline that isn't closed.</summary>
    private static PlanThing? Read(JsonElement thing, Action<string> warn)
    {
        try
        {
            return thing.Deserialize<PlanThing>(Format);
        }
        catch (Exception fault) when (fault is JsonException or ArgumentException or InvalidOperationException)
        {
            warn(fault.Message);
            return null;
        }
    }

    private static string KindOf(IAttributesTable facts) => facts.GetOptionalValue("kind") as string ?? "";

    private static string NameOf(IAttributesTable facts) => facts.GetOptionalValue("name") as string ?? "";

    private IEnumerable<ILayer> Layers()
    {
        yield return Areas(colours.Block, "block");
        yield return Areas(colours.Green, "green");
        yield return Areas(colours.Water, "water");
        yield return Areas(colours.Quay, "quay", "jetty", "mole");
        yield return Layer(Of("path", "steps").Select(Widen), colours.Quay, fades: true);
        yield return Layer(Of("street").Select(Widen), colours.Street, fades: true);
        yield return Areas(colours.Square, "square");
        yield return Layer(Of("tree").Select(Crown), colours.Tree);
        yield return Layer(Of("building").Select(Shade), colours.BuildingLine);
        yield return Layer(Of("building").Select(building => building.Shape), colours.Building, colours.BuildingLine, 0.6f);
        yield return Layer(Of("room").Select(room => room.Shape), colours.Room, colours.RoomWall, RoomWallWidth);
        yield return Layer(Of("door").Select(door => door.Shape), null, colours.Room, RoomWallWidth * 1.5f);
        yield return Layer(Of("wall").Select(wall => wall.Shape), null, colours.BuildingLine, 1);
        yield return Names();
    }

    private MemoryLayer Areas(Colour colour, params string[] kind) => Layer(Of(kind).Select(area => area.Shape), colour);

    private MemoryLayer Layer(IEnumerable<Geometry> shapes, Colour? fill, Colour? line = null, float lineWidth = 0, bool fades = false) => new()
    {
        Features =
        [
            new GeometryFeature(everywhere)
            {
                Styles = { new ShapeStyle(shapes, middle) { Fill = fill, Line = line, LineWidth = lineWidth, Within = fades ? edge : null } },
            },
        ],
        Style = null,
    };

    private MemoryLayer Names()
    {
        var features = new List<Mapsui.IFeature>();
        Add(colours.Name, "street", "steps", "path", "square", "quay", "mole");
        Add(colours.GreenName, "green");
        Add(colours.WaterName, "water");
        return new MemoryLayer { Features = features, Style = null };

        void Add(Colour colour, params string[] kind)
        {
            foreach (var thing in Of(kind))
                if (NameOf(thing.Facts) is { Length: > 0 } name)
                    features.Add(new GeometryFeature(thing.Mapped) { Styles = { new NameStyle(name, colour, colours.Halo) } });
        }
    }

    private IEnumerable<Thing> Of(params string[] kind) => kind.SelectMany(name => kinds.GetValueOrDefault(name) ?? []);

    private Geometry Widen(Thing way) => way.Shape.Buffer(Number(way.Facts, "width", 4) * stretch / 2);

    private Geometry Crown(Thing tree) =>
        tree.Shape.Buffer(Math.Max(ThinnestTree, Number(tree.Facts, "height", 6) * TreeShare) * stretch, 4);

    /// <summary>Houses throw a short shadow, so that tall ones stand out.</summary>
    private Geometry Shade(Thing building)
    {
        double length = Number(building.Facts, "height", 8) * ShadowShare * stretch;
        return AffineTransformation.TranslationInstance(length, -length).Transform(building.Shape);
    }

    private static double Number(IAttributesTable facts, string name, double usual) =>
        facts.GetOptionalValue(name) is { } value and not string ? Convert.ToDouble(value, System.Globalization.CultureInfo.InvariantCulture) : usual;

    private static Geometry Flatten(Geometry shape)
    {
        var flat = shape.Copy();
        flat.Apply(new Mover(at => MapPoint.At(at.Y, at.X)));
        return flat;
    }

    /// <summary>
    /// The sides at which the plan was cut out of a larger one: there land and water end in one long line. A side where what somebody has
    /// drawn just ends lies infinitely far.
    /// </summary>
    private Sides CutSides(List<Geometry> areas)
    {
        return new(
            IsCut(at => at.X - edge.MinX, at => at.Y, edge.Height) ? edge.MinX : double.NegativeInfinity,
            IsCut(at => edge.MaxX - at.X, at => at.Y, edge.Height) ? edge.MaxX : double.PositiveInfinity,
            IsCut(at => at.Y - edge.MinY, at => at.X, edge.Width) ? edge.MinY : double.NegativeInfinity,
            IsCut(at => edge.MaxY - at.Y, at => at.X, edge.Width) ? edge.MaxY : double.PositiveInfinity);

        bool IsCut(Func<Coordinate, double> inside, Func<Coordinate, double> along, double length) => areas.Sum(area =>
            area.Coordinates.Where(at => inside(at) <= EdgeWidth).Select(along).ToList() is { Count: > 0 } line ? line.Max() - line.Min() : 0) > length * LeastCut;
    }

    /// <summary>A plan that was cut ends somewhere; shore, woods and streets don't. A street along the cut itself stays.</summary>
    private static Geometry GoOn(Geometry shape, Sides cut)
    {
        var own = shape.EnvelopeInternal;
        var longer = shape.Copy();
        longer.Apply(new Mover(at => new(Outward(at.X, cut.West, cut.East, own.MinX, own.MaxX), Outward(at.Y, cut.South, cut.North, own.MinY, own.MaxY))));
        return longer;

        static double Outward(double at, double least, double most, double from, double to) =>
            at <= least + EdgeWidth && to > least + EdgeWidth ? least - Beyond
            : at >= most - EdgeWidth && from < most - EdgeWidth ? most + Beyond : at;
    }

    /// <summary>In metres of the map.</summary>
    private readonly record struct Sides(double West, double East, double South, double North);

    private sealed class Mover(Func<Coordinate, MapPoint> move) : ICoordinateSequenceFilter
    {
        public bool Done => false;
        public bool GeometryChanged => true;

        public void Filter(CoordinateSequence points, int index)
        {
            var (x, y) = move(points.GetCoordinate(index));
            points.SetX(index, x);
            points.SetY(index, y);
        }
    }
}
