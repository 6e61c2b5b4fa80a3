using Lumavo.UI.Widgets;

namespace Lumavo.UI.Settings;

public sealed partial class SettingsViewController
{
    private sealed class SettingsReferences
    {
        public required Node languageRoot, accountRoot, loginInfoRoot, developerOptionsRoot;
        public required TextGraphic languageName, loggedInUserText, version;
        public required ToggleSlider humanOcclusionToggle, environmentOcclusionToggle, logToggle;
    }

    private SettingsReferences references = null!;
    private StackedView main = null!;

    public static SettingsViewController Build(Node ui)
    {
        var view = ui.Screen("Settings Canvas", CanvasOrder.Views).Child("Settings");
        view.Rect.Fill();
        var controller = new SettingsViewController { ClosesOnBack = true };
        controller.main = view.Child("Main").Add(new StackedView { isVisible = true });
        controller.references = controller.Fill(controller.main.Node.ListScreen("Settings.Title", controller.Hide));
        return view.Add(controller);
    }

    private SettingsReferences Fill(Node column)
    {
        var first = column.RowCard("General");
        var language = first.ActionRow("globe", "Settings.Language", () => Open(LanguageView));
        var human = first.SwitchRow("person-standing", "Settings.HumanOcclusion");
        var environment = first.SwitchRow("eye", "Settings.EnvironmentOcclusion");
        first.ActionRow("rotate-ccw", "Settings.ShowOnboarding", ShowOnboarding);

        var account = column.Section("Settings.Account");
        var login = account.ListRow("user", "Settings.LoginInfo.OwnTour");

        var about = column.Section("Settings.About");
        about.ActionRow("scale", "Settings.Licences", () => Open(LicencesView));
        var maker = about.ActionRow("tower-control", "Lumavo", static () => Global.loginViewController!.ShowLoginViewFromLumavoButton());
        maker.FindNode("Arrow")!.Destroy();

        var developer = column.Section("Settings.Developer");
        return new()
        {
            languageRoot = language,
            languageName = language.Value(""),
            humanOcclusionToggle = human,
            environmentOcclusionToggle = environment,
            accountRoot = account.Parent!,
            loginInfoRoot = login,
            loggedInUserText = login.Value(""),
            version = maker.Value(""),
            developerOptionsRoot = developer.Parent!,
            logToggle = developer.SwitchRow("scroll-text", "Settings.Log"),
        };
    }

    private void Open(Template detail)
    {
        if (Global.uiManager!.ViewControllersAnimating == 0) main.OpenStackedSubview(detail);
    }

    /// <summary>The next visit begins at the top again.</summary>
    private void CloseDetails()
    {
        foreach (var detail in main.Node.Parent!.Children.ToArray())
            if (detail != main.Node) detail.Destroy();
        main.Node.Rect.Anchored = default;
        main.isVisible = true;
        Global.uiManager!.CurrentStackedView = null;
    }

    private void ShowBuild()
    {
        var build = Global.BuildInfo.Read();
        references.version.Text = App.IsDevelopment ? $"{Settings.appVersion} · {build.buildDate} · {build.buildHash}" : Settings.appVersion;
    }

    private static readonly Template LanguageView = Template.Of("Language", root =>
    {
        var stacked = root.Add(new StackedView());
        var rows = root.ListScreen("Settings.Language", stacked.PopView).RowCard("Languages");
        foreach (var language in Localisation.Languages) LanguageRow(rows, language.Code);
    });

    private static readonly Template LicencesView = Template.Of("Licences", root =>
    {
        var stacked = root.Add(new StackedView());
        var column = root.ListScreen("Settings.Licences", stacked.PopView);
        column.Say("Body", "Settings.Licences.Text", "SecondInkColor");
    });

    private static void LanguageRow(Node rows, string code)
    {
        var row = rows.ListRow("check", NameOf(code));
        row.Add(new Button { Face = row.Get<Image>() }).Click += () => Global.settingsViewController!.SetLanguage(code);
        row.Add(new ChosenLanguage(code, row.FindNode("Image")!.Get<Graphic>()!));
    }

    /// <summary>Marks the language that is spoken now.</summary>
    private sealed class ChosenLanguage(string code, Graphic mark) : Component
    {
        protected override void OnEnabled()
        {
            Localisation.Localised += Show;
            Show();
        }

        protected override void OnDisabled() => Localisation.Localised -= Show;

        private void Show() => mark.Colour = Theme.Colour("WayColor").WithAlpha(Localisation.CurrentCode == code ? 1 : 0);
    }
}
