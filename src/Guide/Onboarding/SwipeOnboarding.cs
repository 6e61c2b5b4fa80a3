/*
 * Runs the swiped introduction: it turns pages, keeps the dots and pictures in step, and remembers
 * the furthest page reached in the preferences. The pager reports each change to TurnedTo, whether
 * a button or a finger caused it. OnUpdate brings up the swipe hint after a wait, and a drag, a
 * page change or the end takes it away. The pager, dots and hint must be set before OnCreated
 * runs.
 */
namespace Lumavo.UI;

/// <summary>The introduction as pages that are swiped, with a hint for whoever doesn't find out.</summary>
public sealed partial class SwipeOnboarding : OnboardingController
{
    private const string ProgressKey = "onboarding_progress";
    private const float HintFadeSeconds = 0.25f;

    private Pager screenSwipe = null!;
    private PageDots pagination = null!;
    private SwipeHint hint = null!;
    private double lastScreenSwipeTime;
    private bool swipeNudgeIsVisible, swipeNudgeWasDisabledAfterOnboarding;

    public float showSwipeNudgeAfterSeconds = 10;
    public bool showSwipeNudgeForAllScreens;

    private int LastPage => screenSwipe.Pages.Count - 1;

    private static int FurthestPage => Preferences.GetInt(ProgressKey);

    protected override string Progress => FormattableString.Invariant($"{FurthestPage}");

    /// <summary>What the edition uses, but for the camera: that one is asked for where it is first needed.</summary>
    protected override List<PermissionsManager.Permission> RightsToAskFor
    {
        get
        {
            (OnboardingState State, PermissionsManager.Permission Right)[] usual =
            [
                (OnboardingState.FineLocation, PermissionsManager.Permission.FineLocation),
                (OnboardingState.Microphone, PermissionsManager.Permission.Microphone),
                (OnboardingState.Album, PermissionsManager.Permission.Album),
            ];
            // The order asked is that of the list above, whatever the order in the settings.
            return [.. usual.Where(entry => Settings.onboardingScreenOrder.Contains(entry.State)).Select(entry => entry.Right)];
        }
    }

    protected override void OnCreated()
    {
        DetectDeviceOrientationChange.Listen(RefreshPages);
        screenSwipe.DragBegan += CancelSwipeNudge;
        Messages.Get<LocationOnboardingFinishedMsg>().AddListener(Rest);
        base.OnCreated();
    }

    protected override void OnDestroyed()
    {
        DetectDeviceOrientationChange.Forget(RefreshPages);
        Messages.Get<LocationOnboardingFinishedMsg>().RemoveListener(Rest);
    }

    protected override void OnUpdate()
    {
        if (swipeNudgeWasDisabledAfterOnboarding || swipeNudgeIsVisible) return;
        // With a wait of 10 and a last time of 30, the hint may come just after 40, not at 40.
        // With fewer than two pages there is nowhere to swipe, so it never comes.
        if (Clock.Time - lastScreenSwipeTime <= showSwipeNudgeAfterSeconds || LastPage < 1) return;
        // Whoever once reached the last page gets no hint, even after going back. Others see it on
        // page 0 only, unless showSwipeNudgeForAllScreens is set.
        if (FurthestPage >= LastPage || screenSwipe.Index > 0 && !showSwipeNudgeForAllScreens) return;
        swipeNudgeIsVisible = hint.IsPlaying = true;
        hint.Group.FadeTo(1, HintFadeSeconds);
    }

    /// <summary>By its number, so that a double click on the way there turns one page and not two.</summary>
    public void TurnTo(int page) => screenSwipe.GoTo(page);

    /// <summary>The page's marks, pictures and voice follow. Who has found the way on needs no hint.</summary>
    public void TurnedTo(int index)
    {
        CancelSwipeNudge();
        StopAccessibilityAudio(index);
        UpdateScreenImages(index);
        HidePaginationOnLastScreen(index);
    }

    public void StopAccessibilityAudio(int index)
    {
        if (Settings.allowAccessibilityMode) Speech.Stop();
    }

    public void UpdateScreenImages(int index) => screenSwipe.Pages[index].Find<ImageAspectLayoutFitter>()?.UpdatePreferredSize();

    public void HidePaginationOnLastScreen(int index)
    {
        pagination.Show(index, visible: index < LastPage);
        // Only ever rises: going from page 2 back to 1 leaves 2 stored.
        if (index > FurthestPage) Preferences.Set(ProgressKey, index);
    }

    /// <summary>
    /// The stored progress is left alone, so a new start shows page 0 but still counts the pages
    /// reached before.
    /// </summary>
    protected override void Begin(bool force)
    {
        screenSwipe.GoTo(0, animated: false);
        pagination.Show(0, visible: true);
    }

    protected override void End()
    {
        // Must come before the flag is set, since CancelSwipeNudge returns at once when it is, and
        // the hint would stay on screen.
        CancelSwipeNudge();
        swipeNudgeWasDisabledAfterOnboarding = true;
    }

    private void RefreshPages() => screenSwipe.Refresh();

    private void CancelSwipeNudge()
    {
        if (!swipeNudgeIsVisible || swipeNudgeWasDisabledAfterOnboarding) return;
        // The hint counts as visible until it has faded out. So the hand keeps moving meanwhile,
        // OnUpdate can't start it again halfway, and the new wait begins only when it is gone.
        hint.Group.FadeTo(0, HintFadeSeconds).WhenDone(() =>
        {
            swipeNudgeIsVisible = hint.IsPlaying = false;
            lastScreenSwipeTime = Clock.Time;
        });
    }
}
