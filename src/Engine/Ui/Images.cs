using System.Numerics;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

public enum FillKind
{
    None,
    Horizontal,
    Vertical,

    /// <summary>Clockwise from the top.</summary>
    Radial,
}

/// <summary>A sprite or a plain colour, also as nine slices or shown only in part.</summary>
[Content("Image")]
public class Image : Graphic
{
    /// <summary>None shows the plain colour.</summary>
    [Setting] public Sprite? Sprite { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Share of the picture that is shown, 0 to 1.</summary>
    [Setting] public float Fill { get; set => Change(ref field, value); } = 1;

    [Setting] public FillKind FillKind { get; set => Change(ref field, value); }

    /// <summary>Fits the picture inside the rectangle instead of stretching it.</summary>
    [Setting] public bool KeepsAspect { get; set => Change(ref field, value); }

    /// <summary>Nine-slice borders in the sprite's pixels.</summary>
    [Setting] public Padding Borders { get; set => Change(ref field, value); }

    [Setting] public float PixelsPerUnitMultiplier { get; set => Change(ref field, value); } = 1;

    internal override bool IsOpaque => Sprite is null && FillKind == FillKind.None && Ink.A >= 1 && Material is null && Node.Get<Gradient>() is null;

    internal override Texture? Source => Sprite?.Texture;

    internal override Rectangle SourcePart => Sprite is { } sprite ? Pictures.Share(sprite) : new(0, 0, 1, 1);

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        if (FillKind != FillKind.None && Fill < 1)
        {
            if (Fill <= 0) return;
            canvas.Save();
            Cut(canvas, size);
        }
        if (Sprite is not { } sprite) Shapes.Fill(canvas, size, Shape, Brush(size));
        else if (Borders != default) Pictures.PaintSlices(canvas, sprite, size, Borders, PixelsPerUnitMultiplier, Ink);
        else PaintPicture(canvas, sprite, size);
        if (FillKind != FillKind.None && Fill < 1) canvas.Restore();
    }

    private void PaintPicture(SKCanvas canvas, Sprite sprite, Vector2 size)
    {
        var part = sprite.Rectangle;
        if (!KeepsAspect || part.Width <= 0 || part.Height <= 0)
        {
            Pictures.Paint(canvas, sprite.Texture, part, size, Shape, Ink, this);
            return;
        }
        float scale = Math.Min(size.X / part.Width, size.Y / part.Height);
        var fitted = part.Size * scale;
        var offset = (size - fitted) / 2;
        canvas.Translate(offset.X, offset.Y);
        Pictures.Paint(canvas, sprite.Texture, part, fitted, Shape, Ink, this);
        canvas.Translate(-offset.X, -offset.Y);
    }

    private void Cut(SKCanvas canvas, Vector2 size)
    {
        if (FillKind == FillKind.Horizontal) canvas.ClipRect(new(0, 0, size.X * Fill, size.Y), antialias: true);
        else if (FillKind == FillKind.Vertical) canvas.ClipRect(new(0, size.Y * (1 - Fill), size.X, size.Y), antialias: true);
        else
        {
            float reach = size.Length();
            using var outline = new SKPathBuilder();
            outline.MoveTo(size.X / 2, size.Y / 2);
            outline.ArcTo(new SKRect(size.X / 2 - reach, size.Y / 2 - reach, size.X / 2 + reach, size.Y / 2 + reach), -90, Fill * 360, false);
            outline.Close();
            using var slice = outline.Detach();
            canvas.ClipPath(slice, antialias: true);
        }
    }
}

/// <summary>An image with a radius per corner; radii beyond half the height make a pill.</summary>
[Content("RoundedImage")]
public sealed class RoundedImage : Image
{
    [Setting] public Corners Radii { get; set => Change(ref field, value); } = new(48);

    internal override Corners Shape => Radii;
}

/// <summary>Shows a texture, also a live one, or a part of it.</summary>
[Content("RawImage")]
public sealed class RawImage : Graphic
{
    private Texture? handedOver;

    [Setting] public Texture? Texture { get; set => Change(ref field, value); }

    /// <summary>Part of the texture, each value from 0 to 1; beyond that a repeating texture goes on sideways.</summary>
    [Setting] public Rectangle Part { get; set => Change(ref field, value); } = new(0, 0, 1, 1);

    [Setting] public Corners Radii { get; set => Change(ref field, value); }

    internal override Corners Shape => Radii;

    internal override Texture? Source => Texture;

    internal override Rectangle SourcePart => Part;

    internal override bool IsLive => base.IsLive || Texture.OrNull() is { IsLarge: true, IsOnGpu: true };

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        if (Texture.OrNull() is not { } texture) return;
        if (texture.IsLarge && texture != handedOver) HandOver(texture).Forget();
        if (texture.Wrap == TextureWrap.Clamp)
        {
            Paint(canvas, texture, Part, size);
            return;
        }
        for (float tile = MathF.Floor(Part.X); tile < Part.Right; tile++)
        {
            float left = Math.Max(Part.X, tile), right = Math.Min(Part.Right, tile + 1);
            int saved = canvas.Save();
            canvas.Translate((left - Part.X) / Part.Width * size.X, 0);
            Paint(canvas, texture, Part with { X = left - tile, Width = right - left }, size with { X = (right - left) / Part.Width * size.X });
            canvas.RestoreToCount(saved);
        }
    }

    /// <summary>A large picture is painted only until the GPU has it: pages grow and shrink, and it would be painted anew for each size.</summary>
    private async Task HandOver(Texture texture)
    {
        handedOver = texture;
        await Uploads.Finish(texture);
        if (texture.IsOnGpu && this.Exists()) Repaint();
    }

    private void Paint(SKCanvas canvas, Texture texture, Rectangle share, Vector2 size)
    {
        var part = new Rectangle(share.X * texture.Width, share.Y * texture.Height, share.Width * texture.Width, share.Height * texture.Height);
        Pictures.Paint(canvas, texture, part, size, Radii, Ink, this);
    }
}
