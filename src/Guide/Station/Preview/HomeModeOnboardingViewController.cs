/*
 * Builds a page of three illustrated steps and one button, and shows it whenever a
 * ShowHomeModeOnboarding message arrives. That it comes once is not kept here:
 * PreviewPanelController stores it in the preferences before sending, then waits for
 * OnViewDidBecomeInvisible to go on.
 */
namespace Lumavo.UI.Panels;

/// <summary>Says once how a scene comes to stand on one's own floor; whoever waits for it goes on when it closes.</summary>
public sealed class HomeModeOnboardingViewController : AbstractViewController
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    private const float IconSize = 72;

    private static readonly (string Icon, string Term)[] Steps =
        [("scan", "HomeModeOnboarding.Floor"), ("smartphone", "HomeModeOnboarding.Move"), ("footprints", "HomeModeOnboarding.Walk")];

    public static HomeModeOnboardingViewController Build(Node ui)
    {
        var view = ui.Screen("Home Mode Onboarding Canvas", CanvasOrder.Onboarding).Child("Home Mode Onboarding");
        view.Rect.Fill();
        view.StillBackdrop();

        // Made ahead of the button, which needs its Hide, and added to the node once the page is
        // complete.
        var controller = new HomeModeOnboardingViewController { ClosesOnBack = true };
        var words = view.Safe().WordsAtFoot();
        words.Say("Display", "HomeModeOnboarding.Title", Ink);
        foreach (var (icon, term) in Steps)
        {
            var step = words.Row(term, 36);
            step.Picture(icon, IconSize, Theme.Colour(Ink));
            step.Say("Body", term, Ink).Node.Add(new LayoutElement { FlexibleWidth = 1 });
        }
        words.Gap();
        // Hiding is enough to lead on; after TurnBack hides the page, the raised press count keeps
        // the waiting entry out.
        words.PrimaryButton("HomeModeOnboarding.Button", controller.Hide, "camera");
        return view.Add(controller);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        OnViewWillBecomeVisible += static () => Global.Instance.infoOverlay.RemoveAllToastsInstantly();
        Messages.Get<ShowHomeModeOnboarding>().AddListener(Show);
    }

    /// <summary>
    /// Without this, a later message would still call Show on the destroyed view.
    /// </summary>
    protected override void OnDestroyed() => Messages.Get<ShowHomeModeOnboarding>().RemoveListener(Show);
}
