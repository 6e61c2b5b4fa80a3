namespace Lumavo.General;

/// <summary>The device reads aloud in the language on screen, however that was chosen.</summary>
public sealed class ReaderVoice : Component
{
    protected override void OnEnabled()
    {
        Localisation.Localised += Follow;
        Follow();
    }

    protected override void OnDisabled() => Localisation.Localised -= Follow;

    private static void Follow()
    {
        if (Global.Instance.settings.allowAccessibilityMode && LanguageSelectorBehaviour.SpeechLocale(Localisation.CurrentCode) is { } locale)
            (Speech.Language, Speech.Pitch, Speech.Rate) = (locale, 1, 1);
    }
}
