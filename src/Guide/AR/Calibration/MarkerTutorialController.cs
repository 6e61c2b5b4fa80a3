/*
 * Shows and hides the aiming screen and switches its wording and colours. ShowScanTutorial holds a
 * request back while coaching runs, and ShowIfAwaited takes it up when the coaching overlay
 * reports that it is over. A showing starts two timers, one that dims the corners and one that
 * swaps the hint; the next show or hide stops both. SetTutorialState picks hint, border colour and
 * title within a showing.
 */
namespace Lumavo.Map;

/// <summary>Frames the camera's picture while the station's board is looked for, and says what to aim at.</summary>
public sealed partial class MarkerTutorialController : Component
{
    public enum TutorialState { Neutral = 0, FocusQR = 1, FocusMarker = 2, StepBack = 3, Approach = 4 }

    private const string GeneralTitle = "MarkerTutorial.markerTutorialTitleGeneral", Hint = "MarkerTutorial.Hint", HintWhere = "MarkerTutorial.Where";
    private const float FadeSeconds = 0.5f, ClearAfter = 5, SecondsToClear = 2, Patience = 20, FadeFrameSeconds = 1;
    private const float markerFadeValueNormal = 0.3f;

    private static readonly Colour orangeColor = Colour.Hex("#FFA64E");

    private Tween? fadeTween;
    private Timer? clearing, losingPatience;
    private bool waitsForCoaching;

    public bool isShown { get; private set; }

    /// <summary>After every show and hide.</summary>
    public static event Action? OnShowScanTutorial;

    /// <summary>
    /// The event is static and outlives a single controller, so a reset of the host has to drop its
    /// listeners.
    /// </summary>
    static MarkerTutorialController() => Host.OnReset(() => OnShowScanTutorial = null);

    private static Global Global => Global.Instance;

    protected override void OnStarted()
    {
        Global.arCoachingOverlay.OnHideOverlay += ShowIfAwaited;
        Messages.Get<MarkerControllerCreatedMsg>().Send();
    }

    /// <summary>Asked for during coaching, it comes afterwards, unless nobody looks for the board any more.</summary>
    public void ShowScanTutorial(bool show)
    {
        // Written before the early return, so that hiding also withdraws a request that still
        // waits. When the overlay reports its end, coachingIsActive is already false and the
        // repeated call goes through.
        waitsForCoaching = show && Global.arCoachingOverlay.coachingIsActive;
        if (waitsForCoaching || isShown == show) return;
        // An unfinished fade-out would switch the panel off under the new showing, and old timers
        // would change corners and hint too early.
        fadeTween?.Kill();
        clearing?.Abort();
        losingPatience?.Abort();
        if (show)
        {
            tutorialPanel.Active = true;
            PutFrameBack();
            scanOverlayImage.Colour = Colour.White.WithAlpha(0.9f);
            clearing = Timers.After(ClearAfter, () => scanOverlayImage.FadeTo(markerFadeValueNormal, SecondsToClear));
            tutorialHintText.SetTerm(Hint);
            losingPatience = Timers.After(Patience, () => tutorialHintText.SetTerm(HintWhere));
            SetStationNumber(Global.contentManager.lastSelectedStationNr ?? "");
        }
        else if (Global.arSetupManager?.arTrackedImageManager.Images.FirstOrDefault(print => print.TrackingState == ArTrackingState.Tracking) is { } found
            && PlaceCamera.Current is { } camera) FramePrint(found, camera);
        // On hiding, the frame takes 0.25 seconds to close round a tracked print and the panel 0.5
        // to fade, so the closing can still be seen. That is why the panel is switched off when
        // the fade is done and not at once.
        tutorialPanelCanvasGroup.Alpha = show ? 0 : 1;
        fadeTween = tutorialPanelCanvasGroup.FadeTo(show ? 1 : 0, FadeSeconds).WhenDone(() => tutorialPanel.Active = show);
        tutorialTitleText.SetTerm(GeneralTitle);
        SetTutorialState(TutorialState.Neutral);
        // Set before the event is raised, so that listeners read the new state.
        isShown = show;
        OnShowScanTutorial.Raise();
    }

    public void SetTutorialState(TutorialState state)
    {
        // The comparisons rely on the enum's order: values below StepBack share the neutral hint
        // and the white border and set a title, while StepBack and Approach keep the title that
        // stands there.
        tutorialSectionBackOff.Active = state == TutorialState.StepBack;
        tutorialStateApproach.Active = state == TutorialState.Approach;
        tutorialStateNeutral.Active = state < TutorialState.StepBack;
        borderImage.Colour = state < TutorialState.StepBack ? Colour.White : orangeColor;
        if (state < TutorialState.StepBack) tutorialTitleText.SetTerm(state switch
        {
            TutorialState.FocusQR => "MarkerTutorial.markerTutorialTitleQR",
            TutorialState.FocusMarker => "MarkerTutorial.markerTutorialTitleARMarker",
            _ => GeneralTitle,
        });
    }

    /// <summary>How clearly the corners stand out from the picture.</summary>
    public void FadeFrame(float alpha) => scanOverlayImage.FadeTo(alpha, FadeFrameSeconds);

    public void SetStationNumber(string number) => tutorialStationText.Text = number;

    private void ShowIfAwaited()
    {
        // Station and AR may have changed during coaching, so both are asked again. A missing
        // station fails the pattern too, and the request then stays noted.
        if (waitsForCoaching && Global is { arCalibrationManager.IsAREnabled: true, contentManager.currentStation.calibrationMode: CalibrationMode.ImageMarker })
            ShowScanTutorial(true);
    }
}
