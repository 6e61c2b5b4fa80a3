/*
 * Leads through the states in the order of the settings, with _currentOnboardingState as the place
 * reached. Begin or ShowForRemainingPermissions picks the first state, and the hub is told of each
 * step and shows the pages. RequestPermission asks for the state's right; a yes goes through
 * OnAllow and GoOn to the next state, a no only to the hub. A right given in the device's settings
 * arrives at OnAllow too, so leaving a page must stop both waits, or a late yes would move the
 * walk on.
 */
namespace Lumavo.UI;

/// <summary>The introduction as a walk along the rights that the guide needs, each explained before it is asked for.</summary>
public sealed partial class PermissionOnboarding(OnboardingEventsHandler hub) : OnboardingController
{
    internal const string OnlyPermissionsKey = "OnboardingOnlyPermissions", WelcomeSeenKey = "OnboardingWelcomeSeen", MuteKey = "OnboardingMute";
    private const float StartDelay = 2, AnswerDelay = 1, SettingsPatience = 100;

    private readonly List<OnboardingState> _permissionsSkipped = [];
    private OnboardingState _currentOnboardingState;
    /// <summary>
    /// While true, ForwardToState keeps to the order instead of jumping to the next missing right.
    /// </summary>
    private bool _forcingOnboarding;

    /// <summary>Must not come once the introduction is over.</summary>
    private Timer? startTimer;

    /// <summary>Waits for a right that is given in the device's settings, and then for a moment; ends with the page that asked for it.</summary>
    private Routine? settingsWait, answerWait;

    protected override string? Progress => hub.CurrentScreen?.Node.Name;

