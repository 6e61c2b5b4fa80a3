/*
 * Switches a node's reader element on or off by counting how many of its corners lie in the area
 * that UIPushAway gives for the selector above it. The count is repeated on enabling, when the
 * rectangle changes and when the reader's focus moves.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>The reader passes over this while most of it lies outside the head of the station's sheet.</summary>
public sealed class AccessibilityDisabledWhileMasked : Component, IUiComponent
{
    private const int FewestCorners = 2;

    private ReaderElement element = null!;

    protected override void OnCreated() => element = Node.GetOrAdd<ReaderElement>();

    protected override void OnEnabled()
    {
        ScreenReader.FocusChanged += LookAgain;
        ToggleHiddenMaskedElement();
    }

    protected override void OnDisabled() => ScreenReader.FocusChanged -= LookAgain;

    protected override void OnRectChanged() => ToggleHiddenMaskedElement();

    public void ToggleHiddenMaskedElement()
    {
        // Outside a selector the element keeps the state it has.
        if (Node.Above<PoiSelectorComponent>() is not { } selector) return;
        var window = UI.UIPushAway.AreaOf(selector.Node.Rect);
        Span<Vector3> corners = stackalloc Vector3[4];
        Node.Rect.GetWorldCorners(corners);
        int inside = 0;
        foreach (var corner in corners)
            if (window.Contains(new(corner.X, corner.Y))) inside++;
        element.Enabled = inside >= FewestCorners;
    }

    private void LookAgain(ReaderElement? focused)
    {
        // While this element itself has the focus, it isn't switched off under the reader.
        if (focused != element) ToggleHiddenMaskedElement();
    }
}
