/*
 * Plays, pauses and ends the film and decides what the plane shows. Playing goes through
 * PlaySynced, which announces this film's Id before it starts. Thumbnail and film pictures alike
 * reach the plane through PutOnPlane, while Fit gives film and controls the picture's proportions.
 * Fading touches only the alpha of the plane's tint.
 */
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

// What the film does, and what is seen of it in the scene.
public partial class ContentLocalization
{
    private const float FadeInSeconds = 1, FadeOutSeconds = 0.5f;
    private const string Tint = "_TintColor";

    private Tween? planeFade;

    /// <summary>
    /// Null once the plane is gone; whoever gets a material here may therefore use videoPlane
    /// without a further check.
    /// </summary>
    private Material? Plane => videoPlane.OrNull()?.Material;

    [Operation]
    public void PlayVideo()
    {
        PlaySynced();
        if (onlyFullscreen) EnterFullscreenMode();
    }

    [Operation]
    public void PauseVideo() => _syncedVideoPlayerHandler?.Pause();

    /// <summary>Back to the start, where it can be played again.</summary>
    [Operation]
    public void StopVideo()
    {
        // The film ends before the still is shown, and the play button is back even when there is
        // no handler.
        EndFilm();
        if (_syncedVideoPlayerHandler != null) RestAtStart();
    }

    [Operation]
    public void FadeIn() => FadePlane(1, FadeInSeconds);

    [Operation]
    public void FadeOut() => FadePlane(0, FadeOutSeconds);

    private void PlaySynced()
    {
        if (_syncedVideoPlayerHandler == null) return;
        videoPlayer!.TellsFrames = true;
        // The Id goes along so that PauseForOthers can tell this film from another and does not
        // pause the one about to play.
        MediaManager.Instance?.OnPauseTriggered.Raise(Id);
        _syncedVideoPlayerHandler.Play();
    }

    /// <summary>The last picture stays.</summary>
    private void EndFilm()
    {
        if (videoPlayer.Exists()) videoPlayer.Stop();
        MarkPlaying(false);
    }

    private void RestAtStart()
    {
        ShowStill();
        ShowUI();
    }

    private void PauseForOthers(int playing)
    {
        if (playing != Id) PauseVideo();
    }

    /// <summary>The thumbnail, or else the film's first picture, as soon as it is prepared.</summary>
    private void ShowStill()
    {
        // A thumbnail spares preparing the film; without one, nothing is put on the plane yet and
        // the film is only asked to prepare.
        if (videoThumbnail.Exists())
        {
            Fit(videoThumbnail.Width, videoThumbnail.Height);
            PutOnPlane(videoThumbnail);
            return;
        }
        if (!videoPlayer.Exists()) return;
        videoPlayer.TellsFrames = true;
        videoPlayer.Prepare();
    }

    private void ShowFrame(VideoPlayer player, long frame) => PutOnPlane(player.Texture);

    private void PutOnPlane(Texture? picture)
    {
        if (Plane is not { } material) return;
        if (material.MainTexture != picture) material.MainTexture = picture;
        // Without a picture the plane is hidden, and a film meant only for the whole screen never
        // shows it here.
        videoPlane!.Visible = picture.Exists() && !onlyFullscreen;
    }

    private void TakeUpFilm(VideoPlayer player)
    {
        FitFilm(player);
        // A film that is playing, or that has a thumbnail, keeps its time.
        if (!player.IsPlaying && !videoThumbnail.Exists()) player.Time = 0;
    }

    /// <summary>Some films have pixels that are wider than high.</summary>
    private void FitFilm(VideoPlayer player)
    {
        float width = player.Width, height = player.Height;
        if (player.PixelAspect is { Denominator: not 0 } pixel)
        {
            float ratio = (float)pixel.Numerator / pixel.Denominator;
            // One side grows and neither shrinks: 720 by 576 at 16:15 becomes 768 by 576, and 720
            // by 480 at 8:9 becomes 720 by 540. A ratio of 0 changes nothing.
            if (ratio > 1) width *= ratio;
            else if (ratio > 0) height /= ratio;
        }
        Fit(MathF.Round(width), MathF.Round(height));
    }

    /// <summary>The height stays; film and controls take the picture's width.</summary>
    private void Fit(float width, float height)
    {
        // Sizes of 0 would spoil the division, so the old proportions stay. For 1920 by 1080 the
        // film's X scale is about 1.78, and controls 200 high become about 356 wide.
        if (!videoPlayer.Exists() || !(width > 0 && height > 0)) return;
        videoPlayer.Node.LocalScale = new Vector3(width / height, 1, 1);
        if (uiCanvas.Exists()) uiCanvas.Node.Rect.SizeDelta = uiCanvas.Node.Rect.SizeDelta with { X = uiCanvas.Node.Rect.SizeDelta.Y * width / height };
    }

    private void SetOpacity(float alpha)
    {
        if (Plane is { } material) material.Set(Tint, material.GetColour(Tint).WithAlpha(alpha));
    }

    private void FadePlane(float alpha, float seconds)
    {
        // Two fades at once would both write the alpha. The new one starts from the present value,
        // so a fade turned back half way does not jump.
        planeFade?.Kill();
        if (Plane is { } material) planeFade = Tweens.To(material, () => material.GetColour(Tint).A, SetOpacity, alpha, seconds);
    }
}
