namespace Lumavo.Helpers;

/// <summary>Shows a developer which frame a video is at, beside the wall clock, to compare devices of a group. Nothing here creates it.</summary>
public sealed class ShowVideoFrame : Component
{
    public VideoPlayer? videoPlayer;
    public TextGraphic? fpsText;
    public TextGraphic? clockText;

    protected override void OnUpdate()
    {
        if (videoPlayer is null || fpsText is null || clockText is null) return;
        fpsText.Text = FormattableString.Invariant($"current frame: {videoPlayer.Frame}/{videoPlayer.FrameCount} (FPS: {videoPlayer.FrameRate})");
        clockText.Text = $"current clock: {new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds()}";
    }
}
