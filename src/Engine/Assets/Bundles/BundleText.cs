/*
 * Formats a bundle's JSON object so that each node and each component starts a line of its own,
 * while what lies inside them stays on that line through Flat and Member, which call each other.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Sets a bundle's description as authors do: a line for each node, and one for each of its components.</summary>
internal static class BundleText
{
    private const string Nodes = "nodes", Components = "components";

    /// <summary>
    /// The nodes come last wherever they stood in the object, and the other sections keep their
    /// order. There must be an array of objects under "nodes"; a missing one throws.
    /// </summary>
    public static string Of(JObject bundle)
    {
        var sections = bundle.Properties().Where(section => section.Name != Nodes).Select(Member);
        var nodes = ((JArray)bundle[Nodes]!).Cast<JObject>().Select(Node);
        return $"{{{string.Join(",\n ", sections.Append($"\"{Nodes}\": [\n  {string.Join(",\n  ", nodes)}"))}]}}\n";
    }

    private static string Node(JObject node)
    {
        string own = string.Join(", ", node.Properties().Where(member => member.Name != Components).Select(Member));
        return node[Components] is JArray components ? $"{{{own}, \"{Components}\": [\n    {string.Join(",\n    ", components.Select(Flat))}]}}" : $"{{{own}}}";
    }

    private static string Member(JProperty member) => $"{JsonConvert.ToString(member.Name)}: {Flat(member.Value)}";

    private static string Flat(JToken value) => value switch
    {
        JObject record => $"{{{string.Join(", ", record.Properties().Select(Member))}}}",
        JArray list => $"[{string.Join(", ", list.Select(Flat))}]",
        _ => value.ToString(Formatting.None),
    };
}
