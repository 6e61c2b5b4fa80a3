/*
 * Ties the reader elements below a view to the view's visibility events. The manager attaches the
 * component to the views found when it starts, and the component subscribes while enabled.
 * Elements come on once the view has fully appeared and go off before it starts to vanish, so they
 * stay silent during both transitions.
 */
namespace Lumavo.General;

/// <summary>Keeps the reader out of a view while that is hidden, and lets it begin with the view's first words.</summary>
public sealed class DisablerEnablerAccessibility : Component
{
    private AbstractViewController? _abstractViewController;
    private CanvasGroup? _canvasGroup;

    protected override void OnEnabled()
    {
        (_canvasGroup, _abstractViewController) = (Node.Get<CanvasGroup>(), Node.Get<AbstractViewController>());
        if (_canvasGroup is null || _abstractViewController is not { } view) return;
        // No event tells of a view that is hidden already, so its elements are switched off here.
        if (!view.isVisible) ToggleAccessibleElements(false);
        view.OnViewDidBecomeVisible += Enable;
        view.OnViewWillBecomeInvisible += Disable;
    }

    protected override void OnDisabled()
    {
        // Uses the view found on enabling, so the handlers leave the same object they were added
        // to.
        if (_canvasGroup is null || _abstractViewController is not { } view) return;
        view.OnViewDidBecomeVisible -= Enable;
        view.OnViewWillBecomeInvisible -= Disable;
    }

    public void ToggleAccessibleElements(bool isEnabled)
    {
        foreach (var element in Node.FindAll<ReaderElement>(includeInactive: true)) element.Enabled = isEnabled;
        // Comes after the loop, as the elements must be on before one is selected.
        if (isEnabled && ScreenReader.IsActive) ScreenReader.FirstIn(Node)?.Select();
    }

    private void Enable() => ToggleAccessibleElements(true);

    private void Disable() => ToggleAccessibleElements(false);
}

/// <summary>Gives every view of the scene its <see cref="DisablerEnablerAccessibility"/>.</summary>
public sealed class DisablerEnablerAccessibilityManager : Component
{
    protected override void OnStarted()
    {
        foreach (var view in Scenes.FindAll<AbstractViewController>(includeInactive: true)) view.Node.GetOrAdd<DisablerEnablerAccessibility>();
    }
}
