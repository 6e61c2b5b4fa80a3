/*
 * Walks through the states in Order and explains and requests one permission at a time.
 * _currentOnboardingState is the shared position: SetNextState and JumpToPreviousState move it
 * along the configured list, while FindNextMissing sets it to a permission that is still missing.
 * The screens belong to _onboardingEventsHandler, which SetUpPermissions has to find first and
 * which is told of each outcome. A request runs from RequestPermission through Ask and OnAllow to
 * GoOn. EndPermissions stops whatever is still running.
 */
using Lumavo.UI.Onboarding;

namespace Lumavo.UI;

// The introduction as a walk along the rights that the guide needs, each explained before it is asked for.
public sealed partial class OnboardingController
{
    private const float StartDelay = 2, AnswerDelay = 1, SettingsPatience = 100;

    /// <summary>
    /// FindNextMissing leaves these states out, so a skipped permission isn't offered again until a
    /// new walk clears the list.
    /// </summary>
    private readonly List<OnboardingState> _permissionsSkipped = [];
    private OnboardingState _currentOnboardingState;
    private OnboardingEventsHandler? _onboardingEventsHandler;

    private static List<OnboardingState> Order => Settings.onboardingScreenOrder;

    /// <summary>Shows only what explains rights that are still missing.</summary>
    public void ShowForRemainingPermissions()
    {
        Preferences.Set(OnlyPermissionsKey, 1);
        _permissionsSkipped.Clear();
        Logger.LogToConsole("Getting next disallowed permission");
        FindNextMissing();
        StartSoon();
        Reveal();
    }

    public void RequestPermission()
    {
        Preferences.Set(WelcomeSeenKey, 1);
        // A state without a permission, such as Complete, asks for nothing; the welcome still
        // counts as seen.
        if (PermissionOf(_currentOnboardingState) is { } permission) Ask(permission);
    }

    /// <summary>Pages follow each other by what they ask for, not by the button.</summary>
    public void NextScreen() { }

    public void PreviousScreen() => _onboardingEventsHandler?.OnPreviousScreen();

    public void SkipScreen(bool skipOnboardingState)
    {
        if (skipOnboardingState)
        {
            // The state has to be noted before SetNextState moves on, or the following one would
            // count as skipped.
            _permissionsSkipped.Add(_currentOnboardingState);
            SetNextState();
        }
        _onboardingEventsHandler?.OnScreenSkipped();
    }

    public void SetNextState()
    {
        int place = Order.IndexOf(_currentOnboardingState);
        // The state stays as it is at the end of the list, and also when it isn't listed, where
        // IndexOf gives -1. With FineLocation, Camera, Complete, place 1 leads to Complete and
        // place 2 leads nowhere.
        if (place >= 0 && place < Order.Count - 1) _currentOnboardingState = Order[place + 1];
    }

    public void ForwardToState()
    {
        // A forced walk keeps the state that was set last, even if its permission is granted
        // already; otherwise the next missing one replaces it.
        if (!_forcingOnboarding) FindNextMissing();
        _onboardingEventsHandler?.OnForwardToState(_currentOnboardingState);
    }

    /// <summary>
    /// Goes back by place in the list, not by what was shown, so it can land on a state that the
    /// walk had passed over. From the first state it resets and leaves the walk; a state that isn't
    /// listed does nothing.
    /// </summary>
    public void JumpToPreviousState()
    {
        int place = Order.IndexOf(_currentOnboardingState);
        if (place > 0)
        {
            _currentOnboardingState = Order[place - 1];
            _onboardingEventsHandler?.OnForwardToState(_currentOnboardingState);
        }
        else if (place == 0)
        {
            _onboardingEventsHandler?.OnOnboardingResetted();
            _onboardingEventsHandler?.ExitState();
        }
    }

    /// <summary>Leaves out the page for a right that is there already, or that may not be asked for any more.</summary>
    public void CheckToShowPreparation()
    {
        if (PermissionOf(_currentOnboardingState) is not { } permission) _onboardingEventsHandler?.OnPermissionRestricted();
        else if (IsGranted(permission)) SkipScreen(false);
        else if (!Global.permissionsManager!.CanPermissionBeShown(permission)) _onboardingEventsHandler?.OnPermissionRestricted();
    }

