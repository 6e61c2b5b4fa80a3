/*
 * Keeps a panel on screen that asks the visitor to move the camera until tracking is stable or a
 * plane is found. ScheduleCheckForActivation waits a moment and calls ShowARCoachingOverlay,
 * through which showing and hiding both pass: it clears timers and listeners, then either ends
 * coaching or starts it anew. While coaching runs, one listener waits for the goal and a timer
 * counts the seconds of fruitless looking. Other code follows through coachingIsActive and the two
 * events.
 */
namespace Lumavo.AR;

/// <summary>What coaching waits for.</summary>
public enum CoachingGoal { Tracking = 0, HorizontalPlane = 1, VerticalPlane = 2, AnyPlane = 3 }

/// <summary>Asks the visitor to look at the floor until the camera has found it.</summary>
public sealed partial class ARCoachingOverlay : Component
{
    private const double DelayOfShow = 2, DelayOfHide = 2.5;
    private const int Patience = 10;
    private const float ToastSeconds = 10;

    private Timer? activationCheck, delayedHide, arCoachingOverlayTimeOut;
    private int secondsOfLooking;
    private string? scanErrorToast;

    /// <summary>Coaching is on screen and waits for its goal.</summary>
    public bool coachingIsActive;

    public event Action? OnShowOverlay, OnHideOverlay;

    public CoachingGoal Goal { get; set; } = CoachingGoal.HorizontalPlane;

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    /// <summary>Who reads the help or watches the place's film doesn't look for the floor yet.</summary>
    private static bool IsBusy => CalibrationTutorial.IsCalibrationTutorialActive || Global.fullscreenMediaViewController.isVisible;

    /// <summary>
    /// This asks about the state so far, while Suits judges single planes as they are reported.
    /// </summary>
    private bool IsGoalMet => Goal == CoachingGoal.Tracking ? Calibration!.isARTrackingStable : Calibration!.isARPlaneDetected;

    protected override void OnStarted()
    {
        Calibration.OnARChanged += StopWaiting;
    }

    /// <summary>Comes up after a moment, unless the goal is met by then.</summary>
    public void ScheduleCheckForActivation()
    {
        Logger.LogToUI(Logger.LogType.ARTracking, "schedule showing generic AR coaching");
        // A new request starts the two seconds again and cancels a hiding that is still due, which
        // would otherwise end the coaching just asked for.
        delayedHide?.Abort();
        activationCheck?.Abort();
        activationCheck = Timers.After(DelayOfShow, () => ShowARCoachingOverlay(showOverlay: true, triggerEvents: true));
    }

    public void ShowARCoachingOverlay(bool showOverlay, bool triggerEvents)
    {
        if (showOverlay && !Calibration.IsAREnabled) return;
        // The old state is kept because the new one is set before any event is raised, and the
        // ending below has to tell them apart.
        bool wasActive = coachingIsActive;
        coachingIsActive = showOverlay && !IsGoalMet;
        // Clearing everything first makes repeated calls harmless: no listener is attached twice,
        // and no older timer acts on the new state.
        activationCheck?.Abort();
        delayedHide?.Abort();
        arCoachingOverlayTimeOut?.Abort();
        StopFollowing();
        if (!coachingIsActive)
        {
            Global.infoOverlay.RemoveToast(scanErrorToast);
            // A showing whose goal is already met raises this too, though no panel came up, so
            // that whoever waits for the end of coaching can go on. Hiding what wasn't active
            // raises nothing.
            if (triggerEvents && (wasActive || showOverlay)) OnHideOverlay.Raise();
            if (wasActive || !showOverlay) ShowPanel(false);
            return;
        }
        secondsOfLooking = 0;
        arCoachingOverlayTimeOut = Timers.Every(1, 1, CountSecond);
        // Stands before the manager's own listener, or it would already know the floor when this one is asked.
        if (Goal == CoachingGoal.Tracking) Calibration!.OnTrackingStabilized += HideOnTrackingStabilized;
        else if (Global.arSetupManager is { } rig) rig.arPlaneManagerPlanesChangedActions += HideOnPlaneDetected;
        if (triggerEvents) OnShowOverlay.Raise();
        ShowPanel(true);
    }

