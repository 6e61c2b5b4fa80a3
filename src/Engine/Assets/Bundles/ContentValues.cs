/*
 * Turns a parsed JSON token into a value of a wanted .NET type, for settings whose types are known
 * only at run time. Read is the centre: it tries its cases in a fixed order, and lists and records
 * call it again for each item or field. Ids are looked up through the resolve function, which is
 * handed down unchanged through every level. IsMistake sorts errors caused by the content from
 * other errors; UnknownIdException counts among them because it is a FormatException.
 */
using System.Collections;
using System.Numerics;
using System.Reflection;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Content refers to something that isn't there.</summary>
internal sealed class UnknownIdException(string id, Type type) : FormatException($"there is no {type.Name} \"{id}\"")
{
    public string Id => id;

    /// <summary>What was wanted.</summary>
    public Type Type => type;
}

/// <summary>Makes values of what content stores: numbers, texts, vectors, lists, records and references.</summary>
internal static class ContentValues
{
    /// <param name="value">What the file says.</param>
    /// <param name="type">What the setting takes.</param>
    /// <param name="resolve">Finds what an id stands for, as that type; null when there is none.</param>
    public static object? Read(JToken value, Type type, Func<string, Type, object?> resolve)
    {
        // From here on int? is treated as int, so the checks below need no case for nullable
        // types.
        type = Nullable.GetUnderlyingType(type) ?? type;
        // A stored null gives a default instance for value types, because a struct setting or list
        // item can't hold null.
        if (value.Type == JTokenType.Null) return type.IsValueType ? Activator.CreateInstance(type) : null;
        // This comes before the checks for enums and texts, so {"ref": "x"} is a reference
        // whatever type is wanted. An object with a second field isn't taken as one.
        if (value is JObject { Count: 1 } reference && reference["ref"] is { } id)
            return Resolve((string)id!, type, resolve);
        if (type.IsEnum) return value.Type == JTokenType.String ? Enum.Parse(type, (string)value!, ignoreCase: true) : Enum.ToObject(type, (int)value);
        // A plain text stays text for a string setting; only the "ref" form above makes it an id
        // there.
        if (type == typeof(string)) return value.ToObject(type);
        if (type.IsPrimitive) return ReadPlain(value, type);
        if (type == typeof(LayerMask)) return new LayerMask(ReadLayers(value));
        // Null means that the type isn't made of numbers. It must come before the next line, or a
        // colour written as hex text would be looked up as an id.
        if (ReadNumbers(value, type) is { } numbers) return numbers;
        if (value.Type == JTokenType.String) return Resolve((string)value!, type, resolve);
        return ItemOf(type) is { } item ? ReadList(value, type, item, resolve) : ReadRecord(value, type, resolve);
    }

    /// <summary>Whether the file is to blame for an error, not the program.</summary>
    public static bool IsMistake(Exception error) =>
        error is FormatException or ArgumentException or InvalidCastException or OverflowException
            or MissingMethodException or TargetInvocationException or JsonException;

    private static object Resolve(string id, Type type, Func<string, Type, object?> resolve)
    {
        var found = resolve(id, type) ?? throw new UnknownIdException(id, type);
        // An object that already has an id keeps it, so one that is reached by a second id still
        // goes by the first.
        if (BundleOrigins.IdOf(found) == null) BundleOrigins.Remember(found, id);
        return found;
    }

    private static object? ReadPlain(JToken value, Type type)
    {
        try
        {
            // "2,7" would be taken for 27.
            if (value.Type == JTokenType.String && ((string)value!).Contains(',')) throw new FormatException();
            // Json.NET also converts texts, so "2.7" is accepted for a float.
            return value.ToObject(type);
        }
        catch (Exception error) when (IsMistake(error))
        {
            // The bare exception for a comma ends up here too, so every mistake in a plain value
            // gets one of these three messages.
            throw new FormatException(type == typeof(bool) ? "expected true or false" : type == typeof(int) ? "expected a whole number" : "expected a number");
        }
    }

    private static int ReadLayers(JToken value)
    {
        if (value is not JArray names) throw new FormatException("expected a list of layers' names");
        // Stays null when all names are known, as ByName gives a negative number for unknown
        // layers only.
        var unknown = names.Select(name => (string)name!).FirstOrDefault(name => Layers.ByName(name) < 0);
        if (unknown != null) throw new FormatException($"there is no layer \"{unknown}\".{BundleFaults.Offer(unknown, Layers.All)}");
        return Layers.Mask([.. names.Select(name => (string)name!)]);
    }