    /// <summary>
    /// Only camera and location count; microphone or album may be missing without making this true.
    /// </summary>
    protected override bool IsMissingSomething => !(IsGranted(PermissionsManager.Permission.Camera) && IsGranted(PermissionsManager.Permission.FineLocation));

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
        // States without a right, such as Complete, ask for nothing.
        if (PermissionOf(_currentOnboardingState) is { } permission) Ask(permission);
    }

    /// <summary>Pages follow each other by what they ask for, not by the button.</summary>
    public void NextScreen() { }

    public void PreviousScreen()
    {
        StopWaiting();
        hub.OnPreviousScreen();
    }

    public void SkipScreen(bool skipOnboardingState)
    {
        StopWaiting();
        if (skipOnboardingState)
        {
            // FindNextMissing leaves out what is noted here, so a refused page does not return
            // until the next start clears the list.
            _permissionsSkipped.Add(_currentOnboardingState);
            SetNextState();
        }
        hub.OnScreenSkipped();
    }

    public void SetNextState()
    {
        int place = Order.IndexOf(_currentOnboardingState);
        // The last state, or one that is not in the order, stays where it is.
        if (place >= 0 && place < Order.Count - 1) _currentOnboardingState = Order[place + 1];
    }

    public void ForwardToState()
    {
        if (!_forcingOnboarding) FindNextMissing();
        hub.OnForwardToState(_currentOnboardingState);
    }

    public void JumpToPreviousState()
    {
        int place = Order.IndexOf(_currentOnboardingState);
        if (place > 0)
        {
            _currentOnboardingState = Order[place - 1];
            hub.OnForwardToState(_currentOnboardingState);
        }
        else if (place == 0)
        {
            // Nothing lies before the first state, so the hub is reset. A state outside the order
            // has place -1 and does nothing.
            hub.OnOnboardingResetted();
            hub.ExitState();
        }
    }

    /// <summary>Leaves out the page for a right that is there already, or that may not be asked for any more.</summary>
    public void CheckToShowPreparation()
    {
        // If none of the cases holds, the right is missing and may be asked for, and the page
        // simply stays.
        if (PermissionOf(_currentOnboardingState) is not { } permission) hub.OnPermissionRestricted();
        else if (IsGranted(permission)) SkipScreen(false);
        else if (!Global.permissionsManager.CanPermissionBeShown(permission)) hub.OnPermissionRestricted();
    }

    public void OpenSettingsAndWaitPermission()
    {
        Global.permissionsManager.OpenSettings();
        // Ends the wait of an earlier press, so that two waits cannot both report the same right.
        StopWaiting();
        if (PermissionOf(_currentOnboardingState) is { } permission) settingsWait = Global.permissionsManager.WaitForPermission(permission, OnAllow, SettingsPatience);
    }

    protected override void OnCreated()
    {
        if (Order.Count > 0) _currentOnboardingState = Order[0];
        // The player exists before the base class does its part of the creation.
        SetUpVideo();
        base.OnCreated();
    }

    protected override void ShowAtStart() => ShowForRemainingPermissions();

    public override void ShowAgain()
    {
        Node.Active = true;
        ShowForRemainingPermissions();
    }

    protected override void Begin(bool force)
    {
        _forcingOnboarding = force;
        StopWaiting();
        _permissionsSkipped.Clear();
        // Without force the walk begins at the first missing right after a short delay; with force
        // it begins at the first state, whatever is granted already.
        if (!force)
        {
            FindNextMissing();
            StartSoon();
            return;
        }
        Preferences.Set(OnlyPermissionsKey, 0);
        if (Order.Count > 0) _currentOnboardingState = Order[0];
        hub.OnOnboardingResetted();
    }

    protected override void End()
    {
        startTimer?.Abort();
        hub.StopOnboarding();
        // The wait for the settings was started by the permissions manager, so it is ended there;
        // the manager's other routines end with it.
        Global.permissionsManager.StopAllRoutines();
        StopAllRoutines();
        // StopAllRoutines does not clear the field, and with an old value in it VideoStarted would
        // not start a new watcher.
        _isVideoPlayingRoutine = null;
    }

    private void StartSoon()
    {
        hub.background.Active = true;
        // A second call starts the delay afresh instead of starting the hub twice.
        startTimer?.Abort();
        startTimer = Timers.After(StartDelay, hub.StartOnboarding);
    }

    private void FindNextMissing()
    {
        // Except keeps the order, and OfType drops states without a right. FineLocation, Camera,
        // Microphone with Camera skipped leaves FineLocation and Microphone. The answer Null
        // becomes Complete in StateOf; a right without a state leaves the place unchanged.
        var wanted = Order.Except(_permissionsSkipped).Select(PermissionOf).OfType<PermissionsManager.Permission>().ToList();
        if (StateOf(Global.permissionsManager.GetNextUnallowedPermission(wanted)) is { } state) _currentOnboardingState = state;
    }

    private async void Ask(PermissionsManager.Permission permission)
    {
        var answer = await Global.permissionsManager.RequestPermission(permission);
        // The answer may come when the introduction is destroyed or hidden, and then must not move
        // it.
        if (!this.Exists() || !Node.Active) return;
        if (answer == PermissionAnswer.Allowed) OnAllow();
        else if (answer == PermissionAnswer.Denied) hub.OnPermissionDenied();
        else if (answer == PermissionAnswer.NeverShowAgain) hub.OnPermissionNeverShowAgain();
    }

    private void OnAllow()
    {
        // Two answers in quick succession would otherwise go two states on.
        answerWait?.Stop();
        answerWait = StartRoutine(GoOn());
    }

    private void StopWaiting()
    {
        settingsWait?.Stop();
        answerWait?.Stop();
    }

    private System.Collections.IEnumerator GoOn()
    {
        yield return Wait.Seconds(AnswerDelay);
        // The state moves first, so that the hub already finds the new one when it reacts.
        SetNextState();
        hub.OnPermissionAccepted();
    }

    private static bool IsGranted(PermissionsManager.Permission permission) => Global.permissionsManager.CheckPermission(permission);

    private static PermissionsManager.Permission? PermissionOf(OnboardingState state) => state switch
    {
        OnboardingState.FineLocation => PermissionsManager.Permission.FineLocation,
        OnboardingState.Camera => PermissionsManager.Permission.Camera,
        OnboardingState.Microphone => PermissionsManager.Permission.Microphone,
        OnboardingState.Album => PermissionsManager.Permission.Album,
        _ => null,
    };

    /// <summary>
    /// Counterpart of PermissionOf; the two must name the same pairs, or a missing right would not
    /// lead to its page.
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
