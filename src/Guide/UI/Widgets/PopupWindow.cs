using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>The modal window in the middle of the screen; one at a time, the others queue.</summary>
public sealed partial class PopupWindow : Component
{
    public void Show(string promptTitle, string promptMessage, Action? onClickCallback, Icon promptIcon, bool closeOnLostFocus) => throw new NotImplementedException();

    public void Show(string promptTitle, string promptMessage, PromptButton promptButton, Icon promptIcon, bool closeOnLostFocus) => throw new NotImplementedException();

    public void Show(string promptTitle, string promptMessage, PromptButton[] promptButtons, Icon promptIcon, bool closeOnLostFocus) => throw new NotImplementedException();

    /// <summary>Closes what is up; the next in the queue follows.</summary>
    public void ResetPrompt() => throw new NotImplementedException();
}
