/*
 * Writes vectors of two to four numbers as JSON objects with derived values, and reads them back
 * from the coordinates alone. Each is widened to a Vector4 with its true size beside it, so one
 * recursive Write serves the three types and the angles of RotationConverter, which also shares
 * Number. Faults carry the path and line of the enclosing object or list.
 */
using System.Globalization;
using System.Numerics;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>
/// Vectors as x, y, z with their direction, length and squared length. The direction is a vector of the same form and
/// left out when it equals one that is being written around it; readers take the coordinates only, or a plain list of them.
/// </summary>
public sealed class VectorConverter : JsonConverter
{
    /// <summary>
    /// Vectors no longer than this get a zero direction, which avoids dividing by almost nothing.
    /// </summary>
    private const float Shortest = 0.00001f;
    private static readonly string[] Names = ["x", "y", "z", "w"];

    public override bool CanConvert(Type objectType) => SizeOf(objectType) > 0;

    public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer)
    {
        // A nullable vector is boxed as the plain one, so three cases are enough.
        var (vector, size) = value switch
        {
            Vector2 v => (new Vector4(v, 0, 0), 2),
            Vector3 v => (new Vector4(v, 0), 3),
            _ => ((Vector4)value!, 4),
        };
        Write(writer, vector, size, []);
    }

    public override object? ReadJson(JsonReader reader, Type objectType, object? existingValue, JsonSerializer serializer)
    {
        // Null stays null for a nullable type and becomes the zero vector for a plain one.
        if (reader.TokenType == JsonToken.Null) return Nullable.GetUnderlyingType(objectType) == null ? Activator.CreateInstance(objectType) : null;
        var data = JToken.Load(reader);
        // A list must have the exact count, while an object may leave parts out: for a Vector3,
        // [1, 2] throws but {"x": 1} gives (1, 0, 0).
        if (data is JArray list && list.Count != SizeOf(objectType))
            throw Fault(data, $"expected {SizeOf(objectType)} numbers, not {list.Count}");
        if (data is not (JArray or JObject)) throw Fault(data, "expected numbers");
        float Part(int i) => Number(data, data is JArray ? i : Names[i]);
        return SizeOf(objectType) switch
        {
            2 => new Vector2(Part(0), Part(1)),
            3 => new Vector3(Part(0), Part(1), Part(2)),
            _ => new Vector4(Part(0), Part(1), Part(2), Part(3)),
        };
    }

    /// <summary>One of the numbers that were read; 0 for one that is missing.</summary>
    internal static float Number(JToken data, object place) => data[place] switch
    {
        null or { Type: JTokenType.Null } => 0,
        { Type: JTokenType.Integer or JTokenType.Float } number => (float)number,
        { Type: JTokenType.String } text when float.TryParse((string?)text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number) => number,
        _ => throw Fault(data, "expected a number"),
    };

    private static JsonSerializationException Fault(JToken data, string what) => new(what, data.Path, (data as IJsonLineInfo).LineNumber, 0, null);

    /// <summary>
    /// Outer holds the vectors being written around this one, and the recursion ends when the
    /// direction is among them. (0, 2, 0) writes (0, 1, 0) inside itself; there the direction is
    /// (0, 1, 0) again, so nothing more is nested. A zero vector nests nothing.
    /// </summary>
    internal static void Write(JsonWriter writer, Vector4 vector, int size, Vector4[] outer)
    {
        writer.WriteStartObject();
        for (var i = 0; i < size; i++)
        {
            writer.WritePropertyName(Names[i]);
            writer.WriteValue(vector[i]);
        }
        var length = vector.Length();
        var direction = length > Shortest ? vector / length : Vector4.Zero;
        Vector4[] around = [.. outer, vector];
        if (!around.Contains(direction))
        {
            writer.WritePropertyName("normalized");
            Write(writer, direction, size, around);
        }
        writer.WritePropertyName("magnitude");
        writer.WriteValue(length);
        writer.WritePropertyName("sqrMagnitude");
        writer.WriteValue(vector.LengthSquared());
        writer.WriteEndObject();
    }

    /// <summary>
    /// 0 marks a type that this converter doesn't handle, which is what CanConvert tests.
    /// </summary>
    private static int SizeOf(Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        return type == typeof(Vector2) ? 2 : type == typeof(Vector3) ? 3 : type == typeof(Vector4) ? 4 : 0;
    }
}
