/*
 * Turns a JSON file into the public fields of a record by reflection, so a field's name and type
 * are all that describes a setting. The file is first parsed into a tree; Fill then looks up each
 * name among the fields, and Read converts the value by the field's type, going back to Fill for a
 * group inside a group. Unreadable files, unknown names and values of the wrong kind end in a
 * SettingsException. Fields set before such a failure keep their new values.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.General;

/// <summary>A settings file that can't be used; the message is one sentence for whoever edits the file.</summary>
public sealed class SettingsException(string file, string problem) : Exception($"{file}: {problem}")
{
    public SettingsException(string file, string key, string expected)
        : this(file, $"\"{key}\" should be {expected}.") { }
}

/// <summary>The field is read from a file of its own, not from the record's.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class FromOwnFileAttribute : Attribute;

/// <summary>The field changes while the program runs and has no place in a file.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class SetAtRunTimeAttribute : Attribute;

/// <summary>Fills a record's public fields from JSON (comments allowed) and refuses what it can't make sense of.</summary>
public sealed class SettingsFile(string file)
{
    /// <summary>
    /// A name given twice in one group is an error, as otherwise the later value would silently
    /// win.
    /// </summary>
    private static readonly JsonLoadSettings Strict = new()
    {
        CommentHandling = CommentHandling.Ignore,
        DuplicatePropertyNameHandling = DuplicatePropertyNameHandling.Error,
    };

    /// <summary>
    /// Inherited fields are included, properties and constants are not. A field left out here is
    /// unknown to Fill, so a configuration that names "theme" is refused.
    /// </summary>
    public static IEnumerable<FieldInfo> FieldsOf(Type record) =>
        record.GetFields(BindingFlags.Public | BindingFlags.Instance)
            .Where(field => !field.IsDefined(typeof(FromOwnFileAttribute)) && !field.IsDefined(typeof(SetAtRunTimeAttribute)));

    /// <summary>Fields that the file leaves out keep their values.</summary>
    public void ReadInto(object record) => Fill(record, Parse(), "");

    /// <summary>One text alone; none where the file leaves it out.</summary>
    public string? ReadText(string key) => Parse()[key] is { } value ? (string?)Read(value, typeof(string), key) : null;

    private JObject Parse()
    {
        try
        {
            // The exception thrown here passes both catch blocks, as it is neither a JsonException
            // nor an IOException, and keeps its own message.
            return JToken.Parse(File.ReadAllText(file), Strict) as JObject
                ?? throw new SettingsException(file, "the file should hold one { … } with settings.");
        }
        catch (JsonException error)
        {
            throw new SettingsException(file, $"not readable as JSON: {error.Message}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw new SettingsException(file, $"the file can't be read: {error.Message}");
        }
    }

    /// <summary>
    /// The prefix in above grows with the depth, so that messages give the full path, such as
    /// "textClasses[0].fontSize".
    /// </summary>
    private void Fill(object record, JObject json, string above)
    {
        var fields = FieldsOf(record.GetType()).ToDictionary(field => field.Name, StringComparer.Ordinal);
        foreach (var (name, value) in json)
        {
            string key = above + name;
            if (!fields.TryGetValue(name, out var field)) throw new SettingsException(file, Unknown(key, name, fields.Keys));
            field.SetValue(record, Read(value!, field.FieldType, key));
        }
    }

    /// <summary>
    /// The order of the cases matters: a list of NamedColor is also an IList and must be caught
    /// before the general lists, and whatever no case takes is treated as a nested record.
    /// </summary>
    private object? Read(JToken value, Type type, string key)
    {
        if (type == typeof(string)) return value.Type == JTokenType.String ? (string)value! : throw Expected("a text in quotes");
        if (type == typeof(bool)) return value.Type == JTokenType.Boolean ? (bool)value : throw Expected("true or false");
        // 2.0 is refused because JSON reads it as a fraction, and 3000000000 because it doesn't
        // fit an int.
        if (type == typeof(int)) return value.Type == JTokenType.Integer && int.TryParse(Text(value), out int whole) ? whole : throw Expected("a whole number");
        if (type == typeof(float)) return value.Type is JTokenType.Integer or JTokenType.Float ? (float)value : throw Expected("a number");
        if (type == typeof(Colour))
            return Colour.TryHex(value.Type == JTokenType.String ? Text(value) : null, out var colour) ? colour : throw Expected("a colour like \"#C8431F\"");
        if (type.IsEnum) return ReadEnum(value, type) ?? throw Expected($"one of {string.Join(", ", Enum.GetNames(type))}");
        if (type == typeof(List<NamedColor>)) return ReadColours(value, key);
        if (type.IsAssignableTo(typeof(IList))) return ReadList(value, type, key);
        if (type == typeof(Template))
            return value.Type == JTokenType.Null ? null : Resources.Load<Template>(Text(value)) ?? throw Expected("null or the path of a template");

        // A nested record starts from its type's own defaults, not from what the field held
        // before: a text class without fontSize gets 40.
        var record = Activator.CreateInstance(type)!;
        Fill(record, value as JObject ?? throw Expected("a group of settings in { … }"), key + ".");
        return record;

        SettingsException Expected(string what) => new(file, key, $"{what}, not {value.ToString(Formatting.None)}");
    }

    /// <summary>
    /// Enum.TryParse also accepts numbers in quotes, so "2" would pass as a member without the test
    /// for a digit. Case counts. Names joined by commas are combined: "Bold, Italic" gives 1 + 2 =
    /// 3.
    /// </summary>
    private static object? ReadEnum(JToken value, Type type) =>
        value.Type == JTokenType.String && !char.IsAsciiDigit(Text(value).FirstOrDefault()) && Enum.TryParse(type, Text(value), out object? member)
            ? member
            : null;

    private IList ReadList(JToken value, Type type, string key)
    {
        if (value is not JArray items) throw new SettingsException(file, key, "a list in [ … ]");
        var list = (IList)Activator.CreateInstance(type)!;
        // Takes the element type from the list's type argument, so a field's type has to be a
        // generic list; an array has none.
        for (int i = 0; i < items.Count; i++) list.Add(Read(items[i], type.GenericTypeArguments[0], $"{key}[{i}]"));
        return list;
    }

    private List<NamedColor> ReadColours(JToken value, string key)
    {
        if (value is not JObject colours) throw new SettingsException(file, key, "names with their colours in { … }");
        // Keeps the file's order, and takes any name, whether or not ColorName has it.
        return [.. colours.Properties().Select(entry => new NamedColor(entry.Name, (Colour)Read(entry.Value, typeof(Colour), $"{key}.{entry.Name}")!))];
    }

    /// <summary>
    /// Gives an empty text for null, lists and groups, which hold no single value. Numbers come out
    /// with a point in every culture.
    /// </summary>
    private static string Text(JToken value) => Convert.ToString((value as JValue)?.Value, CultureInfo.InvariantCulture) ?? "";

    private static string Unknown(string key, string name, IEnumerable<string> known)
    {
        // Finds only differences in case: "projectname" brings up "projectName", while a missing
        // letter gets no hint.
        string? meant = known.FirstOrDefault(other => other.Equals(name, StringComparison.OrdinalIgnoreCase));
        return meant is null ? $"\"{key}\" is no setting." : $"\"{key}\" is no setting; did you mean \"{meant}\"?";
    }
}
