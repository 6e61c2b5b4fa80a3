/*
 * Builds a PlaceData from a folder's place.json, the ground plan it names and further files of
 * boards. Load settles the folder's path and calls Read, which needs the frame before it can parse
 * the plan and then fills the lists through List. Faults come in two grades: a bad list entry
 * costs only that entry and a warning, while an unreadable file or a bad value at the top level
 * ends the loading with a PlaceException. The small readers at the end throw FormatException and
 * leave it to their caller which grade applies.
 */
using System.Globalization;
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.Places;

/// <summary>Reads the folder of a place; things that make no sense are named and left out.</summary>
public static class PlaceFile
{
    public const string FileName = "place.json";

    /// <param name="folder">The place's own folder.</param>
    /// <param name="boardFiles">More files with a "boards" list, such as an edition's own. Those that name another place are passed over.</param>
    /// <exception cref="PlaceException">Nothing can be shown at all.</exception>
    public static PlaceData Load(string folder, Action<string> warn, params IEnumerable<string> boardFiles)
    {
        // The trailing separator has to go, because Path.GetFileName gives an empty name for
        // "places/harbour/" but "harbour" without it. Both the default name and StandIn depend on
        // that.
        folder = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder));
        // Stands outside the try because ReadJson throws PlaceException by itself. Those thrown
        // inside Read pass the filter below untouched and keep their own message.
        var json = ReadJson(Path.Combine(folder, FileName));
        try
        {
            return Read(json, folder, warn, boardFiles);
        }
        catch (Exception problem) when (problem is FormatException or ArgumentException or InvalidCastException)
        {
            throw new PlaceException($"{Path.Combine(folder, FileName)} can't be used: {problem.Message}");
        }
    }

    private static PlaceData Read(JObject json, string folder, Action<string> warn, IEnumerable<string> boardFiles)
    {
        // Without an origin the frame lies at latitude 0 and longitude 0. "north" is read from the
        // top level, not from the origin.
        var frame = ReadFrame(json["origin"] as JObject ?? [], Number(json, "north", 0));
        var planFile = Path.Combine(folder, (string?)json["plan"] ?? "plan.geojson");
        // ToArray reads the files once, though boards and anchors both go through them. A file
        // must be read to learn which place it names, so a missing or broken one ends the loading
        // even if it belongs elsewhere. Its folder is kept because its prints are sought there.
        var further = boardFiles.Select(file => (Json: ReadJson(file), Folder: Path.GetDirectoryName(file)!)).Where(file => StandIn(file.Json, folder)).ToArray();
        var plan = GroundPlan.Parse(ReadJson(planFile), frame, m => warn($"{Path.GetFileName(planFile)}: {m}"));

        // Values read directly here, such as "accuracy", end the loading when they have the wrong
        // type; those inside a list cost one entry. The place's own boards and anchors come before
        // those of further files. A lamp may be a bare pair: [3, 5] stands at x = 3, z = 5 with
        // the default height.
        return new PlaceData
        {
            Name = (string?)json["name"] ?? Path.GetFileName(folder),
            Folder = folder,
            PlanFile = planFile,
            Frame = frame,
            Plan = plan,
            Reception = new Reception(Number(json, "accuracy", 4), (bool?)json["indoor"] ?? false),
            Spawns = List(json, "spawns", e => new Spawn((string?)e["name"] ?? "", At(e), Number(e, "heading", 0)), warn),
            Boards = [.. ReadBoards(json, folder, warn), .. further.SelectMany(file => ReadBoards(file.Json, file.Folder, warn))],
            Anchors = [.. ReadAnchors(json, warn), .. further.SelectMany(file => ReadAnchors(file.Json, warn))],
            Lamps = List(json, "lamps", e => e is JArray ? new Lamp(Point(e)) : new Lamp(At(e), Number(e, "height", 3.6f)), warn),
            Walkers = List(json, "walkers", ReadWalker, warn),
            Props = List(json, "props", ReadProp, warn),
        };
    }

    /// <summary>The place that an edition's file of boards begins in; none when it doesn't say.</summary>
    public static string? WantedBy(string boardFile) => File.Exists(boardFile) ? (string?)ReadJson(boardFile)["place"] : null;

    /// <summary>
    /// A file that names no place suits all of them. Otherwise only the last part of the path
    /// counts, so "../places/harbour/" fits any folder called "harbour"; case matters.
    /// </summary>
    private static bool StandIn(JObject boards, string folder)
    {
        return (string?)boards["place"] is not { } place || NameOf(place) == NameOf(folder);

        static string NameOf(string path) => Path.GetFileName(Path.TrimEndingDirectorySeparator(path));
    }

    private static IReadOnlyList<Board> ReadBoards(JObject json, string folder, Action<string> warn) =>
        List(json, "boards", e => ReadBoard(e, folder), warn);

    private static IReadOnlyList<ShippedAnchor> ReadAnchors(JObject json, Action<string> warn) => List(json, "anchors",
        e => new ShippedAnchor((string?)e["id"] ?? throw new FormatException("an anchor needs an id."), At(e), Number(e, "height", 0), Number(e, "heading", 0)), warn);

    /// <summary>
    /// Id, print and position are required; the rest has defaults. The print is checked now, so
    /// that a bad one costs a warning here and no board is made for it.
    /// </summary>
    private static Board ReadBoard(JToken entry, string folder)
    {
        var id = (string?)entry["id"] ?? throw new FormatException("a board needs an id.");
        var name = (string?)entry["print"] ?? throw new FormatException($"board {id} names no print.");
        // The folder is that of the file listing the board, which may differ from the place's own.
        var print = Path.GetFullPath(Path.Combine(folder, name));
        if (!File.Exists(print)) throw new FormatException($"the print \"{name}\" of board {id} is missing.");
        if (Texture.Inspect(print) is null) throw new FormatException($"the print \"{name}\" of board {id} is no picture that a board can show; PNG and JPEG are.");
        // The title falls back to the id, and the marker to the print's file name:
        // "prints/mill.png" gives "mill". The aspect isn't taken from the picture; without an
        // entry it is 1.
        return new Board(id, (string?)entry["title"] ?? id, At(entry), Number(entry, "faces", 0))
        {
            Print = print,
            Marker = (string?)entry["marker"] ?? Path.GetFileNameWithoutExtension(print),
            Width = Number(entry, "width", 0.42f),
            Aspect = Number(entry, "aspect", 1),
            Height = Number(entry, "height", 1.35f),
            Code = (string?)entry["code"] ?? "",
            Inverted = (bool?)entry["inverted"] ?? false,
            Hangs = (bool?)entry["hangs"] ?? false,
        };
    }

    private static Walker ReadWalker(JToken entry)
    {
        // A missing path becomes an empty one and fails the length test below; one bad point
        // refuses the whole walker.
        var path = (entry["path"] as JArray ?? []).Select(Point).ToArray();
        // Speed is limited rather than refused: 0 becomes 0.2 and 9 becomes 3.
        return path.Length >= 2
            ? new Walker(path, Math.Clamp(Number(entry, "speed", 1.2f), 0.2f, 3))
            : throw new FormatException("a walker needs a path of at least two points.");
    }

    private static Prop ReadProp(JToken entry)
    {
        var kind = (string?)entry["kind"];
        // A missing kind fails here too, and case is ignored.
        return Enum.TryParse<PropKind>(kind, true, out var known)
            ? new Prop(known, At(entry), Number(entry, "heading", 0), Number(entry, "size", 1), Rgb.ParseOptional((string?)entry["colour"]))
            : throw new FormatException($"nothing is known of the kind \"{kind}\".");
    }

    /// <summary>
    /// Shared by all the lists, so that they treat faults alike. Keeps the order of the file; a
    /// missing list, or a value that is no list, gives an empty one without a warning.
    /// </summary>
    private static List<T> List<T>(JObject json, string name, Func<JToken, T> read, Action<string> warn)
    {
        var list = new List<T>();
        var number = 0;
        foreach (var entry in json[name] as JArray ?? [])
        {
            number++;
            try
            {
                // An entry that is a bare number or text makes Json.NET throw
                // InvalidOperationException when a property is asked of it, which is why the
                // filter below names that type.
                list.Add(read(entry));
            }
            catch (Exception problem) when (problem is FormatException or ArgumentException or InvalidCastException or InvalidOperationException)
            {
                warn($"Entry {number} of \"{name}\" is left out: {problem.Message}");
            }
        }
        return list;
    }

    private static GeoFrame ReadFrame(JObject origin, float north) =>
        new(Degrees(origin, "latitude", 90), Degrees(origin, "longitude", 180), Number(origin, "altitude", 0), north);

    /// <summary>
    /// The limits themselves are allowed: 90 passes as a latitude, 90.5 doesn't. Stays in double,
    /// since floats near 100 degrees lie about 0.8 m apart on the equator.
    /// </summary>
    private static double Degrees(JObject origin, string name, double most) => Double(origin, name, 0) is var degrees && Math.Abs(degrees) <= most
        ? degrees
        : throw new FormatException(FormattableString.Invariant($"the origin's {name} of {degrees} isn't on earth."));

    private static JObject ReadJson(string file)
    {
        if (!File.Exists(file)) throw new PlaceException($"The place needs the file {file}.");
        try
        {
            // Parse accepts only an object at the top; a list there throws a JsonException and is
            // reported like broken text.
            return JObject.Parse(File.ReadAllText(file));
        }
        catch (Exception problem) when (problem is JsonException or IOException or UnauthorizedAccessException)
        {
            throw new PlaceException($"{file} can't be read: {problem.Message}");
        }
    }

    private static Vector2 At(JToken entry) => Point(entry["at"] ?? throw new FormatException("it doesn't say where it stands (\"at\")."));

    /// <summary>
    /// Exactly two values, in metres and not in degrees; the vector's Y holds the place's z.
    /// </summary>
    private static Vector2 Point(JToken entry) => entry is JArray { Count: 2 } pair
        ? new Vector2((float)pair[0], (float)pair[1])
        : throw new FormatException("a position is a pair [x, z] in metres.");

    private static float Number(JToken entry, string name, float otherwise) => (float)Double(entry, name, otherwise);

    /// <summary>
    /// Absent and null are the same here. Text such as "4" is refused, not converted, and no range
    /// is checked; callers that need one, like Degrees, test it themselves.
    /// </summary>
    private static double Double(JToken entry, string name, double otherwise) => entry[name] switch
    {
        null or { Type: JTokenType.Null } => otherwise,
        { Type: JTokenType.Integer or JTokenType.Float } value => (double)value,
        var other => throw new FormatException(string.Create(CultureInfo.InvariantCulture, $"\"{name}\" should be a number, not {other}.")),
    };
}

/// <summary>A place that can't be shown; the message says why, for a person.</summary>
public sealed class PlaceException(string message) : Exception(message);
