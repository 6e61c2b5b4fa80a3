using System.Globalization;

namespace Lumavo.Engine;

/// <summary>A language that the terms know.</summary>
public sealed record Language(string Name, string Code)
{
    public bool IsEnabled { get; init; } = true;
    public bool IsRightToLeft => Code.Split('-')[0] is "ar" or "he" or "fa" or "ur";
}

/// <summary>Terms with a text per language.</summary>
public sealed class TermSource(string name)
{
    public string Name { get; } = name;
    public List<Language> Languages { get; } = [];

    /// <summary>The sheet that <see cref="ImportRemote"/> reads; none keeps the source as it is.</summary>
    public string? RemoteAddress { get; set; }

    public IReadOnlyCollection<string> Terms => throw new NotImplementedException();
    public bool Has(string term) => throw new NotImplementedException();
    public void Add(string term) => throw new NotImplementedException();
    public void Remove(string term) => throw new NotImplementedException();

    /// <summary>"" when missing.</summary>
    public string GetText(string term, string languageCode) => throw new NotImplementedException();
    public void SetText(string term, string languageCode, string text) => throw new NotImplementedException();

    /// <summary>Makes changes findable.</summary>
    public void Rebuild() => throw new NotImplementedException();

    /// <summary>The sheet as CSV: term, then a column per language.</summary>
    public string ExportCsv() => throw new NotImplementedException();

    /// <summary>Takes over a sheet, merging with or replacing the present terms.</summary>
    public void ImportCsv(string csv, bool replace) => throw new NotImplementedException();

    /// <summary>Completes within 10 s, offline too, with whether there was new data and any error.</summary>
    public Task<(bool HasNewData, string? Error)> ImportRemote() => throw new NotImplementedException();
}

/// <summary>Texts in the visitor's language.</summary>
public static class Localisation
{
    static Localisation() => Host.OnReset(() => Localised = null);

    /// <summary>Asked in order; the first one can be edited.</summary>
    public static List<TermSource> Sources { get; } = [];

    /// <summary>After every change of language or data.</summary>
    public static event Action? Localised;

    /// <summary>Set by code ("de") or by name ("German"); unknown ones are ignored.</summary>
    public static string CurrentLanguage { get; set; } = "English";
    public static string CurrentCode => throw new NotImplementedException();
    public static bool IsRightToLeft => false;
    public static IReadOnlyList<Language> Languages => throw new NotImplementedException();
    public static string SystemLanguage => throw new NotImplementedException();
    public static CultureInfo Culture => throw new NotImplementedException();

    /// <summary>"" when missing.</summary>
    public static string Translate(string term, string? language = null) => throw new NotImplementedException();

    /// <summary>Looks the sources through again; false when there is none.</summary>
    public static bool Refresh() => throw new NotImplementedException();

    private static void Tell() => Localised.Raise();
}

/// <summary>Keeps the label of its node in the current language; without a translation the label keeps its text.</summary>
public sealed class Localise : Component
{
    public string Term { get; set; } = "";
}
