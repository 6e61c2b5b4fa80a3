namespace Lumavo.General;

public sealed partial class Global
{
    public OnboardingController onboardingController { get => Given(field); set; } = null!;
}

/// <summary>The introduction at the first start: as pages that are swiped, or as a walk along the rights that the guide needs.</summary>
public static class OnboardingRoom
{
    public static void Build(Node ui, Global global)
    {
        var canvas = ui.Screen("Onboarding Canvas", CanvasOrder.Onboarding);
        global.onboardingController = global.settings.permissionBasedOnboarding ? PermissionOnboarding.Build(canvas) : SwipeOnboarding.Build(canvas, global.settings);
    }
}
