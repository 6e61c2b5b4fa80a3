namespace Lumavo.UI;

public sealed partial class CameraOnboardingViewController
{
    private const float Width = 960, Margin = 60;

    public static CameraOnboardingViewController Build(Node ui)
    {
        var canvas = ui.Screen("Camera Onboarding Canvas", CanvasOrder.Views);
        var view = canvas.Child("Camera Onboarding");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });

        var column = view.Safe().Column("Words", 36);
        column.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        column.Picture("scan-eye", 156, Theme.Colour(ColorName.OnboardingForegroundColor));
        column.Say("Display", "CameraOnboarding.Title", nameof(ColorName.OnboardingForegroundColor));
        column.Say("Body", "CameraOnboarding.Text", nameof(ColorName.OnboardingForegroundColor));

        var onboarding = view.Add(new CameraOnboardingViewController());
        column.PrimaryButton("Button.Continue", onboarding.OnCameraOnboardingDone, "camera");
        column.QuietButton("Button.NotNow", Messages.Get<CloseARMsg>().Send, nameof(ColorName.OnboardingForegroundColor));
        return onboarding;
    }
}
