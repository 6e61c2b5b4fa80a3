using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>A picture in a frame of another shape. Photos and films fill it; what is cut out stands whole in it.</summary>
internal sealed class FramedPicture(RawImage image, float radius = Pieces.PictureRadius) : Component, IUiComponent
{
    private const float Around = 24;

    private bool isCutOut;

    public static FramedPicture Build(Node frame, float radius = Pieces.PictureRadius)
    {
        var image = frame.Child("Image").Add(new RawImage { Colour = Colour.White.WithAlpha(0), TakesTouches = false });
        return frame.Add(new FramedPicture(image, radius));
    }

    /// <summary>Comes in softly; none is gone at once.</summary>
    public void Show(Texture? picture, bool cutOut = false)
    {
        const float seconds = 0.2f;
        Tweens.Kill(image);
        image.Colour = Colour.White.WithAlpha(0);
        (image.Texture, isCutOut) = (picture, cutOut);
        Fit();
        if (picture != null) image.FadeTo(1, seconds);
    }

    protected override void OnRectChanged() => Fit();

    private void Fit()
    {
        var frame = Node.Rect.Size;
        if (image.Texture.OrNull() is not { } picture || frame.X <= 2 * Around || frame.Y <= 2 * Around) return;
        var size = new Vector2(picture.Width, picture.Height);
        if (isCutOut)
        {
            var room = (frame - new Vector2(2 * Around)) / size;
            size *= MathF.Min(room.X, room.Y);
            image.Node.Rect.Pin(0.5f, 0.5f, size.X, size.Y);
            (image.Part, image.Radii) = (new(0, 0, 1, 1), default);
            return;
        }
        var share = frame / size;
        share /= MathF.Max(share.X, share.Y);
        image.Node.Rect.Fill();
        (image.Part, image.Radii) = (new((1 - share.X) / 2, (1 - share.Y) / 2, share.X, share.Y), new(radius));
    }
}
