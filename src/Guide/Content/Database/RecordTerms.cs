using System.Text.RegularExpressions;

namespace Lumavo.General.Database;

/// <summary>The texts of stations and scenes. Records hold only the keys; the texts stand in the first term source.</summary>
public static partial class RecordTerms
{
    private static Turnstile downloads = new();

    static RecordTerms() => Host.OnReset(() =>
    {
        downloads = new();
        OnChanged = OnDownloaded = null;
    });

    /// <summary>Terms were added or removed on this device: the editor's next save must send them.</summary>
    public static event Action? OnChanged;

    /// <summary>Every text may be another one now.</summary>
    public static event Action? OnDownloaded;

    /// <summary>Keeps the terms of several authors apart.</summary>
    internal static string Prefix => PrefixOf(UserManager.CurrentLogin);

    private static TermSource? Source => Localisation.Sources.FirstOrDefault();

    public static string KeyOf(StationRecord station, string text) => $"{Prefix}station{station.stationID}.{text}";

    public static string KeyOf(SceneRecord scene, string text) => $"{Prefix}scene{scene.sceneID}.{text}";

    /// <summary>Adds those that have no text yet.</summary>
    public static void Add(params ReadOnlySpan<string> keys)
    {
        if (Source is not { } source) return;
        foreach (var key in keys)
            if (Localisation.Translate(key) == "" && !source.Has(key)) source.Add(key);
        source.Rebuild();
        OnChanged.Raise();
    }

    /// <summary>Removes those that belong to whoever is logged in; all of them when nobody is.</summary>
    internal static void RemoveOwn(params ReadOnlySpan<string> keys)
    {
        var own = new List<string>();
        foreach (var key in keys)
            if (key.StartsWith(Prefix, StringComparison.Ordinal)) own.Add(key);
        Remove(own);
    }

    /// <summary>Removes all terms that a login made; with a blank one, all that were made while nobody was logged in.</summary>
    internal static void RemoveAllOf(string login)
    {
        string prefix = PrefixOf(login.TrimEnd('-'));
        Remove([.. (Source?.Terms ?? []).Where(key => prefix == "" ? NobodysKey().IsMatch(key) : key.StartsWith(prefix, StringComparison.Ordinal))]);
    }

    internal static Task Download() => downloads.Run(async () =>
    {
        if (Source is not { } source) return;
        Logger.LogToConsole("Downloading terms");
        var (_, error) = await source.ImportRemote();
        if (error != null) Logger.LogToConsole($"The terms stay as they are: {error}");
        Localisation.Refresh();
        source.Rebuild();
        OnDownloaded.Raise();
    });

    private static string PrefixOf(string? login) => string.IsNullOrWhiteSpace(login) ? "" : login + "-";

    private static void Remove(List<string> keys)
    {
        if (Source is not { } source) return;
        foreach (var key in keys) source.Remove(key);
        source.Rebuild();
        OnChanged.Raise();
    }

    [GeneratedRegex(@"^(station|scene)\d{3}")]
    private static partial Regex NobodysKey();
}
