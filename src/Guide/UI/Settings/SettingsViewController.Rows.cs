namespace Lumavo.UI.Settings;

public sealed partial class SettingsViewController
{
    public SettingsConfig settingsConfig = new();

    private SettingsConfigOption _currentlyActiveConfig = new();

    /// <summary>Shows the rows that belong to the visitor now, at the values they have now.</summary>
    public void SetComponentStatesAndListeners()
    {
        _currentlyActiveConfig = settingsConfig.For(UserManager.CurrentPersona);
        ShowLanguage();
        ShowAccount();
        ShowOcclusion(GetOcclusionSettings(force: true));
        bool isDeveloper = App.IsDevelopment || AppStatus.Instance!.IsAdmin;
        references.developerOptionsRoot.Active = isDeveloper;
        if (isDeveloper) Follow(references.logToggle, Global.guideLog);
    }

    private void ShowLanguage()
    {
        references.languageRoot.Active = _currentlyActiveConfig.languageOptions;
        references.languageName.Text = NameOf(Localisation.CurrentCode);
    }

    private void ShowAccount()
    {
        var users = Global.userManager!;
        bool isSelfGuided = Settings.appFlow is AppFlow.SelfGuided or AppFlow.SelfGuidedWithoutMap;
        references.loginInfoRoot.Active = Global.firebaseHandler?.loggedinUser is { login.Length: > 0 } && (users.isLoggedIn || !isSelfGuided);
        references.loggedInUserText.Text = users.currentUserPrefs?.userEmail ?? "";
        references.accountRoot.Active = references.loginInfoRoot.Active;
    }

    private void ShowOcclusion(OcclusionSettings settings)
    {
        bool mayChange = _currentlyActiveConfig.occlusionOptions;
        Bind(references.humanOcclusionToggle, Settings.allowHumanOcclusion && MobileDeviceInfo.IsHumanOcclusionSupported() && mayChange, settings.humanSegmentationEnabled,
            isOn => SaveOcclusionSettings(GetOcclusionSettings(force: false) with { humanSegmentationEnabled = isOn }));
        Bind(references.environmentOcclusionToggle, Settings.allowEnvironmentOcclusion && MobileDeviceInfo.IsEnvironmentOcclusionSupported() && mayChange, settings.environmentOcclusionEnabled,
            isOn => SaveOcclusionSettings(GetOcclusionSettings(force: false) with { environmentOcclusionEnabled = isOn }));
    }

    /// <summary>The switch follows a panel that can also be closed elsewhere.</summary>
    private void Follow(ToggleSlider toggle, Node? panel)
    {
        Bind(toggle, panel.Exists(), panel is { Active: true }, isOn => panel!.Active = isOn);
        if (panel.Exists()) panel.GetOrAdd<EnabledStateChecker>().onDisable = () =>
        {
            if (isVisible) toggle.IsEnabled = false;
        };
    }

    private static void Bind(ToggleSlider toggle, bool isShown, bool isOn, Action<bool> turned)
    {
        toggle.Node.Parent!.Active = isShown;
        toggle.IsEnabled = isOn;
        toggle.onEnable = new();
        toggle.onDisable = new();
        toggle.onEnable += () => turned(true);
        toggle.onDisable += () => turned(false);
    }

    private static string NameOf(string languageCode) => Localisation.Translate("LocalizedLanguage", languageCode);

    /// <summary>Tells when its node goes.</summary>
    private sealed class EnabledStateChecker : Component
    {
        public Action? onDisable;

        protected override void OnDisabled() => onDisable?.Invoke();
    }
}
