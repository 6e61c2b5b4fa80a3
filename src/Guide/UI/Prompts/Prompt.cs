using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>Fills one window with a message and what it asks for; requests that come meanwhile wait their turn.</summary>
public abstract class Prompt(PromptWindow window) : Component, IUiComponent
{
    private readonly Queue<Action> promptQueue = [];

    protected readonly PromptWindow window = window;

    private bool closePromptOnFocusLost;

    /// <summary>While set, nothing closes the prompt.</summary>
    public bool forceToStayOpen;

    public bool currentlyActive { get; private set; }

    protected override void OnCreated() => window.Clear();

    protected override void OnFocus(bool hasFocus)
    {
        if (hasFocus || !closePromptOnFocusLost || !currentlyActive) return;
        ResetPrompt();
        promptQueue.Clear();
    }

    /// <summary>Closes what is up and shows the next request.</summary>
    public virtual void ResetPrompt() => Close();

    protected void Close()
    {
        if (forceToStayOpen) return;
        window.Clear();
        currentlyActive = false;
        if (promptQueue.TryDequeue(out var next)) next();
    }

    /// <summary>Runs the request now, or after those before it.</summary>
    protected void InTurn(Action request)
    {
        if (currentlyActive || promptQueue.Count > 0) promptQueue.Enqueue(request);
        else request();
    }

    protected virtual void Fill(string title, string message, PromptButton[] buttons, Icon icon, bool closeOnLostFocus)
    {
        currentlyActive = true;
        closePromptOnFocusLost = closeOnLostFocus;
        window.Fill(title, message, icon, buttons, answered: ResetPrompt);
    }
}
