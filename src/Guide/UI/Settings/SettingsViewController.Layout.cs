/*
 * Builds the node tree of the settings and the pages that open above it. Build makes the
 * controller, its stack and the root list; Fill adds the rows and hands back those nodes that must
 * change later. The other methods of the controller then only switch these nodes on and off or
 * write into them, without searching the tree. Detail pages are templates that Open puts on the
 * main stack and CloseDetails drops once the settings are out of sight.
 */
namespace Lumavo.UI.Settings;

public sealed partial class SettingsViewController
{
    /// <summary>
    /// What Fill must hand over for later updates. Since the members are required, a row that is
    /// declared here but forgotten in Fill doesn't compile.
    /// </summary>
    private sealed class SettingsReferences
    {
        public required Node languageRoot, accountRoot, loginInfoRoot, logoutRoot, helpRoot, buildInfoRoot, developerOptionsRoot;
        public required TextGraphic languageName, loginInfoHeader, loggedInUserText, version, buildDateText, buildHashText;
        public required ToggleSlider guideToggleSlider, paparazzoToggle, touchVoiceToggle;
        public required ToggleSlider humanOcclusionToggle, environmentOcclusionToggle, logToggle, performanceGraphToggle;
    }

    /// <summary>Where this term has an address, the settings lead there.</summary>
    private const string HelpAddress = "Settings.Help.Address";

    /// <summary>
    /// Both stay null until Build has assigned them, so a controller that is made any other way
    /// fails at its first update.
    /// </summary>
    private SettingsReferences references = null!;
    private StackedView main = null!;

    /// <summary>
    /// The order matters: Fill's rows call back into the controller, so it has to exist first, and
    /// their list hangs below main. The controller joins the tree last, so that whatever starts
    /// with it finds references filled.
    /// </summary>
    public static SettingsViewController Build(Node ui)
    {
        var view = ui.Screen("Settings Canvas", CanvasOrder.Views).Child("Settings");
        view.Rect.Fill();
        var controller = new SettingsViewController { ClosesOnBack = true };
        controller.main = view.Child("Main").Add(new StackedView { isVisible = true });
        controller.references = controller.Fill(controller.main.Node.ListScreen("Settings.Title", controller.Hide));
        return view.Add(controller);
    }

    /// <summary>
    /// Rows appear in the order of the calls. Those that depend on persona, edition or device are
    /// built here all the same; SetComponentStatesAndListeners hides them afterwards.
    /// </summary>
    private SettingsReferences Fill(Node column)
    {
        TourShareURL.Build(column);
        var first = column.RowCard("General");
        var language = first.ActionRow("globe", "Settings.Language", () => Open(LanguageView));
        var human = first.SwitchRow("person-standing", "Settings.HumanOcclusion");
        var environment = first.SwitchRow("eye", "Settings.EnvironmentOcclusion");
        var guide = first.SwitchRow("users", "Settings.GuideMode");
        var pictures = first.SwitchRow("camera", "Settings.Paparazzo");
        var voice = first.SwitchRow("ear", "Settings.TouchVoice");
        first.ActionRow("rotate-ccw", "Settings.ShowOnboarding", ShowOnboarding);
        first.ActionRow("hard-drive-download", "Settings.Storage", () => Open(StoragePage.View));

        var account = column.Section("Settings.Account");
        // The row gets no term of its own, because Lines replaces its single label with a column
        // for the header and the login.
        var login = account.ListRow("user", "");
        var loginTexts = Lines(login);
        var logout = account.ActionRow("log-out", "Settings.Logout", OnLogoutButton);

        var about = column.Section("Settings.About");
        var help = about.ActionRow("life-buoy", "Settings.Help", OpenHelp);
        help.UnreadAnswers();
        about.ActionRow("scale", "Settings.Licences", () => Open(LicencesPage.View));
        var maker = about.ActionRow("tower-control", "Lumavo", static () => Global.loginViewController.ShowLoginViewFromLumavoButton());
        // ActionRow gives each row an arrow; this one shows the version at its end instead. If the
        // node were renamed, Build would fail here.
        maker.FindNode("Arrow")!.Destroy();
        var build = about.ListRow("hammer", "");
        var buildTexts = Lines(build);

        var developer = column.Section("Settings.Developer");
        // The initialiser builds too: Say, Write, Value and SwitchRow add nodes as they run. Its
        // order is therefore the order on screen, with the header above the login, the date above
        // the hash and the log above the graph.
        return new()
        {
            languageRoot = language,
            languageName = language.Value(""),
            guideToggleSlider = guide,
            paparazzoToggle = pictures,
            touchVoiceToggle = voice,
            humanOcclusionToggle = human,
            environmentOcclusionToggle = environment,
            accountRoot = account.Parent!,
            loginInfoRoot = login,
            loginInfoHeader = loginTexts.Say("Label", "Settings.LoginInfo.OwnTour", "ThirdInkColor"),
            loggedInUserText = loginTexts.Write("Body"),
            logoutRoot = logout,
            helpRoot = help,
            version = maker.Value(""),
            buildInfoRoot = build,
            buildDateText = buildTexts.Say("Label", "", "SecondInkColor"),
            buildHashText = buildTexts.Say("Label", "", "SecondInkColor"),
            developerOptionsRoot = developer.Parent!,
            logToggle = developer.SwitchRow("scroll-text", "Settings.Log"),
            performanceGraphToggle = developer.SwitchRow("gauge", "Settings.PerformanceGraph"),
        };
    }

