using Lumavo.Engine;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.Hosting;

/// <summary>
/// The three files by which the host tells the guide of a stone. Where the stone's own files have a text for each language,
/// the guide gets one; addresses it gets complete.
/// </summary>
internal static class Handover
{
    public const string Person = "tmp_stone.json";

    private const string Settings = "tmp_settings.json", Place = "tmp_firebase.json";

    private static readonly string[] Addresses = ["url", "portrait_bild", "audio_url"];

    /// <summary>What the last stone has left behind is replaced, or taken away where this one has nothing.</summary>
    public static void Write(Stone stone, string language, int candles, bool hasLit)
    {
        Write(Settings, new JObject { ["language"] = language }.ToString());
        Pass(stone, Person, language, static _ => { });
        Pass(stone, Place, language, place =>
        {
            place["counter_condulences"] = candles;
            if (hasLit) place["candleLighted"] = true;
        });
    }

    /// <summary>An address in a stone's folder as one that anybody can open; complete ones stay as they are.</summary>
    public static string Complete(string folder, string address) =>
        address.Length > 0 && Files.Inside(folder, address) is { } file ? new Uri(file).AbsoluteUri : address;

    /// <summary>The text for a language, or English, or whatever there is.</summary>
    public static string In(string language, JToken texts) =>
        texts is JObject all ? (string?)(all[language] ?? all["en"] ?? all.Properties().FirstOrDefault()?.Value) ?? "" : (string?)texts ?? "";

    private static void Pass(Stone stone, string name, string language, Action<JObject> add)
    {
        string source = Path.Combine(stone.Folder, name);
        if (!File.Exists(source))
        {
            Log.Warning($"{stone.Name} has no {name}.");
            File.Delete(Path.Combine(Files.DataFolder, name));
            return;
        }
        string text = File.ReadAllText(source);
        try
        {
            var content = JObject.Parse(text);
            Translate(content, language);
            Complete(content, stone.Folder);
            add(content);
            text = content.ToString();
        }
        catch (JsonException fault)
        {
            Log.Warning($"{source} is handed over as it is: {fault.Message}");
        }
        Write(name, text);
    }

    private static void Write(string name, string text) => Files.Write(Path.Combine(Files.DataFolder, name), text);

    private static void Translate(JToken content, string language)
    {
        foreach (var child in content.Children().ToArray()) Translate(child, language);
        if (content is JObject { Count: > 0, Parent: not null } texts && texts.Properties().All(text => text.Name.Length == 2)) content.Replace(In(language, texts));
    }

    private static void Complete(JObject content, string folder)
    {
        foreach (var entry in content.Descendants().OfType<JProperty>().Where(entry => Addresses.Contains(entry.Name) && entry.Value.Type == JTokenType.String))
            entry.Value = Complete(folder, (string)entry.Value!);
    }
}
