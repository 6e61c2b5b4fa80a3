/*
 * Hands the partial hooks on to the ring of panels; filling is started but not awaited, so
 * FillPanels returns early.
 */
namespace Lumavo.General;

// What is told round the stone.
public sealed partial class PanelsManager
{
    private StonePanels panels = null!;

    partial void BuildPanels(Node parent) => panels = StonePanels.Build(parent);

    partial void FillPanels() => panels.Fill().Forget();

    partial void ShowPanels() => panels.Node.SetActiveSafe(true);

    partial void HidePanels() => panels.Node.SetActiveSafe(false);
}
