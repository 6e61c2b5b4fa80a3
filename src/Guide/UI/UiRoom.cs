namespace Lumavo.General;

public sealed partial class Global
{
    public UI.Widgets.PopupWindow? genericPopup;
    public UI.Widgets.Notification? genericNotification;
    public UI.OnboardingController? onboardingController;
}

/// <summary>Views, prompts and toasts, on canvases of their own.</summary>
public static class UiRoom
{
    public static void Build(Node root, Global global)
    {
    }
}
