/*
 * Prints the components, node operations, mesh shapes and shaders whose names hold a given word.
 * Describe writes one component and also collects the types its settings are made of, if those
 * have settings themselves. These are printed last, after all components have been searched.
 * Default values are read from a newly created instance of each type.
 */
using System.Collections;
using System.Globalization;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.General;

namespace Lumavo.Packer;

/// <summary>Everything that a bundle may say, from the table by which bundles are read.</summary>
internal static class Vocabulary
{
    private const string Material = """material, as in "materials": {"oak": {"shader": "Lit", "properties": {"_Color": "#A07040", "_MainTex": "oak.png"}}}""";

    /// <param name="word">Only things whose names hold it.</param>
    public static void Print(TextWriter to, string word)
    {
        // Its pieces are found once it is loaded.
        System.Runtime.CompilerServices.RuntimeHelpers.RunModuleConstructor(typeof(Global).Module.ModuleHandle);
        // Sorted and keyed by printed name, so a type that several components use is described
        // once.
        var records = new SortedDictionary<string, Type>(StringComparer.Ordinal);
        foreach (var name in ContentTable.Names.Where(name => name.Contains(word, StringComparison.OrdinalIgnoreCase)).Order(StringComparer.Ordinal))
        {
            var type = ContentTable.Component(name)!;
            Describe(name, type, type.Create());
        }
        if (IsWanted("node")) Part("node: any id", "operations", ContentTable.Of(typeof(Node)).Operations.Keys);
        if (IsWanted("mesh shape")) Part("mesh: a part of a model, such as \"door.glb#Leaf\", or a plain shape", "shapes", BundleAssets.PlainShapes.Keys);
        if (IsWanted("material shader")) Part(Material, "shaders", ShaderDefinition.All.Where(shader => !shader.IsFullScreen).Select(Properties));
        // The loop works on a copy because Describe may add to the dictionary, and changing it
        // while it is being enumerated would throw.
        foreach (var (name, type) in records.ToArray()) Describe(name, ContentTable.Of(type), Activator.CreateInstance(type, nonPublic: true)!);

        void Describe(string name, ContentType type, object fresh)
        {
            // One setting may be listed under several keys, hence the Distinct.
            var members = type.Settings.Values.Distinct().OrderBy(setting => setting.Name, StringComparer.Ordinal).ToArray();
            to.WriteLine(name);
            Row("settings", members.Where(member => !member.IsEvent).Select(member => $"{member.Name} {Kind(member.Type)}{Value(member.Get(fresh))}"));
            Row("events", members.Where(member => member.IsEvent).Select(member => $"{member.Name}({Told(member.Type)})"));
            // An operation that shares its name with a setting is left out here.
            Row("operations", type.Operations.Where(operation => !type.Settings.ContainsKey(operation.Value.Name)).Select(operation => operation.Key));
            to.WriteLine();
            // Engine objects and enums are skipped: a setting of such a type gets no description
            // of its own here.
            foreach (var item in members.Select(member => ItemOf(member.Type)))
                if (!item.IsAssignableTo(typeof(EngineObject)) && !item.IsEnum && ContentTable.Of(item).Settings.Count > 0) records.TryAdd(Kind(item), item);
        }

        // The word may stand anywhere in the phrase and in any case: "SHAPE" finds "mesh shape".
        bool IsWanted(string names) => names.Contains(word, StringComparison.OrdinalIgnoreCase);

        void Part(string heading, string title, IEnumerable<string> entries)
        {
            to.WriteLine(heading);
            Row(title, entries);
            to.WriteLine();
        }

        void Row(string title, IEnumerable<string> entries)
        {
            // The title stands only before the first entry, and later ones are indented to the
            // same column. Without entries nothing is written, not even the title.
            foreach (var (number, entry) in entries.Index()) to.WriteLine($"  {(number == 0 ? title : ""),-11} {entry}");
        }
    }

    private static string Properties(ShaderDefinition shader) =>
        $"{shader.Name}: {string.Join(", ", shader.Properties.Select(property => property.Name).Where(name => !name.EndsWith("_ST", StringComparison.Ordinal)))}";

    /// <summary>
    /// Nullable types count as what they wrap, enums become their names joined by bars, and lists
    /// put their item's kind in brackets, so a list of lists gets two pairs.
    /// </summary>
    private static string Kind(Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (type.IsEnum) return string.Join('|', Enum.GetNames(type));
        if (ItemOf(type) is var item && item != type) return $"[{Kind(item)}]";
        return ContentTable.NameOf(type) ?? ContentTable.SmallFirst(type.Name);
    }

    /// <summary>Of a list; any other type stands for itself.</summary>
    private static Type ItemOf(Type type) =>
        type.IsArray ? type.GetElementType()! : type.IsGenericType && type.IsAssignableTo(typeof(IEnumerable)) ? type.GetGenericArguments()[0] : type;

    /// <summary>
    /// What an event hands over is its first type argument; an event without one prints empty
    /// parentheses.
    /// </summary>
    private static string Told(Type type) => type.IsGenericType ? Kind(type.GetGenericArguments()[0]) : "";

    /// <summary>
    /// Only defaults that say something are shown: 0.5 gives " = 0.5" with a point in every
    /// culture, and 0 gives " = 0", but false, null and collections give nothing. NaN has to be
    /// caught before the general number case, which would print it.
    /// </summary>
    private static string Value(object? value) => value switch
    {
        null or ICollection or "" => "",
        bool flag => flag ? " = true" : "",
        float number when float.IsNaN(number) => "",
        IFormattable plain when value.GetType().IsPrimitive || value is Enum => " = " + plain.ToString(null, CultureInfo.InvariantCulture),
        _ => "",
    };
}
