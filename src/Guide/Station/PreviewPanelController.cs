namespace Lumavo.UI.Panels;

/// <summary>A station's card on the map, and the gate into its camera view.</summary>
public sealed partial class PreviewPanelController : Component
{
    /// <summary>The station that <see cref="ShowPreviewedStation"/> enters.</summary>
    public StationRecord? lastPreviewedStation;

    /// <summary>Checks content, network, permission and distance, then enters; the callback learns whether it could.</summary>
    public void ShowPreviewedStation(Action<bool>? callback) { }

    public void SkipPreview(StationRecord station) => lastPreviewedStation = station;
}
