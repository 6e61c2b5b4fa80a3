/*
 * Builds the onboarding in one of two forms, chosen by the project's settings: the permission
 * pages, or three pages to swipe through. The swipe form keeps a fixed background behind a pager,
 * with dots and a hint beside it. Its buttons turn the pages by number, and both the skip button
 * and the last page's button end in the same finishing call. The controller joins the root last,
 * when its pager, dots and hint are set.
 */
using Lumavo.UI.Helpers;
using Lumavo.UI.Onboarding;

namespace Lumavo.UI;

// One film behind all pages: the words change, the place stays.
public sealed partial class OnboardingController
{
    private const string Ink = nameof(ColorName.OnboardingForegroundColor);
    /// <summary>
    /// With rows at their least height of one button, three and a half fit before the list has to
    /// scroll.
    /// </summary>
    private const float LongestList = 3.5f * Pieces.ButtonHeight;

    public static OnboardingController Build(Node ui, ProjectConfiguration settings)
    {
        var canvas = ui.Screen("Onboarding Canvas", CanvasOrder.Onboarding);
        return settings.permissionBasedOnboarding ? BuildPermissions(canvas) : BuildPages(canvas, settings);
    }

    private static OnboardingController BuildPages(Node canvas, ProjectConfiguration settings)
    {
        var root = canvas.Child("Swipe Onboarding");
        root.Rect.Fill();
        var background = root.Child("Background");
        background.Rect.Fill();
        background.FilmBackdrop("Onboarding.Film");

        var controller = new OnboardingController { onboardingMode = OnboardingMode.Swipe };
        var hub = root.Add(new OnboardingEventsHandler { background = background });
        var swipe = root.Child("Screen Swipe");
        // Only the pages are held by this; the background, the dots and the hint hang on the root,
        // outside this node.
        swipe.Add(new SetSafeArea());
        swipe.Add(new TouchSurface());
        var content = swipe.Child("Content");
        content.Rect.Fill();
        // The order of these three calls gives the page numbers from 0: welcome, language,
        // location. TurnTo(1), TurnTo(2) and the count given to the dots must match it.
        Welcome(content, controller, settings);
        Languages(content.WordsAtFoot("Language"), () => controller.TurnTo(2));
        Location(content, controller);
        controller.screenSwipe = swipe.Add(new Pager { Content = content.Rect });
        controller.screenSwipe.PageChanged += hub.ScreenSwipped;

        controller.pagination = PageDots.Build(root, pages: 3);
        controller.hint = SwipeHint.Build(root);
        return root.Add(controller);
    }

    private static void Welcome(Node content, OnboardingController controller, ProjectConfiguration settings)
    {
        var words = content.WordsAtFoot("Welcome");
        words.Say("Display", "Onboarding.Welcome.Title", Ink);
        words.Say("Body", "Onboarding.Welcome.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Welcome.Button", () => controller.TurnTo(1));
        if (settings.allowSkipOnboarding) words.QuietButton("Onboarding.Skip", controller.FinishedOnboarding, Ink);
    }

    private static void Languages(Node words, Action next)
    {
        words.Say("Display", "Onboarding.Language.Title", Ink);
        var list = words.Scrolling("Languages", LongestList).RowCard("Rows");
        list.Add(new LanguageSelectorBehaviour(list, languageItem));
        words.Gap();
        words.PrimaryButton("Button.Continue", next);
    }

    private static void Location(Node content, OnboardingController controller)
    {
        var slot = content.Child("Location");
        slot.Rect.Fill();
        // Made before the words, so it comes ahead of them among the slot's children and lies
        // behind them.
        var dusk = Dusk(slot);
        var words = slot.WordsAtFoot("Page");
        words.Say("Display", "Onboarding.Location.Title", Ink);
        words.Say("Body", "Onboarding.Location.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Location.Button", controller.FinishedOnboarding, "map");
        // Gets the dark cover, which starts unseen at alpha 0; nothing else here raises it.
        words.Parent!.Add(new PoiOnboardingContent(dusk));
    }

    /// <summary>Covers the page's picture when words stand higher than its shade.</summary>
    private static CanvasGroup Dusk(Node page)
    {
        var dusk = page.Child("Dusk");
        dusk.Rect.Fill(-200);
        dusk.Add(new Image { TakesTouches = false });
        var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
        dusk.Add(new Gradient { From = dark.WithAlpha(0.3f), To = dark.WithAlpha(0.95f) });
        // Neither the image nor the group takes input, so swipes and taps reach what lies under
        // the cover, even while it is dark.
        return dusk.Add(new CanvasGroup { Alpha = 0, BlocksInput = false });
    }

    private static readonly Template languageItem = Template.Of("Language", root =>
    {
        root.Add(new HorizontalLayout { Padding = new Padding(Rows.Inset, 0), Alignment = Alignment.MiddleLeft });
        root.Add(new LayoutElement { MinimumHeight = Pieces.ButtonHeight });
        var face = root.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        var label = root.Say("Body", "");
        label.Node.Name = "Label";
        // Takes the spare width, so that the check mark stands at the end of the row.
        label.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        root.Picture("check", 60, Theme.Colour("WayColor")).Node.Name = "Checkmark";
        root.Add(new Button { Face = face });
    });
}
