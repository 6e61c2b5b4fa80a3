/*
 * Shows a toast on the overlay, at once or after a delay, when asked to or when the scene becomes
 * visible. The flag isVisible holds back a second toast, and the id handed over by the overlay
 * serves to update or remove the first. Enabling subscribes to the app's state; disabling stops
 * the timers, unsubscribes and clears the flag.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Shows a notice when its scene appears, or when it is asked to.</summary>
[Content("ContentNotificationTrigger")]
public sealed class ContentNotificationTrigger : Component
{
    [Setting] public bool showOnStart, showOnlyOnce;

    /// <summary>Seconds; the notice goes by itself after its time, with 0 or less it stays.</summary>
    [Setting] public float startWithDelay, timeout;

    [Setting] public string notificationTerm = "";

    private InfoOverlay? overlay;
    private AppStatus? status;
    private Timer? delayedShow, ending;
    private string? infoOverlayId;
    /// <summary>
    /// With showOnlyOnce this stays true after the toast has gone, and so blocks another until the
    /// component is disabled.
    /// </summary>
    private bool isVisible;

    [Operation]
    public void ShowInfoOverlay() => ShowInfoOverlay(notificationTerm);

    [Operation]
    public void ShowInfoOverlay(string term)
    {
        if (isVisible || !overlay.Exists()) return;
        // A toast from before that still exists gets the new term and time instead of a second one
        // beside it.
        if (infoOverlayId != null && overlay.UpdateToastIfExisting(infoOverlayId, term, timeout)) return;
        if (string.IsNullOrEmpty(term)) return;
        overlay.ShowTerm(term, onShowComplete: id => infoOverlayId = id, timeout: Math.Max(0, timeout));
        isVisible = true;
        // An older timer would otherwise clear the flag while the new toast is still showing.
        ending?.Abort();
        if (timeout > 0) ending = Timers.After(timeout, () => isVisible = showOnlyOnce);
    }

    [Operation]
    public void HideInfoOverlay()
    {
        if (!overlay.Exists()) return;
        overlay.RemoveToast(infoOverlayId);
        if (!showOnlyOnce) isVisible = false;
    }

    [Operation]
    public void ShowWithDelay(float delay)
    {
        // Only the latest delay counts.
        delayedShow?.Abort();
        delayedShow = Timers.After(delay, ShowInfoOverlay);
    }

    /// <summary>The last scene may have taken so long to fade that this one appears after its moment.</summary>
    protected override void OnEnabled()
    {
        overlay = Global.Instance.infoOverlay;
        status = AppStatus.Instance;
        if (status == null) return;
        status.OnARStateUpdated += OnARStateUpdated;
        if (status.arState == AppStatus.ARState.sceneVisible) Greet();
    }

    protected override void OnDisabled()
    {
        delayedShow?.Abort();
        ending?.Abort();
        // Uses the object kept from enabling, so the handler is removed from where it was added.
        if (status.Exists()) status.OnARStateUpdated -= OnARStateUpdated;
        HideInfoOverlay();
        // HideInfoOverlay keeps the flag when showOnlyOnce is set, so it is cleared here to allow
        // one more toast after the next enabling.
        isVisible = false;
    }

    private void OnARStateUpdated(AppStatus.ARState before, AppStatus.ARState now)
    {
        // A change of state that doesn't greet takes away the toast shown before.
        if (now == AppStatus.ARState.sceneVisible && showOnStart && notificationTerm.Length > 0) Greet();
        else if (infoOverlayId != null) HideInfoOverlay();
    }

    private void Greet()
    {
        if (!showOnStart || notificationTerm.Length == 0) return;
        if (startWithDelay > 0) ShowWithDelay(startWithDelay);
        else ShowInfoOverlay();
    }
}
