/*
 * Draws the painted surfaces of runs and live graphics at given places, either through a Composer
 * on the GPU or onto a Skia canvas. A mask holds from PushMask until its matching PopMask, so the
 * two have to be called in pairs around the draws they cover. Rectangles come in layer units with
 * y up, while a run's pixels count downwards, so both targets turn the vertical axis over. For
 * live graphics the canvas target relies on Pictures.Paint.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Puts painted runs and live textures over each other: the GPU, or a picture in memory.</summary>
internal interface ILayerTarget
{
    void PushMask(in Matrix4x4 toCanvas, Rectangle area, Corners radii);
    void PopMask();

    /// <param name="seen">The pixels to be shown.</param>
    /// <param name="area">Where they stand, in the units of their layer.</param>
    void Draw(PaintRun run, SKRectI seen, Rectangle area, in Matrix4x4 toCanvas, float alpha);
    void DrawLive(Graphic graphic, in Matrix4x4 toCanvas, Rectangle area, Colour tint);
}

internal sealed class GpuLayerTarget : ILayerTarget
{
    /// <summary>
    /// Starts as null, so it has to be set before the first mask or draw.
    /// </summary>
    public Composer Composer { private get; set; } = null!;

    /// <summary>The canvas stands in the world, where one sees it from near and far.</summary>
    public bool IsInWorld { private get; set; }

    public void PushMask(in Matrix4x4 toCanvas, Rectangle area, Corners radii) => Composer.PushMask(toCanvas, area, radii);

    public void PopMask() => Composer.PopMask();

    public void Draw(PaintRun run, SKRectI seen, Rectangle area, in Matrix4x4 toCanvas, float alpha)
    {
        if (Drawing.Gpu is not { } gpu || run.OnGpu(gpu, shrinks: IsInWorld) is not { } texture) return;
        float width = texture.Width, height = texture.Height;
        // Pixel rows count down from the run's top, but the part counts up from the bottom. For a
        // surface 256 high whose area starts at 0, seen rows 64 to 128 give y = 1 - 128 / 256 =
        // 0.5 and a height of 0.25.
        var part = new Rectangle((seen.Left - run.Area.Left) / width, 1 - (seen.Bottom - run.Area.Top) / height, seen.Width / width, seen.Height / height);
        Composer.Draw(texture, toCanvas, area, part, new(1, 1, 1, alpha));
    }

    public void DrawLive(Graphic graphic, in Matrix4x4 toCanvas, Rectangle area, Colour tint)
    {
        if (Drawing.Gpu is not { } gpu) return;
        var texture = graphic.Source.OrNull()?.OnGpu(gpu);
        // A material is drawn even without a texture; with neither, nothing is drawn.
        if (graphic.Material.OrNull() is { } material) Composer.Draw(material, texture, toCanvas, area, graphic.SourcePart, tint);
        else if (texture is not null) Composer.Draw(texture, toCanvas, area, graphic.SourcePart, tint);
    }
}

/// <summary>Puts a canvas together in memory.</summary>
/// <param name="toPicture">From the canvas's units to the picture's pixels.</param>
internal sealed class PictureLayerTarget(SKCanvas picture, Matrix3x2 toPicture) : ILayerTarget
{
    public void PushMask(in Matrix4x4 toCanvas, Rectangle area, Corners radii)
    {
        picture.Save();
        // This replaces the matrix of an outer mask but leaves its clip in force, so nested masks
        // narrow each other.
        picture.SetMatrix(FromCorner(toCanvas, area));
        Shapes.Clip(picture, new(0, 0, area.Width, area.Height), radii.Within(area.Size));
    }

    public void PopMask() => picture.Restore();

    public void Draw(PaintRun run, SKRectI seen, Rectangle area, in Matrix4x4 toCanvas, float alpha)
    {
        if (run.Bitmap is not { } bitmap) return;
        picture.Save();
        picture.SetMatrix(FromCorner(toCanvas, area));
        var source = new SKRect(seen.Left - run.Area.Left, seen.Top - run.Area.Top, seen.Right - run.Area.Left, seen.Bottom - run.Area.Top);
        using var image = SKImage.FromBitmap(bitmap);
        picture.DrawImage(image, source, new SKRect(0, 0, area.Width, area.Height), new SKSamplingOptions(SKFilterMode.Linear), Brushes.Of(Colour.White.WithAlpha(alpha)));
        picture.Restore();
    }

    public void DrawLive(Graphic graphic, in Matrix4x4 toCanvas, Rectangle area, Colour tint)
    {
        if (graphic.Source.OrNull() is not { IsReadable: true } texture || texture is RenderTexture) return;
        var part = graphic.SourcePart;
        picture.Save();
        picture.SetMatrix(FromCorner(toCanvas, area));
        // The source part is a share of the texture, but Pictures takes texture pixels: x 0.5 and
        // width 0.25 of a texture 256 wide become 128 and 64.
        var pixels = new Rectangle(part.X * texture.Width, part.Y * texture.Height, part.Width * texture.Width, part.Height * texture.Height);
        Pictures.Paint(picture, texture, pixels, area.Size, default, tint, graphic);
        picture.Restore();
    }

    private SKMatrix FromCorner(in Matrix4x4 toCanvas, Rectangle area)
    {
        var flat = new Matrix3x2(toCanvas.M11, toCanvas.M12, toCanvas.M21, toCanvas.M22, toCanvas.M41, toCanvas.M42);
        // Applied from left to right: a point measured down from the area's top left goes to layer
        // units, canvas units and then picture pixels. The point (0, 10) first becomes (area.X,
        // area.Top - 10).
        return (new Matrix3x2(1, 0, 0, -1, area.X, area.Top) * flat * toPicture).ToSkia();
    }
}
