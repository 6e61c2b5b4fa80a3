/*
 * Puts a PromptRequest into the window's parts and carries the answer back. Fill sets texts, icon,
 * picture, buttons and points; for each button SetButton calls Ask, which brings up the field,
 * date or dropdown, and ties the click to Answer. Answer reads those inputs, raises the callbacks
 * and closes through ResetPrompt, which calls HidePromptUI and then shows the next request in the
 * queue.
 */
namespace Lumavo.UI.Widgets;

// What stands where in the window.
public abstract partial class Prompt
{
    private const int MostCharacters = 500;

    /// <summary>Shows a term's translation, now and after every change of language, or else the text itself.</summary>
    public static void TrySetLocalizedTerm(Node target, string term)
    {
        if (target.Get<TextGraphic>() is not { } label) return;
        label.SetTerm(term);
        label.VisibleCharacters = MostCharacters;
    }

    /// <summary>
    /// OnCreated calls this too, so it must work before there has been a request.
    /// </summary>
    public virtual void HidePromptUI()
    {
        var window = _referenceHandler;
        foreach (var button in window.buttons) button.Node.Active = false;
        SetActive(window.inputField?.Node, false);
        SetActive(window.datePickerField?.Node, false);
        SetActive(window.dropdownField?.Node.Parent, false);
        SetActive(window.blockingMask, false);
        SetActive(window.iconObject, false);
        foreach (var point in window.bulletPoints) point._gameObject.Active = false;
        window.Node.Active = false;
    }

    protected static void SetActive(Node? part, bool active)
    {
        if (part is not null) part.Active = active;
    }

    private void Fill(PromptRequest request)
    {
        var window = _referenceHandler;
        SetActive(window.singleScreenContainer, true);
        Say(window.titleText, request.promptTitle);
        Say(window.messageText, request.promptMessage);
        if (request.promptIcon != Icon.None)
        {
            // HidePromptUI has left iconObject inactive, so the search must include inactive
            // nodes.
            window.iconObject.Find<IconImage>(includeInactive: true)!.Name = window.iconRepository.GetIcon(request.promptIcon) ?? "";
            window.iconObject.Active = true;
        }
        SetActive(window.blockingMask, true);
        window.Node.Active = true;
        ShowPicture(request.promptImage);
        // Must follow ShowPicture, which hides the place when there is no sprite; the LowScreen
        // callback made here is what brings it back for a built picture.
        BuildPicture(request.promptPicture);
        SetActive(window.buttonParent, request.promptButtons.Length > 0);
        // Zip ends with the shorter list: with five buttons and two descriptions, the last three
        // buttons are not touched here.
        foreach (var (button, description) in window.buttons.Zip(request.promptButtons)) SetButton(button, description);
        List(request.bulletPoints);
    }

    private void ShowPicture(Sprite? picture)
    {
        if (_referenceHandler.imageContainer is not { } place) return;
        var image = place.Find<Image>(includeInactive: true)!;
        place.Active = image.Node.Active = picture is not null;
        if (picture is null) return;
        image.Sprite = picture;
        // The layout is brought up to date first, so that the fitter does not work with sizes from
        // before this request's texts.
        Layout.Now(_referenceHandler.Node.Rect);
        image.Node.Get<AbstractAspectFitter>()?.UpdatePreferredSize();
    }

    /// <summary>A low screen has room for the words alone. The window is never as high as the screen, so its canvas tells.</summary>
    private void BuildPicture(Action<Node>? build)
    {
        const string name = "Own";
        if (_referenceHandler.imageContainer is not { } place) return;
        // Comes before the null check, so that a request without a picture also removes the last
        // one, and filling again after a change of language does not build a second beside it.
        place.FindNode(name)?.DestroyNow();
        if (build is null) return;
        var own = place.Column(name, 0);
        var room = Node.Add(new LowScreen(isLow => place.Active = !isLow));
        // The watcher sits on the prompt's node and would outlive the picture. Tied to the
        // picture's lifetime, it cannot go on switching the place for a later request.
        own.Get<VerticalLayout>()!.Alive.Register(room.Destroy);
        build(own);
    }

