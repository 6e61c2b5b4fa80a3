/*
 * Opens each view of the guide by name and measures the buttons a finger can reach. A test takes
 * up a device, sets its orientation, enters the guide and runs the view's action, in that order;
 * then it changes language or letter size while the view stays open. InFront picks the canvas to
 * be judged, SeenButtons its reachable buttons and PlaceOf their rectangles in pixels. Check
 * applies the rules for size, edges and overlap, while the other tests compare places before and
 * after a change.
 */
using System.Numerics;

namespace Lumavo.Tests.UI;

/// <summary>Every view on both devices, upright and lying, in all languages: nothing to press may leave the screen, be too small or lie on another.</summary>
public sealed class FittingTests : GuideTest
{
    /// <summary>
    /// The smallest height is in canvas units and is multiplied by the canvas scale before use; the
    /// tolerance is in pixels.
    /// </summary>
    private const float SmallestButton = 126, Tolerance = 2;

    private static Global Global => Global.Instance;

    /// <summary>
    /// The actions reach into the running guide, so they may run only after Enter. A new entry here
    /// adds four cases to each theory that uses Cases.
    /// </summary>
    private static readonly Dictionary<string, Action> Views = new()
    {
        ["map"] = static () => { },
        ["introduction"] = () => Global.onboardingController.ShowOnboarding(force: true),
        ["languages"] = () => TurnTo(1),
        ["location"] = () => TurnTo(2),
        ["settings"] = () => Global.settingsViewController.Show(),
        ["help"] = () => OpenHelp(),
        ["answers"] = () => OpenHelp("Support.FindAnswer"),
        ["answer"] = () => OpenHelp("Support.FindAnswer", "The board isn't found"),
        ["who asks"] = () => OpenHelp("Support.FindAnswer", "Support.Ask"),
        ["asking"] = () =>
        {
            // With an identity already set, asking leads to the question itself and not to the
            // view that first wants to know who asks.
            ZendeskNotificationController.zendeskNode!.Get<SupportClient>()!.Identity = new("ada@lumavo.example", "");
            OpenHelp("Support.YourQuestions", "Support.Ask");
        },
        ["login"] = () => Global.loginViewController.ShowLoginViewWithBackButton(),
        ["camera"] = () => Global.cameraOnboardingViewController.Show(),
        ["refused camera"] = () => Global.cameraOnboardingViewController.Node.Find<HelpScreenOpener>(includeInactive: true)!.Show(),
        ["scanning explained"] = () => Scenes.Find<CalibrationTutorial>(includeInactive: true)!.FadeIn(),
        ["camera off"] = () => Global.cameraPermissionDeniedViewController.Show(),
        ["popup"] = () => Global.CreatePopup("Popup.DatabaseUpdateAvailable.Title", "Popup.DatabaseUpdateAvailable.Message",
            [new("Button.Yes"), new("Button.No")], Icon.Question),
        ["many answers"] = () => Global.CreatePopup("Popup.Error.Title", "Popup.DatabaseUpdateAvailable.Message",
            [.. Enumerable.Repeat("Button.Yes", 5).Select(static name => new PromptButton(name))]),
        ["typing"] = () =>
        {
            // The keyboard is enabled before the popup comes up, and a moment is run before
            // editing begins, so that the field is there to be found.
            Device.ShowsKeyboard = true;
            Global.CreatePopup("Popup.Error.Title", "", new PromptButton("Button.OK", (string _) => { }, "", 0));
            Host.Run(0.1);
            Global.genericPopup.Node.Find<TextField>()!.BeginEdit();
        },
        ["date"] = () => Global.CreatePopup("Popup.Error.Title", "", new PromptButton("Button.OK", (DateOnly _) => { })),
    };

    public static TheoryData<string, string, bool> Cases
    {
        // Combines each view with both devices and both orientations, giving four cases a view.
        get
        {
            var cases = new TheoryData<string, string, bool>();
            foreach (string view in Views.Keys)
                foreach (string device in (string[])["phone", "tablet"])
                    foreach (bool isLying in (bool[])[false, true]) cases.Add(view, device, isLying);
            return cases;
        }
    }

