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
        var names = new NamePainter();
        Painter.RegisterStyleRenderer(typeof(MarkedStyle), names);
        Painter.RegisterStyleRenderer(typeof(NameStyle), names);
    }

    /// <summary>Sizes of lines and letters are in map pixels; the canvas takes some of its own for each.</summary>
    public void Paint(SKCanvas canvas, IEnumerable<ILayer> layers, GroundView view)
    {
        canvas.Clear(ground.ToPaint());
        canvas.Scale(view.Density);
        var size = view.Pixels / view.Density;
        painter.Render(canvas, new Viewport(view.Centre.X, view.Centre.Y, view.MetresPerPixel, -view.Bearing, size.X, size.Y), layers, [], service);
    }

    public void Dispose() => service.Dispose();
}
