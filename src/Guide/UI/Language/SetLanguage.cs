namespace Lumavo.UI;

/// <summary>A text for the very start, before the visitor's language is known: German on German devices, else English.</summary>
public sealed class SetLanguage(string germanText, string englishText) : Component, IUiComponent
{
    protected override void OnStarted() => Node.Get<TextGraphic>()!.Text = Localisation.SystemLanguage == "German" ? germanText : englishText;
}
