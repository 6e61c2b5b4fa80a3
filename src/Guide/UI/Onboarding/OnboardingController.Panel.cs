namespace Lumavo.UI;

// The sheet of places makes room for the introduction, and gets back exactly what was taken from it.
public sealed partial class OnboardingController
{
    private const int AboveAll = 1000;

    private Canvas? raised;
    private int previousSortOrder;

    private void TakePanel()
    {
        if (!Global.poiPanel.Exists()) return;
        Global.poiPanel.Hide(fully: true, () =>
        {
            if (!isVisible || raised is not null || Global.poiPanel.OrNull()?.Node.Above<Canvas>() is not { } canvas) return;
            (raised, previousSortOrder) = (canvas, canvas.SortOrder);
            canvas.SortOrder = AboveAll;
        });
    }

    private void GivePanelBack()
    {
        if (raised.Exists()) raised.SortOrder = previousSortOrder;
        raised = null;
    }
}
