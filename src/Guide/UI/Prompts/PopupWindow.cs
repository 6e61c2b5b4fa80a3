/*
 * Queues the modal window's requests and adds the animation and an event to what Prompt does. The
 * overloads for text and buttons make a PromptRequest, which is shown at once if nothing is up or
 * waiting, and otherwise by a later ResetPrompt. The overload with a picture passes the queue by
 * and replaces what is up.
 */
namespace Lumavo.UI.Widgets;

/// <summary>The modal window in the middle of the screen; one at a time, the others queue.</summary>
public sealed partial class PopupWindow : Prompt
{
    public event Action? OnBecameVisible;

    public override void Show(string promptTitle, string promptMessage, Action? onClickCallback, Icon promptIcon, bool closeOnLostFocus) =>
        Show(promptTitle, promptMessage, Array.Empty<PromptButton>(), promptIcon, closeOnLostFocus);

    public override void Show(string promptTitle, string promptMessage, PromptButton[] promptButtons, Icon promptIcon, bool closeOnLostFocus) =>
        Show(new PromptRequest(promptTitle, promptMessage, promptIcon, closeOnLostFocus) { promptButtons = promptButtons });

    public override void Show(string promptTitle, string promptMessage, Action? onClickCallback, Icon promptIcon, bool closeOnLostFocus, Sprite promptImage)
    {
        base.Show(promptTitle, promptMessage, onClickCallback, promptIcon, closeOnLostFocus, promptImage);
        Appear();
        OnBecameVisible.Raise();
    }

    public void Show(PromptRequest request) => InTurn(() =>
    {
        _Show(request);
        Appear();
        OnBecameVisible.Raise();
    }, request);

    public override void HidePromptUI()
    {
        base.HidePromptUI();
        // ResetPrompt resets currentlyActive only after this call, so a real closing fades, while
        // the first hiding from OnCreated does not.
        if (currentlyActive) Clear();
    }
}
