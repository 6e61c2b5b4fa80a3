/*
 * Runs the introduction as swiped pages: it turns them, refreshes what depends on the page number,
 * saves the furthest page reached and fades in a hint when the wait grows too long. OnUpdate
 * decides when the hint appears, and CancelSwipeNudge fades it out and starts the wait again.
 * TurnedTo expects the index of the page that was just reached. EndPages switches the hint off
 * together with the introduction.
 */
namespace Lumavo.UI;

// The introduction as pages that are swiped, with a hint for whoever doesn't find out.
public sealed partial class OnboardingController
{
    private const float HintFadeSeconds = 0.25f;

    private Pager screenSwipe = null!;
    private PageDots pagination = null!;
    private SwipeHint hint = null!;
    private double lastScreenSwipeTime;
    private bool swipeNudgeIsVisible, swipeNudgeWasDisabledAfterOnboarding;

    public float showSwipeNudgeAfterSeconds = 10;
    public bool showSwipeNudgeForAllScreens;

    private int LastPage => screenSwipe.Pages.Count - 1;

    protected override void OnUpdate()
    {
        if (onboardingMode != OnboardingMode.Swipe || swipeNudgeWasDisabledAfterOnboarding || swipeNudgeIsVisible) return;
        // With a single page LastPage is 0, and there is nothing to swipe to.
        if (Clock.Time - lastScreenSwipeTime <= showSwipeNudgeAfterSeconds || LastPage < 1) return;
        // Whoever has once reached the last page gets no hint. Otherwise it comes on page 0, and
        // on later pages only with showSwipeNudgeForAllScreens, since && binds before ||.
        if (Preferences.GetInt(ProgressKey) >= LastPage || screenSwipe.Index > 0 && !showSwipeNudgeForAllScreens) return;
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
        // The saved value only rises: going back from page 3 to page 1 leaves 3 stored.
        if (index > Preferences.GetInt(ProgressKey)) Preferences.Set(ProgressKey, index);
    }

    private void SetUpPages()
    {
        DetectDeviceOrientationChange.Listen(RefreshPages);
        screenSwipe.DragBegan += CancelSwipeNudge;
        Messages.Get<LocationOnboardingFinishedMsg>().AddListener(Rest);
    }

    private void BeginPages()
    {
        screenSwipe.GoTo(0, animated: false);
        pagination.Show(0, visible: true);
    }

    private void EndPages()
    {
        // This must come before the flag is set, because CancelSwipeNudge returns early once it
        // is.
        CancelSwipeNudge();
        swipeNudgeWasDisabledAfterOnboarding = true;
    }

    private void RefreshPages() => screenSwipe.Refresh();

    private void CancelSwipeNudge()
    {
        if (!swipeNudgeIsVisible || swipeNudgeWasDisabledAfterOnboarding) return;
        hint.Group.FadeTo(0, HintFadeSeconds).WhenDone(() =>
        {
            // The flag stays true until the fade has ended, so OnUpdate can't bring the hint back
            // halfway, and the new wait counts from here.
            swipeNudgeIsVisible = hint.IsPlaying = false;
            lastScreenSwipeTime = Clock.Time;
        });
    }
}
