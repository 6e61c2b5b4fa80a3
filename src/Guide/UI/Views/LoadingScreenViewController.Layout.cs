/*
 * Lays out the loading screen and fills in its words: the name of what is coming, a bar with a
 * percentage at the foot, and a round button at the top that sends CloseARMsg. Build hands the
 * nodes to the controller's fields. TellWhatIsComing runs whenever the view is about to appear,
 * and Say runs with each SetProgress.
 */
namespace Lumavo.UI;

public sealed partial class LoadingScreenViewController
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const float BarHeight = 18;

    private Image progressBar = null!;

    /// <summary>Back to the map, for whoever came from there and doesn't want to wait.</summary>
    private Node leave = null!;

    private TextGraphic stationName = null!, loadingText = null!, share = null!;

    public static LoadingScreenViewController Build(Node ui)
    {
        var view = ui.Screen("Loading Canvas", CanvasOrder.Loading).Child("Loading");
        view.Rect.Fill();
        view.StillBackdrop();

        var words = view.Safe().WordsAtFoot();
        var name = words.Say("Display", "", Ink);
        var text = words.Say("Body", "Progress.Downloading", Ink);
        text.SaidByItself();
        var progress = words.Row("Progress", 36);
        var track = progress.Sized("Track", float.NaN, BarHeight);
        // Lets the track take the width that the row has left beside the percentage.
        track.Get<LayoutElement>()!.FlexibleWidth = 1;
        track.Add(new RoundedImage { Colour = Theme.Colour(Ink).WithAlpha(0.25f), Radii = new(BarHeight / 2) });
        track.Add(new TurnsWithReading());
        var bar = track.Child("Bar");
        bar.Rect.Fill();
        // Starts at minProgress, so a piece of the bar is seen before any progress is reported.
        var fill = bar.Add(new RoundedImage { Colour = Theme.Colour(Ink), Radii = new(BarHeight / 2), FillKind = FillKind.Horizontal, Fill = minProgress });
        var share = progress.Say("Label", "", Ink);

        var top = view.Safe().Row("Top", 24, new Padding(60), Alignment.UpperLeft);
        top.Rect.Fill();
        var leave = top.RoundButton("x", Messages.Get<CloseARMsg>().Send).Node;
        return view.Add(new LoadingScreenViewController { progressBar = fill, stationName = name, loadingText = text, share = share, leave = leave });
    }

    /// <summary>A start without a map waits for the tour itself.</summary>
    private void TellWhatIsComing()
    {
        var global = Global.Instance;
        // Falls back to the app's name when there is no current station or its title term is
        // empty.
        stationName.SetTerm(global.contentManager.currentStation is { titleTerm: not "" } station ? station.GetTitleOrTerm() : global.settings.appName);
        // The button needs all three: AR enabled, settings with a way back, and a persona other
        // than Guest.
        leave.Active = global.arCalibrationManager.IsAREnabled && global.settings.HasWayBack && UserManager.CurrentPersona is not Guest;
    }

    /// <summary>
    /// Takes a share from 0 to 1. At 0.5 it says 50 percent, while SetProgress fills the bar to 0.1
    /// + 0.9 * 0.5 = 0.55.
    /// </summary>
    private void Say(float progress) => share.Text = progress.ToString("P0", Localisation.Culture);
}
