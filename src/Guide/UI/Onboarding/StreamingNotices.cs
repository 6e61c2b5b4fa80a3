/*
 * Two components that follow the video events of an OnboardingEventsHandler: one offers a retry,
 * the other turns a spinner. The retry panel opens when there is no internet and closes on retry,
 * next, skip or the first picture. The spinner runs from the start of loading, or from a longer
 * stall, until the video shows, plays or ends, or the user moves on. Both subscribe in OnCreated
 * and unsubscribe in OnDestroyed, so an event added to one list belongs in the other too.
 */
namespace Lumavo.UI.Onboarding;

/// <summary>Offers to try again when a film can't be fetched.</summary>
public sealed class OnboardingRetryStreaming(Node panel, Node button) : Component
{
    private const float Pause = 0.5f;

    private OnboardingEventsHandler? hub;

    protected override void OnCreated()
    {
        panel.Active = false;
        hub = Node.Above<OnboardingEventsHandler>();
        // Without a handler above it, the panel just stays hidden, and OnDestroyed has nothing to
        // undo.
        if (hub is null) return;
        hub.OnNoInternetAvailable += ShowPanel;
        hub.OnRetryStreaming += HidePanel;
        hub.OnNextButton += HidePanel;
        hub.OnVideoStarted += OnPicture;
        hub.OnSkipButton += OnSkipped;
    }

    protected override void OnDestroyed()
    {
        if (hub is null) return;
        hub.OnNoInternetAvailable -= ShowPanel;
        hub.OnRetryStreaming -= HidePanel;
        hub.OnNextButton -= HidePanel;
        hub.OnVideoStarted -= OnPicture;
        hub.OnSkipButton -= OnSkipped;
    }

    /// <summary>For a moment, so that one impatient finger asks once.</summary>
    public void HideButton()
    {
        button.Active = false;
        Timers.After(Pause, () => button.Active = true);
    }

    /// <summary>
    /// The button is switched on as well, because HideButton may have hidden it a moment ago.
    /// </summary>
    private void ShowPanel() => panel.Active = button.Active = true;

    private void HidePanel() => panel.Active = false;

    private void OnPicture(Texture picture) => HidePanel();

    private void OnSkipped(bool state) => HidePanel();
}

/// <summary>Turns while a film is on its way.</summary>
public sealed class PermissionOnboardingSpinner(OnboardingEventsHandler eventsHandler, IconImage proceduralImage) : Component, IUiComponent
{
    private const int PatientFrames = 4;
    private const float RoundSeconds = 1;

    private Tween? turn;

    protected override void OnCreated()
    {
        Spin(false);
        eventsHandler.OnStartedLoadingVideo += OnLoading;
        eventsHandler.OnVideoNotPlaying += OnWaiting;
        eventsHandler.OnVideoStarted += OnPicture;
        eventsHandler.OnNextButton += OnOver;
        eventsHandler.OnSkipButton += OnEnded;
        eventsHandler.OnVideoPlaying += OnPlaying;
        eventsHandler.OnLoopPointReached += OnEnded;
    }

    protected override void OnDestroyed()
    {
        turn?.Kill();
        eventsHandler.OnStartedLoadingVideo -= OnLoading;
        eventsHandler.OnVideoNotPlaying -= OnWaiting;
        eventsHandler.OnVideoStarted -= OnPicture;
        eventsHandler.OnNextButton -= OnOver;
        eventsHandler.OnSkipButton -= OnEnded;
        eventsHandler.OnVideoPlaying -= OnPlaying;
        eventsHandler.OnLoopPointReached -= OnEnded;
    }

    private void OnLoading() => Spin(true);

    private void OnWaiting(int frames)
    {
        // Short stalls are let pass: 4 frames change nothing, the 5th starts the spinner.
        if (frames > PatientFrames) Spin(true);
    }

    private void OnPicture(Texture picture) => Spin(false);

    private void OnOver() => Spin(false);

    private void OnEnded(bool unused) => Spin(false);

    private void OnPlaying(VideoPlayer player) => Spin(false);

    private void Spin(bool spins)
    {
        // OnWaiting can call this again and again; leaving here keeps the running turn from
        // starting over each time. Both the image and the tween must match, so the first
        // Spin(false) still hides an image that was enabled from the start.
        if (proceduralImage.Enabled == spins && turn is not null == spins) return;
        proceduralImage.Enabled = spins;
        turn?.Kill();
        // 0 and -360 degrees look the same, so at an even speed the loop shows no jump. It runs
        // until a later Spin or OnDestroyed kills it.
        turn = spins ? Tweens.Between(0, -360, RoundSeconds, angle => Node.LocalRotation = Angles.ToRotation(0, 0, angle), Node).Eased(Ease.Linear).Looped(-1) : null;
    }
}
