using Lumavo.UI.Widgets;

namespace Lumavo.General;

public sealed partial class Global
{
    public UIManager? uiManager;
    public PopupWindow? genericPopup;
    public Notification? genericNotification;
    public InfoOverlay? infoOverlay;
    public LoadingScreenViewController? loadingScreen;
    public OnboardingController? onboardingController;
}

/// <summary>Views, prompts and toasts, on canvases of their own.</summary>
public static class UiRoom
{
    public static void Build(Node ui, Global global)
    {
        global.uiManager = ui.Add(new UIManager());
        ui.Child("Orientation").Add(new DetectDeviceOrientationChange());
        global.onboardingController = OnboardingController.Build(ui, global.settings!);
        global.loadingScreen = LoadingScreenViewController.Build(ui);
        global.genericPopup = PopupWindow.Build(ui);
        global.genericNotification = Notification.Build(ui);
        global.infoOverlay = InfoOverlay.Build(ui);
    }
}
