/*
 * Swaps the sprite or texture on its node when the screen turns, listening only while enabled.
 */
namespace Lumavo.UI.Theming;

/// <summary>Shows one picture on an upright screen and another on a lying one.</summary>
[Content("ApplyImageByOrientation")]
public sealed class ApplyImageByOrientation : Component
{
    [Setting("portraitImage")]
    public Sprite? portraitImage;

    [Setting("landscapeImage")]
    public Sprite? landscapeImage;

    protected override void OnEnabled() => DetectDeviceOrientationChange.Listen(ApplyTheme);

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(ApplyTheme);

    public void ApplyTheme()
    {
        bool isLying = DetectDeviceOrientationChange.GetDeviceOrientation() == ScreenOrientation.LandscapeLeft;
        // Lying without a landscape picture falls back to the portrait one; with no picture to
        // use, the node keeps what it shows.
        if ((isLying && landscapeImage is not null ? landscapeImage : portraitImage) is not { } picture) return;
        if (Node.Get<Image>() is { } image) image.Sprite = picture;
        if (Node.Get<RawImage>() is not { } raw) return;
        raw.Texture = picture.Texture;
        // Comes after the new texture is set, so the fitter doesn't measure the old one.
        Node.Get<RawImageAspectFitter>()?.UpdateAspectRatio();
    }
}
