/*
 * Fills a page's background with its image or film and keeps the countdown, sound, replay and main
 * buttons in step with it. Each time it is enabled, a routine waits until the hub is initialised,
 * registers a listener, and only then requests the film, whose player belongs to the
 * PermissionOnboarding above. The player's progress comes back through that listener and updates
 * the countdown and the share seen. Disabling asks for the film to stop and removes the listener,
 * so a page reacts only while it is seen.
 */
using System.Collections;
using System.Globalization;

namespace Lumavo.UI.Onboarding;

/// <summary>The picture or film behind a page, with what belongs to it: time left, sound, replay, and buttons that wait for it.</summary>
public sealed class OnboardingScreenMedia : Component, IUiComponent
{
    public enum ScreenType { Video = 0, Image = 1 }

    private const float FadeSeconds = 0.3f, ImageButtonDelay = 1, SkipDelay = 1;

    private OnboardingEventsHandler? onboardingEventsHandler;
    private OnboardingVideoPreloader? videoPreloader;
    private OnboardingPreviewImagePreloader? imagePreloader;
    private RawImageAspectFitter? rawImageFitter;
    /// <summary>
    /// Seconds left and percent seen. A countdown of 0 also tells SetImageFromPath that no film has
    /// reported progress yet.
    /// </summary>
    private float videoCountdown, videoCompletionPercentage;
    /// <summary>
    /// Never reset, so a replay or a later visit still reports 100 percent.
    /// </summary>
    private bool videoCompletedOnce;

    /// <summary>Set while the page is seen.</summary>
    private OnboardingListener? listener;

    public required RawImage background { get; init; }
    public Node? replayButton { get; init; }
    public Node? muteButtonNode { get; init; }
    public Button? mainButton { get; init; }
    public Button? skipButton { get; init; }
    public TextGraphic? countdownText { get; init; }

    /// <summary>What only a film of the page's own needs; unseen while another one stands in for it.</summary>
    public Node? tools { get; init; }

    /// <summary>What the countdown stands on; unseen until there is one.</summary>
    public Node? countdownPlace { get; init; }

    public ScreenType screenType = ScreenType.Video;
    public VideoClip? backgroundVideoClip;
    public Texture? backgroundImage;

    /// <summary>An address, or a term whose translation is one.</summary>
    public string videoUrlOrTerm = "";

    /// <summary>A still picture until the film runs.</summary>
    public string screenshotURL = "";

    public bool loop = true;
    public float buttonFadeInDelay = 3;
    /// <summary>
    /// In seconds; what the countdown restarts from on a loop or replay, until the player reports
    /// its own time.
    /// </summary>
    public float videoLength;

    public string VideoUrl => Global.Instance.GetTermTranslationOrTerm(videoUrlOrTerm);

    private VideoPlayer? Film => Node.Above<PermissionOnboarding>()?.videoPlayer;

    protected override void OnCreated()
    {
        rawImageFitter = background.Node.Get<RawImageAspectFitter>();
        if (rawImageFitter is null) Log.Error("A RawImageAspectFitter component is needed in " + background.Node.Name);
        onboardingEventsHandler = Node.Above<OnboardingEventsHandler>();
        if (onboardingEventsHandler is null) Log.Error("A OnboardingEventsHandler should be used with the StateMachine");
        if (screenType == ScreenType.Image) Show(muteButtonNode, false);
        videoPreloader = Node.Above<OnboardingVideoPreloader>();
        imagePreloader = Node.Above<OnboardingPreviewImagePreloader>();
    }

    protected override void OnStarted()
    {
        if (MobileDeviceInfo.GetDeviceType() != MobileDeviceInfo.MobileDeviceType.Tablet) return;
        FitOnTablet();
        // Turning the tablet swaps which side is longer, so the fit has to be worked out again.
        DetectDeviceOrientationChange.Listen(FitOnTablet);
    }

    protected override void OnDestroyed()
    {
        DetectDeviceOrientationChange.Forget(FitOnTablet);
    }

