using System.Collections.Concurrent;
using Mapsui;
using Mapsui.Extensions;
using Mapsui.Layers;
using Mapsui.Nts;
using Mapsui.Rendering;
using Mapsui.Rendering.Skia.SkiaStyles;
using Mapsui.Styles;
using NetTopologySuite.Geometries;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Lumavo.Map.Ground;

/// <summary>Writes names small and quiet with a halo; one that would touch another is left out.</summary>
internal sealed class NamePainter : ISkiaStyleRenderer
{
    private const float Size = 11, HaloWidth = 3, Tracking = 0.35f, Room = 4;

    /// <summary>A long street says its name again after this way.</summary>
    private const float Repetition = 340;

    private readonly ConcurrentDictionary<string, Word> words = new();
    private readonly List<SKRect> taken = [];
    private long picture = -1;

    /// <summary>Glyphs with the place of each, from the start of the line.</summary>
    private sealed record Word(SKFont Font, ushort[] Glyphs, float[] Starts, float Width);

    public bool Draw(SKCanvas canvas, Viewport viewport, ILayer layer, IFeature feature, IStyle style, RenderService service, long iteration)
    {
        if (style is not NameStyle name || feature is not GeometryFeature { Geometry: { } shape }) return false;
        if (picture != iteration) taken.Clear();
        picture = iteration;

        var word = words.GetOrAdd(name.Name, Shape);
        if (shape is LineString street) Follow(canvas, viewport, street, word, name);
        else if (Fits(shape, viewport, word)) Write(canvas, viewport, [Left(), Right()], word, name);
        return true;

        SKPoint Left() => Middle(-1);
        SKPoint Right() => Middle(1);

        SKPoint Middle(int side)
        {
            var inside = shape.InteriorPoint;
            var at = viewport.WorldToScreen(inside.X, inside.Y);
            return new((float)at.X + side * word.Width / 2, (float)at.Y);
        }
    }

    private static bool Fits(Geometry area, Viewport viewport, Word word) =>
        area.EnvelopeInternal is { } box && box.Width / viewport.Resolution > word.Width * 1.1 && box.Height / viewport.Resolution > Size * 1.5;

    private void Follow(SKCanvas canvas, Viewport viewport, LineString street, Word word, NameStyle name)
    {
        var points = Array.ConvertAll(street.Coordinates, at =>
        {
            var screen = viewport.WorldToScreen(at.X, at.Y);
            return new SKPoint((float)screen.X, (float)screen.Y);
        });
        var way = new Way(points);
        if (way.Length < word.Width * 1.2f) return;
        int count = Math.Max(1, (int)(way.Length / Repetition));
        for (int i = 0; i < count; i++)
        {
            float middle = (i + 0.5f) / count * way.Length;
            Write(canvas, viewport, way.Part(middle - word.Width / 2, middle + word.Width / 2), word, name);
        }
    }

    private void Write(SKCanvas canvas, Viewport viewport, SKPoint[] points, Word word, NameStyle name)
    {
        if (points[^1].X < points[0].X) Array.Reverse(points);
        var box = Around(points);
        if (!box.IntersectsWith(new(0, 0, (float)viewport.Width, (float)viewport.Height)) || taken.Exists(box.IntersectsWith)) return;
        taken.Add(box);

        var way = new Way(points);
        var places = new SKRotationScaleMatrix[word.Glyphs.Length];
        for (int i = 0; i < places.Length; i++)
        {
            float next = i + 1 < places.Length ? word.Starts[i + 1] : word.Width;
            var (at, direction) = way.At((word.Starts[i] + next) / 2);
            float back = (next - word.Starts[i]) / 2, drop = Size * 0.36f;
            places[i] = new(direction.X, direction.Y, at.X - direction.X * back - direction.Y * drop, at.Y - direction.Y * back + direction.X * drop);
        }
        using var builder = new SKTextBlobBuilder();
        builder.AddRotationScaleRun(word.Glyphs, word.Font, places);
        using var text = builder.Build();
        using var halo = new SKPaint { IsAntialias = true, Color = name.Halo.ToPaint(), Style = SKPaintStyle.Stroke, StrokeWidth = HaloWidth, StrokeJoin = SKStrokeJoin.Round };
        using var ink = new SKPaint { IsAntialias = true, Color = name.Colour.ToPaint() };
        canvas.DrawText(text, 0, 0, halo);
        canvas.DrawText(text, 0, 0, ink);
    }

    private static Word Shape(string name)
    {
        var family = name.Any(letter => letter is >= '\u0590' and <= '\u05FF') ? "Noto Sans Hebrew"
            : name.Any(letter => letter is >= '\u0600' and <= '\u06FF') ? "Noto Sans Arabic" : "Inter";
        var face = SKTypeface.FromFile(Fonts.FileOf(family, 500));
        var font = new SKFont(face, Size) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None };
        using var shaper = new SKShaper(face);
        var shaped = shaper.Shape(name, font);
        float tracking = family == "Inter" ? Tracking : 0;
        return new(font, Array.ConvertAll(shaped.Codepoints, glyph => (ushort)glyph),
            [.. shaped.Points.Select((point, i) => point.X + i * tracking)], shaped.Width + shaped.Points.Length * tracking);
    }

    private static SKRect Around(SKPoint[] points)
    {
        var box = new SKRect(points.Min(at => at.X), points.Min(at => at.Y), points.Max(at => at.X), points.Max(at => at.Y));
        box.Inflate(Room, Size / 2 + Room);
        return box;
    }
}
