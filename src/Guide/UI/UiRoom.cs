/*
 * Sets up the guide's interface under one node and keeps its main parts in Global, where other
 * code reaches them through Global.Instance. Build goes through the parts in order: the UIManager
 * comes first, and later lines are handed what earlier ones stored, such as the login view and the
 * icon repository. The info overlay gets a function instead of a number, so that it can ask at any
 * time how far forward the front page lies.
 */
namespace Lumavo.General;

public sealed partial class Global
{
    public UIManager uiManager { get => Given(field); set; } = null!;
    /// <summary>
    /// Starts as an empty repository, which stays in use if Build finds no resource to put in its
    /// place.
    /// </summary>
    public UI.IconRepository.IconRepository iconRepository = new();
    public PopupWindow genericPopup { get => Given(field); set; } = null!;
    public Notification genericNotification { get => Given(field); set; } = null!;
    public InfoOverlay infoOverlay { get => Given(field); set; } = null!;
    public LoadingScreenViewController loadingScreen { get => Given(field); set; } = null!;
    public CameraOnboardingViewController cameraOnboardingViewController { get => Given(field); set; } = null!;
    public HelpScreenViewController helpScreenViewController { get => Given(field); set; } = null!;
    public SettingsViewController settingsViewController { get => Given(field); set; } = null!;
    public LoginViewController loginViewController { get => Given(field); set; } = null!;
    public IdleScreenBehaviour idleScreen { get => Given(field); set; } = null!;

    /// <summary>The guide speaks what is touched; for whoever doesn't use the phone's reader.</summary>
    public bool accessibilityModeEnabled;

    /// <summary>A finger rests on something that speaks: nothing else below it does.</summary>
    public bool accessibilityModeOnFingerDown;

    /// <summary>Only in editions whose map is a web page.</summary>
    public WebUIMananger? webUIMananger;
}

/// <summary>Views, prompts and toasts, on canvases of their own.</summary>
public static class UiRoom
{
    private const int CameraLayer = 5;

    /// <summary>
    /// Reads global.settings along the way, so these must be filled before the call.
    /// </summary>
    public static void Build(Node ui, Global global)
    {
        Layers.Define(CameraLayer, Canvases.CameraLayer);
        global.uiManager = ui.Add(new UIManager());
        // Has to come before the help screen, the popup and the notification, which take the
        // repository as an argument when they are built.
        global.iconRepository = Resources.Load<UI.IconRepository.IconRepository>("IconRepository") ?? global.iconRepository;
        ui.Child("Orientation").Add(new DetectDeviceOrientationChange());
        ui.Child("Voice").Add(new ReaderVoice());
        ui.Child("Letters").Add(new NativeFontSettingsManager());
        ui.Child("Touch Voice").Add(new TouchVoice());
        ui.Child("Views for the reader").Add(new DisablerEnablerAccessibilityManager());
        global.cameraOnboardingViewController = CameraOnboardingViewController.Build(ui);
        global.settingsViewController = SettingsViewController.Build(ui);
        global.loginViewController = LoginViewController.Build(ui);
        // An empty address leaves the support desk view out altogether.
        if (global.settings.supportDeskURL.Length > 0) ZendeskViewController.Build(ui, global.settings);
        // Takes the login view from Global, so it has to follow the line that stores it.
        ui.Add(new LoginFirst(global.loginViewController));
        global.idleScreen = IdleScreenBehaviour.Build(ui);
        global.helpScreenViewController = HelpScreenViewController.Build(ui, global.iconRepository);
        global.loadingScreen = LoadingScreenViewController.Build(ui);
        global.genericPopup = PopupWindow.Build(ui, global.iconRepository);
        global.genericNotification = Notification.Build(ui, global.iconRepository);
        // UIManager.Front counts open views only, so pages that are not views come in through
        // FrontPage, and the higher order wins. With no view open Front is 0, and an active help
        // screen then gives the order of CanvasOrder.Help.
        global.infoOverlay = InfoOverlay.Build(ui, () => Math.Max(global.uiManager.Front, (int)FrontPage(global)));
        if (global.settings.HasWebMap) global.webUIMananger = WebUIMananger.Build(ui, global.settings);
    }

    /// <summary>What covers the screen without being a view.</summary>
    private static CanvasOrder FrontPage(Global global) =>
        global.helpScreenViewController.currentlyActive ? CanvasOrder.Help : global.scavengerHuntProgressbar.IsPageOpen ? CanvasOrder.Views : CanvasOrder.Camera;
}
