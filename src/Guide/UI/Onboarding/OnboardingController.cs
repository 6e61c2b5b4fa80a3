/*
 * Decides on creation whether the introduction is needed, shows it, and at its end hides it,
 * remembers that it was seen and asks for permissions. onboardingMode picks the methods for swiped
 * pages or those for the walk along permissions at set-up, beginning and end.
 * LocationOnboardingFinishedMsg is sent after a delay even when nothing was shown, so listeners
 * can go on either way. isVisible ties the steps together: ShowOnboarding sets it, HideOnboarding
 * clears it, and Rest switches the node off only while it is false.
 */
using Lumavo.UI.Onboarding;

namespace Lumavo.UI;

/// <summary>Leads through the app's introduction at the first start and on request.</summary>
public sealed partial class OnboardingController : Component, IUiComponent
{
    public enum OnboardingMode { Swipe = 0, Permission = 1 }

    public enum OnboardingState
    {
        FineLocation = 0,
        Camera = 1,
        Microphone = 2,
        Album = 3,
        Complete = 4,
    }

    internal const string OnlyPermissionsKey = "OnboardingOnlyPermissions", WelcomeSeenKey = "OnboardingWelcomeSeen", MuteKey = "OnboardingMute";
    private const string ProgressKey = "onboarding_progress";
    private const float LeaveSeconds = 0.5f, StateDelay = 0.5f, NoOnboardingDelay = 1, LayoutDelay = 1, FadeSeconds = 0.35f;

    private CanvasGroup screenCanvasGroup = null!;
    private double onboardingStartTime;
    private bool _forcingOnboarding;

    /// <summary>Things announced for later that must not come once the introduction is over.</summary>
    private Timer? stateTimer, startTimer;

    public event Action? OnOnboardingShow, OnOnboardingHide;

    public bool isVisible { get; private set; }

    public OnboardingMode onboardingMode { get; private set; }

    private static Global Global => Global.Instance!;
    private static ProjectConfiguration Settings => Global.settings!;

    protected override void OnCreated()
    {
        screenCanvasGroup = Node.GetOrAdd<CanvasGroup>();
        if (onboardingMode == OnboardingMode.Permission) SetUpPermissions();
        else SetUpPages();
        // The set-up has to be done by now: without the handler that SetUpPermissions finds,
        // StartSoon returns without starting a timer.
        ShowIfNeeded();
    }

    protected override void OnDestroyed()
    {
        // Without this, the orientation change and the message would go on calling a destroyed
        // component.
        DetectDeviceOrientationChange.Forget(RefreshPages);
        Messages.Get<LocationOnboardingFinishedMsg>().RemoveListener(Rest);
    }

    /// <summary>
    /// Reports how far somebody came who quits in the middle: the furthest page number for swiped
    /// pages, the name of the current screen's node for permissions.
    /// </summary>
    protected override void OnQuit()
    {
        if (!isVisible || Global.Instance?.firebaseHandler is not { } analytics) return;
        if (onboardingMode == OnboardingMode.Swipe) analytics.OnboardingProgressOnQuitAnalytics(Preferences.GetInt(ProgressKey));
        else if (_onboardingEventsHandler?.CurrentScreen is { } screen) analytics.OnboardingProgressOnQuitAnalytics(screen.Node.Name);
    }

    /// <summary>Shows the introduction; forced, it begins again for somebody who has seen it.</summary>
    public void ShowOnboarding(bool force)
    {
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.onboarding;
        OnOnboardingShow.Raise();
        Global.infoOverlay.OrNull()?.RemoveAllToastsInstantly();
        // This must be set before TakePanel, whose callback raises the canvas only while the
        // introduction is visible.
        isVisible = true;
        TakePanel();
        _forcingOnboarding = force;
        // Rest has switched the node off after an earlier run, so a forced start has to wake it
        // first.
        if (force) Node.Active = true;
        if (onboardingMode == OnboardingMode.Permission) BeginPermissions(force);
        else BeginPages();
        Reveal();
        if (!force) onboardingStartTime = Clock.Time;
    }

    public void FinishedOnboarding() => Finish(RightsToAskFor());

    /// <summary>For developers: leaves at once and asks for every right.</summary>
    public void SkippedOnboardingDebug() => Finish(
        [PermissionsManager.Permission.FineLocation, PermissionsManager.Permission.Camera, PermissionsManager.Permission.Microphone, PermissionsManager.Permission.Album]);

