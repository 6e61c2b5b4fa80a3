/*
 * Builds the introduction's node tree: a film behind, three pages of words inside a swiped safe
 * area, and dots and a swipe hint on top. The buttons hold the controller from the start, while
 * its pager, dots and hint are filled in as they are built. From then on, page changes reach the
 * controller through TurnedTo.
 */
namespace Lumavo.UI;

// One film behind all pages: the words change, the place stays.
public sealed partial class SwipeOnboarding
{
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
        // Welcome, language and location are pages 0, 1 and 2. The buttons' TurnTo(1) and
        // TurnTo(2) and the dots' count of 3 rely on this order, so a new page means changing them
        // all.
        Welcome(content, controller, settings);
        LanguagePage.Fill(content.WordsAtFoot("Language", PageDots.Height), () => controller.TurnTo(2));
        Location(content, controller, background.Get<PicturePlace>()!);
        controller.screenSwipe = swipe.Add(new Pager { Content = content.Rect });
        controller.screenSwipe.PageChanged += controller.TurnedTo;
        // A page is as wide as the safe area, but its neighbours wait outside the whole screen.
        swipe.Add(new SizeWatch(() => controller.screenSwipe.Spacing = root.Rect.Width - swipe.Rect.Width));

        controller.pagination = PageDots.Build(root, pages: 3);
        controller.hint = SwipeHint.Build(root);
        // Added last, because the controller's OnCreated already uses screenSwipe.
        return root.Add(controller);
    }

    private static void Welcome(Node content, SwipeOnboarding controller, ProjectConfiguration settings)
    {
        var words = content.WordsAtFoot("Welcome", PageDots.Height);
        var told = words.Told();
        told.Say("Display", "Onboarding.Welcome.Title", Ink);
        told.Say("Body", "Onboarding.Welcome.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Welcome.Button", () => controller.TurnTo(1));
        if (settings.allowSkipOnboarding) words.QuietButton("Onboarding.Skip", controller.FinishedOnboarding, Ink);
    }

    private static void Location(Node content, SwipeOnboarding controller, PicturePlace picture)
    {
        var slot = content.Child("Location");
        slot.Rect.Fill();
        // No room is kept for the dots here, as they are hidden on the last page.
        var words = slot.WordsAtFoot("Page");
        var told = words.Told();
        told.Say("Display", "Onboarding.Location.Title", Ink);
        told.Say("Body", "Onboarding.Location.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Location.Button", controller.FinishedOnboarding, "map");
        words.Parent!.Add(new PoiOnboardingContent(picture));
    }
}
