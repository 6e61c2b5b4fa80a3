/*
 * Turns a live tree back into the text of a bundle and can store it in a folder with the files it
 * mentions. Describe passes the nodes to a new Writing, which gives out ids, leaves out what
 * equals a fresh component and collects the templates it meets. Then it adds the original lines of
 * those templates and the shared entries that are named so far. Ids, entries and model parts come
 * from BundleOrigins, where BundleTree has put them; things without an origin are called by their
 * name or type.
 */
using System.Collections;
using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Writes live nodes as a bundle of their own, in the words of the one that they came from.</summary>
/// <param name="from">The folder of that bundle.</param>
internal sealed class BundleWriter(string from)
{
    /// <summary>
    /// The order counts: an entry is taken over if the nodes or a section earlier in this list name
    /// it.
    /// </summary>
    private static readonly string[] Shared = ["materials", "controllers", "tweens", "timelines", "assets"];

    /// <summary>
    /// Read when the writer is created and not again, so writing over the same folder later doesn't
    /// change what entries are taken from.
    /// </summary>
    private readonly JObject source = JObject.Parse(File.ReadAllText(Path.Combine(from, BundleFiles.DescriptionFile)));

    public bool IsFrom(string folder) => Path.GetFullPath(folder) == Path.GetFullPath(from);

    /// <summary>Makes the folder, with the files that the thing uses.</summary>
    public void Write(Node root, string folder)
    {
        // The text is made before anything touches the disk, so a failure in Describe leaves no
        // half-written folder.
        string text = Describe(root);
        Directory.CreateDirectory(folder);
        Files.Write(Path.Combine(folder, BundleFiles.DescriptionFile), text);
        // In its own folder the files are already in place.
        if (IsFrom(folder)) return;
        foreach (var file in Directory.EnumerateFiles(from, "*", SearchOption.AllDirectories))
        {
            // Only the file's bare name is looked for, anywhere in the text, so it is found
            // whatever folder is written before it.
            if (!text.Contains(Path.GetFileName(file), StringComparison.Ordinal)) continue;
            var copy = Path.Combine(folder, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy, overwrite: true);
        }
    }

    /// <summary>The text of its <c>bundle.json</c>; the same as long as nothing about the thing has changed.</summary>
    public string Describe(Node root)
    {
        // Each description starts with no ids given out, which keeps the numbers of duplicates the
        // same from one call to the next.
        var writing = new Writing(root);
        // The array is filled at once, so Templates is complete when the next line reads it.
        var nodes = new JArray(root.Below().Where(writing.IsOwn).Select(writing.Node));
        foreach (var template in writing.Templates) AddOriginal(template, nodes);
        var bundle = new JObject { ["format"] = 1, ["templates"] = new JArray(writing.IdOf(root)) };
        foreach (var section in Shared)
        {
            // Gathered anew for each section, because the entries just added may name others: a
            // material can bring in an asset.
            var named = nodes.Descendants().Concat(bundle.Descendants()).OfType<JValue>().Select(value => value.Value as string).ToHashSet();
            if (source[section] is JObject known && known.Properties().Where(entry => named.Contains(entry.Name)).ToArray() is { Length: > 0 } used)
                bundle[section] = new JObject(used.Select(entry => entry.DeepClone()));
        }
        bundle["nodes"] = nodes;
        return BundleText.Of(bundle);
    }

    /// <summary>What further things are made from is no live node; its lines are taken over.</summary>
    private void AddOriginal(string id, JArray nodes)
    {
        foreach (var node in (source["nodes"] as JArray ?? []).OfType<JObject>())
        {
            // Takes the entry itself and its direct children, and the recursion takes theirs. An
            // id that is already listed is passed over, so a live node wins over its original line
            // and a template used twice is added once.
            if ((string?)node["id"] != id && (string?)node["parent"] != id || nodes.Any(known => (string?)known["id"] == (string?)node["id"])) continue;
            nodes.Add(node.DeepClone());
            if ((string?)node["id"] is { } child && child != id) AddOriginal(child, nodes);
        }
    }

    private sealed class Writing(Node root)
    {
        /// <summary>
        /// Compared by reference, so that two things that count as equal still get an id each.
        /// </summary>
        private readonly Dictionary<object, string> ids = new(ReferenceEqualityComparer.Instance);

        public List<string> Templates { get; } = [];

        /// <summary>Parts of models come with their model.</summary>
        public bool IsOwn(Node node) => node == root || !BundleOrigins.IsModelPart(node);

