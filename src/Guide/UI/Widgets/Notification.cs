using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>The banner that slides in from above; one at a time, the others queue.</summary>
public sealed partial class Notification : Component
{
    /// <summary><paramref name="hideAfterSeconds"/> (0: never) counts from when this very banner is shown.</summary>
    public void Show(string title, string message, Colour bgColor, bool canBeDismissedByClick, Action? onDismissCallback, Icon notificationIcon, bool closeOnLostFocus, float hideAfterSeconds = 0) => throw new NotImplementedException();

    public void Show(string title, string message, PromptButton notificationButton, Colour bgColor, bool canBeDismissedByClick, Icon notificationIcon, bool closeOnLostFocus) => throw new NotImplementedException();

    public void Show(string title, string message, PromptButton[] notificationButtons, Colour bgColor, bool canBeDismissedByClick, Icon notificationIcon, bool closeOnLostFocus) => throw new NotImplementedException();

    /// <summary>Closes what is up; the next in the queue follows.</summary>
    public void ResetPrompt() => throw new NotImplementedException();
}
