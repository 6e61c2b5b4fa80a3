namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>What content shows in one language.</summary>
public sealed class ContentLocalizationData
{
    /// <summary>Such as "en".</summary>
    [Setting] public string languageCode = "";

    [Setting] public VideoClip? videoClip;

    [Setting] public Node[] contentObjects = [];

    internal void Show(bool show)
    {
        foreach (var node in contentObjects)
            if (node.Exists()) node.Active = show;
    }
}
