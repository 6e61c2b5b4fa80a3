using System.Collections.Immutable;
using System.Text.RegularExpressions;

namespace Lumavo.General.Database;

using Texts = ImmutableDictionary<string, string>;

/// <summary>The texts of stations and scenes. Records hold only the keys; the texts stand in the first term source.</summary>
public static partial class RecordTerms
{
    private static Turnstile downloads = new();

    /// <summary>What the guide's device wrote last.</summary>
    private static Dictionary<string, Texts?> followed = [];

    static RecordTerms() => Host.OnReset(() =>
    {
        (downloads, followed) = (new(), []);
        OnDownloaded = null;
    });

    /// <summary>Every text may be another one now.</summary>
    public static event Action? OnDownloaded;

    /// <summary>Keeps the terms of several authors apart.</summary>
    internal static string Prefix => PrefixOf(UserManager.CurrentLogin);

    /// <summary>Where the texts are fetched; none where they only ship with the edition.</summary>
    internal static string? SheetAddress => Source?.RemoteAddress;

    /// <summary>They are fetched from where authors send theirs.</summary>
    internal static bool CanBeSent => SheetAddress == Global.Instance.firebaseHandler.TermSheetAddress;

    private static TermSource? Source => Localisation.Sources.FirstOrDefault();

    private static DatabaseManager Database => Global.Instance.databaseManager;

    /// <summary>For a text that the station doesn't have yet.</summary>
    public static string KeyOf(StationRecord station, string text) => FreeKey($"{Prefix}station{station.stationID}.{text}", KeysOf(Database.dataRoot));

    /// <inheritdoc cref="KeyOf(StationRecord, string)"/>
    public static string KeyOf(SceneRecord scene, string text) => FreeKey($"{Prefix}scene{scene.sceneID}.{text}", KeysOf(Database.dataRoot));

    /// <summary>Adds those that have no text yet.</summary>
    public static void Add(params ReadOnlySpan<string> keys)
    {
        if (Source is not { } source) return;
        foreach (var key in keys)
            if (Localisation.Translate(key) == "" && !source.Has(key)) source.Add(key);
        source.Rebuild();
    }

    /// <summary>
    /// Words a term anew in the current language, and stores that. Answers the key under which the text now stands: authors
    /// change no text of another one, but get a copy of their own. The record takes that key.
    /// </summary>
    public static string SetText(string key, string text)
    {
        string own = TypeText(key, text);
        Publish();
        return own;
    }

    /// <summary>The same at each letter: it is stored, but everybody else reads it only when it is published.</summary>
    public static string TypeText(string key, string text)
    {
        if (Source is not { } source || TextOf(key) == text) return key;
        string own = IsOwn(key) ? key : Copy(source, key, KeysOf(Database.dataRoot));
        source.SetText(own, Localisation.CurrentCode, text);
        Database.KeepTerm(own, TextsOf(source, own));
        return own;
    }

    /// <summary>
    /// Whoever has copied a colleague's tour goes on with words of their own, also where nothing is said yet: the colleague may change and
    /// delete theirs, or add some. What belongs to the edition stays.
    /// </summary>
    internal static void Adopt(string colleague)
    {
        if (Source is not { } source) return;
        var tour = Database.dataRoot;
        var used = KeysOf(tour).ToHashSet();
        foreach (var station in tour.stations)
            (station.titleTerm, station.noARTextTerm) = (Take(station.titleTerm), Take(station.noARTextTerm));
        foreach (var scene in tour.scenes)
            (scene.titleTerm, scene.descriptionTerm, scene.locationTerm) = (Take(scene.titleTerm), Take(scene.descriptionTerm), Take(scene.locationTerm));
        source.Rebuild();

        string Take(string key)
        {
            if (IsOwn(key) || !(IsOf(PrefixOf(colleague), key) || RecordPart().Match(key).Index > 0)) return key;
            string own = Copy(source, key, used);
            used.Add(own);
            // A key without words is sent with its record alone.
            if (source.Has(own)) Database.KeepTerm(own, TextsOf(source, own));
            return own;
        }
    }