        public string IdOf(object item)
        {
            // An item keeps its first answer, so a reference written before the item itself agrees
            // with it. Three nodes that all want "Crate" become "Crate", "Crate-2" and "Crate-3",
            // in the order they are asked for.
            if (ids.TryGetValue(item, out var known)) return known;
            string wanted = BundleOrigins.IdOf(item) ?? (item as Node)?.Name ?? item.GetType().Name, id = wanted;
            for (int number = 2; ids.ContainsValue(id); number++) id = $"{wanted}-{number}";
            return ids[item] = id;
        }

        public JObject Node(Node node)
        {
            // Layer, model and materials are taken from this entry, so a node that came from no
            // bundle is written without them.
            var entry = BundleOrigins.EntryOf(node);
            var written = new JObject { ["id"] = IdOf(node) };
            // BundleTree uses the id where there is no name, so an equal name can be left out.
            if (node.Name != IdOf(node)) written["name"] = node.Name;
            // The parent may be an inner node of a model. That one has no line of its own, but its
            // id, such as "left#Hinge", is an address that BundleTree knows.
            if (node != root) written["parent"] = IdOf(node.Parent!);
            if (!node.Active) written["active"] = false;
            if (node.Tag.Length > 0) written["tag"] = node.Tag;
            if (entry is { Layer: not "Default" }) written["layer"] = entry.Layer;
            if (node.HasRect) written["rect"] = Rect(node.Rect);
            // The same test as in BundleTree.Place, and the two must change together. The root
            // counts as standing at zero, so where it happens to be in the world is not written.
            if (!node.HasRect || node.Parent is not { HasRect: true }) Add(written, "position", node == root ? Vector3.Zero : node.LocalPosition, Vector3.Zero);
            Add(written, "rotation", Angles.From(node.LocalRotation), Vector3.Zero);
            Add(written, "scale", node.LocalScale, Vector3.One);
            if (entry?.Model != null) written["model"] = entry.Model;
            if (entry is { Materials.Count: > 0 }) written["materials"] = JObject.FromObject(entry.Materials);
            // A component whose type can't be found by its name is left out, since BundleTree
            // could not create it again.
            var components = node.Components.Where(component => ContentTable.Component(ContentTable.Of(component.GetType()).Name) != null).Select(Component).ToArray();
            if (components.Length > 0) written["components"] = new JArray(components);
            return written;
        }

        private JObject Component(Component component)
        {
            var type = ContentTable.Of(component.GetType());
            var written = new JObject();
            if (HasOwnId(component)) written["id"] = IdOf(component);
            written["type"] = type.Name;
            if (!component.Enabled) written["enabled"] = false;
            // The newly created component serves only as the measure of what is unchanged.
            AddSettings(written, component, type.Create());
            return written;
        }

        /// <summary>Others are known by their node's.</summary>
        private static bool HasOwnId(Component component) => BundleOrigins.IdOf(component) is { } id && id != BundleOrigins.IdOf(component.Node);

        /// <summary>What is as in a fresh one is left out.</summary>
        private void AddSettings(JObject written, object owner, object fresh)
        {
            // One setting may be listed under several keys; Distinct has it written once, under
            // its own name.
            foreach (var setting in ContentTable.Of(owner.GetType()).Settings.Values.Distinct())
            {
                if (owner is Renderer { SharedMaterials.Length: 1 } && setting.Name == "materials") continue;
                // Besides unchanged values, empty collections and values that Value turns into
                // null are left out. Arrays and lists are equal only if they are the same object,
                // so one with entries is written even if a fresh one holds the same.
                var value = setting.Get(owner);
                if (value is IWired told)
                {
                    if (told.Calls.Count > 0)
                    {
                        // One call stands alone and several form a list; BundleWiring.Connect
                        // reads both.
                        written[setting.Name] = told.Calls is [var only]
                            ? only.Source.DeepClone()
                            : new JArray(told.Calls.Select(call => call.Source.DeepClone()));
                    }
                }
                else if (!Equals(value, setting.Get(fresh)) && value is not ICollection { Count: 0 } && Value(value) is { } token) written[setting.Name] = token;
            }
        }

