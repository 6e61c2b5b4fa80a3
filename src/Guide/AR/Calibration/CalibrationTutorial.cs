/*
 * Runs the tutorial's showing, paging and hiding. FadeIn starts from a clean state, the button
 * calls GoToNextOrHide, and OnStarted listens to the coaching overlay and the calibration to tick
 * off what is done. Any change of AR or closing it leads to Reset, which ends at once whatever is
 * running. Others can ask IsCalibrationTutorialActive, which stays true until Close.
 */
namespace Lumavo.General;

/// <summary>Explains on a few pages how the camera finds the place, for those who ask.</summary>
public sealed partial class CalibrationTutorial : Component
{
    private const float FadeSeconds = 0.5f, HalfOpacity = 0.35f;
    private const double TimeToClose = 1;

    /// <summary>
    /// One tween fades a page and the other the whole view. They are kept apart so that dimming a
    /// page doesn't stop the view's own fade.
    /// </summary>
    private Tween? _canvasTween, _tween;
    private Timer? _run;

    /// <summary>What the layout does when the floor scan begins and ends, and when the content stands in its place.</summary>
    public readonly Wired OnFloorScanStarted = new(), OnFloorScanFinished = new(), OnGeospatialCalibrationFinished = new();

    static CalibrationTutorial() => Host.OnReset(() => IsCalibrationTutorialActive = false);

    /// <summary>The visitor is still reading.</summary>
    public static bool IsCalibrationTutorialActive { get; private set; }

    private static Global Global => Global.Instance;

    private static bool HasOnePage => Global.contentManager.isCurrentStationUsingFreePlacement;

    protected override void OnStarted()
    {
        var (coaching, calibration) = (Global.arCoachingOverlay, Global.arCalibrationManager);
        coaching.OnShowOverlay += OnFloorScanStarted.Raise;
        coaching.OnHideOverlay += () => Tick(OnFloorScanFinished);
        calibration.OnCalibrationSuccess += () => Tick(OnGeospatialCalibrationFinished);
        calibration.OnARChanged += Reset;
        Global.stationVisit.OnCloseAR += Reset;
    }

    public void FadeIn()
    {
        // Comes first because it stops a pending Close, which would otherwise hide the new
        // showing, and because it clears the flag that is set below.
        Reset();
        Global.infoOverlay.RemoveAllToasts();
        IsCalibrationTutorialActive = true;
        pagination.Active = !HasOnePage;
        calibrationCanvasGroup.Alpha = 0;
        calibrationCanvasGroup.BlocksInput = true;
        calibrationCanvasGroup.Node.Active = true;
        if (!HasOnePage && Global.markerTutorialController.isShown) screenSwipe.GoTo(1, animated: false);
        _tween = calibrationCanvasGroup.FadeTo(1, FadeSeconds);
    }

    public void GoToNextOrHide()
    {
        if (screenSwipe.Index == 0 && !HasOnePage)
        {
            screenSwipe.GoTo(1);
            return;
        }
        _tween?.Kill();
        // Input is let through as soon as the fade begins, though the view stays active until
        // Close.
        calibrationCanvasGroup.BlocksInput = false;
        _tween = calibrationCanvasGroup.FadeTo(0, FadeSeconds).WhenDone(() =>
        {
            screenSwipe.GoTo(0, animated: false);
            _run?.Abort();
            // The flag thus stays true for about 1.5 seconds after the button: 0.5 to fade and 1
            // to wait.
            _run = Timers.After(TimeToClose, Close);
        });
    }

    public void FadeToHalfOpacity(CanvasGroup group)
    {
        _canvasTween?.Kill();
        _canvasTween = group.FadeTo(HalfOpacity, FadeSeconds);
    }

    public void Reset()
    {
        // Tweens and timer stop before the values are set, or they would go on writing over them.
        _canvasTween?.Kill();
        _tween?.Kill();
        _run?.Abort();
        calibrationCanvasGroup.Alpha = 0;
        screenSwipe.GoTo(0, animated: false);
        checkmark.Active = false;
        // Undoes the dimming of pages, hidden ones too. The outer group is passed over, as it has
        // to stay at 0.
        foreach (var group in calibrationCanvasGroup.Node.FindAll<CanvasGroup>(includeInactive: true))
            if (group != calibrationCanvasGroup) group.Alpha = 1;
        Close();
    }

    private void Tick(Wired happened)
    {
        happened.Raise();
        // Stays on until the next Reset; FadeIn begins with one, so no showing starts with an old
        // mark.
        checkmark.Active = true;
    }

    private void Close()
    {
        calibrationCanvasGroup.Node.Active = false;
        IsCalibrationTutorialActive = false;
    }
}
