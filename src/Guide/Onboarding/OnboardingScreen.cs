/*
 * Runs one page of the introduction as its node is switched on and off. Activation shows the page,
 * enables its picture or film and then acts by specialScreenType: asks for a right, evaluates,
 * waits for the volume, finishes or goes back. The page doesn't choose its successor; it signals
 * the OnboardingEventsHandler above it, and OnboardingPages switches the nodes.
 */
using System.Collections;

namespace Lumavo.UI.Onboarding;

/// <summary>One page of the introduction. It is seen while its node is active, and does what its kind asks for each time it comes.</summary>
public sealed class OnboardingScreen : AbstractViewController, IUiComponent
{
    public enum SpecialScreenType { None = 0, PermissionPrompt = 1, PermissionEvaluation = 2, VolumeSlider = 3, BeforePreparation = 4, Complete = 5, GoBack = 6 }

    private const float EnoughVolume = 0.5f, VolumeInterval = 0.1f;

    private OnboardingEventsHandler? onboardingEventsHandler;
    /// <summary>
    /// While true, the volume routine leaves the slider alone, so it doesn't pull the handle from
    /// under a finger.
    /// </summary>
    private bool interactingWithSlider;

    public OnboardingScreenMedia? screenMedia;
    public SpecialScreenType specialScreenType;

    /// <summary>On the volume page: follows and sets the device's volume.</summary>
    public Slider? volumeSlider;

    /// <summary>On the volume page: shown while the device is muted.</summary>
    public Node? unmutePrompt;

    protected override void Setup()
    {
        base.Setup();
        onboardingEventsHandler = Node.Above<OnboardingEventsHandler>();
        if (onboardingEventsHandler is null) Log.Error("A OnboardingEventsHandler should be attached to the StateMachine");
        if (volumeSlider is null) return;
        volumeSlider.Changed += _ => SliderInteractionStarted();
        volumeSlider.Released += _ => SliderInteractionStopped();
    }

    protected override void OnEnabled()
    {
        Show(true, null);
        screenMedia ??= Node.Get<OnboardingScreenMedia>();
        if (screenMedia is not null) screenMedia.Enabled = true;
        if (onboardingEventsHandler is not { } hub) return;
        hub.CurrentScreen = this;
        switch (specialScreenType)
        {
            case SpecialScreenType.PermissionPrompt:
                hub.RequestPermission();
                break;
            case SpecialScreenType.PermissionEvaluation:
                hub.EvaluatePermissions();
                // The page only asks a question, so it switches itself off at once.
                // OnboardingPages still counts it as shown until another page opens.
                Node.Active = false;
                break;
            case SpecialScreenType.VolumeSlider:
                StartRoutine(WaitForVolume());
                break;
            case SpecialScreenType.BeforePreparation:
                hub.BeforePreparation();
                break;
            // With the key at 1 the page finishes without a press; otherwise it stays until
            // OnboardingCompleted is called.
            case SpecialScreenType.Complete when Preferences.GetInt(PermissionOnboarding.OnlyPermissionsKey) == 1:
                OnboardingCompleted();
                break;
            case SpecialScreenType.GoBack:
                hub.GoToPreviousState();
                Node.Active = false;
                break;
        }
    }

    protected override void OnDisabled()
    {
        Show(false, null);
        if (screenMedia is not null) screenMedia.Enabled = false;
        // The volume routine may have left the prompt on when the page closes.
        if (unmutePrompt is not null) unmutePrompt.Active = false;
    }

    public void NextButton()
    {
        // Looked up again in case this is called before Setup has found the hub; the other buttons
        // do nothing without it.
        onboardingEventsHandler ??= Node.Above<OnboardingEventsHandler>();
        onboardingEventsHandler?.NextButtonClicked();
    }

    public void BackButton() => onboardingEventsHandler?.BackButtonClicked();

    public void Skip(bool skipOnboardingState) => onboardingEventsHandler?.SkipButtonClicked(skipOnboardingState);

    public void OpenSettings() => onboardingEventsHandler?.OpenSettingsClicked();

    public void OnboardingCompleted() => onboardingEventsHandler?.OnboardingCompleted();

    public void SliderInteractionStarted() => interactingWithSlider = true;

    public void SliderInteractionStopped()
    {
        AndroidNativeVolume.SetSystemVolume(volumeSlider!.Value);
        // The flag falls one interval late, which gives the device time to take the new volume
        // before the routine reads it back into the slider.
        Timers.After(VolumeInterval, () => interactingWithSlider = false);
    }

    public void OnMuteSwitchChanged(bool value)
    {
        if (unmutePrompt is not null) unmutePrompt.Active = value;
    }

    /// <summary>Goes on by itself once the visitor can hear the guide.</summary>
    private IEnumerator WaitForVolume()
    {
        // Lets a frame pass, so that a device that is loud enough already doesn't move on in the
        // middle of the page's activation.
        yield return null;
        // Only the volume holds the page: 0.4 keeps waiting and 0.5 goes on, even if the device is
        // muted.
        while (AndroidNativeVolume.GetSystemVolume() < EnoughVolume)
        {
            if (!interactingWithSlider) volumeSlider?.SetQuietly(AndroidNativeVolume.GetSystemVolume());
            OnMuteSwitchChanged(Device.IsMuted);
            yield return Wait.Seconds(VolumeInterval);
        }
        NextButton();
    }
}
