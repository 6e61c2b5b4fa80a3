/*
 * Turns GeoJSON features into typed shapes in the place's metres. Parse hands each entry to Read,
 * which settles the kind, has ReadShapes build the geometry point by point through the GeoFrame,
 * checks it against the kind and then fills in the properties. Faults travel as exceptions up to
 * Parse, which turns them into warnings, so the helpers need no error results. No state is kept
 * between calls.
 */
using Lumavo.Simulation.Town;
using NetTopologySuite.Geometries;
using NetTopologySuite.Operation.Valid;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.Places;

/// <summary>The place's streets, water, green and buildings, read from its GeoJSON file.</summary>
public sealed class GroundPlan(IReadOnlyList<PlanFeature> features)
{
    private static readonly GeometryFactory Factory = new();

    public IReadOnlyList<PlanFeature> Features { get; } = features;

    /// <summary>
    /// Filters anew at every enumeration and keeps the order of the list.
    /// </summary>
    public IEnumerable<PlanFeature> Of(PlanKind kind) => Features.Where(f => f.Kind == kind);

    /// <summary>Reads what can be read; whatever can't is left out and named through <paramref name="warn"/>.</summary>
    public static GroundPlan Parse(JObject json, GeoFrame frame, Action<string> warn)
    {
        var features = new List<PlanFeature>();
        var number = 0;
        // A missing "features", or one that is no list, gives an empty plan without a warning.
        foreach (var entry in json["features"] as JArray ?? [])
        {
            // Counted before reading, so that left-out entries keep their place in the numbering,
            // which starts at 1.
            number++;
            try
            {
                // Read returns a finished list or throws, so a feature with one bad part adds none
                // of its parts.
                features.AddRange(Read(entry, frame));
            }
            catch (Exception problem) when (problem is FormatException or ArgumentException or InvalidCastException or InvalidOperationException)
            {
                var name = (string?)entry.SelectToken("properties.name");
                warn($"Feature {number}{(name == null ? "" : $" (\"{name}\")")} is left out: {problem.Message}");
            }
        }
        return new GroundPlan(features);
    }

    /// <summary>Many a drawing program writes even a single outline as a list of outlines; each becomes a thing of its own.</summary>
    private static List<PlanFeature> Read(JToken entry, GeoFrame frame)
    {
        var properties = entry["properties"] as JObject ?? throw new FormatException("it has no properties.");
        var kindName = (string?)properties["kind"];
        // Enum.TryParse takes digits as well, so "3" would pass as Mole; the second test refuses
        // them.
        if (!Enum.TryParse<PlanKind>(kindName, true, out var kind) || int.TryParse(kindName, out _))
            throw new FormatException($"nothing is known of the kind \"{kindName}\".");

        var shapes = ReadShapes(entry["geometry"] as JObject ?? throw new FormatException("it has no geometry."), frame);
        foreach (var shape in shapes) CheckShape(kind, shape);
        // The first shape only serves to build the common properties; the last line of the method
        // gives each copy its own.
        var feature = new PlanFeature(kind, shapes[0])
        {
            Name = (string?)properties["name"],
            Height = Number(properties, "height", DefaultHeight(kind)),
            Width = Number(properties, "width", kind is PlanKind.Door ? 1 : 4),
            Elevation = Number(properties, "elevation", 0),
            Sill = Number(properties, "sill", 0.8f),
            Roof = Choice(properties, "roof", RoofKind.Gable),
            Floor = Choice(properties, "floor", FloorKind.Planks),
            GableToStreet = (string?)properties["ridge"] == "across",
            WallColour = Rgb.ParseOptional((string?)properties["wall"]),
            RoofColour = (string?)properties["tiles"] switch
            {
                "red" => Palette.RedTiles,
                "slate" => Palette.Slate,
                var colour => Rgb.ParseOptional(colour),
            },
            Style = (string?)properties["style"],
        };
        // Number lets 0 through, but a street without width would stay a bare line in
        // PlanFeature.Area.
        if (feature.Width == 0 && kind is PlanKind.Street or PlanKind.Path or PlanKind.Steps) throw new FormatException("its width of 0 makes no sense.");
        // A MultiPolygon of three outlines becomes three features with the same name, height and
        // colours.
        return [.. shapes.Select(shape => feature with { Shape = shape })];
    }

    private static float DefaultHeight(PlanKind kind) => kind switch
    {
        PlanKind.Building => 9,
        PlanKind.Tree => 7,
        PlanKind.Room => 2.8f,
        PlanKind.Door => 2.1f,
        PlanKind.Window => 2.2f,
        _ => 1,
    };

    /// <summary>
    /// Absent and null values take the default, which isn't checked against the range. Numbers
    /// written as text are refused.
    /// </summary>
    private static float Number(JObject properties, string name, float otherwise)
    {
        if (properties[name] is not { Type: not JTokenType.Null } value) return otherwise;
        if (value.Type is not (JTokenType.Integer or JTokenType.Float))
            throw new FormatException($"its {name} is not a number.");
        var number = (float)value;
        // 0 and 499.9 pass; -1 and 500 don't.
        return float.IsFinite(number) && number is >= 0 and < 500
            ? number
            : throw new FormatException($"its {name} of {number} makes no sense.");
    }

