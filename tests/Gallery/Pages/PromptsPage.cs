/*
 * Offers a button for each kind of prompt the guide can show above its pages, so that they can be
 * tried by hand. Build opens the guide room and passes the Global it gets to the Add methods,
 * whose buttons call that object or its popup and overlay. AddPopups comes first because it makes
 * the caption that reports the last answer; AddBanners writes to the same caption. The last card
 * switches language, keyboard and orientation, so the prompts can be seen under other conditions.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.UI;
using Lumavo.UI.IconRepository;
using Lumavo.UI.Widgets;

namespace Lumavo.Gallery.Pages;

/// <summary>All that asks or tells something above the guide: popups, banners, toasts and helps.</summary>
public static class PromptsPage
{
    /// <summary>
    /// The same body text serves popups, banners and helps, long enough to fill more than one line.
    /// </summary>
    private const string Story = "The keeper’s log ends here. Whoever wrote the last page was in a hurry, or at sea.";

    public static void Build(Node page, Look look)
    {
        var global = GuideRoom.Open();
        var answer = AddPopups(page.Card(look, "Popups"), look, global);
        AddBanners(page.Card(look, "Banners and toasts"), global, answer);
        AddHelps(page.Card(look, "Helps"), global);
        page.Card(look, "Language and device").Choices(
        [
            .. Localisation.Languages.Select(language => (language.Code, (Action)(() => Localisation.CurrentLanguage = language.Code))),
            ("Keyboard on the screen", static () => Device.ShowsKeyboard = !Device.ShowsKeyboard),
            ("Turn the device", () => Screen.Hold(Screen.Width > Screen.Height ? ScreenOrientation.Portrait : ScreenOrientation.LandscapeLeft)),
        ]);
    }

    /// <summary>
    /// Builds the popups and returns the caption their answers go to. What a PromptButton asks for
    /// follows from its arguments: a plain action only confirms, one taking a string comes with a
    /// text and a limit, one taking a DateOnly asks for a day, and one taking an index comes with a
    /// list to choose from. The DateOnly is written out in the lambda to pick that constructor. The
    /// location popup is searched for among inactive nodes too, so it is built once and then used
    /// again.
    /// </summary>
    private static TextGraphic AddPopups(Node card, Look look, Global global)
    {
        var answer = card.Say("Nothing answered yet", Look.Caption, look.Third);
        void Say(string text) => answer.Text = text;
        card.Choices(
            ("Yes or no", () => global.CreatePopup("Popup.DatabaseUpdateAvailable.Title", "Popup.DatabaseUpdateAvailable.Message",
                [new("Button.Yes", () => Say("yes")), new("Button.No", () => Say("no"))], Icon.Question)),
            ("A text", () => global.CreatePopup("What did you see?", "", new PromptButton("Button.OK", text => Say(text), "A ship", 300))),
            ("A day", () => global.CreatePopup("When was it?", "", new PromptButton("Button.OK", (DateOnly day) => Say($"{day:yyyy-MM-dd}")))),
            ("A choice", () => global.CreatePopup("Who was it?", "",
                new PromptButton("Button.OK", index => Say($"number {index}"), ["The keeper", "The captain", "Nobody"]))),
            ("A picture", () => global.genericPopup.Show("The harbour", Story, null, Icon.None, closeOnLostFocus: true, new Sprite(Kit.Landscape(480, 300)))),
            ("Five answers", () => global.CreatePopup("Where to?", Story,
                [.. new[] { "Harbour", "Lighthouse", "Market", "Old town", "Home" }.Select(place => new PromptButton(place, () => Say(place)))],
                Icon.WalkingFeet)),
            ("Three in a row", () =>
            {
                // Asks for all three in one click without waiting for an answer, to show what
                // becomes of popups that arrive while another is open. The number goes into the
                // title at once, so no closure holds the loop variable.
                for (int number = 1; number <= 3; number++) global.CreatePopup($"Question {number}", Story, new PromptButton("Button.Okay"));
            }),
            ("Close from code", () => global.genericPopup.ResetPrompt()),
            ("Ask for the location", () => (Scenes.Find<GeofencesPopupController>(includeInactive: true)
                    ?? GeofencesPopupController.Build(global.uiManager.Node.Screen("Geofences Canvas", CanvasOrder.Popups)))
                .CreatePermissionPopup("May the guide call you when you pass a place?", "Button.Yes", () => Say("allowed"), () => Say("skipped"))));
        return answer;
    }

    private static void AddBanners(Node card, Global global, TextGraphic answer)
    {
        var night = Theme.Colour(ColorName.InfoOverlayHighlightColorBackground);
        // The banners differ in how they end: by a tap that calls back, by themselves after 3
        // seconds, or by an answer. "No" has no action, so it leaves the caption as it was. The
        // toasts are given terms to look up, with a timeout of 4 and 6.
        card.Choices(
            ("To tap away", () => global.CreateNotification("You are close", Story, night, () => answer.Text = "tapped away", Icon.ArStation)),
            ("Gone in 3 s", () => global.CreateNotification("Careful, the quay ends here", "",
                Theme.Colour(ColorName.NotificationWarningColor), icon: Icon.Warning, hideAfterSeconds: 3)),
            ("With answers", () => global.CreateNotification("A tour is near", "Join it?",
                [new("Button.Yes", () => answer.Text = "joined"), new("Button.No")], night, Icon.Headphones)),
            ("A toast", () => global.infoOverlay.ShowTerm("Toast.NeedInternetConnection", Icon.NoInternet, timeout: 4)),
            ("Another toast", () => global.infoOverlay.ShowTerm("Toast.TooFarFromStation", Icon.WalkingFeet, timeout: 6)));
    }

    private static void AddHelps(Node card, Global global)
    {
        // The opener carries a title, message and points of its own, which "On a sheet" shows. The
        // other two buttons use the same opener but pass their own contents.
        var opener = card.Child("Help").Add(
            new HelpScreenOpener { title = "CameraDenied.Title", message = "CameraDenied.Text", bulletPoints = ["Scan.Hint", "Scan.Hint.Slow"] });
        // The opener's node has nothing to show on the card, so the layout leaves it out and no
        // gap appears.
        opener.Node.Add(new LayoutElement { Ignored = true });
        // Made once while the card is built and shared by the three pages, however often they are
        // opened.
        var picture = Kit.Landscape(900, 600);
        card.Choices(
            ("On a sheet", opener.Show),
            ("With points", () => opener.CreateHelpScreen("How to look", Story, ["Hold the phone upright", "Look at the ground", "Walk a step or two"])),
            ("On pages", () => opener.CreateHelpScreen([.. new[] { "Find a place", "Look at the ground", "Listen" }
                .Select(title => new HelpScreenPage(title, Story, picture, "Take your time"))])));
    }
}