    protected override void OnEnabled()
    {
        Logger.LogToConsole("Onboarding media of " + Node.Name);
        // The hub may not be connected to its controller yet, so the start is left to a routine
        // that can wait.
        StartRoutine(BeginWhenReady());
    }

    protected override void OnDisabled()
    {
        // Asked before the listener is removed, so that HideVideo can still hear the film stop.
        // Without a listener this page never requested a film, and stopping could hit another
        // page's.
        if (Global.isInstantiated && screenType == ScreenType.Video && listener is not null) onboardingEventsHandler!.ResetBackground(ScreenType.Video);
        Show(replayButton, false);
        if (listener is not null) onboardingEventsHandler!.Forget(listener);
        listener = null;
    }

    public void ToggleVideoAudio() => onboardingEventsHandler?.AudioButtonClicked();

    public void ReplayVideo()
    {
        onboardingEventsHandler?.ReplayButtonClicked();
        Show(replayButton, false);
        // Shows the full length at once instead of the old rest, until the player reports again.
        videoCountdown = videoLength;
        FormatCountdown(videoCountdown);
    }

    public void SetAudioMuteButtonStatus()
    {
        if (muteButtonNode is not { Children.Count: > 0 }) return;
        bool isMuted = Preferences.GetInt(PermissionOnboarding.MuteKey) != 0;
        // The first child is the muted sign and the node's own graphic the speaker; one of them is
        // seen at a time.
        muteButtonNode.Children[0].Active = isMuted;
        if (muteButtonNode.Get<Graphic>() is { } speaker) speaker.Enabled = !isMuted;
    }

    /// <summary>A file that is no picture leaves the background as it was.</summary>
    public async void SetImageFromPath(string path)
    {
        try
        {
            var picture = await Texture.Load(path, token: Alive);
            // Loading takes time, and the film may have begun meanwhile; its texture must not be
            // covered by the still picture.
            if (videoCountdown == 0) SetBackground(picture);
        }
        catch (OperationCanceledException)
        {
        }
        catch (Exception problem) when (problem is IOException or InvalidDataException or ArgumentException)
        {
            Log.Warning($"The preview picture {Path.GetFileName(path)} can't be shown: {problem.Message}");
        }
    }

    public static string Countdown(float seconds)
    {
        // Rounded before it is split, so 59.6 becomes 60 and reads 1:00, never 0:60. 75.4 gives
        // 1:15. Halves go to the even number: 2.5 reads 0:02.
        int whole = (int)MathF.Round(seconds);
        return string.Format(CultureInfo.InvariantCulture, "{0}:{1:00}", whole / 60, whole % 60);
    }

    private IEnumerator BeginWhenReady()
    {
        while (onboardingEventsHandler is not { hasInitialized: true }) yield return null;
        // The page may have been left during the wait; registering now would leave a listener that
        // OnDisabled has already missed.
        if (!IsActiveAndEnabled) yield break;
        listener = new()
        {
            LoopPoint = EndOfVideo,
            VideoStarted = ShowVideo,
            VideoStopped = HideVideo,
            VideoPlaying = Follow,
            MuteChanged = SetAudioMuteButtonStatus,
            Next = ReportCompletion,
        };
        // Comes before LoadBackground, or a film that starts at once would go unnoticed.
        onboardingEventsHandler.Listen(listener);
        LoadBackground();
        SetAudioMuteButtonStatus();
        // An image shows its main button after 1 second and skip after 2; a film with the default
        // delay after 3 and 4.
        float delay = screenType == ScreenType.Image ? ImageButtonDelay : buttonFadeInDelay;
        if (mainButton is not null) StartRoutine(FadeIn(mainButton, delay));
        if (skipButton is not null) StartRoutine(FadeIn(skipButton, delay + SkipDelay));
    }

