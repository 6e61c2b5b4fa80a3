/*
 * Builds the idle canvas: a screen with words and buttons at its foot, and a black layer over it
 * for the fades. The behaviour sits on the canvas and gets a canvas group for each layer, so it
 * can hide the screen while its own node stays active.
 */
namespace Lumavo.UI;

public sealed partial class IdleScreenBehaviour
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);

    public static IdleScreenBehaviour Build(Node ui)
    {
        var canvas = ui.Screen("Idle Canvas", CanvasOrder.Idle);
        var screen = canvas.Child("Idle Screen");
        screen.Rect.Fill();
        screen.StillBackdrop();

        var words = screen.Safe().WordsAtFoot();
        var title = words.Say("Display", "Idle.Title", Ink);
        var text = words.Say("Body", "Idle.Text", Ink);
        // Hidden until OfferCamera shows it. Number rows from OfferGuides slip in between the text
        // and this button.
        var camera = words.SecondaryButton("CameraOnboarding.Button", static () => Global.Instance.guestWithoutCamera.ComeAlong(), "camera").Node;
        camera.Active = false;
        var login = words.QuietButton("Idle.Login", colour: Ink);
        var place = login.Node.Get<HorizontalLayout>()!;
        (place.Alignment, place.Padding) = (Alignment.MiddleLeft, new(0, 24));

        var dark = canvas.Child("Dark");
        dark.Rect.Fill();
        // Starts transparent and lets touches through, or it would cover the buttons below.
        dark.Add(new Image { Colour = Colour.Black, TakesTouches = false });
        var idle = canvas.Add(new IdleScreenBehaviour(screen.Add(new CanvasGroup()), dark.Add(new CanvasGroup { Alpha = 0, BlocksInput = false }))
        {
            Title = title, Text = text, CameraButton = camera,
        });
        login.Click += idle.OnLoginButton;
        return idle;
    }
}
