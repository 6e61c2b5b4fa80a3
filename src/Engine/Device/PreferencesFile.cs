using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Named values in one readable JSON file, written only when something changed.</summary>
internal sealed class PreferencesFile
{
    private readonly string path;
    private readonly SortedDictionary<string, JToken> values = new(StringComparer.Ordinal);
    private bool changed;

    public PreferencesFile(string path)
    {
        this.path = path;
        if (!File.Exists(path)) return;
        try
        {
            using var reader = new JsonTextReader(File.OpenText(path)) { DateParseHandling = DateParseHandling.None };
            foreach (var (name, value) in JObject.Load(reader))
                if (value is not null) values[name] = value;
        }
        catch (JsonException damage)
        {
            values.Clear();
            Log.Warning($"Preferences could not be read; kept as {Files.KeepAside(path)}. {damage.Message}");
        }
    }

    /// <summary>The value, or null when it is missing or of another type.</summary>
    public JToken? Read(string name, JTokenType type) =>
        values.TryGetValue(name, out var value) && value.Type == type ? value : null;

    public void Write(string name, JToken value)
    {
        if (values.TryGetValue(name, out var old) && JToken.DeepEquals(old, value)) return;
        values[name] = value;
        changed = true;
    }

    public bool Has(string name) => values.ContainsKey(name);

    public void Delete(string name) => changed |= values.Remove(name);

    public void DeleteAll()
    {
        changed |= values.Count > 0;
        values.Clear();
    }

    /// <summary>On a full disk the old file stays and the next save tries again.</summary>
    public void Save()
    {
        if (!changed) return;
        try
        {
            Files.Write(path, JsonConvert.SerializeObject(values, Formatting.Indented) + "\n");
            changed = false;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Preferences could not be saved: {failure.Message}");
        }
    }
}
