using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>The modal window in the middle of the screen; one at a time, the others queue.</summary>
public sealed partial class PopupWindow(PromptWindow window) : Prompt(window)
{
    public event Action? OnBecameVisible;

    /// <summary>Without buttons: closed from code or when focus is lost.</summary>
    public void Show(string promptTitle, string promptMessage, Action? onClickCallback, Icon promptIcon, bool closeOnLostFocus) =>
        Show(promptTitle, promptMessage, Array.Empty<PromptButton>(), promptIcon, closeOnLostFocus);

    public void Show(string promptTitle, string promptMessage, PromptButton promptButton, Icon promptIcon, bool closeOnLostFocus) =>
        Show(promptTitle, promptMessage, [promptButton], promptIcon, closeOnLostFocus);

    public void Show(string promptTitle, string promptMessage, PromptButton[] promptButtons, Icon promptIcon, bool closeOnLostFocus) => InTurn(() =>
    {
        Fill(promptTitle, promptMessage, promptButtons, promptIcon, closeOnLostFocus);
        Appear();
        OnBecameVisible.Raise();
    });
}
