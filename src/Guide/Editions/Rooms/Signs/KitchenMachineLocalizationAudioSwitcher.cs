namespace Lumavo.General;

/// <summary>Gives a player the voice of the visitor's language. It doesn't begin to speak by itself.</summary>
[Content("KitchenMachineLocalizationAudioSwitcher")]
public sealed class KitchenMachineLocalizationAudioSwitcher : Component
{
    private const string English = "en";

    [Setting("de")] public AudioClip? de;
    [Setting("en")] public AudioClip? en;
    [Setting("audioSource")] public AudioSource? audioSource;

    protected override void OnStarted()
    {
        Localisation.Localised += OnLocalizeEvent;
        OnLocalizeEvent();
    }

    protected override void OnDestroyed() => Localisation.Localised -= OnLocalizeEvent;

    public void OnLocalizeEvent()
    {
        if (audioSource.Exists()) audioSource.Clip = Localisation.CurrentCode == English ? en : de;
    }
}
