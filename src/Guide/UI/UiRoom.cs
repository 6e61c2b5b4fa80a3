using Lumavo.UI.Settings;
using Lumavo.UI.Widgets;

namespace Lumavo.General;

public sealed partial class Global
{
    public UIManager? uiManager;
    public UI.IconRepository.IconRepository iconRepository = new();
    public PopupWindow? genericPopup;
    public Notification? genericNotification;
    public InfoOverlay? infoOverlay;
    public LoadingScreenViewController? loadingScreen;
    public OnboardingController? onboardingController;
    public CameraOnboardingViewController? cameraOnboardingViewController;
    public HelpScreenViewController? helpScreenViewController;
    public SettingsViewController? settingsViewController;
    public LoginViewController? loginViewController;
    public IdleScreenBehaviour? idleScreen;
}

/// <summary>Views, prompts and toasts, on canvases of their own.</summary>
public static class UiRoom
{
    private const int CameraLayer = 5;

    public static void Build(Node ui, Global global)
    {
        Layers.Define(CameraLayer, Canvases.CameraLayer);
        global.uiManager = ui.Add(new UIManager());
        global.iconRepository = Resources.Load<UI.IconRepository.IconRepository>("IconRepository") ?? global.iconRepository;
        ui.Child("Orientation").Add(new DetectDeviceOrientationChange());
        global.onboardingController = OnboardingController.Build(ui, global.settings!);
        global.cameraOnboardingViewController = CameraOnboardingViewController.Build(ui);
        global.settingsViewController = SettingsViewController.Build(ui);
        global.loginViewController = LoginViewController.Build(ui);
        global.idleScreen = IdleScreenBehaviour.Build(ui);
        global.helpScreenViewController = HelpScreenViewController.Build(ui, global.iconRepository);
        global.loadingScreen = LoadingScreenViewController.Build(ui);
        global.genericPopup = PopupWindow.Build(ui, global.iconRepository);
        global.genericNotification = Notification.Build(ui, global.iconRepository);
        global.infoOverlay = InfoOverlay.Build(ui);
        if (global.fullscreenMediaViewController is { } media) media.OnIdleScreenWanted += show => global.idleScreen.ShowIdleScreen(show, dontFade: true, null);
    }
}
