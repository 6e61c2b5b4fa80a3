using Mapsui;
using Mapsui.Layers;
using Mapsui.Rendering;
using SkiaSharp;
using Painter = Mapsui.Rendering.Skia.MapRenderer;

namespace Lumavo.Map.Ground;

/// <summary>Paints a part of the world with Mapsui; one picture at a time, on any thread.</summary>
internal sealed class GroundPainter(Colour ground) : IDisposable
{
    private readonly Painter painter = new();
    private readonly RenderService service = new();

    static GroundPainter()
    {
        Painter.RegisterStyleRenderer(typeof(ShapeStyle), new ShapePainter());
        Painter.RegisterStyleRenderer(typeof(NameStyle), new NamePainter());
    }

    /// <summary>Sizes of lines and letters are in map pixels; the canvas takes <paramref name="density"/> of its own for each.</summary>
    public void Paint(SKCanvas canvas, IEnumerable<ILayer> layers, MapPoint centre, double metresPerPixel, double width, double height, float density)
    {
        canvas.Clear(ground.ToPaint());
        canvas.Scale(density);
        painter.Render(canvas, new Viewport(centre.X, centre.Y, metresPerPixel, 0, width, height), layers, [], service);
    }

    public void Dispose() => service.Dispose();
}
