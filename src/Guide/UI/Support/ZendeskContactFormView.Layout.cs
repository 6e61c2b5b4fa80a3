/*
 * Builds the contact form and wires its fields to the handlers in the class's other half. Build
 * makes the nodes from top to bottom, fills the form's references on the way and attaches the form
 * to its view last. The address is judged when its editing ends and again on submitting; the error
 * text's active state is shared by both checks.
 */
namespace Lumavo.UI;

public sealed partial class ZendeskContactFormView
{
    private const float WidestForm = 984;

    private RichTextField emailInputField = null!, nameInputField = null!;
    private Button submitButton = null!;
    private Node ValidEmailIdError = null!;

    /// <summary>All that the keyboard may lift.</summary>
    private UiRect contentLayout = null!;

    public static ZendeskContactFormView Build(Node canvas)
    {
        var view = canvas.Child("Contact");
        view.Rect.Fill();
        var form = new ZendeskContactFormView { ClosesOnBack = true };
        var list = view.ListScreen("Support.Contact.Title", form.Hide);
        var column = list.Row("Start", alignment: Alignment.UpperLeft).Column("Form", 30);
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestForm, FlexibleWidth = 0 });
        column.Say("Body", "Support.Contact.Text", "SecondInkColor");
        form.emailInputField = column.NamedField("Support.Contact.Email", InputKind.Email);
        form.emailInputField.EnterGoesOn = true;
        form.ValidEmailIdError = column.Say("Caption", "Support.Contact.Invalid", nameof(ColorName.NotificationWarningColor)).SaidByItself().Node;
        // Needs the address field and its error text, so both are made before this.
        form.WatchAddress();
        form.nameInputField = column.NamedField("Support.Contact.Name", InputKind.Plain);
        form.nameInputField.EditEnded += ended => form.OnNameDone(ended.Reason);
        column.Gap();
        form.submitButton = column.PrimaryButton("Button.Continue", form.OnSubmitButton);
        form.contentLayout = list.Above<ScrollView>()!.Node.Rect;
        // Each edit lifts the form by the current height, so the button is cleared even when no
        // change of height is reported.
        foreach (var field in list.FindAll<TextField>()) field.EditBegan += () => form.OnKeyboardHeightChanged(Device.KeyboardHeight);
        // Attached last, since OnEnabled already writes to contentLayout.
        return view.Add(form);
    }

    /// <summary>Nobody is told off while still typing.</summary>
    private void WatchAddress()
    {
        var feedback = emailInputField.Node.Add(new EmailFieldController
        {
            outline = emailInputField.Node.Get<Border>()!,
            errorFeedbackColor = Theme.Colour(ColorName.NotificationWarningColor),
            successFeedbackColor = Theme.Colour("LineColor"),
            defaultFeedbackColor = Theme.Colour("WayColor"),
            errorEmailIDText = ValidEmailIdError,
        });
        // OnSubmitButton refuses while this error is active, so typing clears it and the next
        // check starts afresh.
        emailInputField.ValueChanged += _ => ValidEmailIdError.Active = false;
        emailInputField.EditEnded += ended => feedback.InputFieldValueChanged(ended.Text);
    }
}
