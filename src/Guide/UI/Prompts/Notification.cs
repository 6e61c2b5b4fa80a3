using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>The banner that slides in from above; one at a time, the others queue.</summary>
public sealed partial class Notification(PromptWindow window) : Prompt(window)
{
    private const float SlideSeconds = 0.5f, Above = 500;

    private Timer? timeout;
    private bool isLeaving, canBeDismissedByClick;
    private Action? notificationCallback;

    /// <summary>True once it stands, false when it starts to leave.</summary>
    public event Action<bool>? OnNotificationVisibilityChanged;

    /// <summary><paramref name="hideAfterSeconds"/> (0: never) counts from when this very banner is shown.</summary>
    public void Show(
        string title, string message, Colour bgColor, bool canBeDismissedByClick, Action? onDismissCallback,
        Icon notificationIcon, bool closeOnLostFocus, float hideAfterSeconds = 0) => InTurn(() =>
    {
        notificationCallback = onDismissCallback;
        SlideIn(title, message, [], bgColor, canBeDismissedByClick, notificationIcon, closeOnLostFocus);
        if (hideAfterSeconds > 0) timeout = Timers.After(hideAfterSeconds, () =>
        {
            ClearNotificationCallback();
            ResetPrompt();
        });
    });

    public void Show(string title, string message, PromptButton notificationButton, Colour bgColor, bool canBeDismissedByClick, Icon notificationIcon, bool closeOnLostFocus) =>
        Show(title, message, [notificationButton], bgColor, canBeDismissedByClick, notificationIcon, closeOnLostFocus);

    public void Show(string title, string message, PromptButton[] notificationButtons, Colour bgColor, bool canBeDismissedByClick, Icon notificationIcon, bool closeOnLostFocus) =>
        InTurn(() => SlideIn(title, message, notificationButtons, bgColor, canBeDismissedByClick, notificationIcon, closeOnLostFocus));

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
        timeout?.Abort();
        Tweens.Kill(window.Root);
        window.Root.AnchoredTo(new(0, Above), SlideSeconds).Eased(Ease.OutQuint).WhenDone(() =>
        {
            var dismissed = notificationCallback;
            notificationCallback = null;
            isLeaving = false;
            Close();
            dismissed?.Invoke();
        });
        OnNotificationVisibilityChanged.Raise(false);
    }

    private void SlideIn(string title, string message, PromptButton[] buttons, Colour colour, bool dismissable, Icon icon, bool closeOnLostFocus)
    {
        canBeDismissedByClick = dismissable;
        background.Colour = colour;
        Fill(title, message, buttons, icon, closeOnLostFocus);
        window.Root.Rect.Anchored = new(0, Above);
        window.Root.AnchoredTo(new(0, 0), SlideSeconds).Eased(Ease.OutQuint).WhenDone(() => OnNotificationVisibilityChanged.Raise(true));
    }
}