    /// <summary>
    /// Case is ignored. Digits are refused here too, or "1" would silently mean the second choice,
    /// such as a hip roof.
    /// </summary>
    private static T Choice<T>(JObject properties, string name, T otherwise) where T : struct, Enum
    {
        if ((string?)properties[name] is not { } text) return otherwise;
        return Enum.TryParse<T>(text, true, out var known) && !int.TryParse(text, out _)
            ? known
            : throw new FormatException($"nothing is known of the {name} \"{text}\".");
    }

    /// <summary>
    /// Later code can rely on the pairing made here: trees are points, ways, walls, doors and
    /// windows are lines, and the other kinds are areas.
    /// </summary>
    private static void CheckShape(PlanKind kind, Geometry shape)
    {
        var fits = kind switch
        {
            PlanKind.Tree => shape is Point,
            PlanKind.Street or PlanKind.Path or PlanKind.Steps or PlanKind.Wall or PlanKind.Door or PlanKind.Window => shape is LineString,
            _ => shape is Polygon,
        };
        if (!fits) throw new FormatException($"a {kind.ToString().ToLowerInvariant()} can't be a {shape.GeometryType}.");
        // The right type alone isn't enough: a polygon whose outline crosses itself, like a figure
        // of eight, is refused here.
        var check = new IsValidOp(shape);
        if (!check.IsValid) throw new FormatException($"its outline is not sound ({check.ValidationError.Message.ToLowerInvariant()}).");
    }

    private static Geometry[] ReadShapes(JObject geometry, GeoFrame frame)
    {
        const string many = "Multi";
        var coordinates = geometry["coordinates"] as JArray ?? throw new FormatException("it has no coordinates.");
        string type = (string?)geometry["type"] ?? "";
        if (!type.StartsWith(many, StringComparison.Ordinal)) return [ReadShape(type, coordinates, frame)];
        // Without this test Read would fail on shapes[0] with an IndexOutOfRangeException, which
        // Parse doesn't catch.
        if (coordinates.Count == 0) throw new FormatException("it has no coordinates.");
        // Cutting off the prefix leaves the single type: "MultiPolygon" is read as several
        // "Polygon" parts.
        return [.. coordinates.Select(part => ReadShape(type[many.Length..], part as JArray ?? throw new FormatException("its coordinates are not a list."), frame))];
    }

    private static Geometry ReadShape(string type, JArray coordinates, GeoFrame frame)
    {
        // A polygon's first ring is its outline, further ones are holes. With no ring at all,
        // First is null and ReadLine refuses it.
        return type switch
        {
            "Point" => Factory.CreatePoint(ReadPoint(coordinates, frame)),
            "LineString" => Factory.CreateLineString(ReadLine(coordinates, frame)),
            "Polygon" => Factory.CreatePolygon(ReadRing(coordinates.First!, frame), [.. coordinates.Skip(1).Select(r => ReadRing(r, frame))]),
            var other => throw new FormatException($"a geometry of type \"{other}\" is not supported."),
        };
    }

    private static LinearRing ReadRing(JToken coordinates, GeoFrame frame)
    {
        var line = ReadLine(coordinates, frame);
        // The closing point counts as well, so a triangle has four points.
        if (line.Length < 4) throw new FormatException("its outline has fewer than three corners.");
        // Compares points already rounded to millimetres by ReadPoint, so tiny differences in the
        // file may vanish before this test.
        if (!line[^1].Equals2D(line[0])) throw new FormatException("its outline is not closed: the last point has to be the first one again.");
        return Factory.CreateLinearRing(line);
    }

    private static Coordinate[] ReadLine(JToken coordinates, GeoFrame frame) =>
        [.. (coordinates as JArray ?? throw new FormatException("its coordinates are not a list.")).Select(c => ReadPoint(c, frame))];

    private static Coordinate ReadPoint(JToken coordinates, GeoFrame frame)
    {
        if (coordinates is not JArray { Count: >= 2 } pair) throw new FormatException("one of its points is not a pair of numbers.");
        // GeoJSON puts longitude first, whereas ToPlace wants latitude first, hence the swapped
        // indices. A third value, the altitude, is ignored.
        var (x, z) = frame.ToPlace((double)pair[1], (double)pair[0]);
        // The limit holds for the sum of both distances: x = 12000 and z = 9000 make 21000 and are
        // refused, though each alone would pass.
        if (!double.IsFinite(x + z) || Math.Abs(x) + Math.Abs(z) > 20000) throw new FormatException("one of its points lies far outside the place.");
        return new Coordinate(Math.Round(x, 3), Math.Round(z, 3));
    }
}
