using System.Globalization;

namespace Lumavo.Engine;

/// <summary>A language that the terms know.</summary>
public sealed record Language(string Name, string Code)
{
    public bool IsEnabled { get; init; } = true;

    public bool IsRightToLeft { get; } = Code.Split('-')[0] is "ar" or "he" or "fa" or "ur";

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
