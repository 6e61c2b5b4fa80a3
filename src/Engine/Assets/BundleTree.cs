/*
 * Builds a copy of a bundle's tree under a given root. Fill goes down from the entry with the
 * wanted id, sets up each node, adds its model and components, and enters them in a map from id to
 * object. Settings follow only when the whole tree stands, because they may refer to nodes and
 * components that come later in it. Wirings come last, when the settings that hold the events have
 * been applied. Find resolves ids for both steps, first in the map and then in the shared assets.
 */
namespace Lumavo.Engine;

/// <summary>Builds one copy of a bundle's tree: nodes first, then components, their settings, and last the wirings.</summary>
internal sealed class BundleTree
{
    private const int DeepestNode = 256;

    private readonly BundleAssets assets;
    /// <summary>
    /// Entries by the id of their parent. A group is taken out when its parent is filled, so it is
    /// used once.
    /// </summary>
    private readonly Dictionary<string, List<NodeEntry>> children;
    private readonly Dictionary<string, object> made = [];
    private readonly List<(ComponentEntry Source, Component Component, ContentType Type)> components = [];

    private BundleTree(BundleDescription description, BundleAssets assets)
    {
        this.assets = assets;
        children = description.Nodes.GroupBy(node => node.Parent).ToDictionary(group => group.Key, group => group.ToList());
    }

    public static void Build(Node root, string id, BundleDescription description, BundleAssets assets)
    {
        var tree = new BundleTree(description, assets);
        // With an unknown id the root stays as it is and nothing is built.
        if (description.Nodes.Find(node => node.Id == id) is { } source) tree.Fill(root, source, 0);
        foreach (var (settings, component, type) in tree.components) tree.ApplySettings(settings, component, type);
        foreach (var (settings, component, type) in tree.components) tree.AddWirings(settings, component, type);
    }

    private void Fill(Node node, NodeEntry source, int depth)
    {
        Remember(source.Id, node);
        node.Name = source.Name ?? source.Id;
        node.Tag = source.Tag;
        // A negative answer for the layer's name becomes layer 0.
        node.Layer = Math.Max(0, Layers.ByName(source.Layer));
        node.Active = source.Active;
        Place(node, source);
        if (source.Model != null) AddModel(node, source, depth);
        foreach (var component in source.Components) AddComponent(node, component);
        AddChildren(node, source.Id, depth);
    }

    private void Remember(string id, object item)
    {
        // The first owner keeps an id that is used twice; the second is built too but can't be
        // found by it. Things without an id aren't entered.
        if (id.Length > 0 && !made.TryAdd(id, item)) Log.Warning($"A bundle uses the id \"{id}\" twice.");
    }

    private void AddChildren(Node node, string id, int depth)
    {
        // Taking the group out also ends circles: if "a" names itself as parent, the root "a" gets
        // one child "a", which then finds no group left. The depth limit stops long chains, so a
        // node at depth 256 is built but its children aren't.
        if (!children.Remove(id, out var sources)) return;
        if (depth == DeepestNode) Log.Warning($"A bundle's nodes below \"{id}\" are nested too deeply and left out.");
        else foreach (var child in sources) Fill(node.Child(child.Id), child, depth + 1);
    }

    private static void Place(Node node, NodeEntry source)
    {
        if (source.Rect is { } rectangle)
        {
            node.Rect.AnchorMin = rectangle.AnchorMin;
            node.Rect.AnchorMax = rectangle.AnchorMax;
            node.Rect.Pivot = rectangle.Pivot;
            node.Rect.SizeDelta = rectangle.SizeDelta;
            node.Rect.Anchored = rectangle.Position;
        }
        else node.LocalPosition = source.Position;
        node.LocalRotation = Angles.ToRotation(source.Rotation);
        node.LocalScale = source.Scale;
    }

    /// <summary>Inner nodes are known as "door.glb#Hinge", and as "id#Hinge" where a model stands several times.</summary>
    private void AddModel(Node node, NodeEntry source, int depth)
    {
        if (!assets.Models.TryGetValue(source.Model!, out var model)) return;
        model.AddTo(node);
        // Happens before the bundle's child nodes are added, so models further down keep their own
        // materials.
        foreach (var (slot, material) in source.Materials) Dress(node, slot, material);
        // The list is fixed before the loop, since AddChildren puts new nodes below these. If
        // "left" and then "right" use door.glb, "door.glb#Hinge" is the hinge of "left", and that
        // of "right" is known only as "right#Hinge". Entries that name such an address as parent
        // are hung below the inner node.
        foreach (var inner in node.Below().Skip(1).ToArray())
        {
            foreach (var address in new[] { $"{source.Model}#{inner.Name}", $"{source.Id}#{inner.Name}" })
                if (made.TryAdd(address, inner)) AddChildren(inner, address, depth);
        }
    }

    private void Dress(Node node, string slot, string id)
    {
        if (assets.Material(id) is not { } material)
        {
            Log.Warning($"A bundle has no material \"{id}\".");
            return;
        }
        // Goes by the present name, and a bundle's material is named by its id. With "A" replaced
        // by "B" and then "B" by "C", what was "A" ends as "C".
        foreach (var renderer in node.FindAll<Renderer>(includeInactive: true))
            renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(old => old?.Name == slot ? material : old)];
    }

    private void AddComponent(Node node, ComponentEntry source)
    {
        if (ContentTable.Component(source.Type) is not { } type)
        {
            Log.Warning($"A bundle wants the unknown component \"{source.Type}\"; it is left out.");
            return;
        }
        // Enabled is set before the node takes the component, while the other settings follow only
        // after the whole tree is built.
        var component = type.Create();
        component.Enabled = source.Enabled;
        node.Add(component);
        components.Add((source, component, type));
        Remember(source.Id, component);
    }

    private void ApplySettings(ComponentEntry source, Component component, ContentType type)
    {
        foreach (var (name, value) in source.Settings)
        {
            // Each setting is tried by itself, so a wrong value leaves the others in force.
            try
            {
                if (type.Settings.TryGetValue(name, out var setting)) setting.Set(component, ContentValues.Read(value, setting.Type, Find));
                else Log.Warning($"A bundle sets \"{name}\", which {source.Type} doesn't have.");
            }
            catch (Exception error) when (ContentValues.IsMistake(error))
            {
                Log.Warning($"A bundle sets \"{name}\" of {source.Type} to something that it doesn't take: {error.Message}");
            }
        }
    }

    private void AddWirings(ComponentEntry source, Component component, ContentType type)
    {
        foreach (var (name, wirings) in source.Events)
        {
            // An event is found among the settings, as one whose present value is a Wired of a
            // known kind.
            if (!type.Settings.TryGetValue(name, out var setting) || setting.Get(component) is not { } told || !BundleWiring.IsEvent(told))
            {
                Log.Warning($"A bundle listens to \"{name}\", which {source.Type} doesn't tell.");
                continue;
            }
            foreach (var wiring in wirings) BundleWiring.Connect(told, wiring, Find);
        }
    }

    /// <summary>Nodes and components of this copy come before what all copies share.</summary>
    private object? Find(string id, Type type)
    {
        // An id of this copy never falls back to the assets. If its object has the wrong type, the
        // node stands in: the id of a node gives its first component of the wanted type, and the
        // id of a component gives its node or a fitting neighbour, or null if there is none.
        if (!made.TryGetValue(id, out var found)) return assets.Find(id, type);
        if (type.IsInstanceOfType(found)) return found;
        var node = found as Node ?? ((Component)found).Node;
        return type == typeof(Node) ? node : node.Components.FirstOrDefault(type.IsInstanceOfType);
    }
}
