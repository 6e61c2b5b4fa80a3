namespace Lumavo.UI.Widgets;

/// <summary>Explains one step: on a single sheet, or on pages to swipe.</summary>
public sealed partial class HelpScreenViewController : Prompt
{
    private const float SlideSeconds = 0.5f, FadeSeconds = 0.25f, RewindSeconds = 0.5f, Below = 3000;

    /// <summary>Set by the opener before each show.</summary>
    public bool isCalibrationHelp;

    private Node Window => _referenceHandler.Node;

    private CanvasGroup Group => Window.GetOrAdd<CanvasGroup>();

    /// <summary>Comes and goes with the window, and then keeps no finger off what lies below.</summary>
    private CanvasGroup Shade => _referenceHandler.blockingMask!.GetOrAdd<CanvasGroup>();

    /// <summary><paramref name="action"/> is what the visitor can do about it at once.</summary>
    public void Show(string promptTitle, string promptMessage, IReadOnlyList<string> bulletPoints, Icon icon, PromptButton? action = null) => InTurn(() =>
    {
        Report();
        Appear();
        Window.Rect.Anchored = new(0, -Below);
        SetActive(_referenceHandler.swipeScreenContainer, false);
        _Show(new PromptRequest(promptTitle, promptMessage, icon, closeOnLostFocus: false)
        {
            promptButtons = action is null ? [] : [action], bulletPoints = bulletPoints,
        });
        Window.AnchoredTo(default, SlideSeconds).Eased(Ease.OutQuint);
    });

    public void Show(HelpScreenPage[] pages) => InTurn(() =>
    {
        Report();
        Appear();
        Window.Rect.Anchored = default;
        SetActive(_referenceHandler.singleScreenContainer, false);
        _Show(pages);
    });

    /// <summary>The help that waits next comes only after this one is gone.</summary>
    public void CloseWindow()
    {
        if (!currentlyActive || !Group.Interactable) return;
        Group.Interactable = Shade.BlocksInput = false;
        Shade.FadeTo(0, FadeSeconds);
        Group.FadeTo(0, FadeSeconds).WhenDone(() =>
        {
            Window.Active = false;
            _referenceHandler.swipeController?.Rewind();
            Timers.After(RewindSeconds, ResetPrompt);
        });
    }

    private void Appear()
    {
        Tweens.Kill(Window);
        Tweens.Kill(Shade.Node);
        (Group.Alpha, Group.Interactable, Shade.Alpha, Shade.BlocksInput) = (0, true, 0, true);
        Group.FadeTo(1, FadeSeconds);
        Shade.FadeTo(1, FadeSeconds);
    }

    private void Report()
    {
        if (!isCalibrationHelp) return;
        var (global, analytics) = (Global.Instance, Global.Instance.firebaseHandler);
        if (global.arCalibrationManager.UseCloudAnchors) analytics.CalibrateHelpECAOpenedAnalytics();
        else if (global.settings.useMarkersForCalibration) analytics.CalibrateHelpMarkersOpenedAnalytics();
    }
}
