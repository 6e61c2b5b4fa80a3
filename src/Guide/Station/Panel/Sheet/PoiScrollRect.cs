namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>The sheet's list. A finger on it moves the sheet as long as that can go its way, then the list.</summary>
public sealed class PoiScrollRect(PoiPanelLayoutController panel) : ScrollView
{
    public override void OnBeginDrag(PointerEvent drag)
    {
        panel.OnBeginDrag(drag);
        base.OnBeginDrag(drag);
    }

    public override void OnDrag(PointerEvent drag)
    {
        panel.OnPanelDragFromScrollRect(drag);
        base.OnDrag(drag);
    }

    public override void OnEndDrag(PointerEvent drag)
    {
        base.OnEndDrag(drag);
        panel.OnPanelReleaseDrag();
    }

    /// <summary>The first notch opens the sheet.</summary>
    public override void OnWheel(PointerEvent wheel)
    {
        if (wheel.Wheel < 0 && panel.IsBelowTop) panel.Open();
        else base.OnWheel(wheel);
    }
}
