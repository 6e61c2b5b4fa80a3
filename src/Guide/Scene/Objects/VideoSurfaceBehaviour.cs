using System.Numerics;

namespace Lumavo.AR;

/// <summary>A flat surface, as high as its record says, on which a video runs.</summary>
public abstract class VideoSurfaceBehaviour(MeshRenderer frontRenderer, VideoPlayer videoPlayer) : TimedSurfaceBehaviour
{
    private const float ToastSeconds = 12;

    protected bool isAlphaPackedVideo;

    /// <summary>It ships with the program; other videos come as files.</summary>
    protected bool IsOwnClip { get; private set; }

    /// <summary>The colour in which the picture is seen from behind.</summary>
    protected virtual Colour Back => Colour.White;

    protected VideoPlayer Player => videoPlayer;

    protected internal override Renderer? Surface => frontRenderer;

    public VideoPlayer GetVideoPlayer() => videoPlayer;

    protected override void OnEnabled()
    {
        videoPlayer.Prepared += FitSurface;
        videoPlayer.FrameReady += ShowPicture;
        videoPlayer.Failed += GiveUp;
        videoPlayer.TellsFrames = true;
    }

    protected override void OnDisabled()
    {
        videoPlayer.Prepared -= FitSurface;
        videoPlayer.FrameReady -= ShowPicture;
        videoPlayer.Failed -= GiveUp;
    }

    /// <summary>A film that breaks off keeps its last picture, and may be played again. One that never had any is missing.</summary>
    protected virtual void GiveUp(VideoPlayer player, string reason)
    {
        if (player.Texture == null) ShowSurface(false);
        if (player.Fault == VideoFault.NoDecoder) Global.Instance.infoOverlay.ShowTerm("Toast.DecoderMissing", Icon.Warning, timeout: ToastSeconds);
        else if (player.Fault == VideoFault.Source) ContentPopups.ShowDamaged(Path.GetFileName(player.Url!.Split('?')[0]));
    }

    internal override void TakeLook() => SurfaceMaterial?.Set("_BackColor", Back);

    /// <summary>Its first picture comes when the scene is shown: a hidden player rests.</summary>
    protected async Task<Results> LoadVideo(Action<float>? onProgress)
    {
        var record = ObjectRecord!;
        TakeTimes(record);
        var loaded = string.IsNullOrEmpty(record.videoPath) ? null : await UploadDownloadManager.LoadAsset<VideoClip>(record.videoPath, onProgress);
        if (IsDestroyed || loaded?.Result is not { } video || (video.videoClip?.Path ?? video.videoPath) is not { Length: > 0 } source)
        {
            loaded?.Result?.GiveBack();
            onProgress?.Invoke(1);
            return Results.Failure;
        }
        Alive.Register(video.GiveBack);
        // Only the content server marks such videos itself.
        isAlphaPackedVideo = video.isTransparentVideo || (!video.isFromWebCMS && record.isAlphaPackedVideo);
        // Full screen goes by the record.
        record.isAlphaPackedVideo = isAlphaPackedVideo;
        frontRenderer.Material = new Material(isAlphaPackedVideo ? "VideoAlphaPacked" : "Video");
        TakeLook();
        TakeLight();
        IsOwnClip = video.videoClip != null;
        videoPlayer.Url = source;
        return Results.Success;
    }

    /// <summary>The height stays as it is; the width follows the picture and the shape of its pixels.</summary>
    private void FitSurface(VideoPlayer player)
    {
        if (player.Height == 0) return;
        float packed = isAlphaPackedVideo ? 2 : 1;
        float width = player.Width / packed, height = player.Height;
        if (player.PixelAspect is { Denominator: not 0 } pixel)
        {
            float ratio = (float)pixel.Numerator / pixel.Denominator;
            // Packed videos with wide pixels are stored at half their width once more.
            if (ratio > 1) width *= ratio / packed;
            else if (ratio > 0) height /= ratio;
        }
        frontRenderer.Node.LocalScale = new Vector3(MathF.Round(width) / MathF.Round(height), 1, 1);
    }

    /// <summary>Until there is a picture, the surface stays away.</summary>
    protected virtual void ShowPicture(VideoPlayer player, long frame)
    {
        if (SurfaceMaterial is { } material && material.MainTexture != player.Texture) material.MainTexture = player.Texture;
        frontRenderer.Enabled = true;
    }
}
