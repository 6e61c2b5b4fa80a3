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

    /// <summary>The day that is set already; today for none.</summary>
    public DateOnly? existingDay;

    public Action<int>? dropdownCallback;
    public List<string> optionData = [];

    /// <summary>What is chosen at first.</summary>
    public int chosenOption;

    /// <summary>Smallest height of the text field.</summary>
    public float height;

    /// <summary>Nothing comes of it.</summary>
    internal bool OnlyCloses => onClickCallback is null && inputFieldCallback is null && dateCallback is null && dropdownCallback is null;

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

    public PromptButton(string label, Action<DateOnly> dateFieldAction, DateOnly? existingDayValue = null) : this(label)
    {
        dateCallback = dateFieldAction;
        existingDay = existingDayValue;
    }

    public PromptButton(string label, Action<int> dropdownAction, List<string> options) : this(label)
    {
        dropdownCallback = dropdownAction;
        optionData = options;
    }
}
