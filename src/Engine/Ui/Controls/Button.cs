namespace Lumavo.Engine;

public sealed class Button : Control, IPointerClick
{
    public Wired Click { get; set; } = new();

    public void OnPointerClick(PointerEvent pointer)
    {
        if (IsInteractable) Click.Raise();
    }
}
