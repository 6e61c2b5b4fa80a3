namespace Lumavo.Vedir;

/// <summary>The page with the picture or film that was taken or picked.</summary>
public sealed class Gallery : UIGroup
{
    /// <summary>Shows the picture, or the film's frames.</summary>
    public required RawImage previewImage { get; init; }

    public required VideoPlayer videoPlayer { get; init; }

    /// <summary>Width over height of what is shown.</summary>
    public float AspectRatio { get; private set; } = 1;

    public event Action? AspectRatioChanged;

    /// <summary>Takes over the picture: it is freed with the next one.</summary>
    public void SetPreviewImage(Texture picture)
    {
        Clear();
        previewImage.Texture = picture;
        SetAspectRatio(picture.Width / (float)picture.Height);
    }

    /// <summary>Plays at once, with its sound; the picture comes with the first frame.</summary>
    public void SetVideo(string file, float aspectRatio)
    {
        Clear();
        SetAspectRatio(aspectRatio);
        videoPlayer.Url = file;
        videoPlayer.TellsFrames = true;
        videoPlayer.Play();
    }

    public bool IsVideoPlaying() => videoPlayer.IsPlaying;

    public void PlayVideo() => videoPlayer.Play();

    public void PauseVideo() => videoPlayer.Pause();

    /// <summary>Frees what was shown.</summary>
    public void Clear()
    {
        videoPlayer.Stop();
        videoPlayer.Url = null;
        var shown = previewImage.Texture;
        previewImage.Texture = null;
        if (shown.Exists() && shown != videoPlayer.Texture) shown.Destroy();
    }

    internal void TakeFirstFrame(VideoPlayer player, long frame)
    {
        player.TellsFrames = false;
        previewImage.Texture = player.Texture;
        SetAspectRatio(player.Texture!.Width / (float)player.Texture.Height);
    }

    private void SetAspectRatio(float ratio)
    {
        AspectRatio = ratio;
        AspectRatioChanged.Raise();
    }
}
