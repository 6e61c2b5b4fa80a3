namespace Lumavo.General;

public sealed partial class PanelsManager
{
    private void Build()
    {
        if (ParseLocalJsons.main is { } stone) stone.objectToPlace = Node;
        BuildPanels(Node);
    }

    /// <summary>Pictures and stories round the stone.</summary>
    partial void BuildPanels(Node parent);

    /// <summary>Once all is known of the stone.</summary>
    partial void FillPanels();

    partial void ShowPanels();

    partial void HidePanels();
}
