namespace Lumavo.UI;

/// <summary>
/// Speaks what a finger touches, for whoever reads with difficulty and uses no reader. It listens to the fingers
/// themselves: a listener on each text would take the presses away from the buttons around it.
/// </summary>
public sealed class TouchVoice : Component
{
    private const string ChosenKey = "speakWhatIsTouched";

    private static Global Global => Global.Instance;

    protected override void OnEnabled()
    {
        Global.accessibilityModeEnabled = Global.settings.allowAccessibilityMode && Preferences.GetInt(ChosenKey) == 1;
        Fingers.Down += Speak;
        Fingers.Up += Release;
    }

    protected override void OnDisabled()
    {
        Fingers.Down -= Speak;
        Fingers.Up -= Release;
    }

    public static void Choose(bool speaks)
    {
        Global.accessibilityModeEnabled = speaks;
        Preferences.Set(ChosenKey, speaks ? 1 : 0);
        if (speaks) Global.firebaseHandler.EnableAccessibilityAnalytics();
        else Speech.Stop();
    }

    /// <summary>Only the first finger's element; the phone's reader speaks for itself.</summary>
    private static void Speak(Finger finger)
    {
        if (!Global.accessibilityModeEnabled || Global.accessibilityModeOnFingerDown || ScreenReader.IsActive) return;
        if (ScreenReader.NameAt(finger.Position) is not { Length: > 0 } name) return;
        Global.accessibilityModeOnFingerDown = true;
        Speech.Speak(name);
    }

    private static void Release(Finger finger) => Global.accessibilityModeOnFingerDown = false;
}
