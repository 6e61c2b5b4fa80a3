/*
 * Lifts the sheet's canvas above the others and enlarges its scrollable areas in TakePanel,
 * keeping the old values in fields until GivePanelBack restores and clears them.
 */
namespace Lumavo.UI;

// The sheet of places makes room for the introduction, and gets back exactly what was taken from it.
public abstract partial class OnboardingController
{
    protected const string Ink = nameof(ColorName.OnboardingForegroundColor);

    private const int AboveAll = 1000;
    private const float PhoneShare = 0.95f, TabletShare = 0.7f;

    private Canvas? raised;
    private int previousSortOrder;
    private (float Portrait, float Landscape)? scrollableScreenAreas;

    private static PoiPanelLayoutController? Sheet => Global.poiPanel.PanelLayoutController.OrNull();

    private void TakePanel()
    {
        if (Sheet is not { } sheet) return;
        Global.poiPanel.Hide(fully: true, () =>
        {
            // The introduction may have closed before this callback runs. A canvas already raised
            // is left alone, or previousSortOrder would be overwritten with AboveAll.
            if (!isVisible || raised is not null || sheet.Node.Above<Canvas>() is not { } canvas) return;
            (raised, previousSortOrder) = (canvas, canvas.SortOrder);
            canvas.SortOrder = AboveAll;
        });
        // Only the first call stores the areas; a second would store the enlarged ones.
        scrollableScreenAreas ??= (sheet._portrait.scrollableScreenArea, sheet._landscape.scrollableScreenArea);
        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        sheet._portrait.scrollableScreenArea = isPhone ? PhoneShare : TabletShare;
        sheet._landscape.scrollableScreenArea = 1;
    }

    private void GivePanelBack()
    {
        // The canvas may have been destroyed meanwhile. Clearing the fields afterwards lets the
        // next TakePanel store fresh values.
        if (raised.Exists()) raised.SortOrder = previousSortOrder;
        raised = null;
        if (scrollableScreenAreas is { } before && Sheet is { } sheet)
            (sheet._portrait.scrollableScreenArea, sheet._landscape.scrollableScreenArea) = before;
        scrollableScreenAreas = null;
        Global.poiPanel.Hide(fully: true);
    }
}
