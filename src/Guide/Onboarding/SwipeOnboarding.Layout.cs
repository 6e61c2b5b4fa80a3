namespace Lumavo.UI;

// One film behind all pages: the words change, the place stays.
public sealed partial class SwipeOnboarding
{
    private const float Depth = 4000;

    internal static SwipeOnboarding Build(Node canvas, ProjectConfiguration settings)
    {
        var root = canvas.Child("Swipe Onboarding");
        root.Rect.Fill();
        var background = root.Child("Background");
        background.Rect.Fill();
        background.FilmBackdrop("Onboarding.Film");

        var controller = new SwipeOnboarding();
        var swipe = root.Child("Screen Swipe");
        swipe.Add(new SetSafeArea());
        swipe.Add(new TouchSurface());
        var content = swipe.Child("Content");
        content.Rect.Fill();
        Welcome(content, controller, settings);
        LanguagePage.Fill(content.WordsAtFoot("Language"), () => controller.TurnTo(2));
        Location(content, controller);
        controller.screenSwipe = swipe.Add(new Pager { Content = content.Rect });
        controller.screenSwipe.PageChanged += controller.TurnedTo;
        // A page is as wide as the safe area, but its neighbours wait outside the whole screen.
        swipe.Add(new SizeWatch(() => controller.screenSwipe.Spacing = root.Rect.Width - swipe.Rect.Width));

        controller.pagination = PageDots.Build(root, pages: 3);
        controller.hint = SwipeHint.Build(root);
        return root.Add(controller);
    }

    private static void Welcome(Node content, SwipeOnboarding controller, ProjectConfiguration settings)
    {
        var words = content.WordsAtFoot("Welcome");
        words.Say("Display", "Onboarding.Welcome.Title", Ink);
        words.Say("Body", "Onboarding.Welcome.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Welcome.Button", () => controller.TurnTo(1));
        if (settings.allowSkipOnboarding) words.QuietButton("Onboarding.Skip", controller.FinishedOnboarding, Ink);
    }

    private static void Location(Node content, SwipeOnboarding controller)
    {
        var slot = content.Child("Location");
        slot.Rect.Fill();
        var dusk = Dusk(slot);
        var words = slot.WordsAtFoot("Page");
        words.Say("Display", "Onboarding.Location.Title", Ink);
        words.Say("Body", "Onboarding.Location.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Location.Button", controller.FinishedOnboarding, "map");
        words.Parent!.Add(new PoiOnboardingContent(dusk));
    }

    /// <summary>Rises with the words when they stand higher than the shade of the page's picture.</summary>
    private static CanvasGroup Dusk(Node page)
    {
        var dusk = page.Child("Dusk");
        dusk.Rect.Fill(-200);
        dusk.Add(new Image { TakesTouches = false });
        var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
        var darkest = dark.WithAlpha(0.95f);
        dusk.Add(new Gradient { From = dark.WithAlpha(0), To = darkest });
        var below = dusk.Child("Below");
        below.Rect.Fill().Anchor(new(0, 0), new(1, 0));
        (below.Rect.Bottom, below.Rect.Top) = (-Depth, 0);
        below.Add(new Image { Colour = darkest, TakesTouches = false });
        return dusk.Add(new CanvasGroup { Alpha = 0, BlocksInput = false });
    }
}
