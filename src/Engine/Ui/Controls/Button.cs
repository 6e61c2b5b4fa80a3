/*
 * Raises its Click handlers on a pointer click, but only while it is interactable.
 */
namespace Lumavo.Engine;

[Content("Button")]
public sealed class Button : Control, IPointerClick
{
    [Setting] public Wired Click { get; set; } = new();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsInteractable) Click.Raise();
    }
}
