using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Widgets;

/// <summary>Explains one step: on a single sheet, or on pages to swipe.</summary>
public sealed partial class HelpScreenViewController(PromptWindow window, HelpSwipeController swipe) : Prompt(window)
{
    private const float SlideSeconds = 0.5f, FadeSeconds = 0.25f, RewindSeconds = 0.5f, Below = 3000;

    /// <summary>Set by the opener before each show.</summary>
    public bool isCalibrationHelp;

    private CanvasGroup Group => window.Root.GetOrAdd<CanvasGroup>();

    public void Show(string promptTitle, string promptMessage, IReadOnlyList<string> bulletPoints, Icon icon, PromptButton? action = null) => InTurn(() =>
    {
        Report();
        single.Active = true;
        swipe.Node.Active = false;
        Fill(promptTitle, promptMessage, action is null ? [] : [action], icon, closeOnLostFocus: false);
        window.List(bulletPoints);
        Appear();
        window.Root.Rect.Anchored = new(0, -Below);
        window.Root.AnchoredTo(default, SlideSeconds).Eased(Ease.OutQuint);
    });

    public void Show(HelpScreenPage[] pages) => InTurn(() =>
    {
        Report();
        Fill("", "", [], Icon.None, closeOnLostFocus: false);
        single.Active = false;
        swipe.Node.Active = true;
        swipe.SetPages(pages);
        Appear();
    });

    /// <summary>The help that waits next comes only after this one is gone.</summary>
    public void CloseWindow()
    {
        if (!currentlyActive || !Group.Interactable) return;
        Group.Interactable = false;
        Group.FadeTo(0, FadeSeconds).WhenDone(() =>
        {
            window.Root.Active = false;
            swipe.Rewind();
            Timers.After(RewindSeconds, ResetPrompt);
        });
    }

    private void Appear()
    {
        Tweens.Kill(window.Root);
        (Group.Alpha, Group.Interactable) = (0, true);
        Group.FadeTo(1, FadeSeconds);
    }

    private void Report()
    {
        if (!isCalibrationHelp || Global.Instance is not { firebaseHandler: { } analytics, settings: { } settings }) return;
        if (settings.cloudAnchorsMode == CloudAnchorsMode.AlwaysUse) analytics.CalibrateHelpECAOpenedAnalytics();
        else if (settings.useMarkersForCalibration) analytics.CalibrateHelpMarkersOpenedAnalytics();
    }
}
