namespace Lumavo.UI;

/// <summary>Leads through the app's introduction at the first start and on request.</summary>
public sealed partial class OnboardingController : Component
{
    public enum OnboardingState
    {
        FineLocation = 0,
        Camera = 1,
        Microphone = 2,
        Album = 3,
        Complete = 4,
    }
}