    [Theory, MemberData(nameof(Cases))]
    public void Everything_to_press_has_its_place(string view, string device, bool isLying)
    {
        TakeUp(device == "phone" ? DeviceProfile.Phone : DeviceProfile.Tablet);
        Screen.Hold(isLying ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait);
        Enter("self-guided");
        Views[view]();
        foreach (string language in (string[])["en", "de", "ar"])
        {
            // The language changes under an open view, so the view has to lay itself out anew
            // without being opened again.
            Localisation.CurrentLanguage = language;
            // Large letters come first, so that the return to 1 also shows whether the view
            // shrinks back. With three languages this makes six checks a case.
            foreach (float letters in (float[])[1.8f, 1])
            {
                Device.FontScale = letters;
                Host.Run(1);
                Check($"{view} in {language}, letters {letters}");
            }
        }
    }

    /// <summary>Words are longer or shorter elsewhere; what has a size of its own stands as far from the other edge.</summary>
    [Theory, MemberData(nameof(Cases))]
    public void Arabic_mirrors_what_stands_at_an_edge(string view, string device, bool isLying)
    {
        TakeUp(device == "phone" ? DeviceProfile.Phone : DeviceProfile.Tablet);
        Screen.Hold(isLying ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait);
        Enter("self-guided");
        Views[view]();
        Host.Run(1);
        // Must be read before the language changes, since these rectangles are the measure for the
        // Arabic ones.
        var english = PlacesInFront();
        Localisation.CurrentLanguage = "ar";
        Host.Run(1);
        var arabic = PlacesInFront();
        // Corners and cut-outs take more from one side than from the other.
        float uneven = MathF.Abs(Screen.SafeArea.X + Screen.SafeArea.Right - Screen.Width);
        // Only buttons found in both languages with the same width are compared. On a screen 1000
        // wide, one from 20 to 120 must in Arabic stand from 880 to 980, so that its right edge
        // and the other's left edge add up to 1000.
        foreach (var (name, place) in english)
            if (arabic.TryGetValue(name, out var other) && MathF.Abs(place.Width - other.Width) < Tolerance)
                Assert.True(MathF.Abs(place.Right + other.X - Screen.Width) < Tolerance + uneven, $"{name} stands at {place} and in Arabic at {other}");
    }

    /// <summary>Where no voice welcomes the visitor, no sheet tells the words how wide they are.</summary>
    [Fact]
    public void Words_without_a_voice_keep_their_width_on_a_turned_tablet()
    {
        TakeUp(DeviceProfile.Tablet);
        Enter("self-guided");
        Localisation.CurrentLanguage = "ar";
        TurnTo(2);
        Host.Run(1);
        // The lookup throws if the button can't be reached or shares its name with another, so the
        // test can't pass by missing it.
        float lying = PlacesInFront()["Onboarding.Location.Button"].Width;
        Screen.Hold(ScreenOrientation.Portrait);
        Host.Run(1);
        Assert.Equal(lying, PlacesInFront()["Onboarding.Location.Button"].Width, Tolerance);
    }

    /// <summary>All have one line, but for an upright phone.</summary>
    [Theory, InlineData("small phone", "en", 1), InlineData("small phone", "ar", 2.5f), InlineData("tablet", "de", 2.5f)]
    public void The_editors_pages_lie_neither_on_the_language_nor_on_what_adds(string device, string language, float letters)
    {
        TakeUp(device == "tablet" ? DeviceProfile.Tablet : DeviceProfile.SmallPhone);
        Screen.Hold(device == "tablet" ? ScreenOrientation.Portrait : ScreenOrientation.LandscapeLeft);
        Enter("self-guided");
        // The persona is set before the editor is shown, so that it opens for a creator.
        UserManager.CurrentPersona = new Creator();
        Global.timebaseManager.Show(true);
        Device.FontScale = letters;
        Localisation.CurrentLanguage = language;
        Host.Run(1);
        var editor = Global.timebaseManager.Node;
        var pages = PlaceOf(editor.FindNode("Page Switch")!);
        // Searches below "Head" only, so a node of the same name elsewhere in the editor isn't
        // taken by mistake.
        foreach (string other in (string[])["Choice", "Button.AddContent"])
            Assert.False(Inside(pages).Overlaps(PlaceOf(editor.FindNode("Head")!.FindNode(other)!)), $"They lie on {other}");
    }

