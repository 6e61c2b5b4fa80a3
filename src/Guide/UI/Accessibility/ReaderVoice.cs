namespace Lumavo.General;

/// <summary>
/// Where the edition allows it, the guide reads aloud as long as the phone's reader is on, in the language on screen. Inside
/// another app, which leaves that reader to itself, the guide has one of its own: it reads while the phone's is off.
/// </summary>
public sealed class ReaderVoice : Component
{
    private static bool IsAllowed => Global.Instance.settings.allowAccessibilityMode;

    protected override void OnEnabled()
    {
        Localisation.Localised += FollowLanguage;
        ScreenReader.SystemReaderChanged += FollowPhone;
        ScreenReader.StateChanged += FollowOwn;
        FollowLanguage();
        FollowPhone();
    }

    protected override void OnDisabled()
    {
        Localisation.Localised -= FollowLanguage;
        ScreenReader.SystemReaderChanged -= FollowPhone;
        ScreenReader.StateChanged -= FollowOwn;
    }

    private static void FollowPhone()
    {
        bool isHosted = Global.Instance.settings.IsHosted;
        if (!isHosted || !IsAllowed) ScreenReader.IsEnabled = IsAllowed;
        ScreenReader.IsActive = ScreenReader.IsEnabled && ScreenReader.IsSystemReaderOn != isHosted;
    }

    /// <summary>Only where the guide's own reader has a switch.</summary>
    private static void FollowOwn()
    {
        if (Global.Instance.settings.IsHosted) FollowPhone();
    }

    /// <summary>A language without a voice of its own name is spoken by its code, never by the last one's voice.</summary>
    private static void FollowLanguage()
    {
        if (IsAllowed)
            (Speech.Language, Speech.Pitch, Speech.Rate) = (LanguageSelectorBehaviour.SpeechLocale(Localisation.CurrentCode) ?? Localisation.CurrentCode, 1, 1);
    }
}
