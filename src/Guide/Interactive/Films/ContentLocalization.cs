/*
 * Shows the film and nodes that fit the visitor's language and follows the film's play state.
 * Enabling leads through StartPrefab to ApplyLanguage, which picks an entry and hands its clip to
 * Use; Use builds a SyncedVideoPlayerHandler, whose state changes come back through Follow. Later
 * language changes enter at ApplyLanguage, too. _currentLanguage guards that path: while it equals
 * the current code nothing is rebuilt, so stopping and resetting clear it first.
 */
using PlayState = Lumavo.AR.SceneObjects.SyncedVideoPlayerHandler.PlayState;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>A film in the scene, with what belongs to it, in the language of the visitor.</summary>
[Content("ContentLocalization")]
public partial class ContentLocalization : ContentSceneBehaviour, IInteractivePrefab
{
    /// <summary>Its node is widened to the film's shape.</summary>
    [Setting] public VideoPlayer? videoPlayer;

    /// <summary>
    /// playOnAwake decides whether a new film starts by itself, and onlyFullscreen then decides
    /// where; without playOnAwake the film rests at its start in both cases.
    /// </summary>
    [Setting] public bool playOnAwake, videoLoop, canFade, onlyFullscreen, ignoreGlobalPause;

    /// <summary>Away in languages without a film.</summary>
    [Setting] public Node? videoControls;

    [Setting] public Node? playButton, pauseButton;
    [Setting] public Renderer? videoPlane;
    [Setting] public Canvas? uiCanvas;
    [Setting("localizedContent", "LocalizedContent")] public ContentLocalizationData[] localizedContent = [];

    /// <summary>Stands on the plane while nothing plays.</summary>
    [Setting] public Texture? videoThumbnail;

    [Setting] public InteractivePrefabBoolEvent EnterFullScreen = new(), ExitFullScreen = new();

    private SyncedVideoPlayerHandler? _syncedVideoPlayerHandler;
    /// <summary>
    /// The entry whose nodes were switched on last, kept so that they can be hidden before another
    /// entry is shown.
    /// </summary>
    private ContentLocalizationData? shown;
    /// <summary>
    /// Null means that no language counts as applied, so the next ApplyLanguage does its full work.
    /// </summary>
    private string? _currentLanguage;

    public virtual void PreparePrefab() { }

    [Operation]
    public virtual void StartPrefab()
    {
        // Removing the handlers first keeps them from being attached twice when this operation is
        // called while the prefab already runs.
        StopListening();
        Localisation.Localised += ApplyLanguage;
        ScreenReader.StateChanged += ShowUI;
        if (!ignoreGlobalPause && MediaManager.Instance is { } media) media.OnPauseTriggered += PauseForOthers;
        if (CaptureView is { } capture)
        {
            capture.OnViewWillBecomeVisible += ForceHideUI;
            capture.OnViewDidBecomeInvisible += ShowUI;
        }
        ApplyLanguage();
    }

    [Operation]
    public virtual void StopPrefab()
    {
        StopListening();
        EndFilm();
        // Without this, a restart in the same language would return early from ApplyLanguage and
        // leave the film ended.
        _currentLanguage = null;
    }

    [Operation]
    public virtual void ResetPrefab()
    {
        EndFilm();
        _currentLanguage = null;
        ApplyLanguage();
    }

    public override void OnAddedToScene() => SetOpacity(1);

    public override void OnSceneActivated()
    {
        if (canFade) FadeIn();
    }

    public override void OnSceneDeactivated()
    {
        if (canFade) FadeOut();
    }

    protected override void OnCreated()
    {
        _uiCanvasGroup = uiCanvas.OrNull()?.Node.GetOrAdd<CanvasGroup>();
        MarkPlaying(false);
        Fullscreen.Listen();
    }

    protected override void OnEnabled()
    {
        if (onlyFullscreen && uiCanvas.Exists()) uiCanvas.Node.Active = false;
        if (videoPlayer.Exists())
        {
            // Attached before StartPrefab, because that call may already set a clip and start it.
            videoPlayer.Prepared += TakeUpFilm;
            videoPlayer.FrameReady += ShowFrame;
        }
        StartPrefab();
    }

    protected override void OnDisabled()
    {
        if (videoPlayer.Exists())
        {
            videoPlayer.Prepared -= TakeUpFilm;
            videoPlayer.FrameReady -= ShowFrame;
        }
        StopPrefab();
        hiding?.Abort();
    }

    protected override void OnDestroyed()
    {
        Fullscreen.Dispose();
        _syncedVideoPlayerHandler?.Dispose();
    }

    private void StopListening()
    {
        Localisation.Localised -= ApplyLanguage;
        ScreenReader.StateChanged -= ShowUI;
        // PauseForOthers is removed whatever ignoreGlobalPause says now, since the setting may
        // have changed after StartPrefab read it.
        if (MediaManager.isInstantiated && MediaManager.Instance is { } media) media.OnPauseTriggered -= PauseForOthers;
        if (CaptureView is not { } capture) return;
        capture.OnViewWillBecomeVisible -= ForceHideUI;
        capture.OnViewDidBecomeInvisible -= ShowUI;
    }

    /// <summary>Languages without an entry take the first one; an entry without a film shows its nodes only.</summary>
    private void ApplyLanguage()
    {
        if (Localisation.CurrentCode == _currentLanguage) return;
        _currentLanguage = Localisation.CurrentCode;
        if (localizedContent.Length == 0)
        {
            Node.Active = false;
            return;
        }
        shown?.Show(false);
        // A matching entry that has neither clip nor nodes is passed over as well: with "fr"
        // current and an empty "fr" entry, the first entry is shown.
        shown = Array.Find(localizedContent, entry => entry.languageCode == _currentLanguage && (entry.videoClip != null || entry.contentObjects.Length > 0))
            ?? localizedContent[0];
        shown.Show(true);
        if (videoPlayer.Exists()) Use(videoPlayer, shown.videoClip);
    }

    private void Use(VideoPlayer player, VideoClip? film)
    {
        player.Node.Active = film != null;
        if (videoControls.Exists()) videoControls.Active = film != null;
        // The handler belongs to one clip, so the old one goes before the player gets another, and
        // also when the new entry has no film.
        _syncedVideoPlayerHandler?.Dispose();
        _syncedVideoPlayerHandler = null;
        EndFilm();
        if (film == null) return;

        (player.Clip, player.Loops) = (film, videoLoop);
        _syncedVideoPlayerHandler = new SyncedVideoPlayerHandler(player, ObjectRecord ?? new SceneObjectRecord { objectID = Node.Name });
        // Attached before any of the starts below, so that Follow hears the first change of state.
        _syncedVideoPlayerHandler.OnPlayStateChanged += Follow;
        if (onlyFullscreen && playOnAwake) EnterFullscreenMode();
        else if (playOnAwake) PlaySynced();
        else RestAtStart();
    }

    private void Follow(PlayState state)
    {
        // A change of state may still arrive after this object is gone, when its nodes must not be
        // touched.
        if (IsDestroyed) return;
        MarkPlaying(state == PlayState.Playing);
        if (state == PlayState.Stopped) ShowStill();
        ShowUI();
    }
}