    private void LoadBackground()
    {
        var hub = onboardingEventsHandler!;
        if (screenType == ScreenType.Image)
        {
            if (backgroundImage is not null) SetBackground(backgroundImage);
            return;
        }
        // Loads alongside the film request, which doesn't wait for it.
        if (screenshotURL.Length > 0 && imagePreloader?.GetPathFromMedia(this) is { Length: > 0 } preview) SetImageFromPath(preview);
        string url = VideoUrl;
        string file = videoPreloader?.GetPathFromUrl(url) ?? "";
        // Hidden only when a clip stands in: no stored file but a clip hides the tools, no file
        // and no clip shows them.
        Show(tools, file.Length > 0 || backgroundVideoClip is null);
        // A stored file comes first, then the built-in clip, and streaming last, so the network is
        // used only when neither is there. With no address either, nothing is played.
        if (file.Length > 0) hub.PlayVideo(file, loop, inStorage: true);
        else if (backgroundVideoClip is not null) hub.PlayVideo(backgroundVideoClip, loop);
        else if (url.Length > 0) hub.PlayVideo(url, loop, inStorage: false);
    }

    private void SetBackground(Texture texture)
    {
        background.Texture = texture;
        // HideVideo switches the background off, so a new texture has to bring it back.
        background.Enabled = true;
        rawImageFitter?.UpdateAspectRatio();
    }

    /// <summary>An upright film on a lying tablet is shown whole, everything else fills the screen.</summary>
    private void FitOnTablet()
    {
        if (rawImageFitter is null) return;
        // A film of 1080 by 1920 on a screen of 1280 by 800 is shown whole; turned to 800 by 1280,
        // it fills the screen. Without a player or a known width it counts as not upright.
        bool isUprightFilm = Film is { Width: > 0 } player && player.Height > player.Width;
        rawImageFitter.stretchToFitInParent = Screen.Width > Screen.Height && isUprightFilm;
        rawImageFitter.stretchToEnvelopeParent = !rawImageFitter.stretchToFitInParent;
        rawImageFitter.UpdateAspectRatio();
    }

    private void ShowVideo(Texture texture)
    {
        SetBackground(texture);
        FormatCountdown(videoCountdown);
    }

    private void HideVideo()
    {
        background.Enabled = false;
        // Falls back to the text's own node when the countdown has no place of its own.
        Show(countdownPlace ?? countdownText?.Node, false);
    }

    private void Follow(VideoPlayer player)
    {
        videoCountdown = (float)(player.Length - player.Time);
        // At 10 of 40 seconds, 30 are left and 25 percent is seen. After one full run it stays at
        // 100, though the time starts over.
        videoCompletionPercentage = videoCompletedOnce ? 100 : (float)(player.Time / player.Length * 100);
        FormatCountdown(videoCountdown);
    }

    private void EndOfVideo(bool isLooping)
    {
        videoCompletedOnce = true;
        videoCompletionPercentage = 100;
        // A loop starts again from the full length; otherwise the countdown keeps its last value
        // and replay is offered.
        if (isLooping) videoCountdown = videoLength;
        else Show(replayButton, true);
        FormatCountdown(videoCountdown);
    }

    private void ReportCompletion()
    {
        // The cast cuts off the fraction: 99.9 is reported as 99, so 100 means that the end was
        // reached.
        if (screenType == ScreenType.Video) Global.Instance.firebaseHandler.OnboardingVideoCompletionAnalytics(Node.Name, (int)videoCompletionPercentage);
    }

    private void FormatCountdown(float seconds)
    {
        if (countdownText is null) return;
        Show(countdownPlace ?? countdownText.Node, true);
        countdownText.Text = Countdown(seconds);
    }

    private static IEnumerator FadeIn(Button button, float delay)
    {
        var group = button.Node.GetOrAdd<CanvasGroup>();
        // Locked until the fade has ended, so an unseen button can't be pressed: with a delay of 3
        // seconds it works after about 3.3.
        button.Interactable = false;
        group.Alpha = 0;
        yield return Wait.Seconds(delay);
        group.FadeTo(1, FadeSeconds);
        yield return Wait.Seconds(FadeSeconds);
        button.Interactable = true;
    }

    private static void Show(Node? node, bool visible)
    {
        if (node is not null) node.Active = visible;
    }
}
