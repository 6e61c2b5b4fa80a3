namespace Lumavo.UI;

/// <summary>Leads through the app's introduction at the first start and on request. What its pages are is decided by its two kinds.</summary>
public abstract partial class OnboardingController : Component, IUiComponent
{
    public enum OnboardingState
    {
        FineLocation = 0,
        Camera = 1,
        Microphone = 2,
        Album = 3,
        Complete = 4,
    }

    private const float LeaveSeconds = 0.5f, StateDelay = 0.5f, NoOnboardingDelay = 1, LayoutDelay = 1, FadeSeconds = 0.35f;

    private CanvasGroup screenCanvasGroup = null!;
    private double onboardingStartTime;

    /// <summary>Announced for later; it must not come once the introduction is over.</summary>
    private Timer? stateTimer;

    public event Action? OnOnboardingShow, OnOnboardingHide;

    public bool isVisible { get; private set; }

    /// <summary>How far somebody had come who leaves the program meanwhile.</summary>
    protected abstract string? Progress { get; }

    /// <summary>Something is left to be told or asked for, though the introduction was seen.</summary>
    protected virtual bool IsMissingSomething => false;

    /// <summary>What is asked for when it has ended.</summary>
    protected virtual List<PermissionsManager.Permission> RightsToAskFor => [];

    protected static Global Global => Global.Instance;
    protected static ProjectConfiguration Settings => Global.settings;

    protected override void OnCreated()
    {
        screenCanvasGroup = Node.GetOrAdd<CanvasGroup>();
        ShowIfNeeded();
    }

    protected override void OnQuit()
    {
        if (isVisible && Progress is { } progress) Global.firebaseHandler.OnboardingProgressOnQuitAnalytics(progress);
    }

    /// <summary>Shows the introduction; forced, it begins again for somebody who has seen it.</summary>
    public void ShowOnboarding(bool force)
    {
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.onboarding;
        OnOnboardingShow.Raise();
        Global.infoOverlay.RemoveAllToastsInstantly();
        isVisible = true;
        TakePanel();
        if (force) Node.Active = true;
        Begin(force);
        Reveal();
        if (!force) onboardingStartTime = Clock.Time;
    }

    /// <summary>For somebody who asks for it in the settings.</summary>
    public virtual void ShowAgain()
    {
        Node.Active = true;
        ShowOnboarding(force: true);
    }

    public void FinishedOnboarding() => Finish(RightsToAskFor);

    /// <summary>For developers: leaves at once and asks for every right.</summary>
    public void SkippedOnboardingDebug() => Finish(
        [
            PermissionsManager.Permission.FineLocation, PermissionsManager.Permission.Camera,
            PermissionsManager.Permission.Microphone, PermissionsManager.Permission.Album,
        ]);

    protected abstract void Begin(bool force);

    protected abstract void End();

    protected virtual void ShowAtStart() => ShowOnboarding(force: false);

    protected void Reveal()
    {
        Tweens.Kill(screenCanvasGroup.Node);
        screenCanvasGroup.Alpha = 1;
        screenCanvasGroup.Interactable = true;
    }

    /// <summary>Off until it is asked for again, which may have happened meanwhile.</summary>
    protected void Rest()
    {
        if (!this.Exists() || isVisible) return;
        Node.Active = false;
        Reveal();
    }

    /// <summary>An app that hosts the guide has introduced it already.</summary>
    private void ShowIfNeeded()
    {
        if (!Settings.showOnboardingAtStart || Settings.IsHosted || !IsNeeded())
        {
            Rest();
            Timers.After(Settings.showOnboardingAtStart ? LeaveSeconds : NoOnboardingDelay, Messages.Get<LocationOnboardingFinishedMsg>().Send);
            return;
        }
        ShowAtStart();
        stateTimer = Timers.After(StateDelay, () => AppStatus.Instance!.SetAppUIState(AppStatus.AppUIState.onboarding));
    }

    private bool IsNeeded() => Settings.showOnboardingEveryTime || Preferences.GetInt(AppStatus.showStartOnboardingKey, 1) == 1 || IsMissingSomething;

    private void Finish(List<PermissionsManager.Permission> rights)
    {
        stateTimer?.Abort();
        HideOnboarding();
        Global.audioManager.PlayIntroAudio();
        Timers.After(LeaveSeconds, () =>
        {
            Messages.Get<LocationOnboardingFinishedMsg>().Send();
            Rest();
            Timers.After(LayoutDelay, static () => DetectDeviceOrientationChange.Instance?.TriggerOrientationChangeEvent());
        });
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        End();
        Global.permissionsManager.AskForListOfPermissions(rights).Forget();
        Global.firebaseHandler.FinishedOnboardingAnalytics((int)(Clock.Time - onboardingStartTime));
    }

    private void HideOnboarding()
    {
        Tweens.Kill(screenCanvasGroup.Node);
        screenCanvasGroup.FadeTo(0, FadeSeconds);
        screenCanvasGroup.Interactable = false;
        GivePanelBack();
        isVisible = false;
        OnOnboardingHide.Raise();
    }
}
