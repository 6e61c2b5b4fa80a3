/*
 * Builds the login screen in code and ties its fields and buttons to the controller's methods.
 * Build makes the controller first, because the handlers refer to it, and adds it to the view
 * last, when the fields that its other methods use are filled. On a tablet a picture shares the
 * screen with the form, and a watcher on their common parent divides the room anew after each
 * change of size.
 */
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
        // Shrinks on a narrow screen, since its least width is 0, and takes no spare room beyond
        // 1260 on a wide one.
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestForm, FlexibleWidth = 0 });
        column.Say("Body", "Login.Text", "SecondInkColor");
        column.Gap();
        controller.usernameInputField = Asked(column, "Login.UserName", InputKind.Email);
        controller.usernameInputField.EnterGoesOn = true;
        controller.passwordInputField = Asked(column, "Login.Password", InputKind.Password);
        // Only an end with EditEnd.Done logs in; leaving the field in another way does not.
        controller.passwordInputField.EditEnded += ended => controller.OnPasswordFieldDone(ended.Text, ended.Reason);
        column.Gap();
        controller.loginButton = column.PrimaryButton("Button.Continue", controller.OnLoginButton);
        controller.guestModeButton = column.QuietButton("Login.GuestMode", controller.OnGuestModeButton).Node;
        MakersSign(list.FindNode("Top")!);
        // The whole scrolling area is what LiftAbove moves, not the column alone.
        controller.form = list.Above<ScrollView>()!.Node.Rect;
        // Lifts again when a field is entered, as moving from one field to the next need not
        // change the keyboard's height.
        foreach (var field in list.FindAll<TextField>()) field.EditBegan += () => controller.OnKeyboardHeightChanged(Device.KeyboardHeight);
        return view.Add(controller);
    }

    /// <summary>At the end of the line that begins with the way back.</summary>
    private static void MakersSign(Node top)
    {
        // Takes the spare width and so pushes the sign to the far end.
        top.Child("Free").Add(new LayoutElement { FlexibleWidth = 1 });
        var sign = top.Row("Lumavo", 18, new Padding(24, 0));
        sign.Add(new LayoutElement { MinimumHeight = Pieces.RoundButtonSize });
        sign.Add(new TouchSurface());
        sign.Picture("tower-control", 48, Theme.Colour("ThirdInkColor"));
        var name = sign.Say("Label", "Lumavo", "ThirdInkColor");
        name.Wraps = false;
        sign.Add(new Button { Face = name }).Click += static () => Global.settingsViewController.ShowSettingsViewFromLumavoButton();
    }

    /// <summary>Where there is room, the edition's picture stands beside the form, or above it on an upright screen.</summary>
    private static void PutBesidePicture(Node page, Node list)
    {
        var picture = page.Parent!.Child("Picture");
        picture.Rect.InReadingOrder().Anchor(Vector2.Zero, new(PictureShare, 1));
        Film.Still(picture);
        page.Rect.InReadingOrder().Anchor(new(PictureShare, 0), Vector2.One);
        list.Sized("Gap", float.NaN, AboveTitle).SiblingIndex = 1;
        picture.Add(new TouchSurface());
        page.Parent!.Add(new SizeWatch(() => Arrange(page, picture, list.FindNode("Gap")!)));
    }

    private static void Arrange(Node page, Node picture, Node gap)
    {
        // At 1600 by 2000 the picture gets the full width from 0.52 of the height upwards and the
        // page all below; at 2000 by 1600 the picture gets the first 0.48 of the width. A square
        // counts as wide. The gap above the title is only there beside the picture.
        var size = page.Parent!.Rect.Size;
        bool isUpright = size.Y > size.X;
        gap.Active = !isUpright;
        picture.Rect.Anchor(isUpright ? new(0, 1 - PictureShare) : Vector2.Zero, isUpright ? Vector2.One : new(PictureShare, 1));
        page.Rect.Anchor(isUpright ? Vector2.Zero : new(PictureShare, 0), isUpright ? new(1, 1 - PictureShare) : Vector2.One);
    }

    /// <summary>A field that says so when it is left empty.</summary>
    private static RichTextField Asked(Node column, string term, InputKind kind)
    {
        var field = column.NamedField(term, kind);
        field.KeepsWhatIsTyped = true;
        var missing = field.Node.Parent!.Say("Caption", "Login.Missing", nameof(ColorName.NotificationWarningColor)).SaidByItself().Node;
        missing.Active = false;
        // OnLoginButton fetches this from the nodes of both fields without a null check, so
        // neither may lack it.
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
