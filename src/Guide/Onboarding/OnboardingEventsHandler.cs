/*
 * Carries signals between the introduction's pages and the controller above them. A page calls a
 * method here, which raises an event that the controller, OnboardingPages or a page's listener has
 * subscribed to. The controller's decisions come back through methods that pass them straight to
 * Pages and do nothing while Pages is null. OnCreated has to run first: until it has connected the
 * controller, requests for films or rights don't reach it, which is why hasInitialized can be
 * waited for.
 */
namespace Lumavo.UI.Onboarding;

/// <summary>What one part of a page wants to hear of the film and of the way on; the rest is left out.</summary>
public sealed record OnboardingListener
{
    /// <summary>
    /// Null means not interested. The values must stay the same between Listen and Forget, because
    /// Forget removes whatever the fields hold at that moment.
    /// </summary>
    public Action? Next, StartedLoading, NoInternet, Retry, MuteChanged, VideoStopped;
    public Action<bool>? Skipped, LoopPoint;
    public Action<int>? VideoNotPlaying;
    public Action<VideoPlayer>? VideoPlaying;
    public Action<Texture>? VideoStarted;
}

/// <summary>Joins the pages of the introduction with its controller: what a page wants goes one way, what was decided the other.</summary>
public sealed partial class OnboardingEventsHandler : Component
{
    private PermissionOnboarding? controller;

    /// <summary>
    /// C# lets only the declaring type raise an event, so others subscribe here and signal through
    /// the public methods.
    /// </summary>
    public event Action? OnReplayVideo, OnToggleAudio, OnStopVideo, OnOnboardingStarted, OnNextButton, OnBackButton, OnRequestPermission, OnOnboardingCompleted,
        OnOnboardingSkippedDebug, OnOpenSettings, OnWaitForVolume, OnEvaluatePermissions, OnJumpToPreviousState, OnCheckToShowPreparation,
        OnStartedLoadingVideo, OnNoInternetAvailable, OnMuteStatusChanged, OnVideoStopped, OnRetryStreaming;

    public event Action<bool>? OnSkipButton, OnLoopPointReached;
    public event Action<int>? OnVideoNotPlaying;
    public event Action<VideoPlayer>? OnVideoPlaying;
    public event Action<Texture>? OnVideoStarted;
    public event Action<VideoClip, bool>? OnPlayVideo;
    /// <summary>
    /// Both carry the address or file path, then whether to loop; one call of PlayVideo raises one
    /// of the two, never both.
    /// </summary>
    public event Action<string, bool>? OnPlayVideoUrl, OnPlayVideoStorage;

    /// <summary>Shown while the introduction runs.</summary>
    public required Node background { get; init; }

    /// <summary>Decides which page follows.</summary>
    public OnboardingPages? Pages { get; set; }

    /// <summary>True once the controller listens.</summary>
    public bool hasInitialized { get; private set; }

    /// <summary>The page activated last.</summary>
    public OnboardingScreen? CurrentScreen { get; set; }

    protected override void OnCreated()
    {
        // Needs a PermissionOnboarding above this node, as the subscriptions that follow are made
        // on it.
        controller = Node.Above<PermissionOnboarding>()!;
        OnReplayVideo += controller.ReplayVideo;
        OnToggleAudio += controller.ToggleVideoAudio;
        OnStopVideo += controller.StopVideoPlayer;
        OnNextButton += controller.NextScreen;
        OnBackButton += controller.PreviousScreen;
        OnSkipButton += controller.SkipScreen;
        OnRequestPermission += controller.RequestPermission;
        OnOnboardingCompleted += controller.FinishedOnboarding;
        OnOnboardingSkippedDebug += controller.SkippedOnboardingDebug;
        OnOpenSettings += controller.OpenSettingsAndWaitPermission;
        OnPlayVideo += controller.PlayVideo;
        OnPlayVideoUrl += controller.PlayVideo;
        OnPlayVideoStorage += controller.PlayVideoFromStorage;
        OnEvaluatePermissions += controller.ForwardToState;
        OnJumpToPreviousState += controller.JumpToPreviousState;
        OnCheckToShowPreparation += controller.CheckToShowPreparation;
        OnRetryStreaming += controller.RetryStreaming;
        // Set last, so that OnboardingScreenMedia, which waits for it, asks for a film only once
        // the play events have a receiver.
        hasInitialized = true;
    }

    public void Listen(OnboardingListener listener)
    {
        // Adding null to an event changes nothing, so unset fields need no check. A listener added
        // twice hears everything twice.
        OnNextButton += listener.Next;
        OnSkipButton += listener.Skipped;
        OnStartedLoadingVideo += listener.StartedLoading;
        OnVideoStarted += listener.VideoStarted;
        OnVideoPlaying += listener.VideoPlaying;
        OnVideoNotPlaying += listener.VideoNotPlaying;
        OnLoopPointReached += listener.LoopPoint;
        OnVideoStopped += listener.VideoStopped;
        OnMuteStatusChanged += listener.MuteChanged;
        OnNoInternetAvailable += listener.NoInternet;
        OnRetryStreaming += listener.Retry;
    }

