namespace Lumavo.General;

/// <summary>The memorial: a stone that visitors light candles at.</summary>
[Content("PanelsManager")]
public sealed partial class PanelsManager : Component
{
    /// <summary>The memorial stands where it belongs.</summary>
    public void InstantiatePanels() => ShowPanels();

    protected override void OnCreated() => Build();
}
