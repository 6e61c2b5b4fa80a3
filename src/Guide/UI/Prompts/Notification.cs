/*
 * Shows a prompt as a banner that slides in and out. Both ways of showing wait in InTurn, set what
 * belongs to this one banner and then call _Show, which starts the slide. ResetPrompt slides it
 * out, and Leave tidies up once it is gone. isLeaving is true in between and blocks a second
 * dismissal as well as a new _Show.
 */
namespace Lumavo.UI.Widgets;

/// <summary>The banner that slides in from above; one at a time, the others queue.</summary>
public sealed partial class Notification : Prompt
{
    private const float SlideSeconds = 0.5f, Above = 500;

    private Timer? timeout;
    private bool isLeaving, canBeDismissedByClick;
    /// <summary>
    /// Called once the banner has left. The variant with buttons doesn't set it, and Leave empties
    /// it after each banner.
    /// </summary>
    private Action? notificationCallback;

    /// <summary>True once it stands, false when it starts to leave.</summary>
    public event Action<bool>? OnNotificationVisibilityChanged;

    private Node Banner => _referenceHandler.Node;

    /// <summary><paramref name="hideAfterSeconds"/> (0: never) counts from when this very banner is shown.</summary>
    public void Show(
        string title, string message, Colour bgColor, bool canBeDismissedByClick, Action? onDismissCallback,
        Icon notificationIcon, bool closeOnLostFocus, float hideAfterSeconds = 0) => InTurn(() =>
    {
        notificationCallback = onDismissCallback;
        this.canBeDismissedByClick = canBeDismissedByClick;
        notificationBackground.Colour = bgColor;
        _Show(new PromptRequest(title, message, notificationIcon, closeOnLostFocus));
        if (hideAfterSeconds > 0) timeout = Timers.After(hideAfterSeconds, () =>
        {
            // Cleared first, so that a banner that runs out of time doesn't call back as if
            // somebody had dismissed it.
            ClearNotificationCallback();
            ResetPrompt();
        });
    });

    public void Show(
        string title, string message, PromptButton notificationButton,
        Colour bgColor, bool canBeDismissedByClick, Icon notificationIcon, bool closeOnLostFocus) =>
        Show(title, message, [notificationButton], bgColor, canBeDismissedByClick, notificationIcon, closeOnLostFocus);

    public void Show(
        string title, string message, PromptButton[] notificationButtons, Colour bgColor, bool canBeDismissedByClick,
        Icon notificationIcon, bool closeOnLostFocus) => InTurn(() =>
    {
        this.canBeDismissedByClick = canBeDismissedByClick;
        notificationBackground.Colour = bgColor;
        // The button faces carry the banner's text colour, so the labels take its background.
        // Hidden buttons are coloured too, as they may be shown for this request.
        foreach (var button in _referenceHandler.buttons) button.Node.Find<TextGraphic>(includeInactive: true)!.Colour = bgColor;
        _Show(new PromptRequest(title, message, notificationIcon, closeOnLostFocus) { promptButtons = notificationButtons });
    });

    public void TouchToDismiss()
    {
        if (canBeDismissedByClick) ResetPrompt();
    }

    public void ClearNotificationCallback() => notificationCallback = null;

    /// <summary>Slides the banner out. Idle or leaving already, it does nothing: the next banner isn't meant.</summary>
    public override void ResetPrompt()
    {
        if (!currentlyActive || isLeaving || forceToStayOpen) return;
        isLeaving = true;
        canBeDismissedByClick = false;
        // Left running, this timer could dismiss the banner that comes next.
        timeout?.Abort();
        // Stops a slide that is still coming in, which would pull against the one going out.
        Tweens.Kill(Banner);
        Banner.AnchoredTo(new(0, Above), SlideSeconds).Eased(Ease.OutQuint).WhenDone(Leave);
        OnNotificationVisibilityChanged.Raise(false);
    }

    /// <summary>From above, also when it only changes its language.</summary>
    protected override void _Show(PromptRequest request)
    {
        // A change of language during the slide out would otherwise bring the banner back in.
        if (isLeaving) return;
        Tweens.Kill(Banner);
        Banner.Rect.Anchored = new(0, Above);
        base._Show(request);
        Banner.AnchoredTo(new(0, 0), SlideSeconds).Eased(Ease.OutQuint).WhenDone(() => OnNotificationVisibilityChanged.Raise(true));
    }

    private void Leave()
    {
        // The callback is taken out and the fields are cleared before base.ResetPrompt. Should
        // that bring up the next banner, its own callback isn't overwritten, and isLeaving no
        // longer blocks its _Show.
        var dismissed = notificationCallback;
        notificationCallback = null;
        isLeaving = false;
        base.ResetPrompt();
        dismissed?.Invoke();
    }
}
