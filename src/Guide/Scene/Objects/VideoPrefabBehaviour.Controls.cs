using PlayState = Lumavo.AR.SceneObjects.SyncedVideoPlayerHandler.PlayState;

namespace Lumavo.AR;

// The buttons in front of the picture. They leave it alone while it plays; a tap on it brings them back. The screen reader finds only what is there.
public sealed partial class VideoPrefabBehaviour
{
    private const double SecondsWithControls = 3;
    private const float FadeSeconds = 0.5f;

    private VideoControls _controls = null!;
    private Timer? _hideUIRun;
    private Tween? _uiFade;

    private static bool HasMediaControls => UserManager.CurrentPersona.Can(Access.MediaControls);

    public static void Build(Node root)
    {
        var front = root.Child("Front");
        var surface = front.Add(new MeshRenderer { Mesh = SceneTemplates.Surface, Enabled = false });
        var sound = front.Add(new AudioSource { Spatial = 1 });
        var player = front.Add(new VideoPlayer { Sound = VideoSound.Source, SoundSource = sound });
        front.Add(new BoxCollider());
        var video = new VideoPrefabBehaviour(surface, player) { _controls = VideoControls.Build(root) };
        front.Add(new TapTarget()).Tapped += video.ShowUIAfterTap;
        video._controls.Play.Click += video.OnVideoRePlayButton;
        video._controls.Fullscreen.Click += video.EnterFullscreenMode;
        root.Add(video);
        root.Child("Shadow").Add(new ContactShadow(surface));
    }

    private void SetUIVisible()
    {
        _controls.Panel.Active = !EditToolbar.IsShown() && CaptureView is not { IsOpen: true } && HasMediaControls && !IsAway && _syncedVideoPlayerHandler != null;
        _controls.Fullscreen.Node.Active = ObjectRecord?.allowFullscreenPlayback ?? false;
    }

    /// <summary>The buttons come with the scene.</summary>
    private void ResetUI()
    {
        _uiFade?.Kill();
        _controls.Group.Alpha = 1;
        _controls.Group.Interactable = _controls.Group.BlocksInput = true;
        SetUIVisible();
    }

    /// <summary>They go with it too, but those that had left the picture alone must not come back for that.</summary>
    private void RestUI()
    {
        _hideUIRun?.Abort();
        _uiFade?.Kill();
        if (_controls.Group.Alpha < 0.5f) _controls.Panel.Active = false;
    }

    private void ShowUI()
    {
        if (!HasMediaControls || !IsActiveAndEnabled) return;
        FadeUI(1);
        _hideUIRun?.Abort();
        _hideUIRun = Timers.After(SecondsWithControls, HideUI);
    }

    /// <summary>While the buttons come or go, a tap means nothing.</summary>
    private void ShowUIAfterTap()
    {
        if (_uiFade is not { IsPlaying: true }) ShowUI();
    }

    private void HideUI()
    {
        if (!IsDestroyed && Player.IsPlaying && !ScreenReader.IsActive) FadeUI(0);
    }

    private void FadeUI(float alpha)
    {
        var group = _controls.Group;
        group.Interactable = group.BlocksInput = alpha > 0;
        _uiFade?.Kill();
        _uiFade = group.FadeTo(alpha, FadeSeconds);
    }

    private void OnPlayStateChanged(PlayState state)
    {
        // Showing the first picture takes a moment of playing that nobody asked for.
        if (IsDestroyed || _waitsForStill) return;
        if (state != PlayState.Validating) _controls.ShowPlayFace(isPlaying: state == PlayState.Playing);
        ShowUI();
    }
}

/// <summary>Play and full screen, side by side on a small sheet before the picture's lower edge.</summary>
internal sealed record VideoControls(Node Panel, Canvas Sheet, CanvasGroup Group, Button Play, Button Fullscreen)
{
    /// <summary>A picture's height in units, which sets how large the buttons are on it.</summary>
    private const float Height = 900;

    private const float Gap = 36, BeforePicture = 0.01f, AboveMiddle = -0.36f;

    public static VideoControls Build(Node root)
    {
        var place = root.Child("Controls");
        place.LocalPosition = new(0, AboveMiddle, -BeforePicture);
        var panel = place.Child("Sheet");
        panel.LocalScale = new(1 / Height);
        var sheet = panel.Add(new Canvas { Kind = CanvasKind.World });
        panel.Rect.SizeDelta = new(2 * Pieces.RoundButtonSize + Gap, Pieces.RoundButtonSize);
        panel.Add(new HorizontalLayout { Spacing = Gap, Alignment = Alignment.MiddleCentre });
        return new(panel, sheet, panel.Add(new CanvasGroup()), panel.RoundButton("play"), panel.RoundButton("maximize"));
    }

    public void ShowPlayFace(bool isPlaying) => Play.Node.Find<IconImage>()!.Name = isPlaying ? "pause" : "play";
}
