using System.Text.Json;
using Mapsui;
using Mapsui.Layers;
using Mapsui.Nts;
using Mapsui.Styles;
using NetTopologySuite.Features;
using NetTopologySuite.Geometries;
using NetTopologySuite.Geometries.Utilities;
using NetTopologySuite.IO.Converters;
using NetTopologySuite.Operation.Union;

namespace Lumavo.Map.Ground;

/// <summary>Makes a printed city map of a plan: what lies lowest comes first, names come last.</summary>
internal sealed class CityPlan
{
    /// <summary>How far land, water and streets at the plan's edge go on beyond it, in metres.</summary>
    private const double Beyond = 20_000, EdgeWidth = 1;

    private const double ThinnestTree = 1.2, TreeShare = 0.28, ShadowShare = 0.16;

    private static readonly JsonSerializerOptions Format = new() { Converters = { new GeoJsonConverterFactory() } };

    private readonly MapColours colours;
    private readonly double stretch;
    private readonly Dictionary<string, List<Thing>> kinds = [];

    /// <summary>What the plan holds of it, and the same going on where the plan ends.</summary>
    private sealed record Thing(Geometry Mapped, Geometry Shape, IAttributesTable Facts);

    private CityPlan(FeatureCollection features, MapColours colours)
    {
        this.colours = colours;
        var flat = features.Where(feature => feature.Geometry is { IsEmpty: false })
            .Select(feature => (Shape: Flatten(feature.Geometry), Facts: feature.Attributes)).ToList();
        var edge = new Envelope();
        foreach (var (shape, _) in flat) edge.ExpandToInclude(shape.EnvelopeInternal);
        stretch = flat.Count > 0 ? new MapPoint(edge.Centre.X, edge.Centre.Y).Stretch : 1;
        foreach (var (shape, facts) in flat)
        {
            string kind = facts.GetOptionalValue("kind") as string ?? "";
            if (!kinds.TryGetValue(kind, out var list)) kinds[kind] = list = [];
            list.Add(new(shape, GoOn(shape, edge), facts));
        }
    }

    /// <summary>Takes long enough to belong on a worker.</summary>
    public static IReadOnlyList<ILayer> Read(string geoJson, MapColours colours) =>
        [.. new CityPlan(JsonSerializer.Deserialize<FeatureCollection>(geoJson, Format) ?? [], colours).Layers()];

    private IEnumerable<ILayer> Layers()
    {
        yield return Areas(colours.Block, "block");
        yield return Areas(colours.Green, "green");
        yield return Areas(colours.Water, "water");
        yield return Areas(colours.Quay, "quay", "jetty", "mole");
        yield return Layer(Of("path", "steps").Select(Widen), new VectorStyle { Fill = new Brush(colours.Quay), Outline = null });
        yield return Layer([UnaryUnionOp.Union(Of("street").Select(Widen).ToList())], new VectorStyle { Fill = new Brush(colours.Street), Outline = null });
        yield return Areas(colours.Square, "square");
        yield return Layer(Of("tree").Select(Crown), new VectorStyle { Fill = new Brush(colours.Tree), Outline = null });
        yield return Layer(Of("building").Select(Shade), new VectorStyle { Fill = new Brush(colours.BuildingLine), Outline = null });
        yield return Layer(Of("building").Select(building => building.Shape),
            new VectorStyle { Fill = new Brush(colours.Building), Outline = new Pen(colours.BuildingLine, 0.6) });
        yield return Layer(Of("wall").Select(wall => wall.Shape), new VectorStyle { Line = new Pen(colours.BuildingLine, 1), Outline = null });
        yield return Names();
    }

    private MemoryLayer Areas(Color colour, params string[] kind) =>
        Layer(Of(kind).Select(area => area.Shape), new VectorStyle { Fill = new Brush(colour), Outline = null });

    private static MemoryLayer Layer(IEnumerable<Geometry?> shapes, IStyle style) => new()
    {
        Features = [.. shapes.OfType<Geometry>().Where(shape => !shape.IsEmpty).Select(shape => new GeometryFeature(shape))], Style = style,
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
                if (thing.Facts.GetOptionalValue("name") is string { Length: > 0 } name)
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

    /// <summary>A plan ends somewhere; shore, woods and streets don't.</summary>
    private static Geometry GoOn(Geometry shape, Envelope edge)
    {
        var longer = shape.Copy();
        longer.Apply(new Mover(at => new(Outward(at.X, edge.MinX, edge.MaxX), Outward(at.Y, edge.MinY, edge.MaxY))));
        return longer;

        static double Outward(double at, double least, double most) =>
            at <= least + EdgeWidth ? least - Beyond : at >= most - EdgeWidth ? most + Beyond : at;
    }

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
