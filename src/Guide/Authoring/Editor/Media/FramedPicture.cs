/*
 * Fits a texture into the frame of its node: cropped to fill it, or whole inside a margin where
 * the caller says that it is cut out. That answer is kept, because Fit runs again without the
 * caller when the frame changes its size.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A picture in a frame of another shape. Photos and films fill it; what is cut out stands whole in it.</summary>
internal sealed class FramedPicture(RawImage image) : Component, IUiComponent
{
    private const float Around = 24;

    private bool isCutOut;

    public void Show(Texture? picture, bool cutOut = false)
    {
        (image.Texture, isCutOut) = (picture, cutOut);
        Fit();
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
        // A picture of 600 by 300 in a frame of 300 by 200 gives (0.75, 1): full height, with an
        // eighth cut off at each side.
        share /= MathF.Max(share.X, share.Y);
        image.Node.Rect.Fill();
        (image.Part, image.Radii) = (new((1 - share.X) / 2, (1 - share.Y) / 2, share.X, share.Y), new(Pieces.PictureRadius));
    }
}
