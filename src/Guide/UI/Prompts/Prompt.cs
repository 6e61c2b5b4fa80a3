namespace Lumavo.UI.Widgets;

/// <summary>Fills one window with a message and what it asks for; requests that come meanwhile can wait their turn.</summary>
public abstract partial class Prompt : Component, IUiComponent
{
    private static readonly string[] Refusals = ["Button.No", "Button.NotNow", "Button.Cancel", "Button.Close", "Cancel"];

    private readonly List<(PromptRequest? Request, Action Show)> promptQueue = [];

    /// <summary>What the window shows, for when the language changes.</summary>
    private PromptRequest? request;

    private bool closePromptOnFocusLost;

    protected PromptWindowReferenceHandler _referenceHandler = null!;

    /// <summary>While set, nothing closes the prompt.</summary>
    public bool forceToStayOpen;

    public bool currentlyActive { get; private set; }

    protected override void OnCreated()
    {
        _referenceHandler = Node.Find<PromptWindowReferenceHandler>(includeInactive: true)!;
        if (_referenceHandler.inputField is { } field) field.EditEnded += AnswerWithText;
        HidePromptUI();
    }

    protected override void OnEnabled() => Localisation.Localised += SpeakAgain;

    protected override void OnDisabled() => Localisation.Localised -= SpeakAgain;

    protected override void OnFocus(bool hasFocus)
    {
        if (hasFocus || !closePromptOnFocusLost || !currentlyActive) return;
        ResetPrompt();
        promptQueue.Clear();
    }

    /// <summary>Without buttons: closed from code or when focus is lost.</summary>
    public virtual void Show(string promptTitle, string promptMessage, Action? onClickCallback, Icon promptIcon, bool closeOnLostFocus) =>
        _Show(new PromptRequest(promptTitle, promptMessage, promptIcon, closeOnLostFocus));

    /// <summary>Takes the place of what is up.</summary>
    public virtual void Show(string promptTitle, string promptMessage, Action? onClickCallback, Icon promptIcon, bool closeOnLostFocus, Sprite promptImage) =>
        _Show(new PromptRequest(promptTitle, promptMessage, promptIcon, closeOnLostFocus) { promptImage = promptImage });

    public virtual void Show(string promptTitle, string promptMessage, PromptButton promptButton, Icon promptIcon, bool closeOnLostFocus) =>
        Show(promptTitle, promptMessage, [promptButton], promptIcon, closeOnLostFocus);

    public virtual void Show(string promptTitle, string promptMessage, PromptButton[] promptButtons, Icon promptIcon, bool closeOnLostFocus) =>
        _Show(new PromptRequest(promptTitle, promptMessage, promptIcon, closeOnLostFocus) { promptButtons = promptButtons });

    /// <summary>Closes what is up and shows the next request.</summary>
    public virtual void ResetPrompt()
    {
        if (forceToStayOpen) return;
        foreach (var button in _referenceHandler.buttons) button.Click.RemoveAll();
        HidePromptUI();
        currentlyActive = false;
        request = null;
        if (promptQueue.Count == 0) return;
        var next = promptQueue[0];
        promptQueue.RemoveAt(0);
        next.Show();
    }

    /// <summary>What was said about a place has had its time once that is left. A question that is awaited stays until it is answered.</summary>
    public void PutAway()
    {
        if (request is not { isAwaited: true }) ResetPrompt();
    }

    /// <summary>What the way back answers: no, or the only thing that there is to say, or what only closes the prompt. Anything else wants a choice.</summary>
    public void GoBack()
    {
        if (request is not { promptButtons: var answers }) return;
        var refusal = answers is [var only] ? only
            : answers.FirstOrDefault(static answer => Refusals.Contains(answer.buttonText)) ?? answers.FirstOrDefault(static answer => answer.OnlyCloses);
        if (refusal is not null) Answer(refusal);
    }

    /// <summary>Nobody needs an answer any more, whether it was asked already or not.</summary>
    public void Withdraw(PromptRequest asked)
    {
        promptQueue.RemoveAll(waiting => ReferenceEquals(waiting.Request, asked));
        if (ReferenceEquals(request, asked)) ResetPrompt();
    }

    protected virtual void _Show(PromptRequest request)
    {
        this.request = request;
        (currentlyActive, closePromptOnFocusLost) = (true, request.closeOnLostFocus);
        Fill(request);
    }

    protected virtual void _Show(HelpScreenPage[] pages)
    {
        currentlyActive = true;
        _referenceHandler.Node.Active = true;
        SetActive(_referenceHandler.swipeScreenContainer, true);
        _referenceHandler.swipeController?.SetPages(pages);
    }

    /// <summary>Runs the request now, or after those before it.</summary>
    protected void InTurn(Action show, PromptRequest? asked = null)
    {
        if (currentlyActive || promptQueue.Count > 0) promptQueue.Add((asked, show));
        else show();
    }

    /// <summary>What was typed or chosen meanwhile stays.</summary>
    private void SpeakAgain()
    {
        if (request is null || !_referenceHandler.Node.Active) return;
        var (field, choice) = (_referenceHandler.inputField, _referenceHandler.dropdownField);
        var (typed, chosen) = (field?.Text, choice?.Value);
        _Show(request);
        field?.SetQuietly(typed!);
        choice?.SetQuietly(chosen!.Value);
    }
}
