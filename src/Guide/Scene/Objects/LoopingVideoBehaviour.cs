using Lumavo.AR;

namespace Lumavo.General;

/// <summary>A video that runs round and round while its scene is shown. A silent one rests when nobody looks.</summary>
public sealed class LoopingVideoBehaviour(MeshRenderer frontRenderer, VideoPlayer videoPlayer) : VideoSurfaceBehaviour(frontRenderer, videoPlayer)
{
    private bool _isSceneActive;

    public static void Build(Node root)
    {
        var front = root.Child("Front");
        var surface = front.Add(new MeshRenderer { Mesh = SceneTemplates.Surface, Enabled = false });
        var sound = front.Add(new AudioSource { Spatial = 1 });
        var player = front.Add(new VideoPlayer { Loops = true, Sound = VideoSound.Source, SoundSource = sound });
        root.Add(new LoopingVideoBehaviour(surface, player));
        root.Child("Shadow").Add(new ContactShadow(surface));
    }

    public bool HasAudio() => Player.AudioTrackCount > 0;

    public override Task<Results> DownloadContent(Action<float>? onProgress) => LoadVideo(back: Colour.White, onProgress);

    public override void OnAddedToScene() => Player.Play();

    public override void OnSceneActivated()
    {
        base.OnSceneActivated();
        _isSceneActive = true;
    }

    public override void OnSceneDeactivated()
    {
        _isSceneActive = false;
        Player.Pause();
    }

    protected override void OnUpdate()
    {
        if (!_isSceneActive || Player.Url == null || PlaceCamera.Current is not { } camera) return;
        bool isInView = camera.Sees(Surface!.WorldBounds);
        if (isInView && !Player.IsPlaying) Player.Play();
        else if (!isInView && Player.IsPlaying && !HasAudio()) Player.Pause();
    }
}