    /// <summary>
    /// Touches the given labels one after another, each on the page that the one before has opened;
    /// without any, only the menu opens.
    /// </summary>
    private static void OpenHelp(params string[] way)
    {
        Messages.Get<OpenZendeskMenu>().Send();
        foreach (string step in way) Touch(step);
    }

    private static void TurnTo(int page)
    {
        Global.onboardingController.ShowOnboarding(force: true);
        // The introduction needs this time to come up before it can be turned to a page.
        Host.Run(0.8);
        ((SwipeOnboarding)Global.onboardingController).TurnTo(page);
    }

    private static void Check(string where)
    {
        var canvas = InFront();
        var places = SeenButtons(canvas)
            .Select(button => (Name: button.Node.Name, Place: PlaceOf(button.Node), Scrolls: button.Node.Above<ScrollView>() is not null)).ToList();
        // Without this, a view that offers no reachable button would pass every rule below.
        Assert.NotEmpty(places);
        foreach (var (name, place, scrolls) in places)
        {
            // With a canvas scale of 0.5 a button must be at least 126 * 0.5 - 2 = 61 pixels high.
            // This holds for scrolling buttons too.
            Assert.True(place.Height >= SmallestButton * canvas.ScaleFactor - Tolerance, $"{where}: {name} is only {place.Height} high");
            // What scrolls may be cut off at an edge, since it can be moved into view; it still
            // takes part in the overlap check.
            if (scrolls) continue;
            Assert.True(place.X >= -Tolerance && place.Y >= -Tolerance && place.Right <= Screen.Width + Tolerance && place.Top <= Screen.Height + Tolerance,
                $"{where}: {name} leaves the screen: {place}");
        }
        // The inner loop stops before i, so each pair is compared once and no button with itself.
        for (int i = 0; i < places.Count; i++)
            for (int j = 0; j < i; j++)
                Assert.False(Inside(places[i].Place).Overlaps(places[j].Place), $"{where}: {places[i].Name} lies on {places[j].Name}");
    }

    /// <summary>
    /// Takes the highest canvas that has a reachable button, leaving out toasts and all that lies
    /// above popups. If there is none the result is null, despite the return type.
    /// </summary>
    private static Canvas InFront() =>
        Canvas.All
            .Where(canvas => canvas.SortOrder is <= (int)CanvasOrder.Popups and not (int)CanvasOrder.Toasts && SeenButtons(canvas).Any())
            .MaxBy(canvas => canvas.SortOrder)!;

    /// <summary>
    /// Names that occur more than once are dropped: they couldn't be matched between two languages,
    /// and the dictionary would refuse them.
    /// </summary>
    private static Dictionary<string, Rectangle> PlacesInFront() =>
        SeenButtons(InFront()).GroupBy(button => button.Node.Name).Where(group => group.Count() == 1)
            .ToDictionary(group => group.Key, group => PlaceOf(group.Single().Node));

    /// <summary>Those that a finger reaches, not the ones on pages beside the screen.</summary>
    private static IEnumerable<Button> SeenButtons(Canvas canvas) =>
        canvas.Node.FindAll<Button>().Where(button => button.IsInteractable && Reaches(button, Pointer.ScreenPoint(button.Node)));

    /// <summary>
    /// The point must be on the screen, and the topmost thing hit there must belong to the button.
    /// A button covered by something else at that point therefore doesn't count as seen.
    /// </summary>
    private static bool Reaches(Button button, Vector2 place) =>
        place.X >= 0 && place.Y >= 0 && place.X <= Screen.Width && place.Y <= Screen.Height && Pointer.HitTest(place) is { } hit && hit.IsInside(button.Node);

    /// <summary>
    /// Corners 0 and 2 lie diagonally opposite, so their difference gives width and height.
    /// </summary>
    private static Rectangle PlaceOf(Node node)
    {
        var corners = node.Rect.WorldCorners;
        return new(corners[0].X, corners[0].Y, corners[2].X - corners[0].X, corners[2].Y - corners[0].Y);
    }

    /// <summary>
    /// Shrinks the place on all four sides, so that neighbours that touch or overlap by a rounding
    /// error aren't reported. A width of 100 becomes 96.
    /// </summary>
    private static Rectangle Inside(Rectangle place) =>
        new(place.X + Tolerance, place.Y + Tolerance, place.Width - 2 * Tolerance, place.Height - 2 * Tolerance);
}
