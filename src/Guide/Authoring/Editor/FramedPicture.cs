/*
 * Fits a texture into the frame of its node, either by cropping it to fill the frame or by
 * shrinking or enlarging it to stand whole inside a margin. Show sets the texture and fades it in;
 * Fit does the measuring, and runs again whenever the frame changes its size. Which way is taken
 * is read from the picture's own edge pixels.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>A picture in a frame of another shape. Photos and films fill it; what is cut out stands whole in it.</summary>
internal sealed class FramedPicture(RawImage image, float radius = Pieces.PictureRadius) : Component, IUiComponent
{
    private const float Around = 24;

    public static FramedPicture Build(Node frame, float radius = Pieces.PictureRadius)
    {
        var image = frame.Child("Image").Add(new RawImage { Colour = Colour.White.WithAlpha(0), TakesTouches = false });
        return frame.Add(new FramedPicture(image, radius));
    }

    /// <summary>Comes in softly; none is gone at once.</summary>
    public void Show(Texture? picture)
    {
        const float seconds = 0.2f;
        // A fade still running for the last picture would otherwise go on working on the new one.
        Tweens.Kill(image);
        image.Colour = Colour.White.WithAlpha(0);
        image.Texture = picture;
        Fit();
        if (picture != null) image.FadeTo(1, seconds);
    }

    protected override void OnRectChanged() => Fit();

    private void Fit()
    {
        var frame = Node.Rect.Size;
        // A frame not laid out yet, or no larger than the two margins of 24, leaves no room to
        // divide. The next change of its size tries again.
        if (image.Texture.OrNull() is not { } picture || frame.X <= 2 * Around || frame.Y <= 2 * Around) return;
        var size = new Vector2(picture.Width, picture.Height);
        if (IsCutOut(picture))
        {
            var room = (frame - new Vector2(2 * Around)) / size;
            size *= MathF.Min(room.X, room.Y);
            image.Node.Rect.Pin(0.5f, 0.5f, size.X, size.Y);
            (image.Part, image.Radii) = (new(0, 0, 1, 1), default);
            return;
        }
        var share = frame / size;
        // The larger share becomes 1 and the other tells how much is seen. A square picture in a
        // frame of 400 by 200 gives (1, 0.5), so the middle half of its height shows.
        share /= MathF.Max(share.X, share.Y);
        image.Node.Rect.Fill();
        (image.Part, image.Radii) = (new((1 - share.X) / 2, (1 - share.Y) / 2, share.X, share.Y), new(radius));
    }

    /// <summary>Something shows through at its edge.</summary>
    private static bool IsCutOut(Texture picture)
    {
        int right = picture.Width - 1, top = picture.Height - 1;
        // Readability is asked first, since pixels can't be fetched without it; an unreadable
        // picture counts as a photo.
        return picture.IsReadable && (IsClear(0, 0) || IsClear(right, 0) || IsClear(0, top) || IsClear(right, top) || IsClear(0, top / 2) || IsClear(right, top / 2));

        bool IsClear(int x, int y) => picture.GetPixel(x, y).A < 0.5f;
    }
}
