/*
 * Turns the flat list of a description's node entries into live nodes below a given root. Build
 * works in passes: Fill makes nodes, models and bare components depth first and notes them by id
 * in `made`, then ApplySettings reads the values, and AddWirings connects the events. Values and
 * calls look up ids through Find, which is why everything has to be made before the first setting
 * is read. Mistakes in the content are told to the shared faults and the build goes on. A template
 * found by id runs Build again later, with this tree as its surroundings.
 */
using System.Collections;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Builds one copy of a bundle's tree: nodes first, then components, their settings, and last the wirings.</summary>
internal sealed class BundleTree
{
    /// <summary>
    /// The root has depth 0. A node at depth 256 is still made, but its children are not.
    /// </summary>
    private const int DeepestNode = 256;

    private readonly BundleAssets assets;
    /// <summary>
    /// Entries by the id of their parent, in the order of the description. A list is taken out once
    /// its nodes are being built.
    /// </summary>
    private readonly Dictionary<string, List<NodeEntry>> children;
    /// <summary>
    /// Nodes and components by id, and inner nodes of models by address. The first to claim a name
    /// keeps it.
    /// </summary>
    private readonly Dictionary<string, object> made = [];
    private readonly List<(ComponentEntry Source, Component Component, ContentType Type)> components = [];

    private readonly BundleDescription description;
    private readonly BundleTree? around;
    private readonly BundleWiring wiring;

    private BundleTree(BundleDescription description, BundleAssets assets, BundleTree? around)
    {
        (this.description, this.assets, this.around) = (description, assets, around);
        children = description.Nodes.GroupBy(node => node.Parent).ToDictionary(group => group.Key, group => group.ToList());
        // Find and NamesFor read `made` only when they are called, so the wiring can be set up
        // while it is still empty.
        wiring = new BundleWiring(Find, NamesFor, Faults);
    }

    private BundleFaults Faults => assets.Faults;

    /// <summary>All that could stand where such a thing is wanted.</summary>
    private IEnumerable<string> NamesFor(Type type) => made.Keys.Concat(assets.Names).Where(name => Fits(name, type)).Concat(assets.NamesOnlyOf(type));

    /// <param name="around">The copy whose component asked for this one; its parts can be referred to as well.</param>
    public static void Build(Node root, string id, BundleDescription description, BundleAssets assets, BundleTree? around = null)
    {
        var tree = new BundleTree(description, assets, around);
        if (description.Nodes.Find(node => node.Id == id) is { } source) tree.Fill(root, source, 0);
        else tree.Faults.Tell(0, $"There is no node \"{id}\" to begin with.{BundleFaults.Offer(id, description.Nodes.Select(node => node.Id))}");
        // All settings come before the first wiring, because AddWirings walks into the records
        // that the settings have put in place. A setter that raises an event here finds none of
        // the bundle's calls connected yet.
        foreach (var (settings, component, type) in tree.components) tree.ApplySettings(settings, component, type);
        foreach (var (settings, component, _) in tree.components) tree.AddWirings(component, settings.Members);
    }

    private void Fill(Node node, NodeEntry source, int depth)
    {
        Remember(source.Id, node, source.Line);
        BundleOrigins.Remember(node, source);
        node.Name = source.Name ?? source.Id;
        node.Tag = source.Tag;
        // An unknown layer has a negative number; the node then lands on layer 0 and the fault is
        // told.
        node.Layer = Math.Max(0, Layers.ByName(source.Layer));
        if (Layers.ByName(source.Layer) < 0) Faults.Tell(source.Line, $"\"{source.Id}\" lies on the unknown layer \"{source.Layer}\".{BundleFaults.Offer(source.Layer, Layers.All)}");
        node.Active = source.Active;
        // A parent is placed before its children are filled, since Place asks whether the parent
        // has a rectangle.
        Place(node, source);
        // The model goes in before components and children, so that Dress meets the model's
        // renderers and not those of further entries.
        if (source.Model != null) AddModel(node, source, depth);
        foreach (var component in source.Components) AddComponent(node, component);
        AddChildren(node, source.Id, depth);
    }

    /// <summary>
    /// An empty id is skipped, so a component without one is found only through its node. On a
    /// duplicate the second item is still built and keeps the id as its origin, but lookups give
    /// the first.
    /// </summary>
    private void Remember(string id, object item, int line)
    {
        if (id.Length > 0) BundleOrigins.Remember(item, id);
        if (id.Length > 0 && !made.TryAdd(id, item)) Faults.Tell(line, $"The id \"{id}\" is used twice.");
    }

    private void AddChildren(Node node, string id, int depth)
    {
        // Taking the list out ends loops. If a lies under b and b under a, a build from a makes a,
        // b and a second a, which finds no list left and is told as a duplicate id.
        if (!children.Remove(id, out var sources)) return;
        if (depth == DeepestNode) Faults.Tell(sources[0].Line, $"The nodes below \"{id}\" are nested too deeply and left out.");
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
        // A canvas stands in the world like any other node; what lies on it is placed by its rectangle.
        if (source.Rect == null || node.Parent is not { HasRect: true }) node.LocalPosition = source.Position;
        node.LocalRotation = Angles.ToRotation(source.Rotation);
        node.LocalScale = source.Scale;
    }

