/*
 * Builds the camera introduction's nodes and wires its buttons to the controller, which exists
 * before them but joins the node last. By then the film, the text and the help that Setup looks
 * for are in place.
 */
namespace Lumavo.UI;

public sealed partial class CameraOnboardingViewController
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);

    public static CameraOnboardingViewController Build(Node ui)
    {
        var view = ui.Screen("Modal Views Canvas", CanvasOrder.Onboarding).Child("Camera Onboarding");
        view.Rect.Fill();
        var film = view.FilmBackdrop("CameraOnboarding.Film");
        film.Enabled = false;

        var controller = new CameraOnboardingViewController { ClosesOnBack = true, film = film };
        var foot = view.Safe().WordsAtFoot();
        var words = foot.Told();
        words.Say("Display", "CameraOnboarding.Title", Ink);
        // Kept because the wording is chosen anew each time the view is about to appear.
        controller.text = words.Say("Body", PlaceText, Ink);
        words.Gap();
        foot.PrimaryButton("CameraOnboarding.Button", controller.OnCameraOnboardingDone, "camera");
        foot.QuietButton("Onboarding.NotNow", controller.GoBack, Ink);
        // Opened by the controller when a visitor who isn't a guest refuses the camera.
        foot.Child("Help").Add(new HelpScreenOpener
        {
            title = "CameraDenied.Title",
            message = "CameraDenied.Text",
            action = new PromptButton("Button.OpenSettings", static () => Global.permissionsManager.OpenSettings()),
        });
        return view.Add(controller);
    }
}
