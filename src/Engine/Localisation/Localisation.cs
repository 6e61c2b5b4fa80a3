using System.Globalization;

namespace Lumavo.Engine;

/// <summary>Texts in the visitor's language.</summary>
public static class Localisation
{
    private const string ChosenKey = "language";

    private static readonly Language English = new("English", "en");
    private static Language current = English;

    static Localisation() => Host.OnReset(() =>
    {
        Localised = null;
        Sources.Clear();
        current = SystemLanguageIs = English;
    });

    /// <summary>Asked in order; the first one can be edited.</summary>
    public static List<TermSource> Sources { get; } = [];

    /// <summary>After every change of language or data.</summary>
    public static event Action? Localised;

    /// <summary>Set by code ("de") or by name ("German"); unknown ones are ignored. The device remembers the choice.</summary>
    public static string CurrentLanguage
    {
        get => current.Name;
        set
        {
            if (Find(value) is not { } language || language == current) return;
            current = language;
            Preferences.Set(ChosenKey, language.Code);
            Tell();
        }
    }

    public static string CurrentCode => current.Code;
    public static bool IsRightToLeft => current.IsRightToLeft;

    /// <summary>The enabled languages of all sources, in the order of the first one.</summary>
    public static IReadOnlyList<Language> Languages =>
        [.. Sources.SelectMany(source => source.Languages).Where(language => language.IsEnabled).DistinctBy(language => language.Code)];

    /// <summary>The device's own language by name.</summary>
    public static string SystemLanguage
    {
        get => SystemLanguageIs.Name;
        set => SystemLanguageIs = Language.Find(value) ?? SystemLanguageIs;
    }

    internal static Language SystemLanguageIs { get; private set; } = English;

    /// <summary>Figures are 0 to 9 everywhere. Arabic in general has other marks between them than the Arabic that writes these figures.</summary>
    public static CultureInfo Culture => CultureInfo.GetCultureInfo(current.Code == "ar" ? "ar-AE" : current.Code);

    /// <summary>"25 December", in German "25. Dezember". What follows the day is written as for <see cref="DateOnly.ToString(string)"/>.</summary>
    public static string WriteDay(DateOnly date, string monthAndYear) =>
        date.ToString((Culture.DateTimeFormat.MonthDayPattern.StartsWith("d.", StringComparison.Ordinal) ? "d. " : "d ") + monthAndYear, Culture);

    /// <summary>
    /// "" when missing. In the current language words that must be read follow, if need be, in another one; a language that is
    /// named is meant to the letter.
    /// </summary>
    public static string Translate(string term, string? language = null)
    {
        var code = language is null ? current.Code : Find(language)?.Code;
        if (code is null) return "";
        return Find(term, code) ?? (language is null ? FindKin(term) ?? FindStandIn(term) : null) ?? "";
    }

    /// <summary>
    /// In the current language, else in the first that has a text; "" when missing. For what is better foreign than not there:
    /// names, and stories to read.
    /// </summary>
    public static string TranslateIntoAny(string term)
    {
        if (Translate(term) is { Length: > 0 } text) return text;
        foreach (var source in Sources)
            foreach (var language in source.Languages)
                if (language.IsEnabled && source.Find(term, language.Code) is { } other) return other;
        return "";
    }

    /// <summary>Looks the sources through again; false when there is none.</summary>
    public static bool Refresh()
    {
        foreach (var source in Sources) source.Rebuild();
        Tell();
        return Sources.Count > 0;
    }

    /// <summary>Goes on in the language chosen last on this device, else in the device's own, as far as the sources have them.</summary>
    public static void RecallChoice() => current = Find(Preferences.GetText(ChosenKey)) ?? Find(SystemLanguageIs.Code) ?? current;

    internal static void Tell() => Localised.Raise();

    private static string? Find(string term, string code)
    {
        foreach (var source in Sources)
            if (source.Find(term, code) is { } text) return text;
        return null;
    }

    /// <summary>Who reads "de-DE" also reads "de", and the other way round.</summary>
    private static string? FindKin(string term)
    {
        foreach (var source in Sources)
            foreach (var language in source.Languages)
                if (language.IsEnabled && language.Family == current.Family && source.Find(term, language.Code) is { } text) return text;
        return null;
    }

    /// <summary>In the language that the words come from, but as the tour words it, where it does.</summary>
    private static string? FindStandIn(string term)
    {
        foreach (var source in Sources)
            if (source is { MustBeRead: true, Languages: [var first, ..] } && !source.IsWholeIn(current.Code) && source.Find(term, first.Code) is not null)
                return Find(term, first.Code);
        return null;
    }

    private static Language? Find(string codeOrName) =>
        Languages.FirstOrDefault(language =>
            language.Code.Equals(codeOrName, StringComparison.OrdinalIgnoreCase)
            || language.Name.Equals(codeOrName, StringComparison.OrdinalIgnoreCase));
}
