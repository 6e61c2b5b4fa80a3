using Lumavo.UI.GuideMode;
using PlayState = Lumavo.AR.SceneObjects.SyncedVideoPlayerHandler.PlayState;

namespace Lumavo.AR;

// The buttons in front of the picture. They leave it alone while it plays; a tap on it brings them back.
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
        front.Add(new TapTarget()).Tapped += video.ShowUI;
        video._controls.Play.Click += video.OnVideoRePlayButton;
        video._controls.Fullscreen.Click += video.EnterFullscreenMode;
        root.Add(video);
    }

    protected override void FitSurface(float aspect)
    {
        base.FitSurface(aspect);
        _controls.Fit(aspect);
    }

    private void SetUIVisible()
    {
        _controls.Panel.Active = !EditToolbar.IsShown() && HasMediaControls;
        _controls.Fullscreen.Node.Active = ObjectRecord?.allowFullscreenPlayback ?? false;
    }

    private void ShowUI()
    {
        if (!HasMediaControls || !IsActiveAndEnabled) return;
        FadeUI(1);
        _hideUIRun?.Abort();
        _hideUIRun = Timers.After(SecondsWithControls, HideUI);
    }

    private void HideUI()
    {
        if (!IsDestroyed && Player.IsPlaying) FadeUI(0);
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
        if (IsDestroyed) return;
        if (state != PlayState.Validating) _controls.ShowPlayFace(isPlaying: state == PlayState.Playing);
        ShowUI();
    }
}

/// <summary>Play and full screen, each on a small sheet of its own before the picture.</summary>
internal sealed record VideoControls(Node Panel, CanvasGroup Group, Button Play, Button Fullscreen)
{
    /// <summary>A picture's height in units, which sets how large the buttons are on it.</summary>
    private const float Height = 900, Margin = 120, BeforePicture = 0.01f;

    public static VideoControls Build(Node root)
    {
        var panel = root.Child("Controls");
        panel.LocalPosition = new(0, 0, -BeforePicture);
        panel.LocalScale = new(1 / Height);
        return new(panel, panel.Add(new CanvasGroup()), AddButton(panel, "play"), AddButton(panel, "maximize"));
    }

    public void Fit(float aspect) => Fullscreen.Node.Parent!.LocalPosition = new(aspect * Height / 2 - Margin, Margin - Height / 2, 0);

    public void ShowPlayFace(bool isPlaying) => Play.Node.Find<IconImage>()!.Name = isPlaying ? "pause" : "play";

    private static Button AddButton(Node panel, string icon)
    {
        var sheet = panel.Child(icon);
        sheet.Add(new Canvas { Kind = CanvasKind.World });
        sheet.Rect.SizeDelta = new(Pieces.RoundButtonSize);
        var button = sheet.RoundButton(icon);
        button.Node.Rect.Pin(0.5f, 0.5f, Pieces.RoundButtonSize, Pieces.RoundButtonSize);
        return button;
    }
}