    /// <summary>Inner nodes are known as "door.glb#Hinge", and as "id#Hinge" where a model stands several times.</summary>
    private void AddModel(Node node, NodeEntry source, int depth)
    {
        // Materials are exchanged while only the model hangs here; then its inner nodes get their
        // addresses, and with them the entries that name such an address as their parent.
        if (!assets.Models.TryGetValue(source.Model!, out var model)) return;
        model.AddTo(node);
        foreach (var (slot, material) in source.Materials) Dress(node, slot, material, source.Line);
        foreach (var inner in node.Below().Skip(1).ToArray())
        {
            // The inner nodes were listed by ToArray beforehand, because AddChildren hangs further
            // nodes among them during the loop, and those must not be marked as model parts.
            BundleOrigins.RememberModelPart(inner, node);
            BundleOrigins.Remember(inner, $"{source.Id}#{inner.Name}");
            // If "left" and "right" both use door.glb and "left" is built first, "door.glb#Hinge"
            // is the hinge of "left", while that of "right" is known only as "right#Hinge". An
            // address already taken adds no children again.
            foreach (var address in new[] { $"{source.Model}#{inner.Name}", $"{source.Id}#{inner.Name}" })
                if (made.TryAdd(address, inner)) AddChildren(inner, address, depth);
        }
    }

    private void Dress(Node node, string slot, string id, int line)
    {
        if (assets.Material(id) is not { } material)
        {
            Faults.Tell(line, $"There is no material \"{id}\".{BundleFaults.Offer(id, assets.MaterialNames)}");
            return;
        }
        foreach (var renderer in node.FindAll<Renderer>(includeInactive: true))
            renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(old => old?.Name == slot ? material : old)];
    }

    private void AddComponent(Node node, ComponentEntry source)
    {
        if (ContentTable.Component(source.Type) is not { } type)
        {
            Faults.Tell(source.Line, $"There is no component \"{source.Type}\"; it is left out.{BundleFaults.Offer(source.Type, ContentTable.Names)}");
            return;
        }
        // Enabled is set before the node takes the component, so a disabled one never joins as
        // enabled. Its settings wait in `components` for the later pass.
        var component = type.Create();
        component.Enabled = source.Enabled;
        node.Add(component);
        components.Add((source, component, type));
        Remember(source.Id, component, source.Line);
    }

    private void ApplySettings(ComponentEntry source, Component component, ContentType type)
    {
        foreach (var (name, value) in source.Members)
        {
            // The try stands inside the loop, so that one bad value costs only that setting.
            // Exceptions that IsMistake doesn't accept go on to the caller.
            try
            {
                if (!type.Settings.TryGetValue(name, out var setting))
                    Faults.Tell(value, $"{source.Type} has no \"{name}\".{BundleFaults.Offer(name, type.Settings.Keys)}");
                else if (!setting.IsEvent) setting.Set(component, ContentValues.Read(value, setting.Type, Find));
            }
            catch (Exception error) when (ContentValues.IsMistake(error))
            {
                string written = value.ToString(Newtonsoft.Json.Formatting.None);
                Faults.Tell(value, $"\"{name}\" of {source.Type} can't be {written}: {error.Message.TrimEnd('.')}.{BundleFaults.Offer(error, NamesFor)}");
            }
        }
    }

    /// <summary>Records, such as one for each language, may have events of their own.</summary>
    private void AddWirings(object owner, IEnumerable<KeyValuePair<string, JToken>> members)
    {
        var type = ContentTable.Of(owner.GetType());
        foreach (var (name, value) in members)
        {
            // The settings pass has already told of a component's unknown names. Below, records
            // are paired with their entries by position, and an EngineObject is not entered, as it
            // is something referred to and not a part of its owner.
            if (!type.Settings.TryGetValue(name, out var setting)) continue;
            if (setting.IsEvent) wiring.Connect((IWired)setting.Get(owner)!, value);
            else if (value is JObject fields && setting.Get(owner) is { } part and not EngineObject) AddWirings(part, fields!);
            else if (value is JArray { First: JObject } entries && setting.Get(owner) is IList records)
                foreach (var (record, entry) in records.Cast<object?>().Zip(entries.OfType<JObject>()))
                    if (record != null) AddWirings(record, entry!);
        }
    }

    /// <summary>Nodes and components of this copy come before what all copies share.</summary>
    private object? Find(string id, Type type)
    {
        // This comes first because a template is named by its entry in the description, even if a
        // live node has the same id.
        if (type == typeof(Template)) return FindTemplate(id);
        // An id unknown here is looked for in the surrounding copies, from the inside out, and
        // then among the assets.
        if (!made.TryGetValue(id, out var found)) return around?.Find(id, type) ?? assets.Find(id, type);
        if (type.IsInstanceOfType(found)) return found;
        // Only nodes and components are put into `made`, so the cast holds. An id also leads to
        // its neighbours: "door" asked for as a Renderer gives the first one on that node.
        var node = found as Node ?? ((Component)found).Node;
        if (type == typeof(UiRect)) return node.Rect;
        return type == typeof(Node) ? node : node.Components.FirstOrDefault(type.IsInstanceOfType) ?? assets.Find(id, type);
    }

    private bool Fits(string name, Type type)
    {
        // A name whose lookup ends in a mistake counts as not fitting, so that gathering
        // suggestions for one fault can't raise another.
        try { return Find(name, type) != null; }
        catch (Exception error) when (ContentValues.IsMistake(error)) { return false; }
    }

    /// <summary>Any node can be the model for further ones.</summary>
    private Template? FindTemplate(string id) =>
        description.Nodes.Exists(node => node.Id == id) ? Template.Of(id, root => Build(root, id, description, assets, this)) : null;
}
