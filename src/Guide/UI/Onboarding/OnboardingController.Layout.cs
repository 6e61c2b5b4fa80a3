using System.Numerics;
using Lumavo.UI.Helpers;
using Lumavo.UI.Onboarding;

namespace Lumavo.UI;

// One film behind all pages: the words change, the place stays.
public sealed partial class OnboardingController
{
    private const int Margin = 60;
    private const float WidestColumn = 1260, LongestList = 3.5f * Pieces.ButtonHeight;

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
        Backdrop(background);

        var controller = new OnboardingController { onboardingMode = OnboardingMode.Swipe };
        var hub = root.Add(new OnboardingEventsHandler { background = background });
        var swipe = root.Child("Screen Swipe");
        swipe.Add(new SetSafeArea());
        swipe.Add(new TouchSurface());
        var content = swipe.Child("Content");
        content.Rect.Fill();
        Welcome(content, controller, settings);
        Languages(content, controller);
        Location(content, controller);
        controller.screenSwipe = swipe.Add(new Pager { Content = content.Rect });
        controller.screenSwipe.PageChanged += hub.ScreenSwipped;

        controller.pagination = PageDots.Build(root, pages: 3);
        controller.hint = SwipeHint.Build(root);
        return root.Add(controller);
    }

    internal static void Backdrop(Node root)
    {
        root.Add(new Image { Colour = Theme.Colour(ColorName.OnboardingBackgroundColor) });
        Film.Fill(root, "Onboarding.Film");
        Shade(root);
    }

    /// <summary>Dark as high as words stand, fading out above them; on a low screen that is all of it. A little at the top, for what stands there.</summary>
    internal static void Shade(Node root)
    {
        const float words = 1000, fade = 170, top = 300;
        Band(0, words, fade, 0, 0.6f);
        Band(0, 0, words, 0.6f, 0.95f);
        Band(1, -top, top, 0.4f, 0);

        void Band(float side, float bottom, float height, float above, float below)
        {
            var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
            var band = root.Child("Shade");
            band.Rect.Fill().Anchor(new(0, side), new(1, side));
            (band.Rect.Bottom, band.Rect.Top) = (bottom, -bottom - height);
            band.Add(new Image { TakesTouches = false });
            band.Add(new Gradient { From = dark.WithAlpha(above), To = dark.WithAlpha(below) });
        }
    }

    private static void Welcome(Node content, OnboardingController controller, ProjectConfiguration settings)
    {
        var words = Page(content, "Welcome");
        words.Say("Display", "Onboarding.Welcome.Title", Ink);
        words.Say("Body", "Onboarding.Welcome.Text", Ink);
        Gap(words);
        words.PrimaryButton("Onboarding.Welcome.Button", controller.NextPage);
        if (settings.allowSkipOnboarding) words.QuietButton("Onboarding.Skip", controller.FinishedOnboarding, Ink);
    }

    private static void Languages(Node content, OnboardingController controller)
    {
        var words = Page(content, "Language");
        Languages(words, controller.NextPage);
    }

    private static void Languages(Node words, Action next)
    {
        words.Say("Display", "Onboarding.Language.Title", Ink);
        var list = words.Scrolling("Languages", LongestList).RowCard("Rows");
        list.Add(new LanguageSelectorBehaviour(list, languageItem));
        Gap(words);
        words.PrimaryButton("Button.Continue", next);
    }

    private static void Location(Node content, OnboardingController controller)
    {
        var slot = content.Child("Location");
        slot.Rect.Fill();
        var dusk = Dusk(slot);
        var words = Page(slot, "Page");
        words.Say("Display", "Onboarding.Location.Title", Ink);
        words.Say("Body", "Onboarding.Location.Text", Ink);
        Gap(words);
        words.PrimaryButton("Onboarding.Location.Button", controller.FinishedOnboarding, "map");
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
        return dusk.Add(new CanvasGroup { Alpha = 0, BlocksInput = false });
    }

    private const string Ink = nameof(ColorName.OnboardingForegroundColor);

    private static readonly Template languageItem = Template.Of("Language", root =>
    {
        root.Add(new HorizontalLayout { Padding = new Padding(Rows.Inset, 0), Alignment = Alignment.MiddleLeft });
        root.Add(new LayoutElement { MinimumHeight = Pieces.ButtonHeight });
        var face = root.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        var label = root.Say("Body", "");
        label.Node.Name = "Label";
        label.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        root.Picture("check", 60, Theme.Colour("WayColor")).Node.Name = "Checkmark";
        root.Add(new Button { Face = face });
    });

    /// <summary>A column at the foot of the page, on the side where reading begins.</summary>
    internal static Node Page(Node content, string name)
    {
        var page = content.Row(name, 0, new Padding(Margin, Margin, Margin, Margin), Alignment.LowerLeft);
        page.Rect.Fill();
        var words = page.Column("Words", 30);
        words.Add(new LayoutElement { PreferredWidth = WidestColumn, MinimumWidth = 0, FlexibleWidth = 0 });
        words.Add(new KeepsToastsAbove());
        return words;
    }

    private static void Gap(Node words) => words.Sized("Gap", float.NaN, 12);
}
