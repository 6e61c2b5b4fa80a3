using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Named values in one readable JSON file, written only when something changed.</summary>
internal sealed class PreferencesFile
{
    private readonly string path;
    private readonly Dictionary<string, JToken> values = [];
    private bool changed;

    public PreferencesFile(string path)
    {
        this.path = path;
        if (!File.Exists(path)) return;
        try
        {
            foreach (var (name, value) in JObject.Parse(File.ReadAllText(path)))
                if (value is not null) values[name] = value;
        }
        catch (JsonException damage)
        {
            Log.Warning($"Preferences could not be read; kept as {SafeFile.KeepAside(path)}: {damage.Message}");
        }
    }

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

    /// <summary>Writes the file if a value changed. On a full disk the old file stays and the next save tries again.</summary>
    public void Save()
    {
        if (!changed) return;
        try
        {
            var sorted = new JObject(values.OrderBy(pair => pair.Key, StringComparer.Ordinal).Select(pair => new JProperty(pair.Key, pair.Value)));
            SafeFile.Write(path, sorted.ToString(Formatting.Indented) + "\n");
            changed = false;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Preferences could not be saved: {failure.Message}");
        }
    }
}
