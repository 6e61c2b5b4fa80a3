/*
 * Builds the introduction's node tree in code and connects its buttons. Build makes the backdrop
 * and the hub first, then the preloaders, the pages and the notices, and at last the controller
 * that receives the hub. The page methods share the frame from Screen, a "Top" row and a column of
 * words, and fill it with their own texts and buttons. The welcome page also registers its media
 * with the preloaders, so these must exist before it.
 */
using System.Numerics;

namespace Lumavo.UI;

public sealed partial class PermissionOnboarding
{
    /// <summary>The address of a film with sound; its text may be another in each language.</summary>
    private const string VideoTerm = "Onboarding.Video";

    private const int Margin = 60;

    internal static PermissionOnboarding Build(Node canvas)
    {
        var root = canvas.Child("Permission Onboarding");
        root.Rect.Fill();

        var stage = root.Child("State Machine");
        stage.Rect.Fill();
        var background = stage.Child("Background");
        background.Rect.Fill();
        // Stays hidden until the controller's StartSoon switches it on.
        background.Active = false;
        background.FilmBackdrop("Onboarding.Film");

        // Hub and pages need each other: the pages take the hub when they are made, and the hub
        // gets them afterwards through Pages.
        var hub = new OnboardingEventsHandler { background = background };
        var films = stage.Add(new OnboardingVideoPreloader());
        var stills = stage.Add(new OnboardingPreviewImagePreloader());
        stage.Add(hub);
        // The welcome page is an argument and therefore built before the other pages. It looks up
        // "Film" below the background, so FilmBackdrop must have run by now.
        hub.Pages = BuildScreens(stage, hub, WelcomeScreen(stage, background, films, stills));
        Notices(stage, hub);
        return root.Add(new PermissionOnboarding(hub));
    }

    /// <summary>
    /// The keys of Preparations are the states for which the controller's PermissionOf names a
    /// right. A further right needs an entry here, one in PermissionOf, one in StateOf and a place
    /// in the order of the settings.
    /// </summary>
    private static OnboardingPages BuildScreens(Node stage, OnboardingEventsHandler hub, OnboardingScreen welcome) =>
        stage.Add(new OnboardingPages(hub)
        {
            Welcome = welcome,
            Language = LanguageScreen(stage),
            Evaluation = Screen(stage, "Evaluation", OnboardingScreen.SpecialScreenType.PermissionEvaluation).Screen,
            Preparations = new Dictionary<OnboardingState, OnboardingScreen>
            {
                [OnboardingState.FineLocation] = Preparation(stage, "FineLocation", "map-pin"),
                [OnboardingState.Camera] = Preparation(stage, "Camera", "camera"),
                [OnboardingState.Microphone] = Preparation(stage, "Microphone", "mic"),
                [OnboardingState.Album] = Preparation(stage, "Album", "images"),
            },
            Prompt = Screen(stage, "Prompt", OnboardingScreen.SpecialScreenType.PermissionPrompt).Screen,
            Refused = RefusedScreen(stage),
            Volume = VolumeScreen(stage),
            Complete = CompleteScreen(stage),
            Back = Screen(stage, "Back", OnboardingScreen.SpecialScreenType.GoBack).Screen,
        });

