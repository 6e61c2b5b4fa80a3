using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Lumavo.General;

/// <summary>One value of what the host has written, read as leniently as its app writes.</summary>
internal readonly record struct StoneText(JToken? Token)
{
    public StoneText this[string key] => new(Token is JObject map ? map[key] : null);

    public StoneText this[int index] => new(Token is JArray list && index < list.Count ? list[index] : null);

    /// <summary>The key exists, perhaps with nothing behind it.</summary>
    public bool IsPresent => Token is not null;

    public bool HasValue => Token is { Type: not JTokenType.Null };

    /// <summary>Empty when there is none.</summary>
    public string Text => Token is JValue { Value: { } value } ? Convert.ToString(value, CultureInfo.InvariantCulture)! : "";

    /// <summary>Only an empty text says that there is no medium; where the address is missing, one was meant to be.</summary>
    public bool IsNoEmptyText => Token is not JValue { Value: "" };

    public IEnumerable<StoneText> Elements => Token is JArray list ? list.Select(element => new StoneText(element)) : [];

    /// <summary>Fractions are cut; ids also come as texts.</summary>
    public int Whole => double.TryParse(Text, CultureInfo.InvariantCulture, out double number) ? (int)Math.Clamp(number, int.MinValue, int.MaxValue) : 0;

    public bool IsTrue => Token is JValue { Value: true };

    /// <summary>As many numbers as asked for; missing ones are 0.</summary>
    public float[] Numbers(int count)
    {
        var list = this;
        return [.. Enumerable.Range(0, count).Select(index => float.TryParse(list[index].Text, CultureInfo.InvariantCulture, out float number) ? number : 0)];
    }
}