    public void OpenSettingsAndWaitPermission()
    {
        Global.permissionsManager!.OpenSettings();
        // A permission granted in the system settings goes on through OnAllow, just like one
        // granted in the dialog.
        if (PermissionOf(_currentOnboardingState) is { } permission) Global.permissionsManager.WaitForPermission(permission, OnAllow, SettingsPatience);
    }

    private void SetUpPermissions()
    {
        if (Order.Count > 0) _currentOnboardingState = Order[0];
        _onboardingEventsHandler = Node.Find<OnboardingEventsHandler>(includeInactive: true);
        if (_onboardingEventsHandler is null) Log.Error("No onboardingEventsHandler found");
        SetUpVideo();
    }

    private void BeginPermissions(bool force)
    {
        _permissionsSkipped.Clear();
        if (!force)
        {
            FindNextMissing();
            // Only an unforced walk waits for StartDelay; a forced one begins at the first state
            // straight away through OnOnboardingResetted.
            StartSoon();
            return;
        }
        Preferences.Set(OnlyPermissionsKey, 0);
        if (Order.Count > 0) _currentOnboardingState = Order[0];
        _onboardingEventsHandler?.OnOnboardingResetted();
    }

    private void EndPermissions()
    {
        _onboardingEventsHandler?.StopOnboarding();
        Global.permissionsManager!.StopAllRoutines();
        StopAllRoutines();
        _isVideoPlayingRoutine = null;
    }

    private void StartSoon()
    {
        if (_onboardingEventsHandler is not { } hub) return;
        hub.background.Active = true;
        // A second call replaces the pending start, so StartOnboarding isn't run twice.
        startTimer?.Abort();
        startTimer = Timers.After(StartDelay, hub.StartOnboarding);
    }

    private void FindNextMissing()
    {
        // States without a permission become null and are dropped by OfType. With FineLocation,
        // Camera, Microphone, Complete and Camera skipped, the manager is asked about FineLocation
        // and Microphone.
        var wanted = Order.Except(_permissionsSkipped).Select(PermissionOf).OfType<PermissionsManager.Permission>().ToList();
        if (StateOf(Global.permissionsManager!.GetNextUnallowedPermission(wanted)) is { } state) _currentOnboardingState = state;
    }

    private async void Ask(PermissionsManager.Permission permission)
    {
        var answer = await Global.permissionsManager!.RequestPermission(permission);
        // The user may have left the introduction while the system dialog was open; the answer is
        // then dropped.
        if (!this.Exists() || !Node.Active) return;
        if (answer == PermissionAnswer.Allowed) OnAllow();
        else if (answer == PermissionAnswer.Denied) _onboardingEventsHandler?.OnPermissionDenied();
        else if (answer == PermissionAnswer.NeverShowAgain) _onboardingEventsHandler?.OnPermissionNeverShowAgain();
    }

    private void OnAllow() => StartRoutine(GoOn());

    private System.Collections.IEnumerator GoOn()
    {
        yield return Wait.Seconds(AnswerDelay);
        // The state moves on before the handler hears of the acceptance, so whatever it calls back
        // here already concerns the next state.
        SetNextState();
        _onboardingEventsHandler?.OnPermissionAccepted();
    }

    private static bool IsGranted(PermissionsManager.Permission permission) => Global.permissionsManager!.CheckPermission(permission);

    private static PermissionsManager.Permission? PermissionOf(OnboardingState state) => state switch
    {
        OnboardingState.FineLocation => PermissionsManager.Permission.FineLocation,
        OnboardingState.Camera => PermissionsManager.Permission.Camera,
        OnboardingState.Microphone => PermissionsManager.Permission.Microphone,
        OnboardingState.Album => PermissionsManager.Permission.Album,
        _ => null,
    };

    /// <summary>
    /// The manager's Null becomes Complete, which leads FindNextMissing to the end of the walk. A
    /// permission without a page gives null, and the current state then stays.
    /// </summary>
    private static OnboardingState? StateOf(PermissionsManager.Permission permission) => permission switch
    {
        PermissionsManager.Permission.FineLocation => OnboardingState.FineLocation,
        PermissionsManager.Permission.Camera => OnboardingState.Camera,
        PermissionsManager.Permission.Microphone => OnboardingState.Microphone,
        PermissionsManager.Permission.Album => OnboardingState.Album,
        PermissionsManager.Permission.Null => OnboardingState.Complete,
        _ => null,
    };
}
