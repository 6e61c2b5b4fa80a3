/*
 * Turns pointer events on a window's title and corner into calls on its PanelHandler. A drag has
 * to begin with SetDragState(true), which notes where the finger is, since Drag and Resize measure
 * from there; ending it has the handler check the screen's edges and save size and place.
 */
namespace Lumavo.UI.Panels;

/// <summary>A tool window is dragged by this.</summary>
public sealed class WindowTitle(PanelHandler window) : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag, IPointerClick
{
    public void OnBeginDrag(PointerEvent drag) => window.SetDragState(true);

    public void OnDrag(PointerEvent drag) => window.Drag();

    public void OnEndDrag(PointerEvent drag) => window.SetDragState(false);

    public void OnPointerClick(PointerEvent pointer) => window.CountTap();
}

/// <summary>The corner at which a tool window is sized.</summary>
public sealed class WindowCorner(PanelHandler window) : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag
{
    private const float Size = 90;

    public static void Build(Node window, PanelHandler handler)
    {
        var corner = window.Child("Corner");
        corner.Add(new LayoutElement { Ignored = true });
        corner.Rect.InReadingOrder().Pin(1, 0, Size, Size);
        corner.Add(new TouchSurface());
        corner.Picture("grip", 36, Theme.Colour("ThirdInkColor")).Node.Rect.InReadingOrder().Pin(1, 0, 36, 36, -24, 24);
        corner.Add(new WindowCorner(handler));
    }

    public void OnBeginDrag(PointerEvent drag) => window.SetDragState(true);

    /// <summary>
    /// Resize skips calls within 0.05 seconds of the last one it took, but leaves the finger's
    /// noted place alone, so the next covers the whole way.
    /// </summary>
    public void OnDrag(PointerEvent drag) => window.Resize();

    public void OnEndDrag(PointerEvent drag) => window.SetDragState(false);
}
