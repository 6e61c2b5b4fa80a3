/*
 * Judges an email address at each call from FieldFeedback and shows the matching sentence, mark
 * and outline colour.
 */
using System.Net.Mail;

namespace Lumavo.General;

/// <summary>Tells an address from what is none.</summary>
public sealed class EmailFieldController : FieldFeedback
{
    public Node? errorEmailIDText { get; init; }

    public static bool IsValid(string text)
    {
        string address = text.Trim();
        // TryCreate also takes a display name before the address; comparing with the whole text
        // turns that down. A host without a dot, such as localhost, fails as well.
        return !address.EndsWith('.') && MailAddress.TryCreate(address, out var parsed) && parsed.Address == address && parsed.Host.Contains('.');
    }

    /// <summary>An emptied field keeps its outline.</summary>
    public override void InputFieldValueChanged(string text)
    {
        bool isEmpty = text.Length == 0, isValid = !isEmpty && IsValid(text);
        Show(errorFeedbackText, isEmpty);
        Show(errorEmailIDText, !isEmpty && !isValid);
        Show(errorFeedbackImage, !isValid);
        if (isEmpty) return;
        Show(successFeedbackImage, isValid);
        Tint(isValid ? successFeedbackColor : errorFeedbackColor);
    }
}