    public void Forget(OnboardingListener listener)
    {
        // Delegates are matched by target and method, and removing one that was never added does
        // nothing. As delegates are immutable, a listener removed while an event is being raised
        // still gets that call, so a page closed by Next can still report how much of its film was
        // seen.
        OnNextButton -= listener.Next;
        OnSkipButton -= listener.Skipped;
        OnStartedLoadingVideo -= listener.StartedLoading;
        OnVideoStarted -= listener.VideoStarted;
        OnVideoPlaying -= listener.VideoPlaying;
        OnVideoNotPlaying -= listener.VideoNotPlaying;
        OnLoopPointReached -= listener.LoopPoint;
        OnVideoStopped -= listener.VideoStopped;
        OnMuteStatusChanged -= listener.MuteChanged;
        OnNoInternetAvailable -= listener.NoInternet;
        OnRetryStreaming -= listener.Retry;
    }

    public void StartOnboarding()
    {
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.onboarding;
        background.Active = true;
        // Raised after the background is on, because OnboardingPages answers by opening a page. It
        // ignores the event while it still has a page shown.
        OnOnboardingStarted.Raise();
    }

    public void StopOnboarding()
    {
        background.Active = false;
        // Closing also clears the page that counts as shown; otherwise the next StartOnboarding
        // would open none.
        Pages?.Close();
    }

    public void NextButtonClicked() => OnNextButton.Raise();
    public void BackButtonClicked() => OnBackButton.Raise();
    public void ReplayButtonClicked() => OnReplayVideo.Raise();
    public void RetryStreamingButtonClicked() => OnRetryStreaming.Raise();
    public void AudioButtonClicked() => OnToggleAudio.Raise();
    public void SkipButtonClicked(bool skipOnboardingState) => OnSkipButton.Raise(skipOnboardingState);
    public void OpenSettingsClicked() => OnOpenSettings.Raise();
    public void EvaluatePermissions() => OnEvaluatePermissions.Raise();
    public void GoToPreviousState() => OnJumpToPreviousState.Raise();
    public void BeforePreparation() => OnCheckToShowPreparation.Raise();
    public void RequestPermission() => OnRequestPermission.Raise();
    public void OnboardingCompleted() => OnOnboardingCompleted.Raise();
    public void OnboardingSkippedDebug() => OnOnboardingSkippedDebug.Raise();
    public void WaitForVolume() => OnWaitForVolume.Raise();
    public void LoopPointReached(bool isLooping) => OnLoopPointReached.Raise(isLooping);
    public void NoInternetAvailable() => OnNoInternetAvailable.Raise();
    public void SetMuteButtonStatus() => OnMuteStatusChanged.Raise();
    public void VideoStarted(Texture targetTexture) => OnVideoStarted.Raise(targetTexture);
    public void VideoStopped() => OnVideoStopped.Raise();
    public void VideoIsNotPlaying(int frames) => OnVideoNotPlaying.Raise(frames);
    public void VideoIsPlaying(VideoPlayer source) => OnVideoPlaying.Raise(source);
    public void PlayVideo(VideoClip clip, bool loop) => OnPlayVideo.Raise(clip, loop);

    public void PlayVideo(string url, bool loop, bool inStorage)
    {
        (inStorage ? OnPlayVideoStorage : OnPlayVideoUrl).Raise(url, loop);
        // Announced after the request has gone out, for stored files as well as streamed
        // addresses; the overload for clips announces no loading.
        OnStartedLoadingVideo.Raise();
    }

    public void ResetBackground(OnboardingScreenMedia.ScreenType type)
    {
        // For an image nothing is raised, so a running film isn't touched.
        if (type == OnboardingScreenMedia.ScreenType.Video) OnStopVideo.Raise();
    }

    // What the controller decided.
    public void OnPermissionAccepted() => Pages?.Evaluate();
    public void OnPermissionDenied() => Pages?.ShowRefusal();
    public void OnPermissionNeverShowAgain() => Pages?.ShowRefusal();
    /// <summary>
    /// Opens the volume page when the current state is Complete, otherwise the refusal page.
    /// </summary>
    public void OnPermissionRestricted() => Pages?.ShowRestricted();
    /// <summary>
    /// A state that was passed already makes Pages raise a skip the first time and open the volume
    /// page if it comes again. With Camera passed, two calls with Camera in a row end at the
    /// volume, so the walk can't circle.
    /// </summary>
    public void OnForwardToState(OnboardingController.OnboardingState state) => Pages?.ShowState(state);
    /// <summary>
    /// Opens the welcome but keeps the states already passed, unlike OnOnboardingResetted.
    /// </summary>
    public void ExitState() => Pages?.Begin();
    public void OnPreviousScreen() => Pages?.GoBack();
    /// <summary>
    /// Evaluate marks the current state as passed only if its preparation or the refusal page is
    /// shown, then looks for what is left.
    /// </summary>
    public void OnScreenSkipped() => Pages?.Evaluate();
    public void OnOnboardingResetted() => Pages?.Reset();
}
