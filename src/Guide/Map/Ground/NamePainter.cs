/*
 * Draws the names of streets and areas and keeps them off each other and off the markers. Draw
 * gets one feature at a time: a MarkedStyle only reserves room, while a NameStyle is shaped into
 * glyphs and goes to Follow for a line or to Fill for another shape. Both try several places until
 * Write accepts one, and Write checks and reserves room in the list that all share. Whoever comes
 * first wins, so markers must be drawn before names. Glyphs and last places outlive a picture;
 * reserved room doesn't.
 */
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
    /// <summary>
    /// In pixels of the viewport. Half of the halo's stroke, 1.5, shows outside the letters; Room
    /// is kept free on each side of a name.
    /// </summary>
    private const float Size = 11, HaloWidth = 3, Tracking = 0.35f, Room = 6.5f;

    /// <summary>The least share of a name's length that lies between its ends: names don't go round corners.</summary>
    private const float Straightest = 0.97f;

    /// <summary>Where a name is tried, from its best place outwards.</summary>
    private static readonly float[] Asides = [0, 1, -1, 2, -2, 3, -3, 4, -4];

    /// <summary>A long street says its name again after this way.</summary>
    private const float Repetition = 340;

    /// <summary>
    /// A name that can't be shaped is kept as null, so that fonts aren't searched for it again in
    /// each picture.
    /// </summary>
    private readonly ConcurrentDictionary<string, Word?> words = new();
    private readonly List<SKRect> taken = [];

    /// <summary>Where each name stood in the last picture: it stays there as long as it can, or names would dance while the map moves.</summary>
    private readonly Dictionary<(NameStyle, int), float> stood = [];

    private long picture = -1;

    /// <summary>Glyphs with the place of each, from the start of the line.</summary>
    private sealed record Word(SKFont Font, ushort[] Glyphs, float[] Starts, float Width);

    public bool Draw(SKCanvas canvas, Viewport viewport, ILayer layer, IFeature feature, IStyle style, RenderService service, long iteration)
    {
        // A new iteration means a new picture: the room taken in the last one must not keep names
        // out of this one.
        if (picture != iteration) taken.Clear();
        picture = iteration;
        if (style is MarkedStyle marked)
        {
            foreach (var place in marked.Places)
            {
                // SKRect is a struct, so the offset moves this copy and leaves the marker's own
                // room as it was.
                var box = place.Room;
                box.Offset(OnPicture(viewport, place.At.X, place.At.Y));
                taken.Add(box);
            }
            return true;
        }
        // False tells that nothing here was for this painter; a name left out for want of room or
        // letters still counts as handled.
        if (style is not NameStyle name || feature is not GeometryFeature { Geometry: { } shape }) return false;

        if (words.GetOrAdd(name.Name, Shape) is not { } word) return true;
        if (shape is LineString street) Follow(canvas, viewport, street, word, name);
        else if (Fits(shape, viewport, word)) Fill(canvas, viewport, shape, word, name);
        return true;
    }

    private static SKPoint OnPicture(Viewport viewport, double x, double y)
    {
        var at = viewport.WorldToScreen(x, y);
        return new((float)at.X, (float)at.Y);
    }

    /// <summary>
    /// Compares the box round the area, in pixels, with the name: one 50 wide needs more than 55 by
    /// 16.5. It is a quick check of the box, not of the outline.
    /// </summary>
    private static bool Fits(Geometry area, Viewport viewport, Word word) =>
        area.EnvelopeInternal is { } box && box.Width / viewport.Resolution > word.Width * 1.1 && box.Height / viewport.Resolution > Size * 1.5;

    /// <summary>Level in the middle of the area, or a little above or below.</summary>
    private void Fill(SKCanvas canvas, Viewport viewport, Geometry area, Word word, NameStyle name)
    {
        var inside = area.InteriorPoint;
        var middle = OnPicture(viewport, inside.X, inside.Y);
        foreach (float aside in Tries(name, 0))
        {
            // One step is 16.5 pixels; positive ones go down the picture.
            var at = middle + new SKPoint(0, aside * Size * 1.5f);
            var world = viewport.ScreenToWorld(at.X, at.Y);
            // Only the middle of the name must lie in the area, its ends may reach out. The first
            // place needs no test, as InteriorPoint gave it.
            if (aside != 0 && !area.Contains(new Point(world.X, world.Y))) continue;
            if (!Write(canvas, viewport, [at - new SKPoint(word.Width / 2, 0), at + new SKPoint(word.Width / 2, 0)], word, name)) continue;
            stood[(name, 0)] = aside;
            return;
        }
    }

    /// <summary>
    /// The last place comes first and then once more in its usual turn, which only costs a second
    /// try.
    /// </summary>
    private IEnumerable<float> Tries(NameStyle name, int part) => stood.TryGetValue((name, part), out float last) ? Asides.Prepend(last) : Asides;

    /// <summary>In the middle of the street, or of each part of a long one; where that is taken, further along.</summary>
    private void Follow(SKCanvas canvas, Viewport viewport, LineString street, Word word, NameStyle name)
    {
        var way = new Way(Array.ConvertAll(street.Coordinates, at => OnPicture(viewport, at.X, at.Y)));
        if (way.Length < word.Width * 1.2f) return;
        int count = Math.Max(1, (int)(way.Length / Repetition));
        // With a way of 800 there are two parts of 400. A name 100 wide has a room of 150 to
        // either side and steps of 60, so asides up to 2 are tried and 3, at 180, is skipped. If
        // the name is wider than its part, room is negative and nothing is written.
        float part = way.Length / count, room = (part - word.Width) / 2;
        for (int i = 0; i < count; i++)
            foreach (float aside in Tries(name, i))
            {
                float along = aside * word.Width * 0.6f, from = (i + 0.5f) * part + along - word.Width / 2;
                if (Math.Abs(along) > room) continue;
                var points = way.Part(from, from + word.Width);
                // A bend brings the ends closer together: a name 100 wide needs them more than 97
                // apart. This stands before Write, which would already draw.
                if (SKPoint.Distance(points[0], points[^1]) <= word.Width * Straightest || !Write(canvas, viewport, points, word, name)) continue;
                stood[(name, i)] = aside;
                break;
            }
    }

    private bool Write(SKCanvas canvas, Viewport viewport, SKPoint[] points, Word word, NameStyle name)
    {
        // Names read from left to right, whichever way the street was recorded.
        if (points[^1].X < points[0].X) Array.Reverse(points);
        var way = new Way(points);
        var boxes = Around(way);
        if (boxes.Exists(box => taken.Exists(box.IntersectsWith))) return false;
        // Wholly outside the picture nothing is drawn or reserved, yet true ends the search:
        // otherwise the name would be pushed along its street just to be seen.
        if (!boxes.Exists(new SKRect(0, 0, (float)viewport.Width, (float)viewport.Height).IntersectsWith)) return true;
        taken.AddRange(boxes);

        var places = new SKRotationScaleMatrix[word.Glyphs.Length];
        for (int i = 0; i < places.Length; i++)
        {
            float next = i + 1 < places.Length ? word.Starts[i + 1] : word.Width;
            var (at, direction) = way.At((word.Starts[i] + next) / 2);
            // Each glyph is turned about the middle of its own width, then set back by half of it
            // to its start. The drop puts the baseline 3.96 pixels beside the way, so that the
            // letters straddle it. Direction serves as cosine and sine.
            float back = (next - word.Starts[i]) / 2, drop = Size * 0.36f;
            places[i] = new(direction.X, direction.Y, at.X - direction.X * back - direction.Y * drop, at.Y - direction.Y * back + direction.X * drop);
        }
        using var builder = new SKTextBlobBuilder();
        builder.AddRotationScaleRun(word.Glyphs, word.Font, places);
        using var text = builder.Build();
        using var halo = new SKPaint
        {
            IsAntialias = true, Color = name.Halo.ToPaint(),
            Style = SKPaintStyle.Stroke, StrokeWidth = HaloWidth, StrokeJoin = SKStrokeJoin.Round,
        };
        using var ink = new SKPaint { IsAntialias = true, Color = name.Colour.ToPaint() };
        // The halo goes first, or its stroke would cover the letters.
        canvas.DrawText(text, 0, 0, halo);
        canvas.DrawText(text, 0, 0, ink);
        return true;
    }

    /// <summary>Small boxes along the name, for one round a slanting name would keep much more free than it needs.</summary>
    private static List<SKRect> Around(Way way)
    {
        // A way of 100 gives five boxes of 20 each before they are inflated. At least one is
        // needed, for a name without boxes would touch nothing.
        int count = Math.Max(1, (int)MathF.Ceiling(way.Length / (Size * 2)));
        var boxes = new List<SKRect>(count);
        for (int i = 0; i < count; i++)
        {
            SKPoint from = way.At(way.Length * i / count).Point, to = way.At(way.Length * (i + 1) / count).Point;
            var box = new SKRect(Math.Min(from.X, to.X), Math.Min(from.Y, to.Y), Math.Max(from.X, to.X), Math.Max(from.Y, to.Y));
            box.Inflate(Room, Room);
            boxes.Add(box);
        }
        return boxes;
    }

    /// <summary>None where no font of this machine knows the letters.</summary>
    private static Word? Shape(string name)
    {
        // A single Hebrew or Arabic letter decides the font for the whole name; Hebrew is looked
        // for first.
        string family = name.Any(letter => letter is >= '\u0590' and <= '\u05FF') ? "Noto Sans Hebrew"
            : name.Any(letter => letter is >= '\u0600' and <= '\u06FF') ? "Noto Sans Arabic" : "Inter";
        var face = SKTypeface.FromFile(Fonts.FileOf(family, 500));
        int? unknown = family == "Inter" ? FirstUnknown(name, face) : null;
        // The substitute is chosen for the first missing letter but then writes the whole name.
        if (unknown is { } letter) face = SKFontManager.Default.MatchCharacter(letter);
        if (face is null) return null;
        var font = new SKFont(face, Size) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None };
        using var shaper = new SKShaper(face);
        var shaped = shaper.Shape(name, font);
        // Extra space would tear joined Arabic letters apart, so only names written in Inter
        // itself get it. Ten glyphs grow wider by 3.5.
        float tracking = family == "Inter" && unknown is null ? Tracking : 0;
        return new(font, Array.ConvertAll(shaped.Codepoints, glyph => (ushort)glyph),
            [.. shaped.Points.Select((point, i) => point.X + i * tracking)], shaped.Width + shaped.Points.Length * tracking);
    }

    /// <summary>
    /// Goes by runes, so that a letter made of two chars is looked up as one. Missing spaces and
    /// signs don't count.
    /// </summary>
    private static int? FirstUnknown(string name, SKTypeface face)
    {
        using var font = new SKFont(face);
        foreach (var letter in name.EnumerateRunes())
            if (System.Text.Rune.IsLetterOrDigit(letter) && !font.ContainsGlyph(letter.Value)) return letter.Value;
        return null;
    }
}
