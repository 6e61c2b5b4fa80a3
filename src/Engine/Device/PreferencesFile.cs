using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Named values in one readable JSON file. What changes is on the disk moments later, and no frame waits for that.</summary>
internal sealed class PreferencesFile
{
    private const double Pause = 0.5, PauseAfterFailure = 30;

    private readonly string path;
    private readonly Lock disk = new();
    private readonly SortedDictionary<string, JToken> values = new(StringComparer.Ordinal);
    private bool changed, isSaving;
    private int asked, written;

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
        Change();
    }

    public bool Has(string name) => values.ContainsKey(name);

    public void Delete(string name)
    {
        if (values.Remove(name)) Change();
    }

    public void DeleteAll()
    {
        if (values.Count == 0) return;
        values.Clear();
        Change();
    }

    /// <summary>On a full disk the old file stays and the next save tries again.</summary>
    public void Save()
    {
        if (changed || written != asked) changed = !Write(Take());
    }

    private void Change()
    {
        changed = true;
        if (!isSaving) SaveSoon().Forget();
    }

    /// <summary>At once, then with pauses, for a slider changes its value with every frame.</summary>
    private async Task SaveSoon()
    {
        isSaving = true;
        while (changed)
        {
            var copy = Take();
            bool isStored = await Work.Run(() => Write(copy));
            changed |= !isStored;
            await Clock.Delay(isStored ? Pause : PauseAfterFailure, real: true);
        }
        isSaving = false;
    }

    private (int Number, string Text) Take()
    {
        changed = false;
        return (++asked, JsonConvert.SerializeObject(values, Formatting.Indented) + "\n");
    }

    /// <summary>A copy that comes late doesn't take the place of a newer one.</summary>
    private bool Write((int Number, string Text) copy)
    {
        lock (disk)
        {
            if (copy.Number < written) return true;
            try
            {
                Files.Write(path, copy.Text);
                written = copy.Number;
                return true;
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Error($"Preferences could not be saved: {failure.Message}");
                return false;
            }
        }
    }
}
