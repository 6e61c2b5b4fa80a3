/*
 * Brings the rows in line with the present persona, login, edition and device.
 * SetComponentStatesAndListeners is the one entry: it runs at the start and again whenever
 * persona, login, tour, admin state or language changes, so all it calls must bear repetition.
 * Bind sets a switch's visibility, value and handlers together, and Follow ties a switch to a
 * panel.
 */
namespace Lumavo.UI.Settings;

public sealed partial class SettingsViewController
{
    public SettingsConfig settingsConfig = new();

    private SettingsConfigOption _currentlyActiveConfig = new();

    /// <summary>Shows the rows that belong to the visitor now, at the values they have now.</summary>
    public void SetComponentStatesAndListeners()
    {
        // This comes first, because ShowAccount and ShowOcclusion read the field.
        _currentlyActiveConfig = settingsConfig.For(UserManager.CurrentPersona);
        // Forced, because a login or logout changes the key that the settings are stored under.
        var occlusion = GetOcclusionSettings(force: true);
        bool isAdmin = AppStatus.Instance!.IsAdmin;
        // An admin sees the switch even where the persona's set withholds it, but not in an
        // edition without guide sync.
        Bind(references.guideToggleSlider, Settings.useMultipeerGuideSync && (isAdmin || _currentlyActiveConfig.guideModeToggle),
            UserManager.CurrentPersona is Users.Persona.Personas.Guide, LeadGroup);
        Bind(references.paparazzoToggle, UserManager.CurrentPersona.Can(Access.VedirMode),
            UI.GuideMode.PaparazzoUIController.IsPaparazzo(), Global.paparazzoUIController.Choose);
        Bind(references.touchVoiceToggle, Settings.allowAccessibilityMode, Global.accessibilityModeEnabled, TouchVoice.Choose);
        references.languageRoot.Active = isAdmin || _currentlyActiveConfig.languageOptions;
        references.languageName.Text = LanguageNames.Of(Localisation.CurrentCode);
        ShowAccount();
        // The same two places that OpenHelp chooses from, so the row shows only when it leads
        // somewhere. The address is a translated term and can be empty in one language only.
        references.helpRoot.Active = HasSupportDesk || Global.GetTermTranslationOrEmpty(HelpAddress).Length > 0;
        references.developerOptionsRoot.Active = App.IsDevelopment;
        ShowOcclusion(occlusion);
        Follow(references.logToggle, Global.guideLog);
        Follow(references.performanceGraphToggle, Global.performanceGraph);
    }

    /// <summary>Whoever makes tours may also lead a group along them.</summary>
    private static void LeadGroup(bool leads) => UserManager.CurrentPersona = leads ? new Users.Persona.Personas.Guide() : new Creator();

    private void ShowAccount()
    {
        var users = Global.userManager;
        // The current user's address wins, then the last author's login, then an empty text, which
        // hides the login row below.
        string author = Global.databaseManager.LastLogin ?? "", login = users.currentUserPrefs?.userEmail ?? author;
        references.loggedInUserText.Text = login;
        references.loginInfoHeader.SetTerm(users.isLoggedIn && login == author ? "Settings.LoginInfo.OwnTour" : "Settings.LoginInfo.OtherTour");
        // Nobody can leave a login that is everybody's.
        bool isVisitors = UserManager.IsVisitors(login);
        references.loginInfoRoot.Active = !isVisitors && Global.firebaseHandler.isFirebaseLoggedIn && (users.isLoggedIn || !Settings.IsSelfGuided) && login.Length > 0;
        references.logoutRoot.Active = !isVisitors && _currentlyActiveConfig.logoutButton && users.isLoggedIn;
        // Reads back the two states just set, so it must stay last. With both rows hidden, the
        // whole section goes.
        references.accountRoot.Active = references.loginInfoRoot.Active || references.logoutRoot.Active;
    }

    private void ShowOcclusion(OcclusionSettings settings)
    {
        bool mayChange = _currentlyActiveConfig.occlusionOptions;
        // The handler reads the settings at the moment of the tap instead of using the ones passed
        // in. If both were on and the visitor turned off first one, then the other, the passed
        // copy would switch the first on again.
        Bind(references.humanOcclusionToggle, Settings.allowHumanOcclusion && MobileDeviceInfo.IsHumanOcclusionSupported() && mayChange,
            settings.humanSegmentationEnabled,
            isOn => SaveOcclusionSettings(GetOcclusionSettings(force: false) with { humanSegmentationEnabled = isOn }));
        Bind(references.environmentOcclusionToggle, Settings.allowEnvironmentOcclusion && MobileDeviceInfo.IsEnvironmentOcclusionSupported() && mayChange,
            settings.environmentOcclusionEnabled,
            isOn => SaveOcclusionSettings(GetOcclusionSettings(force: false) with { environmentOcclusionEnabled = isOn }));
    }

    /// <summary>The switch follows a panel that can also be closed elsewhere.</summary>
    private void Follow(ToggleSlider toggle, Node? panel)
    {
        // Without a panel the row is hidden, so the handler that relies on the panel isn't reached
        // by a tap.
        Bind(toggle, panel.Exists(), panel is { Active: true }, isOn => panel!.Active = isOn);
        // One checker per panel, and its callback is assigned rather than added, so repeated runs
        // don't pile up.
        if (panel.Exists()) panel.GetOrAdd<EnabledStateChecker>().onDisable = () =>
        {
            if (isVisible) toggle.IsEnabled = false;
        };
    }

    private static void Bind(ToggleSlider toggle, bool isShown, bool isOn, Action<bool> turned)
    {
        toggle.Node.Parent!.Active = isShown;
        toggle.IsEnabled = isOn;
        // New events drop the handlers of the run before. If they were kept, one tap after three
        // runs would call turned three times.
        toggle.onEnable = new();
        toggle.onDisable = new();
        toggle.onEnable += () => turned(true);
        toggle.onDisable += () => turned(false);
    }

    /// <summary>Tells when its node goes.</summary>
    private sealed class EnabledStateChecker : Component
    {
        public Action? onDisable;

        protected override void OnDisabled() => onDisable?.Invoke();
    }
}
