namespace Lumavo.UI;

/// <summary>A picture that fills its frame whatever its shape, cut at two sides; fades in once it has come.</summary>
public sealed class CoveringPicture(RawImage image, float focus) : Component, IUiComponent
{
    private const float FadeSeconds = 0.25f;

    protected override void OnRectChanged() => Cut();

    internal async Task Take(Task<Texture?> coming)
    {
        var picture = await coming;
        if (picture is null || !this.Exists()) return;
        Show(picture);
        image.FadeTo(1, FadeSeconds);
    }

    /// <summary>At once; none leaves the frame empty.</summary>
    internal void Show(Texture? picture)
    {
        image.Texture = picture;
        Cut();
    }

    private void Cut()
    {
        var frame = Node.Rect.Size;
        if (image.Texture.OrNull() is not { Height: > 0, Width: > 0 } picture || frame.X <= 0 || frame.Y <= 0) return;
        float share = frame.X / frame.Y * picture.Height / picture.Width;
        image.Part = share < 1 ? new(Math.Clamp(focus - share / 2, 0, 1 - share), 0, share, 1) : new(0, (1 - 1 / share) / 2, 1, 1 / share);
    }
}

public static class CoveringPictures
{
    /// <summary>Leaves no empty frame where there is no picture.</summary>
    public static Node OnlyWith(this Node frame, Task<Texture?> coming)
    {
        HideOnce(coming, frame, isThere: false).Forget();
        return frame;
    }

    /// <summary>What stands in for a picture goes when that has come, for it may be see-through.</summary>
    public static Node OnlyWithout(this Node sign, Task<Texture?> coming)
    {
        HideOnce(coming, sign, isThere: true).Forget();
        return sign;
    }

    private static async Task HideOnce(Task<Texture?> coming, Node node, bool isThere)
    {
        if (await coming is not null == isThere && node.Exists()) node.Active = false;
    }

    /// <summary>Fills the node with a picture that may still be on its way.</summary>
    /// <param name="focus">What stays in view when the sides are cut, as a share of the width.</param>
    public static CoveringPicture Cover(this Node frame, Task<Texture?> coming, float radius = 0, float focus = 0.5f)
    {
        var inner = frame.Child("Image");
        inner.Rect.Fill();
        var image = inner.Add(new RawImage { Colour = Colour.White.WithAlpha(0), Radii = new(radius), TakesTouches = false });
        var cover = inner.Add(new CoveringPicture(image, focus));
        cover.Take(coming).Forget();
        return cover;
    }
}
