using System.Net.Mail;

namespace Lumavo.General;

/// <summary>What a field says about its text: an outline in a colour, a mark, and a sentence.</summary>
public abstract class FieldFeedback : Component
{
    private const float Seconds = 0.1f;

    public required RichTextField inputField { get; init; }
    public required Border outline { get; init; }
    public required Colour errorFeedbackColor { get; init; }
    public required Colour successFeedbackColor { get; init; }
    public required Colour defaultFeedbackColor { get; init; }
    public Node? errorFeedbackImage { get; init; }
    public Node? successFeedbackImage { get; init; }
    public Node? errorFeedbackText { get; init; }

    protected override void OnCreated()
    {
        inputField.EditBegan += () => Colour(defaultFeedbackColor);
        inputField.EditEnded += _ => Judge(inputField.Text);
        inputField.ValueChanged += Judge;
    }

    protected abstract void Judge(string text);

    protected void Colour(Colour colour)
    {
        outline.Enabled = true;
        var from = outline.Colour;
        Tweens.Between(0, 1, Seconds, share => outline.Colour = Engine.Colour.Mix(from, colour, share), outline);
    }

    protected static void Show(Node? part, bool visible)
    {
        if (part is not null) part.Active = visible;
    }
}

/// <summary>Tells an address from what is none.</summary>
public sealed class EmailFieldController : FieldFeedback
{
    public Node? errorEmailIDText { get; init; }

    public static bool IsValid(string text)
    {
        string address = text.Trim();
        return !address.EndsWith('.') && MailAddress.TryCreate(address, out var parsed) && parsed.Address == address;
    }

    /// <summary>An emptied field keeps its outline.</summary>
    protected override void Judge(string text)
    {
        bool isEmpty = text.Length == 0, isValid = !isEmpty && IsValid(text);
        Show(errorFeedbackText, isEmpty);
        Show(errorEmailIDText, !isEmpty && !isValid);
        Show(errorFeedbackImage, !isValid);
        if (isEmpty) return;
        Show(successFeedbackImage, isValid);
        Colour(isValid ? successFeedbackColor : errorFeedbackColor);
    }
}

/// <summary>Asks for a text where there is none.</summary>
public sealed class LoginInputFieldController : FieldFeedback
{
    protected override void Judge(string text)
    {
        bool isFilled = text.Length > 0;
        Show(successFeedbackImage, isFilled);
        Show(errorFeedbackImage, !isFilled);
        Show(errorFeedbackText, !isFilled);
        Colour(isFilled ? successFeedbackColor : errorFeedbackColor);
    }
}
