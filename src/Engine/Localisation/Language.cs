using System.Globalization;

namespace Lumavo.Engine;

/// <summary>A language that the terms know.</summary>
public sealed record Language(string Name, string Code)
{
    public bool IsEnabled { get; init; } = true;

    public bool IsRightToLeft { get; } = Code.Split('-')[0] is "ar" or "he" or "fa" or "ur";

    /// <summary>What it calls itself: "Français".</summary>
    public string OwnName => Culture is { } culture ? culture.TextInfo.ToUpper(culture.NativeName[0]) + culture.NativeName[1..] : Name;

    /// <summary>Not so what "Notes [for translators]" heads.</summary>
    internal bool CanBeSpoken => Culture is not null;

    private CultureInfo? Culture
    {
        get
        {
            try
            {
                return CultureInfo.GetCultureInfo(Code);
            }
            catch (CultureNotFoundException)
            {
                return null;
            }
        }
    }

    /// <summary>The language of this code ("de", "pt-BR") or English name ("German"); none when there is none.</summary>
    public static Language? Find(string codeOrName)
    {
        var culture = Array.Find(CultureInfo.GetCultures(CultureTypes.NeutralCultures | CultureTypes.SpecificCultures), culture =>
            culture.Name.Length > 0
            && (culture.Name.Equals(codeOrName, StringComparison.OrdinalIgnoreCase)
                || culture.EnglishName.Equals(codeOrName, StringComparison.OrdinalIgnoreCase)));
        return culture is null ? null : new(culture.EnglishName, culture.Name);
    }
}
