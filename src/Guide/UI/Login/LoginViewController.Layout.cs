using Lumavo.UI.Widgets;

namespace Lumavo.UI;

public sealed partial class LoginViewController
{
    private const float WidestForm = 984;

    private RichTextField usernameInputField = null!, passwordInputField = null!;
    private Button loginButton = null!;
    private Node backButton = null!, guestModeButton = null!;

    /// <summary>All that the keyboard may lift.</summary>
    private UiRect form = null!;

    public static LoginViewController Build(Node ui)
    {
        var view = ui.Screen("Login Canvas", CanvasOrder.Login).Child("Login");
        view.Rect.Fill();
        var controller = new LoginViewController { ClosesOnBack = true };
        var list = view.ListScreen("Login.Title", controller.Hide);
        controller.backButton = list.FindNode("Button.Back")!;
        var column = list.Row("Start", alignment: Alignment.UpperLeft).Column("Form", 30);
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestForm, FlexibleWidth = 0 });
        column.Say("Body", "Login.Text", "SecondInkColor");
        controller.usernameInputField = Asked(column, InputKind.Email);
        controller.passwordInputField = Asked(column, InputKind.Password);
        controller.passwordInputField.EditEnded += ended => controller.OnPasswordFieldDone(ended.Text, ended.Reason);
        column.Gap();
        controller.loginButton = column.PrimaryButton("Button.Continue", controller.OnLoginButton);
        controller.guestModeButton = column.QuietButton("Login.GuestMode", controller.OnGuestModeButton).Node;
        column.QuietButton("Lumavo", static () => Global.settingsViewController.ShowSettingsViewFromLumavoButton());
        controller.form = list.Above<ScrollView>()!.Node.Rect;
        return view.Add(controller);
    }

    /// <summary>A field that says so when it is left empty.</summary>
    private static RichTextField Asked(Node column, InputKind kind)
    {
        var field = column.Field(kind: kind);
        var missing = column.Say("Caption", "Login.Missing", nameof(ColorName.NotificationWarningColor)).Node;
        missing.Active = false;
        field.Node.Add(new LoginInputFieldController
        {
            inputField = field,
            outline = field.Node.Get<Border>()!,
            errorFeedbackColor = Theme.Colour(ColorName.NotificationWarningColor),
            successFeedbackColor = Theme.Colour("LineColor"),
            defaultFeedbackColor = Theme.Colour("WayColor"),
            errorFeedbackText = missing,
        });
        return field;
    }
}