    /// <summary>Room for several lines in the place of the row's one.</summary>
    private static Node Lines(Node row)
    {
        // The label's node stays and keeps its place in the row; only its text goes, and a
        // vertical layout takes over for the lines that the caller adds.
        var lines = row.FindNode("Label")!;
        lines.Get<TextGraphic>()!.Destroy();
        lines.Add(new VerticalLayout { Spacing = 6, ExpandsWidth = true });
        return lines;
    }

    private void Open(Template detail)
    {
        // A tap during any view controller's animation is dropped, not kept for later, so a hasty
        // second tap can't stack another page in the middle of a transition.
        if (Global.uiManager.ViewControllersAnimating == 0) main.OpenStackedSubview(detail);
    }

    /// <summary>The next visit begins at the top again, in the settings' usual place.</summary>
    private void CloseDetails()
    {
        // ShowSettingsViewFromLumavoButton lifts the canvas to one above the login. Without this
        // reset the settings would stay above it on later visits.
        Node.Above<Canvas>()!.SortOrder = (int)CanvasOrder.Views;
        main.DropDetails();
    }

    /// <summary>A tablet's rows are no wider than a hand reaches.</summary>
    private void KeepToTheMiddle()
    {
        // Only left and right change, by 300 each, so the list loses 600 of its width and keeps
        // its padding above and below. OnStarted calls this for tablets alone.
        var content = main.Node.Find<ScrollView>()!.Content!.Node.Get<HorizontalLayout>()!;
        content.Padding = content.Padding with { Left = TabletMargin, Right = TabletMargin };
    }

    /// <summary>
    /// Runs once, from OnStarted, as nothing here changes while the program runs. The version is
    /// for everybody; outside development the build row is hidden and the build information isn't
    /// even read.
    /// </summary>
    private void ShowBuild()
    {
        references.version.Text = Settings.appVersion;
        references.buildInfoRoot.Active = App.IsDevelopment;
        if (!App.IsDevelopment) return;
        var build = Global.BuildInfo.Read();
        references.buildDateText.Text = "Build date: " + build.buildDate;
        references.buildHashText.Text = "Build version: " + build.buildHash;
    }

    /// <summary>
    /// One row for each language that Localisation lists, so a new language needs no change here.
    /// The template is static and therefore reaches the controller through Global.
    /// </summary>
    private static readonly Template LanguageView = Template.Of("Language", root =>
    {
        var stacked = root.Add(new StackedView());
        var rows = root.ListScreen("Settings.Language", stacked.PopView).RowCard("Languages");
        foreach (var language in Localisation.Languages) LanguageRow(rows, language.Code);
    });

    private static void LanguageRow(Node rows, string code)
    {
        var row = rows.ListRow("check", LanguageNames.Of(code));
        row.Add(new Button { Face = row.Get<Image>() }).Click += () => Global.settingsViewController.SetLanguage(code);
        // The check icon is handed over as the mark, so each row looks after its own state and no
        // one has to go through the list after a choice.
        row.Add(new ChosenLanguage(code, row.FindNode("Image")!.Get<Graphic>()!));
    }

    /// <summary>Marks the language that is spoken now.</summary>
    private sealed class ChosenLanguage(string code, Graphic mark) : Component
    {
        /// <summary>
        /// The language may have changed while the row was disabled and not listening, so it is
        /// compared again at once. Leaving the static event in OnDisabled keeps it from holding on
        /// to rows that are gone.
        /// </summary>
        protected override void OnEnabled()
        {
            Localisation.Localised += Show;
            Show();
        }

        protected override void OnDisabled() => Localisation.Localised -= Show;

        private void Show()
        {
            bool isChosen = Localisation.CurrentCode == code;
            // Only the alpha changes, 1 for the current language and 0 for the others. The icon
            // stays active and keeps its space, so the names remain aligned.
            mark.Colour = Theme.Colour("WayColor").WithAlpha(isChosen ? 1 : 0);
            Node.GetOrAdd<ReaderElement>().IsChosen = isChosen;
        }
    }
}
