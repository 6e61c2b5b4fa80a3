using Lumavo.UI.Widgets;

namespace Lumavo.UI.Panels;

/// <summary>Says once how a scene comes to stand on one's own floor; whoever waits for it goes on when it closes.</summary>
public sealed class HomeModeOnboardingViewController : AbstractViewController
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const int Margin = 60;
    private const float WidestColumn = 1260, IconSize = 72;

    private static readonly (string Icon, string Term)[] Steps =
        [("scan", "HomeModeOnboarding.Floor"), ("smartphone", "HomeModeOnboarding.Move"), ("footprints", "HomeModeOnboarding.Walk")];

    public static HomeModeOnboardingViewController Build(Node ui)
    {
        var view = ui.Screen("Home Mode Onboarding Canvas", CanvasOrder.Onboarding).Child("Home Mode Onboarding");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        Film.Still(view);
        OnboardingController.Shade(view);

        var controller = new HomeModeOnboardingViewController { ClosesOnBack = true };
        var place = view.Safe().Row("Foot", 0, new Padding(Margin), Alignment.LowerLeft);
        place.Rect.Fill();
        var words = place.Column("Words", 36);
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestColumn, FlexibleWidth = 0 });
        words.Add(new KeepsToastsAbove());
        words.Say("Display", "HomeModeOnboarding.Title", Ink);
        foreach (var (icon, term) in Steps)
        {
            var step = words.Row(term, 36);
            step.Picture(icon, IconSize, Theme.Colour(Ink));
            step.Say("Body", term, Ink).Node.Add(new LayoutElement { FlexibleWidth = 1 });
        }
        words.Sized("Gap", float.NaN, 12);
        words.PrimaryButton("HomeModeOnboarding.Button", controller.Hide, "camera");
        return view.Add(controller);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        OnViewWillBecomeVisible += static () => Global.Instance?.infoOverlay?.RemoveAllToastsInstantly();
        Messages.Get<ShowHomeModeOnboarding>().AddListener(Show);
    }

    protected override void OnDestroyed() => Messages.Get<ShowHomeModeOnboarding>().RemoveListener(Show);
}
