using System.Runtime.CompilerServices;

namespace Lumavo.Engine;

/// <summary>What the parts of a built tree were called in their bundle, so that it can be copied and written back.</summary>
internal static class BundleOrigins
{
    private static readonly ConditionalWeakTable<object, string> Ids = [];
    private static readonly ConditionalWeakTable<Node, NodeEntry> Entries = [];
    private static readonly ConditionalWeakTable<Node, Node> ModelParts = [];

    /// <summary>Of a node, a component, or something of the bundle that a setting refers to.</summary>
    public static string? IdOf(object item) => Ids.TryGetValue(item, out var id) ? id : null;

    public static NodeEntry? EntryOf(Node node) => Entries.TryGetValue(node, out var entry) ? entry : null;

    /// <summary>Whether the node comes with a model, and not from a line of its own.</summary>
    public static bool IsModelPart(Node node) => ModelParts.TryGetValue(node, out _);

    public static void Remember(object item, string id) => Ids.AddOrUpdate(item, id);

    public static void Remember(Node node, NodeEntry entry) => Entries.AddOrUpdate(node, entry);

    public static void RememberModelPart(Node part, Node model) => ModelParts.AddOrUpdate(part, model);

    public static void Copy(object from, object to)
    {
        if (IdOf(from) is { } id) Remember(to, id);
        if (from is not Node node || to is not Node copy) return;
        if (EntryOf(node) is { } entry) Remember(copy, entry);
        if (IsModelPart(node)) RememberModelPart(copy, copy.Parent ?? copy);
    }
}
