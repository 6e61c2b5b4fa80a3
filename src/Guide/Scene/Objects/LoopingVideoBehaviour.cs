namespace Lumavo.General;

/// <summary>A video that runs round and round while its scene is shown. A silent one rests when nobody looks.</summary>
public sealed class LoopingVideoBehaviour(MeshRenderer frontRenderer, VideoPlayer videoPlayer) : VideoSurfaceBehaviour(frontRenderer, videoPlayer)
{
    private const string CheckTarget = "Visibility Check Target";

    /// <summary>The video follows the visitor's eye: it runs while the scene is shown, or once an author has put it down.</summary>
    private bool _isWatched;

    /// <summary>What has to be in view; a part of its own where the surface alone would tell too little.</summary>
    public Renderer visibilityCheckRenderer { get; private set; } = frontRenderer;

    public static void Build(Node root)
    {
        var front = root.Child("Front");
        var surface = front.Add(new MeshRenderer { Mesh = SceneTemplates.Surface, Enabled = false });
        var sound = front.Add(new AudioSource { Spatial = 1 });
        var player = front.Add(new VideoPlayer { Loops = true, Sound = VideoSound.Source, SoundSource = sound });
        root.Add(new LoopingVideoBehaviour(surface, player));
        root.Child("Shadow").Add(new ContactShadow(surface));
    }

    protected override void OnCreated()
    {
        if (Node.FindChildByName(CheckTarget)?.Get<Renderer>() is { } target) visibilityCheckRenderer = target;
        OnDropped += () => _isWatched = true;
    }

    /// <summary>What comes as a file from elsewhere counts as silent: nobody is to hear a scene behind their back.</summary>
    public bool HasAudio() => IsOwnClip && Player.AudioTrackCount > 0;

    public override async Task<Results> DownloadContent(Action<float>? onProgress)
    {
        var result = await LoadVideo(onProgress);
        if (result == Results.Success && Player.IsActiveAndEnabled) Player.Play();
        return result;
    }

    public override void OnAddedToScene() => Player.Play();

    public override void OnSceneActivated()
    {
        Player.Stop();
        _isWatched = true;
        base.OnSceneActivated();
    }

    public override void OnSceneDeactivated()
    {
        _isWatched = false;
        Player.Pause();
    }

    /// <summary>Else it would be tried again in every frame.</summary>
    protected override void GiveUp(VideoPlayer player, string reason)
    {
        _isWatched = false;
        base.GiveUp(player, reason);
    }

    protected override void OnUpdate()
    {
        if (!_isWatched || Player.Url == null || PlaceCamera.Current is not { } camera) return;
        bool isAway = Surface is { Visible: false };
        bool isInView = !isAway && visibilityCheckRenderer.IsVisibleFrom(camera);
        // Whoever turns towards it finds its first picture there.
        bool hasPicture = Player.Frame >= 0;
        if (!Player.IsPlaying && (isInView || !hasPicture)) Player.Play();
        else if (Player.IsPlaying && !isInView && hasPicture && (isAway || !HasAudio())) Player.Pause();
    }
}