    /// <summary>What was typed is read anew wherever it stands: on the map, in the sheet, in every list.</summary>
    public static void Publish() => Source?.Rebuild();

    /// <summary>In the current language, with what was typed last; "" for none.</summary>
    public static string TextOf(string key) => Source is { } source && source.Has(key) ? source.GetText(key, Localisation.CurrentCode) : Localisation.Translate(key);

    /// <summary>Removes those that belong to whoever is logged in; all of them when nobody is. What another record says, too, stays.</summary>
    internal static void RemoveOwn(params ReadOnlySpan<string> keys)
    {
        foreach (string key in keys)
        {
            if (Source is not { } source || !IsOwn(key) || KeysOf(Database.dataRoot).Contains(key)) continue;
            // As long as the sheet hasn't come, an author's own may stand there.
            if (!source.Has(key) && (Database.Unsent.SentTerms != null || !IsOf(Prefix, key))) continue;
            source.Remove(key);
            source.Rebuild();
            Database.KeepTerm(key, texts: null);
        }
    }

    /// <summary>Takes all terms that a login made off this device, and what else was worded here.</summary>
    internal static void Forget(string login, IEnumerable<string> wordedHere)
    {
        if (Source is not { } source) return;
        RemoveAllOf(source, PrefixOf(login.TrimEnd('-')));
        foreach (string key in wordedHere) source.Remove(key);
        source.Rebuild();
    }

    /// <summary>What was worded here and is no longer wanted makes way for the last sheet.</summary>
    internal static void TakeBack(IEnumerable<string> wordedHere)
    {
        if (Source is not { } source) return;
        foreach (string key in wordedHere) source.Remove(key);
        source.ReadKept();
        source.Rebuild();
    }

    /// <summary>What was worded here and not sent yet stands over the texts of any sheet.</summary>
    internal static void LayUnsentOver()
    {
        var unsent = Database.Unsent;
        // The sheet says more under its author's name, but of a tour that was refused.
        if (unsent.Refused != null && Source is { } source) RemoveAllOf(source, PrefixOf(unsent.Login));
        LayOver(unsent.Terms);
    }

    /// <summary>What the tour says under its author's own keys, as it reads here.</summary>
    internal static ImmutableDictionary<string, Texts?> ReadOwn(string login) =>
        Read().Where(term => IsOf(PrefixOf(login), term.Key)).ToImmutableDictionary(term => term.Key, Texts? (term) => term.Value);

    /// <summary>All that the tour says in words, as it reads here, for devices that show the same tour.</summary>
    internal static Task<string> Write()
    {
        var texts = Read();
        return Work.Run(() => Json.Write(texts));
    }

    /// <summary>Takes over what another device has written. Texts that aren't any change nothing.</summary>
    internal static async Task Follow(string written)
    {
        try
        {
            LayOver(followed = await Work.Run(() => Json.Read<Dictionary<string, Texts?>>(written)) ?? []);
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            Log.Warning($"The tour's texts can't be read: {error.Message}");
        }
    }

    /// <summary>Fetches the sheet anew; false when it can't be had.</summary>
    internal static Task<bool> Download() => downloads.Run(async () =>
    {
        if (Source is not { } source) return false;
        Logger.LogToConsole("Downloading terms");
        var (_, error) = await source.ImportRemote();
        if (error != null) Logger.LogToConsole($"The terms stay as they are: {error}");
        LayUnsentOver();
        // A sheet that comes late knows less than the guide.
        if (GroupRole.IsLed) LayOver(followed);
        Localisation.Refresh();
        OnDownloaded.Raise();
        return error == null;
    });

    /// <summary>Which terms the sheet has now; no answer when it can't be had.</summary>
    internal static Task<HashSet<string>?> ListSheet() => Source?.ListRemote() ?? Task.FromResult<HashSet<string>?>(null);

