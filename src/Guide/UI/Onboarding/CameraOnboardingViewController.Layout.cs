/*
 * Builds the page that explains the camera, with two ways on: one asks for it through the
 * controller, the other only sends CloseARMsg.
 */
namespace Lumavo.UI;

public sealed partial class CameraOnboardingViewController
{
    public static CameraOnboardingViewController Build(Node ui)
    {
        var canvas = ui.Screen("Camera Onboarding Canvas", CanvasOrder.Views);
        var view = canvas.Child("Camera Onboarding");
        view.Rect.Fill();
        OnboardingController.Backdrop(view);
        var column = OnboardingController.Page(view.Safe(), "Page");
        column.Say("Display", "CameraOnboarding.Title", nameof(ColorName.OnboardingForegroundColor));
        column.Say("Body", "CameraOnboarding.Text", nameof(ColorName.OnboardingForegroundColor));

        var onboarding = view.Add(new CameraOnboardingViewController());
        column.PrimaryButton("Button.Continue", onboarding.OnCameraOnboardingDone, "camera");
        // Nothing is saved on this way, as the mark that the page was shown is set only after the
        // camera is allowed.
        column.QuietButton("Button.NotNow", Messages.Get<CloseARMsg>().Send, nameof(ColorName.OnboardingForegroundColor));
        return onboarding;
    }
}
