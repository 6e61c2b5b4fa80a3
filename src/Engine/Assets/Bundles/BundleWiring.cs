/*
 * Parses the calls that a bundle writes for its events and connects them. Connect sends each
 * wiring through Read, which makes a Wanted of a sentence or a record, and then through Prepare,
 * which finds the targets, lets Choose pick an operation and reads the value for it. Ids are
 * resolved at once through `find`, so whatever a call mentions must exist before Connect runs. A
 * call that can't be resolved is told to the faults and left out, and the others are still
 * connected.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Lets events of content call operations of nodes, components and the app's services.</summary>
/// <param name="find">Finds what an id stands for, as that type.</param>
/// <param name="names">All ids that stand for such a thing.</param>
internal sealed partial class BundleWiring(Func<string, Type, object?> find, Func<Type, IEnumerable<string>> names, BundleFaults faults)
{
    /// <summary>
    /// Written bare between the brackets, it hands on what the event tells; in quotes it is
    /// ordinary text.
    /// </summary>
    private const string EventItself = "event";

    /// <summary>A call as the file has it. The value is a reference where its text is an id.</summary>
    private sealed record Wanted(string Target, string Call, JToken? Value, bool Passes, bool IsSigned);

    /// <param name="told">The event.</param>
    /// <param name="wirings">One call or a list of them, each a text such as "door.Open('wide')" or a record.</param>
    public void Connect(IWired told, JToken wirings)
    {
        foreach (var wiring in wirings is JArray list ? list : (IEnumerable<JToken>)[wirings])
        {
            try
            {
                // Prepare gives null when it has already told the fault itself; other mistakes
                // arrive as exceptions below.
                if (Prepare(Read(wiring), told.Argument, wiring) is { } call) told.Wire(call);
            }
            catch (Exception error) when (ContentValues.IsMistake(error))
            {
                faults.Tell(wiring, $"{Shorten(wiring)} can't be called: {error.Message}.{BundleFaults.Offer(error, names)}");
            }
        }
    }

    /// <summary>
    /// The target ends at the first dot that is followed by a word and a bracket, so
    /// "door.glb#Hinge.Show()" calls Show on "door.glb#Hinge". The value runs to the last bracket
    /// and may hold brackets of its own.
    /// </summary>
    [GeneratedRegex(@"^\s*(?<target>.+?)\.(?<call>\w+)\((?<value>.*)\)\s*$", RegexOptions.Singleline)]
    private static partial Regex Sentence { get; }

    private static Wanted Read(JToken wiring)
    {
        // A record is signed: its call is a key of the type's operations and names exactly one,
        // while a sentence gives just a name that several operations may share.
        if (wiring is JObject record)
            return new((string?)record["target"] ?? "", (string?)record["call"] ?? "", record["value"], (bool?)record["pass"] == true, IsSigned: true);
        if (wiring.Type != JTokenType.String || Sentence.Match((string)wiring!) is not { Success: true } match)
            throw new FormatException("a call is written like \"door.Open('wide')\"");
        // Empty brackets and the bare word for the event both leave the value null; Passes tells
        // them apart.
        var value = match.Groups["value"].Value.Trim();
        return new(match.Groups["target"].Value, match.Groups["call"].Value, value is "" or EventItself ? null : ReadValue(value), value == EventItself, IsSigned: false);
    }

    /// <summary>Text in '…', a number, true, false or a list; what else it may be is an id.</summary>
    private static JToken ReadValue(string text)
    {
        try
        {
            var value = JToken.Parse(text);
            // 12 and 'wide' are kept as values, whereas wide fails to parse and becomes {"ref":
            // "wide"}. What parses but has no kind, such as null, is taken for an id too.
            if (Kinds(value).Length > 0) return value;
        }
        catch (JsonException) { /* An id is no JSON. */ }
        return new JObject { ["ref"] = text };
    }

    private BundleCall? Prepare(Wanted wanted, Type? argument, JToken at)
    {
        var targets = Targets(wanted.Target).ToArray();
        if (targets.Length == 0)
        {
            var callable = names(typeof(EngineObject)).Concat(ContentBundle.Services.Keys);
            faults.Tell(at, $"{Shorten(at)} calls \"{wanted.Target}\", which isn't there.{BundleFaults.Offer(wanted.Target, callable)}");
            return null;
        }
        // The first target with a fitting operation gets the call, so a node's own operation wins
        // over one of its components.
        foreach (var target in targets)
            if (Choose(ContentTable.Of(target.GetType()), wanted, argument) is { } operation) return Prepare(wanted, target, operation, at);

        var known = targets.SelectMany(target => ContentTable.Of(target.GetType()).Operations.Values.Select(operation => operation.Name));
        faults.Tell(at, $"{Shorten(at)} asks for what \"{wanted.Target}\" can't do.{BundleFaults.Offer(wanted.Call, known)}");
        return null;
    }

    private BundleCall Prepare(Wanted wanted, object target, ContentOperation operation, JToken at)
    {
        var passes = wanted.Passes && operation.Parameter != null;
        // Nothing is read if the operation has no parameter or the event will supply it. With no
        // value given, an operation that takes nothing uses its default, and any other reads a
        // JSON null.
        var value = operation.Parameter == null || passes ? null
            : wanted.Value == null && operation.TakesNothing ? operation.Default
            : ContentValues.Read(wanted.Value ?? JValue.CreateNull(), operation.Parameter, find);
        // The token is kept as Source, from which BundleWriter writes the call back.
        return new BundleCall($"{wanted.Target}.{operation.Name}", target, operation) { Passes = passes, Value = value, Source = at };
    }

    /// <summary>A node stands for itself first, then for its components.</summary>
    private IEnumerable<object> Targets(string id)
    {
        // A service hides a node or component with the same id.
        var target = ContentBundle.Services.GetValueOrDefault(id) ?? find(id, typeof(EngineObject));
        if (target == null) return [];
        return target is Node node ? [node, .. node.Components] : [target];
    }

    /// <summary>Of several operations with one name, the one that takes the value at hand.</summary>
    private ContentOperation? Choose(ContentType type, Wanted wanted, Type? argument)
    {
        if (wanted.IsSigned) return type.Operations.GetValueOrDefault(wanted.Call);
        var candidates = type.Operations.Values.Where(operation => operation.Name == wanted.Call).ToArray();
        if (wanted.Passes && argument == null) throw new FormatException("the event tells nothing that could be handed on");
        // The event's exact type is best and text is the last resort: if an int is told and all of
        // them fit, int comes before float and float before string.
        if (wanted.Passes) return candidates.Where(one => one.Parameter is { } parameter && BundleCall.Fits(argument!, parameter)).MinBy(one => one.Parameter == argument ? 0 : one.Parameter == typeof(string) ? 2 : 1);
        // An operation without a parameter is preferred to one that can do without its value.
        if (wanted.Value == null) return Array.Find(candidates, one => one.Parameter == null) ?? Array.Find(candidates, one => one.TakesNothing);
        // The order of Kinds decides, so 5 goes to an int operation before a float one. A
        // reference fits the first operation whose parameter type the id can be found as;
        // primitives and text are ruled out.
        return Kinds(wanted.Value).Select(kind => Array.Find(candidates, one => one.Parameter == kind)).FirstOrDefault(one => one != null)
            ?? (wanted.Value is JObject reference ? Array.Find(candidates, one => one.Parameter is { IsPrimitive: false } parameter && parameter != typeof(string) && find((string)reference["ref"]!, parameter) != null) : null);
    }

    /// <summary>
    /// The types that a value may stand for, the preferred one first. None means that it is no
    /// plain value, which ReadValue relies on to recognise ids.
    /// </summary>
    private static Type[] Kinds(JToken value) => value.Type switch
    {
        JTokenType.String => [typeof(string), typeof(Colour)],
        JTokenType.Integer => [typeof(int), typeof(float)],
        JTokenType.Float => [typeof(float)],
        JTokenType.Boolean => [typeof(bool)],
        JTokenType.Array => [typeof(System.Numerics.Vector3), typeof(Colour), typeof(Rectangle)],
        _ => [],
    };

    private static string Shorten(JToken wiring)
    {
        // Text is shown as it is and a record as JSON on one line. From 61 characters on, the
        // first 60 are kept.
        var text = wiring.Type == JTokenType.String ? (string)wiring! : wiring.ToString(Formatting.None);
        return text.Length > 60 ? $"\"{text[..60]}…\"" : $"\"{text}\"";
    }
}