        private static JObject Rect(UiRect rect)
        {
            // If all is as usual the record stays empty, but it is still written and so marks the
            // node as having a rectangle.
            var written = new JObject();
            var middle = new Vector2(0.5f);
            Add("anchorMin", rect.AnchorMin, middle);
            Add("anchorMax", rect.AnchorMax, middle);
            Add("pivot", rect.Pivot, middle);
            Add("position", rect.Anchored, Vector2.Zero);
            Add("sizeDelta", rect.SizeDelta, Vector2.Zero);
            return written;

            void Add(string name, Vector2 value, Vector2 usual)
            {
                if (value != usual) written[name] = Numbers(value.X, value.Y);
            }
        }

        private static void Add(JObject to, string name, Vector3 value, Vector3 usual)
        {
            // Differences up to 0.00001 are taken for rounding noise, such as turning a rotation
            // into angles leaves: a scale of 1.000005 counts as 1.
            if (Vector3.DistanceSquared(value, usual) > 1e-10f) to[name] = Numbers(value.X, value.Y, value.Z);
        }

        private static JArray Numbers(params float[] numbers) => new(numbers.Select(number => Number(MathF.Round(number, 4))));

        /// <summary>
        /// Whole numbers below a billion are written without a decimal point, 2 and not 2.0.
        /// </summary>
        private static JValue Number(float number) => float.IsInteger(number) && MathF.Abs(number) < 1e9f ? new((long)number) : new(number);

        /// <summary>None for what a bundle can't hold.</summary>
        private JToken? Value(object? value) => value switch
        {
            null or EngineObject { IsDestroyed: true } => null,
            string or bool or int => JToken.FromObject(value),
            float number => float.IsFinite(number) ? Number(MathF.Round(number, 5)) : null,
            Enum => value.ToString(),
            Vector2 v => Numbers(v.X, v.Y),
            Vector3 v => Numbers(v.X, v.Y, v.Z),
            Vector4 v => Numbers(v.X, v.Y, v.Z, v.W),
            Quaternion turn => Numbers(turn.X, turn.Y, turn.Z, turn.W),
            Colour colour => Ink(colour),
            Corners c when c == new Corners(c.TopLeft) => Number(c.TopLeft),
            Corners c => Numbers(c.TopLeft, c.TopRight, c.BottomRight, c.BottomLeft),
            Padding p => Numbers(p.Left, p.Right, p.Top, p.Bottom),
            Rectangle r => Numbers(r.X, r.Y, r.Width, r.Height),
            LayerMask mask => mask == LayerMask.Everything ? null : new JArray(Layers.All.Where(name => (mask.Bits >> Layers.ByName(name) & 1) != 0)),
            UiRect rect => IdOf(rect.Node),
            Node node => IdOf(node),
            Component part => HasOwnId(part) ? IdOf(part) : IdOf(part.Node),
            Template template => Remember(template),
            Material material => BundleOrigins.IdOf(material) ?? material.Name,
            IEnumerable list => new JArray(list.Cast<object?>().Select(Value).OfType<JToken>()),
            _ => BundleOrigins.IdOf(value) is { } id ? id : Record(value),
        };

        private static JToken Ink(Colour colour)
        {
            // Hex is used only if it loses next to nothing. A part of 0.2 is exactly 51 of 255 and
            // passes; 0.5 would become 128, which is too far off, so that colour is written as
            // four numbers, as is one with a part above 1.
            int[] parts = [.. new[] { colour.R, colour.G, colour.B, colour.A }.Select(part => (int)MathF.Round(part * 255))];
            bool isPlain = Vector4.DistanceSquared((Vector4)colour, new Vector4(parts[0], parts[1], parts[2], parts[3]) / 255) < 1e-8f
                && parts.All(part => part is >= 0 and <= 255);
            // Full opacity is left out: (1, 0.2, 0, 1) gives "#FF3300".
            return isPlain
                ? "#" + string.Concat(parts.Take(parts[3] == 255 ? 3 : 4).Select(part => part.ToString("X2")))
                : Numbers(colour.R, colour.G, colour.B, colour.A);
        }

        private string Remember(Template template)
        {
            // Describe reads this list later to add the template's original lines, without which
            // the name would refer to nothing.
            Templates.Add(template.Name);
            return template.Name;
        }

        private JObject? Record(object value)
        {
            // A type without settings has nothing to write, and null makes the caller leave the
            // value out.
            if (ContentTable.Of(value.GetType()).Settings.Count == 0) return null;
            var record = new JObject();
            // The measure is a new object of the same type, so the type needs a constructor
            // without parameters, public or not; otherwise this throws.
            AddSettings(record, value, Activator.CreateInstance(value.GetType(), nonPublic: true)!);
            return record;
        }
    }
}
