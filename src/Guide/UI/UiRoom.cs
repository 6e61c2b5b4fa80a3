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
    public CameraOnboardingViewController? cameraOnboardingViewController;
}

/// <summary>Views, prompts and toasts, on canvases of their own.</summary>
public static class UiRoom
{
    public static void Build(Node root, Global global)
    {
        global.uiManager = root.Add(new UIManager());
        global.loadingScreen = LoadingScreenViewController.Build(root);
        global.cameraOnboardingViewController = CameraOnboardingViewController.Build(root);
        global.genericPopup = PopupWindow.Build(root);
        global.genericNotification = Notification.Build(root);
        global.infoOverlay = InfoOverlay.Build(root);
    }
}
