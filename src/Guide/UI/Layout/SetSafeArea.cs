/*
 * Anchors a rectangle to the screen's safe part, and looks again for a changed area when it is
 * enabled or resized.
 */
namespace Lumavo.UI.Helpers;

/// <summary>Keeps its rectangle inside the screen's safe part, however the device is held.</summary>
public sealed class SetSafeArea : Component, IUiComponent
{
    private Rectangle lastSafeArea;

    protected override void OnEnabled() => RefreshSafeArea();

    protected override void OnRectChanged() => RefreshSafeArea();

    public void RefreshSafeArea()
    {
        if (lastSafeArea != Screen.SafeArea) ApplySafeArea();
    }

    public void ApplySafeArea()
    {
        if (Screen.Width <= 0) return;
        // Stored before the anchors move, so a rectangle change that this causes finds nothing new
        // and ends there.
        var safe = lastSafeArea = Screen.SafeArea;
        Node.Rect.Fill().Anchor(safe.Position / Screen.Size, new(safe.Right / Screen.Width, safe.Top / Screen.Height));
    }
}