    /// <summary>
    /// Gives null for types that aren't made of numbers, and throws when the type is but the value
    /// doesn't fit.
    /// </summary>
    private static object? ReadNumbers(JToken value, Type type)
    {
        if (type == typeof(Colour) && value.Type == JTokenType.String) return Colour.Hex((string)value!);
        // One number does for all four corners. Padding below takes a whole number only, so 2.5
        // goes on to the check of the list and fails there.
        if (value.Type is JTokenType.Integer or JTokenType.Float && type == typeof(Corners)) return new Corners((float)value);
        if (value.Type is JTokenType.Integer && type == typeof(Padding)) return new Padding((int)value);
        var size = type == typeof(Vector2) ? 2
            : type == typeof(Vector3) ? 3
            : type == typeof(Vector4) || type == typeof(Colour) || type == typeof(Quaternion)
                || type == typeof(Rectangle) || type == typeof(Corners) || type == typeof(Padding) ? 4
            : 0;
        if (size == 0) return null;
        // Types of four may leave out the last number; types of two or three must match exactly.
        if (value is not JArray list || (list.Count != size && !(size == 4 && list.Count == 3))) throw new FormatException($"expected {size} numbers in a list");

        // Only index 3 can lie past the end, so the colour [1, 0, 0] becomes (1, 0, 0, 1).
        float Part(int i) => i < list.Count ? (float)list[i] : 1;
        if (size == 2) return new Vector2(Part(0), Part(1));
        if (size == 3) return new Vector3(Part(0), Part(1), Part(2));
        // Three numbers are angles and must be caught before Part fills in a fourth.
        if (type == typeof(Quaternion) && list.Count == 3) return Angles.ToRotation(Part(0), Part(1), Part(2));
        // Four zeros have no length to divide by, and normalising them would give NaN. Three zeros
        // never get here, since they are valid angles.
        if (type == typeof(Quaternion) && list.All(part => (float)part == 0)) throw new FormatException("a rotation can't be all zeros");
        if (type == typeof(Quaternion)) return Quaternion.Normalize(new Quaternion(Part(0), Part(1), Part(2), Part(3)));
        if (type == typeof(Rectangle)) return new Rectangle(Part(0), Part(1), Part(2), Part(3));
        if (type == typeof(Corners)) return new Corners(Part(0), Part(1), Part(2), Part(3));
        if (type == typeof(Padding)) return new Padding((int)Part(0), (int)Part(1), (int)Part(2), (int)Part(3));
        if (type == typeof(Colour)) return new Colour(Part(0), Part(1), Part(2), Part(3));
        return new Vector4(Part(0), Part(1), Part(2), Part(3));
    }

    /// <summary>
    /// Finds the item type of arrays and of generic types that a List of their first argument can
    /// stand in for, such as IReadOnlyList&lt;T&gt;. A Dictionary&lt;string, int&gt; can't hold a
    /// List&lt;string&gt;, so it gives null and is read as a record.
    /// </summary>
    private static Type? ItemOf(Type type)
    {
        if (type.IsArray) return type.GetElementType();
        if (!type.IsGenericType) return null;
        var item = type.GetGenericArguments()[0];
        return type.IsAssignableFrom(typeof(List<>).MakeGenericType(item)) ? item : null;
    }

    private static object ReadList(JToken value, Type type, Type item, Func<string, Type, object?> resolve)
    {
        if (value is not JArray entries) throw new FormatException("expected a list");
        var list = (IList)Activator.CreateInstance(typeof(List<>).MakeGenericType(item))!;
        foreach (var entry in entries) list.Add(Read(entry, item, resolve));
        if (!type.IsArray) return list;
        // The list is built first in either case; an array is then made in its final length and
        // filled from it.
        var array = Array.CreateInstance(item, list.Count);
        list.CopyTo(array, 0);
        return array;
    }

    /// <summary>Records are classes with marked settings and a constructor without arguments.</summary>
    private static object ReadRecord(JToken value, Type type, Func<string, Type, object?> resolve)
    {
        // Settings hold older spellings too, so a record written with an old name is still read.
        // Fields that the file leaves out keep what the constructor gave them.
        var settings = ContentTable.Of(type).Settings;
        if (value is not JObject fields || settings.Count == 0) throw new FormatException($"a {type.Name} can't be written here");
        var record = Activator.CreateInstance(type, nonPublic: true)!;
        foreach (var (name, field) in fields)
        {
            if (!settings.TryGetValue(name, out var setting)) throw new FormatException($"a {type.Name} has no \"{name}\"");
            // Events are accepted by name but not filled in here.
            if (!setting.IsEvent) setting.Set(record, Read(field!, setting.Type, resolve));
        }
        return record;
    }
}
