namespace Lumavo.UI.Widgets;

/// <summary>One button of a prompt, with what the prompt asks for beside it.</summary>
public sealed class PromptButton
{
    /// <summary>A term or a plain text.</summary>
    public string buttonText;

    public Action? onClickCallback;
    public Action<string>? inputFieldCallback;
    public string existingText = "";
    public Action<DateOnly>? dateCallback;
    public Action<int>? dropdownCallback;
    public List<string> optionData = [];

    /// <summary>What is chosen at first.</summary>
    public int chosenOption;

    /// <summary>Smallest height of the text field.</summary>
    public float height;

    public PromptButton(string label, Action? onClick = null)
    {
        buttonText = label;
        onClickCallback = onClick;
    }

    public PromptButton(string label, Action<string> inputFieldAction, string existingTextValue, float inputFieldHeight) : this(label)
    {
        inputFieldCallback = inputFieldAction;
        existingText = existingTextValue;
        height = inputFieldHeight;
    }

    public PromptButton(string label, Action<DateOnly> dateFieldAction) : this(label) => dateCallback = dateFieldAction;

    public PromptButton(string label, Action<int> dropdownAction, List<string> options) : this(label)
    {
        dropdownCallback = dropdownAction;
        optionData = options;
    }
}