    /// <summary>Empty points leave their place hidden; points without a place are left out.</summary>
    private void List(IReadOnlyList<string> points)
    {
        foreach (var (place, point) in _referenceHandler.bulletPoints.Zip(points))
        {
            if (point.Length == 0) continue;
            TrySetLocalizedTerm(place._text.Node, point);
            place._gameObject.Active = true;
        }
    }

    private void SetButton(Button button, PromptButton description)
    {
        TrySetLocalizedTerm(button.Node.Find<TextGraphic>(includeInactive: true)!.Node, description.buttonText);
        Ask(description);
        // The buttons are used again for each request and filled again when the language changes;
        // a handler left over would answer a second time.
        button.Click.RemoveAll();
        button.Click += () => Answer(description);
        button.Node.Active = true;
    }

    /// <summary>Brings up what the button hands on.</summary>
    private void Ask(PromptButton description)
    {
        var window = _referenceHandler;
        if (description.inputFieldCallback is not null && window.inputField is { } field)
        {
            field.Node.Active = true;
            // A height of 0 gives a field as high as a button, which Enter ends. Only a height
            // above ButtonHeight makes it higher, and then Enter does not end it.
            field.MinimumHeight = MathF.Max(Pieces.ButtonHeight, description.height);
            field.EndsWithEnter = description.height <= Pieces.ButtonHeight;
            field.SetQuietly(description.existingText);
            field.BeginEdit();
        }
        if (description.dateCallback is not null && window.datePickerField is { } date)
        {
            date.Node.Active = true;
            date.Show(description.existingDay ?? DateOnly.FromDateTime(Clock.Now));
        }
        if (description.dropdownCallback is null || window.dropdownField is not { } choice) return;
        choice.Options.Clear();
        // The options must be there before the choice is set, as chosenOption is an index into
        // them.
        choice.Options.AddRange(description.optionData);
        choice.SetQuietly(description.chosenOption);
        choice.Node.Parent!.Active = true;
    }

    /// <summary>Enter after a name does what the button does that takes it.</summary>
    private void AnswerWithText((string Text, EditEnd Reason) ended)
    {
        // Other ways of leaving the field answer nothing. If several buttons take text, the first
        // one counts.
        if (ended.Reason == EditEnd.Done && request?.promptButtons.FirstOrDefault(button => button.inputFieldCallback is not null) is { } taking) Answer(taking);
    }

    /// <summary>A day that never was keeps the question open. What an answer does may close the prompt by itself.</summary>
    private void Answer(PromptButton description)
    {
        // Remembers which request is being answered, because a callback may close this prompt and
        // bring up the next one from the queue. The comparison at the end then fails, and the
        // newcomer is not closed unanswered.
        var (window, asked) = (_referenceHandler, request);
        DateOnly day = default;
        if (description.dateCallback is not null && window.datePickerField is { } date && !date.TryGet(out day))
        {
            date.PointOutMistake();
            return;
        }
        // Reached only with a valid day or without a date question, so a mistyped day raises none
        // of the callbacks. Without a text field the text is "", and without a dropdown the value
        // is 0.
        description.onClickCallback.Raise();
        description.inputFieldCallback.Raise(window.inputField?.Text ?? "");
        description.dateCallback.Raise(day);
        description.dropdownCallback.Raise(window.dropdownField?.Value ?? 0);
        if (ReferenceEquals(request, asked)) ResetPrompt();
    }

    private static void Say(TextGraphic? label, string termOrText)
    {
        if (label is null) return;
        label.Node.Active = !string.IsNullOrEmpty(termOrText);
        if (label.Node.Active) TrySetLocalizedTerm(label.Node, termOrText);
    }
}
