namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Shows the nodes of the current language, and hides those of all others.</summary>
[Content("ContentPrefabLocalization")]
public sealed class ContentPrefabLocalization : Component
{
    [Setting] public ContentLocalizationData[] localizedContent = [];

    protected override void OnStarted()
    {
        Localisation.Localised += Apply;
        Apply();
    }

    protected override void OnDestroyed() => Localisation.Localised -= Apply;

    private void Apply()
    {
        foreach (var entry in localizedContent) entry.Show(entry.languageCode == Localisation.CurrentCode);
    }
}
