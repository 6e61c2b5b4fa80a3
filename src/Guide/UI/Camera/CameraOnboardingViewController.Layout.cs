using System.Numerics;
using Lumavo.UI.Widgets;

namespace Lumavo.UI;

public sealed partial class CameraOnboardingViewController
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const int Margin = 60;
    private const float WidestColumn = 1260;

    public static CameraOnboardingViewController Build(Node ui)
    {
        var view = ui.Screen("Modal Views Canvas", CanvasOrder.Onboarding).Child("Camera Onboarding");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        var film = Film.Fill(view, "CameraOnboarding.Film");
        film.Enabled = false;
        OnboardingController.Shade(view);

        var controller = new CameraOnboardingViewController { ClosesOnBack = true, film = film };
        var place = view.Safe().Row("Foot", 0, new Padding(Margin), Alignment.LowerLeft);
        place.Rect.Fill();
        var words = place.Column("Words", 30);
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestColumn, FlexibleWidth = 0 });
        words.Add(new KeepsToastsAbove());
        words.Say("Display", "CameraOnboarding.Title", Ink);
        words.Say("Body", "CameraOnboarding.Text", Ink);
        words.Sized("Gap", float.NaN, 12);
        words.PrimaryButton("CameraOnboarding.Button", controller.OnCameraOnboardingDone, "camera");
        words.QuietButton("Onboarding.NotNow", controller.Leave, Ink);
        words.Child("Help").Add(new HelpScreenOpener
        {
            title = "CameraDenied.Title",
            message = "CameraDenied.Text",
            action = new PromptButton("Button.OpenSettings", static () => Global.permissionsManager!.OpenSettings()),
        });
        return view.Add(controller);
    }
}
