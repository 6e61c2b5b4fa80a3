/*
 * Shows beside a field whether its text will do. OnCreated ties the field's events to the
 * handlers, and each subclass judges the text in InputFieldValueChanged, using Show for marks and
 * sentences and Tint for the outline. The outline is neutral when editing begins and takes the
 * colour of the verdict afterwards.
 */
namespace Lumavo.UI.Widgets;

/// <summary>What a field says about its text: an outline in a colour, a mark, and a sentence.</summary>
public abstract class FieldFeedback : Component
{
    private const float Seconds = 0.1f;

    public RichTextField? inputField { get; init; }
    public required Border outline { get; init; }
    public required Colour errorFeedbackColor { get; init; }
    public required Colour successFeedbackColor { get; init; }
    public required Colour defaultFeedbackColor { get; init; }
    public Node? errorFeedbackImage { get; init; }
    public Node? successFeedbackImage { get; init; }
    public Node? errorFeedbackText { get; init; }

    /// <summary>
    /// Without a field nothing is tied, and the handlers run only when called from elsewhere.
    /// </summary>
    protected override void OnCreated()
    {
        if (inputField is not { } field) return;
        // The text when the edit began. Emptying "abc" gives 3 + 0, so the field is judged; 0 + 0
        // is not.
        string before = "";
        field.EditBegan += () => InputFieldSelected(before = field.Text);
        field.EditEnded += _ =>
        {
            // Who has typed nothing yet isn't told off for looking elsewhere.
            if (before.Length + field.Text.Length > 0) InputFieldValueChanged(field.Text);
            else Tint(successFeedbackColor);
        };
        field.ValueChanged += InputFieldValueChanged;
    }

    public void InputFieldSelected(string text) => Tint(defaultFeedbackColor);

    public void InputFieldDeselected(string text) => InputFieldValueChanged(text);

    public abstract void InputFieldValueChanged(string text);

    protected void Tint(Colour colour)
    {
        outline.Enabled = true;
        // An earlier fade would go on writing its own colour to the same outline.
        Tweens.Kill(outline);
        Tweens.To(outline, () => outline.Colour, now => outline.Colour = now, colour, Seconds);
    }

    protected static void Show(Node? part, bool visible)
    {
        if (part is not null) part.Active = visible;
    }
}

/// <summary>Asks for a text where there is none.</summary>
public sealed class LoginInputFieldController : FieldFeedback
{
    public override void InputFieldValueChanged(string text)
    {
        bool isFilled = text.Length > 0;
        Show(successFeedbackImage, isFilled);
        Show(errorFeedbackImage, !isFilled);
        Show(errorFeedbackText, !isFilled);
        // Filled text stays neutral while it is edited and turns to the success colour otherwise,
        // also where there is no inputField.
        Tint(!isFilled ? errorFeedbackColor : inputField is { IsEditing: true } ? defaultFeedbackColor : successFeedbackColor);
    }
}
