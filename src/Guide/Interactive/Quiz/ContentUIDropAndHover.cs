/*
 * Passes pointer events on a canvas element to the content's own events and can tint an image
 * while the pointer is over it. Entering and leaving raise their event first and then tint, so a
 * handler that changes setColorOnHover takes effect at once.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>A place on a canvas where something can be dropped.</summary>
[Content("ContentUIDropAndHover")]
public sealed class ContentUIDropAndHover : Component, IDrop, IPointerEnter, IPointerExit
{
    [Setting] public bool setColorOnHover;
    [Setting] public Graphic? image;
    [Setting] public Colour enterColor = Colour.White, exitColor = new(1, 0.92156863f, 0.015686275f);

    /// <summary>Tells what was dropped; the others tell the place itself.</summary>
    [Setting] public ContentUIEvent onDrop = new();

    [Setting] public ContentUIEvent onPointerEnter = new(), onPointerExit = new();

    public void OnDrop(PointerEvent pointer)
    {
        // A pointer that drags nothing raises no event.
        if (pointer.Dragged is { } dropped) onDrop.Raise(dropped);
    }

    public void OnPointerEnter(PointerEvent pointer)
    {
        onPointerEnter.Raise(Node);
        if (setColorOnHover) Tint(enterColor);
    }

    public void OnPointerExit(PointerEvent pointer)
    {
        onPointerExit.Raise(Node);
        if (setColorOnHover) Tint(exitColor);
    }

    [Operation]
    public void EnableHoverHighlighting() => setColorOnHover = true;

    [Operation]
    public void DisableHoverHighlighting()
    {
        setColorOnHover = false;
        // Tinted here because leaving no longer does it once the flag is off, and the image would
        // keep its hover colour.
        Tint(exitColor);
    }

    private void Tint(Colour colour)
    {
        if (image.Exists()) image.Colour = colour;
    }
}