    private void ShowIfNeeded()
    {
        if (!Settings.showOnboardingAtStart)
        {
            Rest();
            Timers.After(NoOnboardingDelay, Messages.Get<LocationOnboardingFinishedMsg>().Send);
            return;
        }
        if (!IsNeeded())
        {
            Rest();
            Timers.After(LeaveSeconds, Messages.Get<LocationOnboardingFinishedMsg>().Send);
            return;
        }
        if (onboardingMode == OnboardingMode.Permission) ShowForRemainingPermissions();
        else ShowOnboarding(force: false);
        stateTimer = Timers.After(StateDelay, () => AppStatus.Instance!.SetAppUIState(AppStatus.AppUIState.onboarding));
    }

    /// <summary>
    /// The key counts as 1 while it is unset, so a first start needs the introduction; Finish
    /// writes 0. In permission mode a missing camera or location right brings it back, but a
    /// missing microphone or album right alone doesn't. With the key at 0 and only the camera
    /// granted, the result is true in permission mode and false for swiped pages, unless
    /// showOnboardingEveryTime is set.
    /// </summary>
    private bool IsNeeded() =>
        Settings.showOnboardingEveryTime
        || Preferences.GetInt(AppStatus.showStartOnboardingKey, 1) == 1
        || onboardingMode == OnboardingMode.Permission
            && !(IsGranted(PermissionsManager.Permission.Camera) && IsGranted(PermissionsManager.Permission.FineLocation));

    private void Finish(List<PermissionsManager.Permission> rights)
    {
        // A pending timer would otherwise set the app state back to onboarding, or start the walk,
        // after the introduction has closed.
        stateTimer?.Abort();
        startTimer?.Abort();
        HideOnboarding();
        Global.audioManager?.PlayIntroAudio();
        // LeaveSeconds (0.5) is longer than FadeSeconds (0.35), so the fade is over before Rest
        // switches the node off. HideOnboarding has cleared isVisible by then, without which Rest
        // would do nothing.
        Timers.After(LeaveSeconds, () =>
        {
            Messages.Get<LocationOnboardingFinishedMsg>().Send();
            Rest();
            // Comes 1.5 seconds after the end in all, when the node is already off.
            Timers.After(LayoutDelay, static () =>
            {
                DetectDeviceOrientationChange.Instance?.TriggerOrientationChangeEvent();
            });
        });
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        if (onboardingMode == OnboardingMode.Permission) EndPermissions();
        else EndPages();
        Global.permissionsManager!.AskForListOfPermissions(rights).Forget();
        // The cast cuts off the fraction: 42.9 seconds are reported as 42.
        Global.firebaseHandler?.FinishedOnboardingAnalytics((int)(Clock.Time - onboardingStartTime));
    }

    private void HideOnboarding()
    {
        // A fade that is still running would work against the new one.
        Tweens.Kill(screenCanvasGroup.Node);
        screenCanvasGroup.FadeTo(0, FadeSeconds);
        screenCanvasGroup.Interactable = false;
        GivePanelBack();
        isVisible = false;
        OnOnboardingHide.Raise();
    }

    private void Reveal()
    {
        Tweens.Kill(screenCanvasGroup.Node);
        screenCanvasGroup.Alpha = 1;
        screenCanvasGroup.Interactable = true;
    }

    /// <summary>Off until it is asked for again, which may have happened meanwhile.</summary>
    private void Rest()
    {
        if (!this.Exists() || isVisible) return;
        Node.Active = false;
        // HideOnboarding left the group transparent and without input; this readies it for the
        // next showing while the node is off.
        Reveal();
    }

    /// <summary>Pages that are swiped ask at their end for what the edition uses, but for the camera: that one is asked for where it is first needed.</summary>
    private List<PermissionsManager.Permission> RightsToAskFor()
    {
        // The walk has asked for each permission on its own page, so nothing is left to request
        // here.
        if (onboardingMode == OnboardingMode.Permission) return [];
        PermissionsManager.Permission[] usual = [PermissionsManager.Permission.FineLocation, PermissionsManager.Permission.Microphone, PermissionsManager.Permission.Album];
        // StateOf knows all three of these, so Value can't fail. If the configured order holds
        // Album and FineLocation, the result is FineLocation and Album, in the order of the array
        // above.
        return [.. usual.Where(permission => Settings.onboardingScreenOrder.Contains(StateOf(permission)!.Value))];
    }
}
