/*
 * Builds one button per answer from a template when it is created, and turns each click into a
 * call with that answer's index. The index ties the list of settings, the created buttons and the
 * chosen answers together, so all three must keep the same order. A tap chooses an answer or takes
 * it back; in single mode it is judged at once, otherwise the submit button waits until something
 * is chosen. The verdict leaves through one of two events, and the choice stays until it is taken
 * back, replaced or reset.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>One of the answers to a question.</summary>
public sealed class AnswserInfo
{
    [Setting] public string AnswerTestTerm = "";
    [Setting] public bool isCorrect;
}

/// <summary>Asks a question and judges what the visitor taps: at once, or several answers together when he is done.</summary>
[Content("ContentQuiz")]
public sealed class ContentQuiz : Component
{
    [Setting] public string _questionTerm = "";
    [Setting] public TextGraphic? _questionTextObject;

    /// <summary>Receives a button for each answer.</summary>
    [Setting] public Node? _answerContainer;

    /// <summary>A button with a label, and perhaps a <see cref="ContentSwitch"/> that marks it while it is chosen.</summary>
    [Setting] public Template? _answerButtonTemplate;

    [Setting] public AnswserInfo[] _answerList = [];
    [Setting] public Button? _submitButton;
    [Setting] public bool _multipleSelectableAnswers;
    [Setting] public InteractivePrefabBoolEvent OnCorrectAnswer = new(), OnWrongAnswer = new();

    /// <summary>
    /// Indices into both answers and _answerList; single mode keeps at most one here.
    /// </summary>
    private readonly List<int> _selectedAnswers = [];
    private readonly List<(Button? Button, ContentSwitch? Mark)> answers = [];

    [Operation]
    public void OnAnswerButtonClicked(int index)
    {
        if (index < 0 || index >= answers.Count) return;
        // Remove reports whether the index was there, so a second tap takes the choice back. In
        // single mode the list is then empty, and SubmitAnswer returns without a verdict.
        if (_selectedAnswers.Remove(index)) answers[index].Mark?.SwitchOff();
        else
        {
            if (!_multipleSelectableAnswers) Deselect();
            _selectedAnswers.Add(index);
            answers[index].Mark?.SwitchOn();
        }
        if (!_multipleSelectableAnswers) SubmitAnswer();
        else AllowSubmitting();
    }

    /// <summary>Right when no wrong answer is chosen; those left out don't matter.</summary>
    [Operation]
    public void SubmitAnswer()
    {
        // TrueForAll is true for an empty list, so without this check no choice at all would count
        // as right.
        if (_selectedAnswers.Count == 0) return;
        bool isRight = _selectedAnswers.TrueForAll(index => _answerList[index].isCorrect);
        (isRight ? OnCorrectAnswer : OnWrongAnswer).Raise(isRight);
    }

    [Operation]
    public void DisableAllAnswerButtons()
    {
        foreach (var (button, _) in answers)
            if (button.Exists()) button.Interactable = false;
    }

    [Operation]
    public void ResetQuiz()
    {
        // The choice is cleared first, because AllowSubmitting reads its count.
        Deselect();
        AllowSubmitting();
    }

    protected override void OnCreated()
    {
        if (_questionTextObject.Exists()) Say(_questionTextObject, _questionTerm);
        if (_answerContainer.Exists() && _answerButtonTemplate != null)
            for (int i = 0; i < _answerList.Length; i++) AddAnswer(_answerContainer, _answerButtonTemplate, i);
        if (!_submitButton.Exists()) return;
        _submitButton.Node.Active = _multipleSelectableAnswers;
        _submitButton.Click += SubmitAnswer;
        AllowSubmitting();
    }

    private static void Say(TextGraphic label, string term)
    {
        // A term without a translation leaves the label empty instead of being set.
        if (Global.Instance.GetTermTranslationOrEmpty(term).Length > 0) label.SetTerm(term);
        else label.Text = "";
    }

    private void AddAnswer(Node container, Template template, int index)
    {
        // Created inactive, so that label, click and identifier are set before the node becomes
        // active; the searches must therefore include inactive nodes.
        var node = template.Create(container, active: false);
        var (button, mark) = (node.Find<Button>(includeInactive: true), node.Find<ContentSwitch>(includeInactive: true));
        if (node.Find<TextGraphic>(includeInactive: true) is { } label) Say(label, _answerList[index].AnswerTestTerm);
        if (button != null) button.Click += () => OnAnswerButtonClicked(index);
        // On other devices too, a tap marks this answer alone.
        if (mark != null) mark.identifier += index;
        // Added even when button or mark is missing, or the later answers would slip to a wrong
        // index.
        answers.Add((button, mark));
        node.Active = true;
    }

    private void Deselect()
    {
        foreach (int index in _selectedAnswers) answers[index].Mark?.SwitchOff();
        _selectedAnswers.Clear();
    }

    private void AllowSubmitting()
    {
        if (_submitButton.Exists()) _submitButton.Interactable = _selectedAnswers.Count > 0;
    }
}
