namespace Lumavo.UI;

/// <summary>Asks who isn't logged in where the support desk may answer.</summary>
public sealed partial class ZendeskContactFormView : AbstractViewController
{
    /// <summary>What was wanted, once the desk knows who asks.</summary>
    public Action? submitted;

    protected override void Setup()
    {
        base.Setup();
        OnViewWillBecomeVisible += Prepare;
        OnViewDidBecomeInvisible += () => submitted = null;
    }

    protected override void OnEnabled()
    {
        Device.KeyboardHeightChanged += OnKeyboardHeightChanged;
        contentLayout.Anchored = default;
    }

    protected override void OnDisabled() => Device.KeyboardHeightChanged -= OnKeyboardHeightChanged;

    public void Show(bool show, bool showBackButton) => Show(show, null);

    public void OnSubmitButton()
    {
        string address = emailInputField.Text.Trim();
        bool isMissing = ValidEmailIdError.Active || !EmailFieldController.IsValid(address);
        ValidEmailIdError.Active = isMissing;
        if (isMissing)
        {
            emailInputField.PointOut("Support.Contact.Invalid");
            return;
        }
        ZendeskNotificationController.zendeskNode!.Get<SupportClient>()!.Identity = new(address, nameInputField.Text.Trim());
        submitted?.Invoke();
        Hide();
    }

    private void OnNameDone(EditEnd reason)
    {
        if (reason == EditEnd.Done) OnSubmitButton();
    }

    /// <summary>Lifts the form until its button stands above the keyboard.</summary>
    public void OnKeyboardHeightChanged(float keyboardHeight) => contentLayout.LiftAbove(keyboardHeight, submitButton.Node);

    /// <summary>The address of whoever asked before is nobody else's business.</summary>
    private void Prepare()
    {
        foreach (var field in (RichTextField[])[emailInputField, nameInputField]) field.SetQuietly("");
        ValidEmailIdError.Active = false;
    }
}
