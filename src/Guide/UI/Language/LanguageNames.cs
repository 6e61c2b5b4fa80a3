namespace Lumavo.UI;

/// <summary>What names a language says so in that language itself, also where the program doesn't speak it.</summary>
internal static class LanguageNames
{
    /// <summary>"Français".</summary>
    public static string Of(string code) => Localisation.Translate("LocalizedLanguage", code) is { Length: > 0 } name
        ? name : Localisation.Languages.FirstOrDefault(language => language.Code == code)?.OwnName ?? "";

    /// <summary>What the editor calls a text or a film that belongs to the current language: "Story, in English", else "Story · Français".</summary>
    public static string Mark(string term)
    {
        string frame = Localisation.Translate("Editor.InLanguage", Localisation.CurrentCode);
        return (frame != "" ? frame : "{text} · " + Of(Localisation.CurrentCode)).Replace("{text}", Localisation.Translate(term), StringComparison.Ordinal);
    }

    /// <summary>Stands below the question for a name: "In English", else "Français".</summary>
    public static string WrittenIn() =>
        Localisation.Translate("Editor.WrittenIn", Localisation.CurrentCode) is { Length: > 0 } words ? words : Of(Localisation.CurrentCode);
}
