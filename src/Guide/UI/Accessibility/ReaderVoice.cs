namespace Lumavo.General;

/// <summary>Where the edition allows it, the guide reads aloud as long as the phone's reader is on, in the language on screen.</summary>
public sealed class ReaderVoice : Component
{
    private static bool IsAllowed => Global.Instance.settings.allowAccessibilityMode;

    protected override void OnEnabled()
    {
        Localisation.Localised += FollowLanguage;
        ScreenReader.SystemReaderChanged += FollowPhone;
        FollowLanguage();
        FollowPhone();
    }

    protected override void OnDisabled()
    {
        Localisation.Localised -= FollowLanguage;
        ScreenReader.SystemReaderChanged -= FollowPhone;
    }

    private static void FollowPhone()
    {
        ScreenReader.IsEnabled = IsAllowed;
        ScreenReader.IsActive = IsAllowed && ScreenReader.IsSystemReaderOn;
    }

    /// <summary>A language without a voice of its own name is spoken by its code, never by the last one's voice.</summary>
    private static void FollowLanguage()
    {
        if (IsAllowed) (Speech.Language, Speech.Pitch, Speech.Rate) = (LanguageSelectorBehaviour.SpeechLocale(Localisation.CurrentCode) ?? Localisation.CurrentCode, 1, 1);
    }
}
