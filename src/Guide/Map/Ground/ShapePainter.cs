/*
 * Paints the flat shapes of the map, such as filled areas and lines. ShapeStyle gathers its
 * geometries into one path when it is constructed, and ShapePainter then only sets up the canvas
 * for the current viewport and draws that path, first filled, then stroked. Zooming, moving and
 * turning therefore never rebuild the path. The fading shader is made at its first use, since Fill
 * and Within are set only after the constructor has run.
 */
using Mapsui;
using Mapsui.Layers;
using Mapsui.Rendering;
using Mapsui.Rendering.Skia.SkiaStyles;
using Mapsui.Styles;
using NetTopologySuite.Geometries;
using SkiaSharp;

namespace Lumavo.Map.Ground;

/// <summary>Many shapes of one kind as a single path, in metres from a point near them; it is made once and only scaled afterwards.</summary>
internal sealed class ShapeStyle : BaseStyle
{
    /// <summary>Metres of the map.</summary>
    private const float FadeLength = 420;

    public ShapeStyle(IEnumerable<Geometry> shapes, MapPoint origin)
    {
        // Must be set before the loop, as Add subtracts it from each point. The path holds floats,
        // which at 17,000,000 metres only move in steps of 2; near the origin they stay fine.
        Origin = origin;
        using var outline = new SKPathBuilder();
        foreach (var shape in shapes) Add(shape, outline);
        Path = outline.Detach();
    }

    public MapPoint Origin { get; }
    public SKPath Path { get; }
    public Colour? Fill { get; init; }
    public Colour? Line { get; init; }

    /// <summary>In map pixels.</summary>
    public float LineWidth { get; init; }

    /// <summary>Where the shapes are known; those that go on beyond it fade away there.</summary>
    public Envelope? Within { get; init; }

    /// <summary>The fill with that fading; none for an even one.</summary>
    public SKShader? Fading => field ??= Within is { } known && Fill is { } fill
        ? SKShader.CreateCompose(
            Fade(fill.ToPaint(), known.MinX - Origin.X, known.MaxX - Origin.X, isUpright: false),
            Fade(SKColors.White, known.MinY - Origin.Y, known.MaxY - Origin.Y, isUpright: true), SKBlendMode.Modulate)
        : null;

    /// <summary>
    /// Full colour between from and to, fading to nothing over 420 metres outside. From 0 to 1260
    /// the gradient starts at -420, is 2100 long and has a share of 0.2. Clamp keeps everything
    /// further out invisible.
    /// </summary>
    private static SKShader Fade(SKColor colour, double from, double to, bool isUpright)
    {
        float start = (float)from - FadeLength, length = (float)(to - from) + 2 * FadeLength, share = FadeLength / length;
        var nothing = colour.WithAlpha(0);
        return SKShader.CreateLinearGradient(
            isUpright ? new(0, start) : new(start, 0), isUpright ? new(0, start + length) : new(start + length, 0),
            [nothing, colour, colour, nothing], [0, share, 1 - share, 1], SKShaderTileMode.Clamp);
    }

    private void Add(Geometry shape, SKPathBuilder outline)
    {
        switch (shape)
        {
            // Also takes multipolygons and multilines, which are collections too. Kinds without a
            // case, such as points, add nothing.
            case GeometryCollection group:
                foreach (var part in group.Geometries) Add(part, outline);
                break;
            case Polygon area:
                // Holes must run the other way round than the edge that they lie in.
                area = (Polygon)area.Normalized();
                Add(area.ExteriorRing, isClosed: true, outline);
                foreach (var hole in area.InteriorRings) Add(hole, isClosed: true, outline);
                break;
            case LineString line:
                Add(line, isClosed: false, outline);
                break;
        }
    }

    private void Add(LineString line, bool isClosed, SKPathBuilder outline) =>
        outline.AddPoly(Array.ConvertAll(line.Coordinates, at => new SKPoint((float)(at.X - Origin.X), (float)(at.Y - Origin.Y))), isClosed);
}

/// <summary>Paints the plan's shapes.</summary>
internal sealed class ShapePainter : ISkiaStyleRenderer
{
    public bool Draw(SKCanvas canvas, Viewport viewport, ILayer layer, IFeature feature, IStyle style, RenderService service, long iteration)
    {
        if (style is not ShapeStyle shapes) return false;
        float scale = (float)(1 / viewport.Resolution);
        canvas.Save();
        // The last call works on the path first: scaled and flipped, since y grows to the north,
        // then shifted from the view's centre, turned, and moved to the middle of the picture. At
        // 2 metres per pixel an origin 100 metres north of the centre lands 50 pixels above it.
        canvas.Translate((float)viewport.Width / 2, (float)viewport.Height / 2);
        canvas.RotateDegrees((float)viewport.Rotation);
        canvas.Translate((float)(shapes.Origin.X - viewport.CenterX) * scale, (float)(viewport.CenterY - shapes.Origin.Y) * scale);
        canvas.Scale(scale, -scale);
        using var paint = new SKPaint { IsAntialias = true };
        if (shapes.Fill is { } fill)
        {
            paint.Color = fill.ToPaint();
            paint.Shader = shapes.Fading;
            canvas.DrawPath(shapes.Path, paint);
            // Left in place, the shader would paint the line instead of its own colour.
            paint.Shader = null;
        }
        if (shapes.Line is { } line)
        {
            paint.Color = line.ToPaint();
            paint.Style = SKPaintStyle.Stroke;
            // The canvas scales the stroke as well: a width of 2 at scale 0.5 is set as 4 metres
            // and comes out as 2 pixels.
            paint.StrokeWidth = shapes.LineWidth / scale;
            canvas.DrawPath(shapes.Path, paint);
        }
        // Later features use the same canvas and would be shifted without this.
        canvas.Restore();
        return true;
    }
}
