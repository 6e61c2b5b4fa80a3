/*
 * Reads, writes, counts and deletes stored values, and reports them through events for found and
 * created ones. Each write goes through Store, which also keeps a list of the content's own keys
 * under one extra key. DeleteAllPref works from that list. Line breaks separate its entries, so a
 * key must not contain one.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Lets content remember values by key, also after a restart.</summary>
[Content("ContentPreferencesManager")]
public sealed class ContentPreferencesManager : Component
{
    /// <summary>Names what content has stored, so that it can clear up after itself and nobody else.</summary>
    private const string OwnKeys = "content_preferences";

    [Setting] public InteractivePrefabIntEvent onIntPrefFound = new(), onIntPrefCreated = new();
    [Setting] public InteractivePrefabFloatEvent onFloatPrefFound = new(), onFloatPrefCreated = new();
    [Setting] public InteractivePrefabStringEvent onStringPrefFound = new(), onStringPrefCreated = new();

    [Operation]
    public void GetInt(string key)
    {
        // A missing key raises nothing, instead of passing on a default.
        if (Preferences.Has(key)) onIntPrefFound.Raise(Preferences.GetInt(key));
    }

    [Operation]
    public void GetFloat(string key)
    {
        if (Preferences.Has(key)) onFloatPrefFound.Raise(Preferences.GetFloat(key));
    }

    [Operation]
    public void GetString(string key)
    {
        if (Preferences.Has(key)) onStringPrefFound.Raise(Preferences.GetText(key));
    }

    /// <summary>
    /// Raises the created event even when it overwrites an existing value.
    /// </summary>
    public void SetInt(string key, int value)
    {
        Store(key, () => Preferences.Set(key, value));
        onIntPrefCreated.Raise(value);
    }

    public void SetFloat(string key, float value)
    {
        Store(key, () => Preferences.Set(key, value));
        onFloatPrefCreated.Raise(value);
    }

    public void SetString(string key, string value)
    {
        Store(key, () => Preferences.Set(key, value));
        onStringPrefCreated.Raise(value);
    }

    [Operation]
    public void IncreaseIntPrefByOne(string key) => AddInt(key, 1);

    [Operation]
    public void DecreaseIntPrefByOne(string key) => AddInt(key, -1);

    [Operation]
    public void IncreaseFlaotPrefByOne(string key) => AddFloat(key, 1);

    [Operation]
    public void DecreaseFloatPrefByOne(string key) => AddFloat(key, -1);

    [Operation]
    public void DeletePref(string key)
    {
        if (Preferences.Has(key)) Preferences.Delete(key);
    }

    /// <summary>All that content ever stored; the app's own values stay.</summary>
    [Operation]
    public void DeleteAllPref()
    {
        // The keys are a copy taken before the loop; the list itself goes last.
        foreach (string key in KnownKeys()) Preferences.Delete(key);
        Preferences.Delete(OwnKeys);
        Preferences.Save();
    }

    private void AddInt(string key, int by)
    {
        bool isKnown = Preferences.Has(key);
        // A missing value counts as 0, so the first decrease stores -1. At the largest int, one
        // more wraps round to the smallest.
        int value = isKnown ? unchecked(Preferences.GetInt(key) + by) : by;
        SetInt(key, value);
        // An existing value raises both events, created first and then found; a new one raises
        // only created.
        if (isKnown) onIntPrefFound.Raise(value);
    }

    private void AddFloat(string key, float by)
    {
        bool isKnown = Preferences.Has(key);
        float value = isKnown ? Preferences.GetFloat(key) + by : by;
        SetFloat(key, value);
        if (isKnown) onFloatPrefFound.Raise(value);
    }

    private static void Store(string key, Action write)
    {
        // Must be asked before writing, because afterwards a new key would exist without being
        // listed and pass for the app's own. A new "score" is listed; a key that exists unlisted
        // gets its new value but stays off the list, so DeleteAllPref spares it.
        bool isApps = Preferences.Has(key) && !KnownKeys().Contains(key);
        write();
        if (!isApps) Preferences.Set(OwnKeys, string.Join('\n', KnownKeys().Append(key).Distinct()));
        Preferences.Save();
    }

    private static string[] KnownKeys() => Preferences.GetText(OwnKeys).Split('\n', StringSplitOptions.RemoveEmptyEntries);
}
