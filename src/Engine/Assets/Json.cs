/*
 * Reads and writes JSON through one shared set of settings, so text from Write can be read back by
 * either Read with the same converters.
 */
using Newtonsoft.Json;

namespace Lumavo.Engine;

/// <summary>The one JSON setup, with converters for vectors and rotations.</summary>
public static class Json
{
    /// <summary>
    /// Newtonsoft.Json throws when text being read is nested deeper than this.
    /// </summary>
    private const int DeepestLevel = 128;

    public static JsonSerializerSettings Settings { get; } = new()
    {
        Converters = { new VectorConverter(), new RotationConverter() },
        Culture = System.Globalization.CultureInfo.InvariantCulture,
        MaxDepth = DeepestLevel,
    };

    public static string Write(object? value, bool indented = false) =>
        JsonConvert.SerializeObject(value, indented ? Formatting.Indented : Formatting.None, Settings);

    public static T? Read<T>(string text) => JsonConvert.DeserializeObject<T>(text, Settings);

    public static object? Read(string text, Type type) => JsonConvert.DeserializeObject(text, type, Settings);
}
