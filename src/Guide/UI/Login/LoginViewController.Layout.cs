using System.Numerics;

namespace Lumavo.UI;

public sealed partial class LoginViewController
{
    private const float WidestForm = 1260, PictureShare = 0.48f, AboveTitle = 420;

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
        var page = view.Child("Page");
        var list = page.ListScreen("Login.Title", controller.Hide);
        if (MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet) PutBesidePicture(page, list);
        controller.backButton = list.FindNode("Button.Back")!;
        var column = list.Row("Start", alignment: Alignment.UpperLeft).Column("Form", 30);
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestForm, FlexibleWidth = 0 });
        column.Say("Body", "Login.Text", "SecondInkColor");
        column.Gap();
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

    /// <summary>Where there is room, the edition's picture takes one side, and the form the middle of the other.</summary>
    private static void PutBesidePicture(Node page, Node list)
    {
        var picture = page.Parent!.Child("Picture");
        picture.Rect.InReadingOrder().Anchor(Vector2.Zero, new(PictureShare, 1));
        Film.Still(picture);
        page.Rect.InReadingOrder().Anchor(new(PictureShare, 0), Vector2.One);
        list.Sized("Gap", float.NaN, AboveTitle).SiblingIndex = 1;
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
