/*
 * Matches the ball's visibility to the edit toolbar, at once when enabled and half a second after
 * the toolbar is shown or hidden.
 */
namespace Lumavo.AR;

/// <summary>Marks a point with a ball while an author edits the scene.</summary>
[Content("SimplePOIInteractable")]
public sealed class SimplePOIInteractable : Component
{
    private const double SecondsToSettle = 0.5;

    [Setting] public Renderer? sphereRenderer;

    private Timer? _run;

    protected override void OnEnabled()
    {
        EditToolbar.onShowToolbar += ShowSoon;
        EditToolbar.onHideToolbar += ShowSoon;
        Show();
    }

    protected override void OnDisabled()
    {
        // A turn still waiting would otherwise reach Show after the component is off.
        _run?.Abort();
        EditToolbar.onShowToolbar -= ShowSoon;
        EditToolbar.onHideToolbar -= ShowSoon;
    }

    /// <summary>
    /// Each change restarts the wait, so showing and hiding in quick succession ends in one Show,
    /// which reads the toolbar's state at that time.
    /// </summary>
    private void ShowSoon()
    {
        _run?.Abort();
        _run = Timers.After(SecondsToSettle, Show);
    }

    private void Show()
    {
        if (sphereRenderer.Exists()) sphereRenderer.Visible = EditToolbar.IsShown();
    }
}
