namespace Lumavo.Scripts.Helpers.LanguageEventTrigger;

/// <summary>What happens in one language, such as "German"; "Fallback" stands for all that have nothing of their own.</summary>
public sealed class LanguageEvent
{
    [Setting] public string language = "";
    [Setting] public Wired sceneEvent = new();
}

/// <summary>Does something else in each language while the camera view is on.</summary>
[Content("LanguageEventTrigger")]
public sealed class LanguageEventTrigger : Component
{
    private const string Fallback = "Fallback";

    [Setting] public bool invokeAgainOnLanguageChanged = true;
    [Setting] public List<LanguageEvent> languageEvents = [];

    protected override void OnEnabled()
    {
        if (invokeAgainOnLanguageChanged) Localisation.Localised += Trigger;
    }

    protected override void OnDisabled() => Localisation.Localised -= Trigger;

    [Operation]
    public void Trigger()
    {
        if (!Global.Instance.arCalibrationManager.IsAREnabled) return;
        var found = languageEvents.Find(entry => entry.language == Localisation.CurrentLanguage) ?? languageEvents.Find(entry => entry.language == Fallback);
        found?.sceneEvent.Raise();
    }
}
