namespace Lumavo.General;

/// <summary>A text field in a list: a tap edits it, a swipe that scrolls the list doesn't. Nothing here creates it.</summary>
public sealed class ScrollSafeInputField : TextField
{
    private const float Resting = 0.05f;

    private ScrollView? parentScrollRect;

    protected override void OnStarted() => parentScrollRect = Node.Above<ScrollView>();

    public override void OnPointerDown(PointerEvent press) { }

    public override void OnPointerUp(PointerEvent release)
    {
        if (!Interactable || parentScrollRect is { } list && (list.IsHeld || list.Velocity.Length() >= Resting)) return;
        base.OnPointerDown(release);
        base.OnPointerUp(release);
    }
}
