/*
 * Shows its button when the introduction starts, if the conditions in Showbutton hold, and hides
 * it on completion; without a hub above, it stays hidden.
 */
namespace Lumavo.UI;

/// <summary>Lets developers leave an introduction that they know by heart.</summary>
public sealed class OnboardingSkipButton(Node button) : Component
{
    private OnboardingEventsHandler? hub;

    protected override void OnCreated()
    {
        button.Active = false;
        hub = Node.Above<OnboardingEventsHandler>();
        if (hub is null) return;
        hub.OnOnboardingStarted += Showbutton;
        hub.OnOnboardingCompleted += HideButton;
    }

    protected override void OnDestroyed()
    {
        if (hub is null) return;
        hub.OnOnboardingStarted -= Showbutton;
        hub.OnOnboardingCompleted -= HideButton;
    }

    /// <summary>
    /// A missing key reads as 1, so the button stays away until the introduction has been finished
    /// once, which stores 0.
    /// </summary>
    public void Showbutton() => button.Active = App.IsDevelopment && Preferences.GetInt(AppStatus.showStartOnboardingKey, 1) == 0;

    public void HideButton() => button.Active = false;
}