    private void HideOnPlaneDetected(ArPlanesChange change)
    {
        // New planes come first. Updated ones count just when none is new and no plane is known
        // yet, as a plane may come to suit later. If a change brings new planes that don't suit,
        // its updated ones are not looked at.
        var fresh = change.Added.Count > 0 ? change.Added : Calibration!.isARPlaneDetected ? [] : change.Updated;
        // Once a hiding is due, further planes don't put it off, so the panel goes 2.5 seconds
        // after the first one that suits.
        if (delayedHide is { IsActive: true } || !fresh.Any(Suits)) return;
        Logger.LogToUI(Logger.LogType.ARTracking, "plane detected, hiding overlay");
        // The floor is found, so the hint about a failed search must not come up during the delay.
        arCoachingOverlayTimeOut?.Abort();
        delayedHide = Timers.After(DelayOfHide, () => ShowARCoachingOverlay(showOverlay: false, triggerEvents: true));
    }

    private void HideOnTrackingStabilized()
    {
        Logger.LogToUI(Logger.LogType.ARTracking, "tracking stabilized, hiding overlay");
        ShowARCoachingOverlay(showOverlay: false, triggerEvents: true);
    }

    /// <summary>
    /// Tracking ends in false because for that goal the plane listener isn't attached at all.
    /// </summary>
    private bool Suits(ArPlane plane) => Goal switch
    {
        CoachingGoal.HorizontalPlane => plane.Alignment is ArPlaneAlignment.HorizontalUp or ArPlaneAlignment.HorizontalDown,
        CoachingGoal.VerticalPlane => plane.Alignment == ArPlaneAlignment.Vertical,
        CoachingGoal.AnyPlane => true,
        _ => false,
    };

    /// <summary>Who looks for long and finds nothing learns how.</summary>
    private void CountSecond()
    {
        // Being busy starts the count again: seven seconds of looking and one with the help open
        // give 0, and ten more must follow.
        secondsOfLooking = IsBusy ? 0 : secondsOfLooking + 1;
        if (secondsOfLooking < Patience) return;
        // Stopped at ten, so the toast comes once per coaching. Its id is kept for
        // ShowARCoachingOverlay to remove it when coaching ends.
        arCoachingOverlayTimeOut?.Abort();
        Global.infoOverlay.ShowTerm("Vardu.Error.FloorScan.Description", onShowComplete: id => scanErrorToast = id, timeout: ToastSeconds);
    }

    private void StopFollowing()
    {
        // Goal may have changed since the listener was attached, so both are taken off; removing
        // one that isn't there does nothing.
        if (Global.arSetupManager.OrNull() is { } rig) rig.arPlaneManagerPlanesChangedActions -= HideOnPlaneDetected;
        Calibration.OnTrackingStabilized -= HideOnTrackingStabilized;
    }

    private void StopWaiting()
    {
        // The event also comes when AR is switched on, and then the timers must run on.
        if (Calibration.IsAREnabled) return;
        foreach (var timer in (Timer?[])[activationCheck, delayedHide, arCoachingOverlayTimeOut]) timer?.Abort();
    }

    /// <summary>The panel's node may hold more than the view itself.</summary>
    private void ShowPanel(bool show)
    {
        // The node is switched off between showings, so the search has to include inactive ones.
        // Without a view in it, nothing is shown.
        if (planeDetectionTutorial.Find<AbstractViewController>(includeInactive: true) is not { } panel) return;
        if (show)
        {
            planeDetectionTutorial.Active = true;
            SayWhatComesNext();
        }
        // The node was woken before the view is shown, but on hiding it is switched off in the
        // callback, to leave the view its time to go.
        panel.Show(show, () => planeDetectionTutorial.Active = show);
    }
}
