namespace Lumavo.UI.Settings;

/// <summary>The visitor's settings; which rows there are depends on who they are and on the edition.</summary>
public sealed partial class SettingsViewController : AbstractViewController
{
    private const int TabletMargin = 300;

    private readonly HiddenTaps signTaps = new();

    private static Global Global => Global.Instance;
    private static ProjectConfiguration Settings => Global.settings;
    private static bool HasSupportDesk => Settings.supportDeskURL.Length > 0;

    protected override void Setup()
    {
        base.Setup();
        UserManager.OnPersonaChanged += OnPersonaChanged;
        Messages.Get<ShowSettingsMsg>().AddListener(Show);
        OnViewDidBecomeVisible += static () => Global.firebaseHandler.OpenedSettingsAnalytics();
        OnViewDidBecomeInvisible += CloseDetails;
    }

    protected override void OnStarted()
    {
        Global.userManager.OnUserLogin += SetComponentStatesAndListeners;
        Global.userManager.OnUserLogout += OnLogout;
        Global.databaseManager.OnDatabaseChanged += SetComponentStatesAndListeners;
        AppStatus.Instance!.OnAdminStateChanged += SetComponentStatesAndListeners;
        Localisation.Localised += SetComponentStatesAndListeners;
        SetComponentStatesAndListeners();
        if (MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Tablet) KeepToTheMiddle();
        ShowBuild();
    }

    protected override void OnDestroyed()
    {
        UserManager.OnPersonaChanged -= OnPersonaChanged;
        Messages.Get<ShowSettingsMsg>().RemoveListener(Show);
        Localisation.Localised -= SetComponentStatesAndListeners;
    }

    /// <summary>For the maker's sign on the login: the third of three quick taps opens the settings above it.</summary>
    public void ShowSettingsViewFromLumavoButton()
    {
        if (!signTaps.Count()) return;
        Node.Above<Canvas>()!.SortOrder = (int)CanvasOrder.Login + 1;
        Show();
    }

    public void SetLanguage(string language)
    {
        Localisation.CurrentLanguage = language;
        Global.firebaseHandler.ChangeLanguageAnalytics();
    }

    /// <summary>Opens the address that a term has in the visitor's language, outside the guide.</summary>
    public void GoToURLFromTerm(string term) => Links.Open(Global.GetTermTranslationOrEmpty(term));

    /// <summary>The support desk, or the edition's own page where it has none.</summary>
    public void OpenHelp()
    {
        if (HasSupportDesk) Messages.Get<OpenZendeskMenu>().Send();
        else GoToURLFromTerm(HelpAddress);
    }

    public void ShowOnboarding()
    {
        Global.audioManager.StopAllAudio();
        Global.onboardingController.ShowAgain();
        Hide();
    }

    /// <summary>Forgets who holds the device and offers them the way in again; a visitor remains.</summary>
    public void OnLogoutButton()
    {
        var login = Global.loginViewController;
        Global.userManager.OnUserLogout += BecomeTraveller;
        login.Logout();
        login.OnViewDidBecomeVisible += GiveWay;
        login.Show(true, showBackButton: Settings is { IsSelfGuided: true, requireLogin: false });

        static void BecomeTraveller()
        {
            Global.userManager.OnUserLogout -= BecomeTraveller;
            if (UserManager.CurrentPersona is not Guest) UserManager.CurrentPersona = new Traveller();
        }

        void GiveWay()
        {
            login.OnViewDidBecomeVisible -= GiveWay;
            Hide();
        }
    }

    private void OnPersonaChanged(Persona persona) => SetComponentStatesAndListeners();

    private void OnLogout()
    {
        if (isVisible) Hide();
        SetComponentStatesAndListeners();
    }
}