    /// <summary>Its film with sound covers the silent one, below the same shade.</summary>
    private static OnboardingScreen WelcomeScreen(Node stage, Node background, OnboardingVideoPreloader films, OnboardingPreviewImagePreloader stills)
    {
        var (screen, words) = Screen(stage, "Welcome", OnboardingScreen.SpecialScreenType.None);
        var silent = background.FindNode("Film")!;
        var film = silent.Parent!.Child("Welcome Film");
        // Siblings are drawn in order, so one place further lies over the silent film and still
        // under what followed it.
        film.SiblingIndex = silent.SiblingIndex + 1;
        film.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent });
        film.Add(new RawImageAspectFitter { stretchToEnvelopeParent = true });
        var told = words.Told();
        told.Say("Display", "Onboarding.Welcome.Title", Ink);
        told.Say("Body", "Onboarding.Welcome.Text", Ink);
        words.Gap();
        var start = words.PrimaryButton("Button.Continue", screen.NextButton);

        var tools = screen.Node.FindNode("Top")!;
        tools.Get<HorizontalLayout>()!.Alignment = Alignment.UpperRight;
        var timeLeft = tools.Chip("");
        // The chip's label sits inside the chip, so its parent is what must be hidden; the media
        // gets that same node as countdownPlace.
        timeLeft.Node.Parent!.Active = false;
        var clip = Resources.Load<VideoClip>(Localisation.Translate("Onboarding.Film"));
        // The translation is only tested for content. What is handed on is the term itself, so the
        // address is not tied to the language in which the tree is built. Without a translated
        // address the page becomes an Image page and its tools stay hidden.
        string address = Localisation.Translate(VideoTerm).Length > 0 ? VideoTerm : "";
        tools.Active = address.Length > 0;
        var media = new OnboardingScreenMedia
        {
            background = film.Add(new RawImage { Enabled = false, TakesTouches = false }),
            mainButton = start,
            tools = tools,
            countdownText = timeLeft,
            countdownPlace = timeLeft.Node.Parent,
            screenType = tools.Active ? OnboardingScreenMedia.ScreenType.Video : OnboardingScreenMedia.ScreenType.Image,
            replayButton = tools.RoundButton("rotate-ccw").Node,
            muteButtonNode = SoundIcon(tools),
            backgroundVideoClip = clip,
            videoUrlOrTerm = address,
            screenshotURL = Localisation.Translate("Onboarding.Video.Still"),
            buttonFadeInDelay = 1,
        };
        media.replayButton.Active = false;
        media.replayButton.Get<Button>()!.Click += media.ReplayVideo;
        // muteButtonNode is the icon within the button, so the button is looked for upwards, while
        // replayButton is the button's own node.
        media.muteButtonNode.Above<Button>()!.Click += media.ToggleVideoAudio;
        screen.Node.Add(media);
        // Only what has an address goes to the preloaders; a language without a film or a still
        // adds nothing to fetch.
        if (media.videoUrlOrTerm.Length > 0) films.videoScreensToPreload.Add(media);
        if (media.screenshotURL.Length > 0) stills.imagesToDownload.Add(media);
        return screen;
    }

    private static OnboardingScreen LanguageScreen(Node stage)
    {
        var (screen, words) = Screen(stage, "Language", OnboardingScreen.SpecialScreenType.None);
        LanguagePage.Fill(words, screen.NextButton);
        return screen;
    }

    /// <summary>
    /// The state's name serves twice: as the page's node name and within the text keys. "Camera"
    /// leads to "Onboarding.Camera.Title" and "Onboarding.Camera.Text", so both must exist for a
    /// new state.
    /// </summary>
    private static OnboardingScreen Preparation(Node stage, string state, string icon)
    {
        var (screen, words) = Screen(stage, state, OnboardingScreen.SpecialScreenType.BeforePreparation);
        var sign = words.Row("Sign");
        sign.Picture(icon, 120, Theme.Colour(Ink));
        // On a low screen the icon gives its height to the words.
        screen.Node.Add(new LowScreen(isLow => sign.Active = !isLow));
        var told = words.Told();
        told.Say("Display", $"Onboarding.{state}.Title", Ink);
        told.Say("Body", $"Onboarding.{state}.Text", Ink);
        words.Gap();
        words.PrimaryButton("Button.Continue", screen.NextButton);
        words.QuietButton("Onboarding.NotNow", () => screen.Skip(true), Ink);
        screen.Node.FindNode("Top")!.RoundButton("arrow-left", screen.BackButton);
        return screen;
    }

    /// <summary>No headline for somebody who has just said no: a calm text, and a way on that is as large.</summary>
    private static OnboardingScreen RefusedScreen(Node stage)
    {
        var (screen, words) = Screen(stage, "Refused", OnboardingScreen.SpecialScreenType.None);
        // Flexible heights share the spare height in proportion. With 10 here against at most 0.36
        // for the text and 0.3 for the buttons, nearly all of it goes to this empty child and the
        // words stay at the foot.
        words.Child("Picture's Share").Add(new LayoutElement { FlexibleHeight = 10 });
        var panel = words.Column("Text Panel");
        // OnboardingText hides this label and puts its words in front of the text below, so it
        // serves only as the source of the title.
        var title = panel.Say("Display", "Onboarding.Refused.Title", Ink);
        var text = panel.Say("Body", "Onboarding.Refused.Text", Ink);
        var buttons = words.Column("Buttons", 30);
        panel.Get<VerticalLayout>()!.Alignment = buttons.Get<VerticalLayout>()!.Alignment = Alignment.LowerLeft;
        buttons.Gap();
        buttons.PrimaryButton("Button.OpenSettings", screen.OpenSettings);
        var leave = buttons.QuietButton("Onboarding.GoOnWithout", () => screen.Skip(true), Ink);
        // The sizer reads the text on its own node, so it must sit on the label and not on the
        // button. It copies the size that OnboardingText gives the description, which keeps the
        // way on as large as the text.
        leave.Node.Find<RichLabel>()!.Node.Add(new TextSameSizer(text));
        // The two layout elements are added to panel and buttons here because OnboardingText moves
        // their flexible heights as the text grows or shrinks.
        words.Add(new OnboardingText(title, text, panel.Add(new LayoutElement()), buttons.Add(new LayoutElement())));
        return screen;
    }

    private static OnboardingScreen VolumeScreen(Node stage)
    {
        var (screen, words) = Screen(stage, "Volume", OnboardingScreen.SpecialScreenType.VolumeSlider);
        words.Say("Display", "Onboarding.Volume.Title", Ink);
        words.Say("Body", "Onboarding.Volume.Text", Ink);
        screen.unmutePrompt = words.Say("Label", "Onboarding.Volume.Muted", Ink).Node;
        // Hidden at first; the page holds it as unmutePrompt to bring it up.
        screen.unmutePrompt.Active = false;
        screen.volumeSlider = words.SlideBar();
        screen.volumeSlider.Node.Called("Onboarding.Volume.Title");
        words.Gap();
        words.QuietButton("Onboarding.GoOnWithout", screen.NextButton, Ink);
        return screen;
    }

    private static OnboardingScreen CompleteScreen(Node stage)
    {
        var (screen, words) = Screen(stage, "Complete", OnboardingScreen.SpecialScreenType.Complete);
        var told = words.Told();
        told.Say("Display", "Onboarding.Complete.Title", Ink);
        told.Say("Body", "Onboarding.Complete.Text", Ink);
        words.Gap();
        words.PrimaryButton("Onboarding.Location.Button", screen.OnboardingCompleted, "map");
        return screen;
    }

    /// <summary>A page that is inactive until its turn, with a place for a button at the top and a column of words at the foot.</summary>
    private static (OnboardingScreen Screen, Node Words) Screen(Node stage, string name, OnboardingScreen.SpecialScreenType type)
    {
        // The controller's Progress returns the node name of the current page, so a new name here
        // changes that value too.
        var page = stage.Child(name);
        page.Rect.Fill();
        page.Active = false;
        var safe = page.Safe();
        var top = safe.Row("Top", 24, new Padding(Margin), Alignment.UpperLeft);
        // The row covers the whole safe area, and its alignment keeps the buttons at the upper
        // edge. Page methods find it by the name "Top", and the welcome page turns its alignment
        // to the right.
        top.Rect.Fill();
        var words = safe.WordsAtFoot();
        return (page.Add(new OnboardingScreen { specialScreenType = type }), words);
    }

    /// <summary>A loudspeaker on a round button, with its crossed-out twin on it.</summary>
    private static Node SoundIcon(Node under)
    {
        // Returns the icon and not the button, with the crossed-out picture as a child that fills
        // it. Whoever needs the button climbs up with Above.
        var icon = under.RoundButton("volume-2").Node.FindNode("Icon")!;
        icon.Picture("volume-x", 66, Theme.Colour(ColorName.ToolButtonForegroundColor)).Node.Rect.Fill();
        return icon;
    }

    private static void Notices(Node stage, OnboardingEventsHandler hub)
    {
        var spinner = stage.Picture("loader-circle", 120, Theme.Colour(Ink));
        spinner.Node.Rect.Pin(0.5f, 0.6f, 120, 120);
        spinner.Node.Add(new PermissionOnboardingSpinner(hub, spinner));

        var place = stage.Safe();
        var skip = place.Child("Skip");
        skip.Rect.InReadingOrder().Pin(1, 1, 300, 126, -Margin, -Margin);
        var leave = skip.QuietButton("Skip", hub.OnboardingSkippedDebug, Ink).Node;
        leave.Rect.Fill();
        // Sits on the parent of the button it is given, so it stays active while the button is
        // hidden.
        skip.Add(new OnboardingSkipButton(leave));

        var panel = place.Card("Panel", 24);
        panel.Rect.Pin(0.5f, 1, 900, 100, 0, -Margin);
        panel.Add(new SizeFitter { Vertical = Fit.Preferred });
        panel.Say("Body", "Onboarding.Video.NoInternet");
        var button = panel.SecondaryButton("Button.TryAgain");
        var retry = new OnboardingRetryStreaming(panel, button.Node);
        // Handlers run in the order they are added: the new attempt is asked for first, then the
        // button goes.
        button.Click += hub.RetryStreamingButtonClicked;
        button.Click += retry.HideButton;
        // Added beside the panel, not on it, so that hiding the panel does not switch this
        // component off.
        place.Add(retry);
    }
}
