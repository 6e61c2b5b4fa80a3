namespace Lumavo.Helpers;

/// <summary>Starts a video some time after its object has appeared.</summary>
[Content("DelayedVideoAutoplay")]
public sealed class DelayedVideoAutoplay : Component
{
    [Setting("videoPlayer")]
    public VideoPlayer? videoPlayer;

    [Setting("delayTime")]
    public float delayTime = 1;

    protected override void OnEnabled()
    {
        if (videoPlayer.Exists()) videoPlayer.PlaysAtStart = false;
        Timers.After(delayTime, () =>
        {
            if (videoPlayer is { IsDestroyed: false, IsActiveAndEnabled: true }) videoPlayer.Play();
        });
    }
}

/// <summary>Starts a video as soon as its object appears, but not while a scene is being placed.</summary>
[Content("PlayVideoOnEnable")]
public sealed class PlayVideoOnEnable : Component
{
    [Setting("videoPlayer")]
    public VideoPlayer? videoPlayer;

    protected override void OnEnabled()
    {
        var player = videoPlayer ??= Node.Get<VideoPlayer>();
        if (player.Exists() && !player.IsPlaying && !Global.Instance.arSceneManager.areARscenesInitializing) player.Play();
    }
}
