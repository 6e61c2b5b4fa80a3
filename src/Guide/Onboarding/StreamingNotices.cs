/*
 * Shows how the fetching of a film is going, by two components that each hand an
 * OnboardingListener to the OnboardingEventsHandler. One reveals a panel with its button when
 * there is no internet and hides it on retry, next, skip or start. The other turns an icon while
 * loading and stops on those same signs of progress, except that a retry sets it turning. Both
 * give their listener back when destroyed.
 */
namespace Lumavo.UI.Onboarding;

/// <summary>Offers to try again when a film can't be fetched.</summary>
public sealed class OnboardingRetryStreaming(Node panel, Node button) : Component
{
    private const float Pause = 0.5f;

    private OnboardingEventsHandler? hub;
    private OnboardingListener? listener;

    protected override void OnCreated()
    {
        panel.Active = false;
        // Without a handler above, nothing is registered and the panel stays hidden.
        hub = Node.Above<OnboardingEventsHandler>();
        listener = new() { NoInternet = ShowPanel, Retry = HidePanel, Next = HidePanel, VideoStarted = _ => HidePanel(), Skipped = _ => HidePanel() };
        hub?.Listen(listener);
    }

    protected override void OnDestroyed() => hub?.Forget(listener!);

    /// <summary>For a moment, so that one impatient finger asks once.</summary>
    public void HideButton()
    {
        button.Active = false;
        Timers.After(Pause, () => button.Active = true);
    }

    /// <summary>
    /// Brings the button back too, even if HideButton's pause is still running.
    /// </summary>
    private void ShowPanel() => panel.Active = button.Active = true;

    private void HidePanel() => panel.Active = false;
}

/// <summary>Turns while a film is on its way.</summary>
public sealed class PermissionOnboardingSpinner(OnboardingEventsHandler eventsHandler, IconImage proceduralImage) : Component, IUiComponent
{
    /// <summary>
    /// With the icon at rest, 4 frames without a picture change nothing and the 5th starts it. Once
    /// it turns, a lower count doesn't stop it.
    /// </summary>
    private const int PatientFrames = 4;
    private const float RoundSeconds = 1;

    private OnboardingListener? listener;
    private Tween? turn;

    protected override void OnCreated()
    {
        Spin(false);
        listener = new()
        {
            StartedLoading = () => Spin(true),
            Retry = () => Spin(true),
            NoInternet = () => Spin(false),
            VideoNotPlaying = frames => Spin(frames > PatientFrames || turn is not null),
            VideoStarted = _ => Spin(false),
            VideoPlaying = _ => Spin(false),
            LoopPoint = _ => Spin(false),
            Next = () => Spin(false),
            Skipped = _ => Spin(false),
        };
        eventsHandler.Listen(listener);
    }

    protected override void OnDestroyed()
    {
        turn?.Kill();
        eventsHandler.Forget(listener!);
    }

    private void Spin(bool spins)
    {
        // Both are compared because the image may be enabled with no tween behind it, as
        // Spin(false) in OnCreated may find it.
        if (proceduralImage.Enabled == spins && turn is not null == spins) return;
        proceduralImage.Enabled = spins;
        turn?.Kill();
        // Linear, and ending at -360 where 0 begins again, so the seam between rounds doesn't
        // show.
        turn = spins ? Tweens.Between(0, -360, RoundSeconds, angle => Node.LocalRotation = Angles.ToRotation(0, 0, angle), Node).Eased(Ease.Linear).Looped(-1) : null;
    }
}
