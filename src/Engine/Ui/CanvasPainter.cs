using System.Numerics;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Keeps the painted layers of all canvases up to date and hands them on, to the GPU or into a picture.</summary>
internal static class CanvasPainter
{
    /// <summary>Sides of a world canvas's surface stay below this.</summary>
    private const float MostPixels = 4096;

    private static readonly GpuLayerTarget OnGpu = new();

    /// <summary>All places are given in the canvas's own units: a node's world matrix times the inverse of the canvas's.</summary>
    public static void Compose(Canvas canvas, Composer composer)
    {
        var layer = LayerOf(canvas);
        layer.Refresh(DensityOf(canvas));
        OnGpu.Composer = composer;
        layer.Compose(OnGpu);
    }

    /// <summary>What the canvases on the screen show, without a GPU; live textures only as far as their pixels are in memory.</summary>
    public static SKBitmap Picture(float sharpness = 1, Colour ground = default)
    {
        var picture = new SKBitmap(new SKImageInfo((int)MathF.Round(Screen.Width * sharpness), (int)MathF.Round(Screen.Height * sharpness), SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var surface = new SKCanvas(picture);
        surface.Clear(ground.ToSkia());
        foreach (var canvas in Canvas.All.Where(canvas => canvas.IsRoot && canvas.ShownBy is null).OrderBy(canvas => canvas.SortOrder))
        {
            var layer = LayerOf(canvas);
            layer.Refresh(canvas.ScaleFactor * sharpness);
            var area = canvas.Node.Rect.Local;
            float scale = canvas.ScaleFactor * sharpness;
            layer.Compose(new PictureLayerTarget(surface, new Matrix3x2(scale, 0, 0, -scale, -area.X * scale, area.Top * scale)));
        }
        return picture;
    }

    private static Layer LayerOf(Canvas canvas) => canvas.Node.Rect.Layer ??= new Layer(canvas.Node) { IsLasting = true };

    private static float DensityOf(Canvas canvas)
    {
        if (canvas.Kind != CanvasKind.World) return canvas.ScaleFactor * Drawing.Sharpness;
        var size = canvas.Node.Rect.Size;
        return Math.Min(canvas.Density, MostPixels / Math.Max(1, Math.Max(size.X, size.Y)));
    }
}
