using Newtonsoft.Json;

namespace Lumavo.Engine;

/// <summary>The one JSON setup, with converters for vectors and rotations.</summary>
public static class Json
{
    public static JsonSerializerSettings Settings { get; } = new();

    public static string Write(object? value, bool indented = false) =>
        JsonConvert.SerializeObject(value, indented ? Formatting.Indented : Formatting.None, Settings);

    public static T? Read<T>(string text) => JsonConvert.DeserializeObject<T>(text, Settings);
}
