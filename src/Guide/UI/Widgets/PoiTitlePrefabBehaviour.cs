namespace Lumavo.UI;

/// <summary>The parts of a title with its picture. Nothing here creates it.</summary>
public sealed class PoiTitlePrefabBehaviour : Component, IUiComponent
{
    public required TextGraphic title { get; init; }
    public required RawImage thumbnail { get; init; }

    /// <summary>Stands in for the picture.</summary>
    public required RawImage thumbnailSolidlyColored { get; init; }
}
