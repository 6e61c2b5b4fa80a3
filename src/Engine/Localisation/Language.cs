using System.Globalization;

namespace Lumavo.Engine;

/// <summary>A language that the terms know.</summary>
public sealed record Language(string Name, string Code)
{
    public bool IsEnabled { get; init; } = true;

    public bool IsRightToLeft => Family is "ar" or "he" or "fa" or "ur";

    /// <summary>"en" of "en-GB".</summary>
    internal string Family { get; } = Code.Split('-')[0];

    /// <summary>What it calls itself: "Français".</summary>
    public string OwnName => Culture is { } culture ? culture.TextInfo.ToUpper(culture.NativeName[0]) + culture.NativeName[1..] : Name;

    private CultureInfo? Culture => CultureOf(Code);

    /// <summary>The language of this code ("de", "pt-BR" or "pt_BR"), English name ("German") or own name ("Deutsch"); none when there is none.</summary>
    public static Language? Find(string codeOrName)
    {
        string wanted = codeOrName.Replace('_', '-');
        var cultures = Array.FindAll(CultureInfo.GetCultures(CultureTypes.NeutralCultures | CultureTypes.SpecificCultures), static culture => culture.Name.Length > 0);
        // Own names come last: reading them all takes longer than the rest of a sheet.
        var found = FindBy(static culture => culture.Name) ?? FindBy(static culture => culture.EnglishName) ?? FindBy(static culture => culture.NativeName)
            ?? FindUnlisted(wanted);
        return found is null ? null : new(found.EnglishName, found.Name);

        CultureInfo? FindBy(Func<CultureInfo, string> name) => Array.Find(cultures, culture => name(culture).Equals(wanted, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>
    /// The language of a sheet's column, headed "German [de]", "de", "German" or "Deutsch"; none for others, such as notes for translators.
    /// Scenes ask for it by name, so that "German [de-DE]" is simply German.
    /// </summary>
    public static Language? OfHeading(string heading)
    {
        if (heading.Split('[', ']') is not [var name, var bracketed, _]) return Find(heading.Trim());
        string code = bracketed.Trim().Replace('_', '-');
        // Any short word passes for a code, even the "draft" of "Notes [draft]". Those of languages begin with two or three letters.
        return code.Split('-')[0].Length is 2 or 3 && CultureOf(code) is { } culture ? new(Find(name.Trim())?.Name ?? culture.EnglishName, culture.Name) : null;
    }

    /// <summary>The list has "zh-CN" only as "zh-Hans-CN", and "no-NO" as "nb-NO". Shorter words would pass for codes here: "Cat" for Catalan.</summary>
    private static CultureInfo? FindUnlisted(string code) =>
        code.Contains('-') && CultureOf(code, onlyKnown: true) is { } culture && culture.Name.Equals(code, StringComparison.OrdinalIgnoreCase) ? culture : null;

    private static CultureInfo? CultureOf(string code, bool onlyKnown = false)
    {
        try
        {
            return CultureInfo.GetCultureInfo(code, onlyKnown);
        }
        catch (CultureNotFoundException)
        {
            return null;
        }
    }
}