    /// <summary>A sheet of these terms alone, or of all that belong to whoever is logged in.</summary>
    internal static string Export(IEnumerable<string> terms, bool withOwn)
    {
        var chosen = terms.ToHashSet();
        return Source?.ExportCsv(term => chosen.Contains(term) || (withOwn && IsOf(Prefix, term))) ?? "";
    }

    /// <summary>Gives a text, in all its languages, a key of one's own. Lower sheets may have some that the first one lacks.</summary>
    private static string Copy(TermSource source, string key, IEnumerable<string> used)
    {
        string own = FreeKey(Prefix + (RecordPart().Match(key) is { Success: true } part ? part.Value : key), used);
        foreach (var (language, text) in Localisation.Sources.SelectMany(sheet => SaidIn(sheet, key)).DistinctBy(said => said.Language).ToArray())
            source.SetText(own, language, text);
        return own;
    }

    /// <summary>
    /// Another record may speak by the wanted one, and so may another tour of the same author. One that was removed here still has its
    /// words on the server until that is sent.
    /// </summary>
    private static string FreeKey(string wanted, IEnumerable<string> used)
    {
        string key = wanted;
        for (int number = 2; used.Contains(key) || IsRemoved() || Localisation.Sources.Exists(sheet => SaidIn(sheet, key).Any()); number++) key = $"{wanted}.{number}";
        return key;

        bool IsRemoved() => Database.Unsent.Terms.TryGetValue(key, out var texts) && texts == null;
    }

    private static IEnumerable<(string Language, string Text)> SaidIn(TermSource sheet, string key) =>
        from language in sheet.Languages
        let text = sheet.GetText(key, language.Code)
        where text != ""
        select (language.Code, text);

    /// <summary>None takes a term away.</summary>
    private static void LayOver(IReadOnlyDictionary<string, Texts?> terms)
    {
        if (Source is not { } source) return;
        foreach (var (term, texts) in terms)
            if (texts == null) source.Remove(term);
            else foreach (var (language, text) in texts) source.SetText(term, language, text);
        source.Rebuild();
    }

    private static void RemoveAllOf(TermSource source, string prefix)
    {
        foreach (string key in source.Terms.Where(key => IsOf(prefix, key)).ToArray()) source.Remove(key);
    }

    private static Dictionary<string, Texts> Read() =>
        Source is { } source ? KeysOf(Database.dataRoot).Where(source.Has).Distinct().ToDictionary(key => key, key => TextsOf(source, key)) : [];

    private static Texts TextsOf(TermSource source, string key) =>
        source.Languages.ToImmutableDictionary(language => language.Code, language => source.GetText(key, language.Code));

    private static IEnumerable<string> KeysOf(DataRoot tour)
    {
        foreach (var station in tour.stations)
        {
            yield return station.titleTerm;
            yield return station.noARTextTerm;
            foreach (var medium in station.noARObjects) yield return medium.titleTerm;
        }
        foreach (var scene in tour.scenes)
        {
            yield return scene.titleTerm;
            yield return scene.descriptionTerm;
            yield return scene.locationTerm;
            foreach (var thing in scene.objects) yield return thing.titleTerm;
        }
    }

    /// <summary>Whoever is logged in may change it. Where nobody is, anybody may.</summary>
    private static bool IsOwn(string key) => Prefix == "" || IsOf(Prefix, key);

    /// <summary>One login may begin like another.</summary>
    private static bool IsOf(string prefix, string key) => prefix != "" && key.StartsWith(prefix, StringComparison.Ordinal)
        && (RecordPart().Match(key) is not { Success: true } part || part.Index == prefix.Length);

    private static string PrefixOf(string? login) => string.IsNullOrWhiteSpace(login) ? "" : login + "-";

    /// <summary>A key without the login of whoever made it, and without the number that made it free.</summary>
    [GeneratedRegex(@"(?<=^|-)(station|scene)\d+\..+?(?=(\.\d+)?$)")]
    private static partial Regex RecordPart();
}
