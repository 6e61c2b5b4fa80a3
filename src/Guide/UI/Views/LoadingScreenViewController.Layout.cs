namespace Lumavo.UI;

public sealed partial class LoadingScreenViewController
{
    private Image progressBar = null!;
    private TextGraphic loadingText = null!;

    public static LoadingScreenViewController Build(Node ui)
    {
        var view = ui.Screen("Loading Canvas", CanvasOrder.Loading).Child("Loading");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });

        var middle = view.Column("Middle", 60, alignment: Alignment.MiddleCentre);
        middle.Rect.Pin(0.5f, 0.5f, 780, 400);
        middle.Picture("tower-control", 156, Theme.Colour(ColorName.OnboardingForegroundColor));
        var text = middle.Say("Title", "Progress.Downloading", nameof(ColorName.OnboardingForegroundColor));
        text.Align = TextAlign.Centre;

        var track = middle.Sized("Track", 600, 12);
        track.Add(new RoundedImage { Colour = Theme.Colour(ColorName.OnboardingForegroundColor).WithAlpha(0.2f), Radii = new(6) });
        var bar = track.Child("Bar");
        bar.Rect.Fill();
        var fill = bar.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(6), FillKind = FillKind.Horizontal, Fill = minProgress });
        return view.Add(new LoadingScreenViewController { progressBar = fill, loadingText = text });
    }
}
