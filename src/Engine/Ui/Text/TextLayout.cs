/*
 * Breaks styled text into lines, tells where its characters stand and paints them. The constructor
 * feeds the spans to the library's TextBlock, split by writing system, and Place gives each line a
 * top, height and baseline of its own by moving the library's runs in place, using the proportions
 * from FaceMetrics. Align then moves the same runs sideways. Caret, hit tests, Cover and painting
 * read those runs, so their answers hold for the last alignment. Painting gathers glyphs by colour
 * into blobs, which are kept until Align or ForgetInk drops them.
 */
using System.Numerics;
using SkiaSharp;
using Topten.RichTextKit;

namespace Lumavo.Engine;

/// <summary>How lines are formed; everything that moves a break.</summary>
internal readonly record struct TextFrame(float Width, float LineHeight, int MaximumLines = int.MaxValue, bool Shortens = false)
{
    /// <summary>
    /// An infinite width fails the IsFinite check in TextLayout, so no width limit is set and lines
    /// end only where the text breaks them. The line height of 0 makes Place take the height from
    /// the face.
    /// </summary>
    public static readonly TextFrame Unbound = new(float.PositiveInfinity, 0);
}

/// <summary>
/// A text broken into lines. The library shapes, breaks and hit-tests; where runs and lines stand is decided here:
/// all lines are equally high whatever faces they mix, and numbers stay on the right side of right-to-left words.
/// Positions start at the top left, y down.
/// </summary>
internal sealed class TextLayout
{
    private readonly TextBlock block = new();
    private readonly TextFrame frame;
    private readonly Line[] lines;
    private readonly bool isRightToLeft;
    /// <summary>
    /// Glyph positions are baked into these blobs, so whatever moves glyphs or changes which are
    /// visible or coloured must set this to null. The next painting then builds them again.
    /// </summary>
    private Inked[]? inked;

    private readonly record struct Line(float Top, float Height, float Baseline, float Width);

    /// <summary>Glyphs and underlines in one colour; none is the graphic's own.</summary>
    private readonly record struct Inked(Colour? Colour, SKTextBlob Glyphs, SKPath? Underlines);

    public TextLayout(string text, IReadOnlyList<TextSpan> spans, TextFrame frame)
    {
        this.frame = frame;
        isRightToLeft = Scripts.IsRightToLeft(text);
        block.BaseDirection = isRightToLeft ? TextDirection.RTL : TextDirection.LTR;
        block.Alignment = TextAlignment.Left;
        block.EllipsisEnabled = frame.Shortens;
        // The extra 0.01 leaves room for rounding, so that a line exactly as wide as the frame
        // still fits.
        if (float.IsFinite(frame.Width)) block.MaxWidth = frame.Width + 0.01f;
        // A maximum of 0 or less still leaves one line.
        if (frame.MaximumLines < int.MaxValue) block.MaxLines = Math.Max(1, frame.MaximumLines);
        foreach (var span in spans) Add(text.AsSpan(span.Start, span.Length), span.Look);
        // The line after a last break is there too, though nothing stands in it yet.
        if (text.EndsWith('\n')) block.AddText("\u200B", spans[^1].Look);

        lines = new Line[block.Lines.Count];
        float top = 0;
        var main = spans.Count > 0 ? spans[0].Look : null;
        for (int i = 0; i < lines.Length; i++)
        {
            lines[i] = Place(block.Lines[i], top, main!);
            top += lines[i].Height;
            Size = new(Math.Max(Size.X, lines[i].Width), top);
        }
        // A little more, so that a rectangle of this size never breaks the text anew.
        Size = Size with { X = MathF.Ceiling(Size.X * 8) / 8 };
    }

    public Vector2 Size { get; }

    public int LineCount => lines.Length;

    /// <summary>Where the lines begin and end sideways after the last alignment.</summary>
    public (float Left, float Right) Extent { get; private set; }

    /// <summary>Whether a word was too long for its line.</summary>
    public bool BreaksWords
    {
        get
        {
            for (int i = 1; i < lines.Length; i++)
            {
                // The end of one line is the first code point of the next. A break after a space
                // or a line break has no letter before it, so only a cut between two letters
                // counts.
                int start = block.Lines[i - 1].End;
                if (start > 0 && start < block.Length && IsLetter(block.CodePoints[start - 1]) && IsLetter(block.CodePoints[start])) return true;
            }
            return false;
        }
    }

    /// <summary>Moves the lines to their places in this width.</summary>
    public void Align(TextAlign align, float width)
    {
        inked = null;
        Extent = (float.MaxValue, float.MinValue);
        bool startsRight = Ui.IsRightToLeft;
        for (int i = 0; i < lines.Length; i++)
        {
            // Negative when the line is wider than the width: a centred line then hangs out
            // equally on both sides, and a justified one is not stretched.
            float room = width - lines[i].Width;
            if (align == TextAlign.Justified && i < lines.Length - 1 && room > 0) Stretch(block.Lines[i], room);
            float share = align switch
            {
                TextAlign.Start => startsRight ? 1 : 0,
                TextAlign.End => startsRight ? 0 : 1,
                TextAlign.Centre => 0.5f,
                TextAlign.Right => 1,
                TextAlign.Justified => i < lines.Length - 1 ? 0 : isRightToLeft ? 1 : 0,
                _ => 0,
            };
            // Measured from where the visible part stands now, so aligning twice does not add up.
            // A line of 120 in a width of 200 has 80 to spare and begins at 40 when centred; if it
            // already stands at 40, it moves by 0.
            Shift(block.Lines[i], room * share - Offset(block.Lines[i]));
            Extent = (Math.Min(Extent.Left, room * share), Math.Max(Extent.Right, Math.Max(width, room * share + lines[i].Width)));
        }
    }

    /// <summary>Paints in the graphic's colour; only the first characters when asked, and single ones recoloured.</summary>
    public void Paint(SKCanvas canvas, Colour colour, int visible, IReadOnlyList<(int First, int Count, Colour Colour)>? recoloured)
    {
        // Both arguments count only when the ink has to be built. With ink at hand they are
        // ignored, so new values need ForgetInk first.
        inked ??= Ink(visible, recoloured);
        foreach (var part in inked)
        {
            // A colour of its own keeps its hue but fades with the graphic: 0.5 under 0.5 paints
            // at 0.25.
            var paint = Brushes.Of(part.Colour is { } own ? own with { A = own.A * colour.A } : colour);
            canvas.DrawText(part.Glyphs, 0, 0, paint);
            if (part.Underlines is not null) canvas.DrawPath(part.Underlines, paint);
        }
    }

    /// <summary>Paints a line of this width round the letters.</summary>
    public void PaintOutline(SKCanvas canvas, Colour colour, float width, int visible, IReadOnlyList<(int First, int Count, Colour Colour)>? recoloured)
    {
        inked ??= Ink(visible, recoloured);
        // One colour outlines the letters, whatever colours their parts have, and underlines get
        // no outline.
        var paint = Brushes.Of(colour);
        (paint.Style, paint.StrokeWidth, paint.StrokeJoin) = (SKPaintStyle.Stroke, width, SKStrokeJoin.Round);
        foreach (var part in inked) canvas.DrawText(part.Glyphs, 0, 0, paint);
        // Paint takes its brushes from the same place and sets no style itself, so the style goes
        // back to Fill.
        paint.Style = SKPaintStyle.Fill;
    }

    /// <summary>Forgets what was prepared for painting, after other characters became visible or coloured.</summary>
    public void ForgetInk() => inked = null;

    /// <summary>The caret before a character of the plain text; its width is 0.</summary>
    public Rectangle Caret(int character)
    {
        // Callers count UTF-16 characters, the library counts code points, so a surrogate pair is
        // two of the first and one of the second. The limit is the measured length, because text
        // cut off by the line limit has no place.
        int point = Math.Clamp(block.CharacterToCodePointIndex(character), 0, block.MeasuredLength);
        var caret = block.GetCaretInfo(new CaretPosition(point));
        if (caret.IsNone) return default;
        var line = lines[Math.Clamp(caret.LineIndex, 0, lines.Length - 1)];
        return new(caret.CaretXCoord, line.Top, 0, line.Height);
    }

    /// <summary>The place between two characters that is nearest to a point.</summary>
    public int CharacterNear(Vector2 point)
    {
        if (lines.Length == 0) return 0;
        // The line is chosen by the tops set in Place, not by the library's own, and the library
        // only searches sideways in it.
        var hit = block.HitTestLine(LineAt(point.Y), point.X);
        return block.CodePointToCharacterIndex(Math.Max(0, hit.ClosestCodePointIndex));
    }

    /// <summary>The character under a point, or -1.</summary>
    public int CharacterUnder(Vector2 point)
    {
        if (lines.Length == 0 || point.Y < 0 || point.Y > Size.Y) return -1;
        var hit = block.HitTestLine(LineAt(point.Y), point.X);
        return hit.OverCodePointIndex < 0 ? -1 : block.CodePointToCharacterIndex(hit.OverCodePointIndex);
    }

    /// <summary>The rectangles that a range of characters covers, one per run of each line; y down.</summary>
    public void Cover(int first, int count, List<Rectangle> into)
    {
        int from = block.CharacterToCodePointIndex(first), to = block.CharacterToCodePointIndex(first + count);
        for (int i = 0; i < lines.Length; i++)
            foreach (var run in block.Lines[i].Runs)
            {
                // The part of the range in this run, its end not included: 3 to 8 against a run
                // from 5 to 12 gives 5 to 8.
                int start = Math.Max(from, run.Start), end = Math.Min(to, run.End);
                if (start >= end || run.RunKind == FontRunKind.Ellipsis) continue;
                // In a right-to-left run the start lies to the right of the end, hence the minimum
                // and the absolute width.
                float a = run.GetXCoordOfCodePointIndex(start), b = run.GetXCoordOfCodePointIndex(end);
                into.Add(new(Math.Min(a, b), lines[i].Top, MathF.Abs(b - a), lines[i].Height));
            }
    }

    /// <summary>
    /// Chinese characters lie above this limit and may be parted anywhere, so a break between them
    /// is not a broken word. The limit also keeps the cast to char from cutting off bits.
    /// </summary>
    private static bool IsLetter(int character) => character < 0x2E80 && char.IsLetterOrDigit((char)character);

    /// <summary>
    /// Points above the first line give the first, points below the last give the last. With tops
    /// at 0, 20 and 40, a y of 20 is in the second line.
    /// </summary>
    private int LineAt(float y)
    {
        int index = 0;
        while (index < lines.Length - 1 && y >= lines[index + 1].Top) index++;
        return index;
    }

    /// <summary>Gives each writing system its own face; spaces stay with the letters before them.</summary>
    private void Add(ReadOnlySpan<char> text, TextLook look)
    {
        // A stretch runs from here to the first letter that needs another family, and the last one
        // is added after the loop. Spaces never end a stretch; those at the very start go in the
        // look's own face, since the family is still empty.
        int start = 0;
        var family = "";
        for (int i = 0; i < text.Length; i++)
        {
            if (text[i] == ' ') continue;
            var needed = Scripts.Of(text[i]);
            if (needed == family) continue;
            if (i > start) block.AddText(text[start..i], look.In(family));
            (start, family) = (i, needed);
        }
        if (start < text.Length) block.AddText(text[start..], look.In(family));
    }

    private Line Place(TextLine line, float top, TextLook main)
    {
        float largest = 0;
        foreach (var run in line.Runs) largest = Math.Max(largest, ((TextLook)run.Style).Size);
        var metrics = FaceMetrics.Of(main);
        float text = metrics.Ascent + metrics.Descent;
        // A given line height grows with the largest run but does not shrink below itself: 24 with
        // a main size of 16 and a run of 32 gives 48.
        float height = frame.LineHeight > 0 ? frame.LineHeight * Math.Max(1, largest / main.Size) : text * largest;
        // Spare height is shared equally above and below the letters. With an ascent of 0.9, a
        // descent of 0.3, a size of 20 and a height of 30, the letters take 24, so the baseline is
        // 3 + 18 = 21 below the top.
        float baseline = top + (height - text * largest) / 2 + metrics.Ascent * largest;

        float x = 0, trailing = 0;
        FontRun? before = null;
        foreach (var run in VisualOrder.Of(line.Runs, isRightToLeft))
        {
            if (run.RunKind == FontRunKind.Ellipsis && before is not null) x -= SpaceAtEnd(before);
            before = run;
            if (run.RunKind == FontRunKind.TrailingWhitespace) trailing += run.Width;
            // The vertical step is the distance from the library's baseline to this one. It is
            // relative and the line's own coordinates stay as they were, so placing a line twice
            // would move its glyphs twice.
            Move(run, x, baseline - line.YCoord - line.BaseLine);
            x += run.Width;
        }
        return new(top, height, baseline, x - trailing);
    }

    /// <summary>Room that an ellipsis may take away from the words before it.</summary>
    private static float SpaceAtEnd(FontRun run) =>
        run.Direction == TextDirection.LTR && run.Length > 0 && run.CodePoints[run.Length - 1] == ' ' ? run.Width - run.RelativeCodePointXCoords[run.Length - 1] : 0;

    /// <summary>Where the line's visible part begins: spaces at its end hang out, in right-to-left lines on the left.</summary>
    private float Offset(TextLine line)
    {
        float left = float.MaxValue;
        foreach (var run in line.Runs)
            if (run.RunKind != FontRunKind.TrailingWhitespace) left = Math.Min(left, run.XCoord);
        return left == float.MaxValue ? 0 : left;
    }

    private static void Shift(TextLine line, float by)
    {
        if (by == 0) return;
        foreach (var run in line.Runs) Move(run, run.XCoord + by, 0);
    }

    /// <summary>
    /// Glyph positions serve painting, XCoord serves the caret and hit tests; both must move
    /// together or the caret leaves the letters.
    /// </summary>
    private static void Move(FontRun run, float x, float dy)
    {
        run.MoveGlyphs(x - run.XCoord, dy);
        run.XCoord = x;
    }

    /// <summary>Widens the spaces of a line until it fills the room.</summary>
    private void Stretch(TextLine line, float room)
    {
        // Spaces in trailing whitespace are not counted, as they hang out of the line. A line
        // without other spaces stays as it is.
        int spaces = 0;
        foreach (var run in line.Runs)
            if (run.RunKind == FontRunKind.Normal)
                foreach (int character in run.CodePoints)
                    if (character == ' ') spaces++;
        if (spaces == 0) return;

        float each = room / spaces;
        float before = 0;
        foreach (var run in VisualOrder.Of(line.Runs, isRightToLeft))
        {
            // Going from left to right, each run first moves by what the runs before it gained,
            // then widens itself: with 10 for each space, a run after two spaces moves by 20.
            Move(run, run.XCoord + before, 0);
            if (run.RunKind != FontRunKind.Normal) continue;
            before += Widen(run, each);
        }
    }

    private static float Widen(FontRun run, float each)
    {
        float added = 0;
        for (int i = 0; i < run.Glyphs.Length; i++)
        {
            // The glyph moves before its own space is counted, so a space stays put and only what
            // follows it moves. Clusters count from the start of the block, hence the subtraction
            // of the run's start.
            run.GlyphPositions[i].X += added;
            if (run.CodePoints[run.Clusters[i] - run.Start] == ' ') added += each;
        }
        // Code points are in reading order, so in a right-to-left run the first one stands
        // rightmost and moves the furthest. With two spaces of 5 each, the shifts fall from 10 to
        // 5 to 0; left to right they rise from 0 to 10.
        float moved = run.Direction == TextDirection.LTR ? 0 : added;
        for (int i = 0; i < run.Length; i++)
        {
            run.RelativeCodePointXCoords[i] += moved;
            if (run.CodePoints[i] == ' ') moved += run.Direction == TextDirection.LTR ? each : -each;
        }
        run.Width += added;
        return added;
    }

    private Inked[] Ink(int visible, IReadOnlyList<(int First, int Count, Colour Colour)>? recoloured)
    {
        // Clusters are code point indices, so the character count is converted to compare with
        // them. The largest int means everything and stays as it is.
        if (visible < int.MaxValue) visible = block.CharacterToCodePointIndex(Math.Clamp(visible, 0, block.CodePointToCharacterIndex(block.Length)));
        var pots = new List<(Colour? Colour, SKTextBlobBuilder Glyphs, SKPathBuilder? Underlines)>();
        for (int i = 0; i < lines.Length; i++)
            foreach (var run in block.Lines[i].Runs)
                Ink(run, lines[i].Baseline, visible, recoloured, pots);

        var result = new List<Inked>(pots.Count);
        foreach (var (colour, glyphs, underlines) in pots)
        {
            if (glyphs.Build() is { } blob) result.Add(new(colour, blob, underlines?.Detach()));
            glyphs.Dispose();
            underlines?.Dispose();
        }
        return [.. result];
    }

    private void Ink(FontRun run, float baseline, int visible, IReadOnlyList<(int First, int Count, Colour Colour)>? recoloured,
        List<(Colour? Colour, SKTextBlobBuilder Glyphs, SKPathBuilder? Underlines)> pots)
    {
        if (run.RunKind == FontRunKind.TrailingWhitespace) return;
        var look = (TextLook)run.Style;
        using var font = new SKFont(run.Typeface, look.Size) { Subpixel = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };
        int count = run.Glyphs.Length;
        for (int from = 0; from < count;)
        {
            var colour = ColourOf(from);
            int to = from + 1;
            while (to < count && ColourOf(to) == colour) to++;
            if (colour != Hidden) Pour(from, to, colour);
            from = to;
        }

        Colour? ColourOf(int glyph)
        {
            // An ellipsis stands for no characters of the text, so neither the visible count nor
            // recolouring touches it.
            if (run.RunKind == FontRunKind.Ellipsis) return look.Colour;
            int cluster = run.Clusters[glyph];
            // A ligature has one cluster, that of its first character, and so appears whole as
            // soon as that character is visible.
            if (cluster >= visible) return Hidden;
            if (recoloured is null) return look.Colour;
            int character = block.CodePointToCharacterIndex(cluster);
            // Searched from the end, so where ranges overlap the last one wins.
            for (int i = recoloured.Count - 1; i >= 0; i--)
                if (character >= recoloured[i].First && character < recoloured[i].First + recoloured[i].Count) return recoloured[i].Colour;
            return look.Colour;
        }

        void Pour(int from, int to, Colour? colour)
        {
            int pot = pots.FindIndex(item => item.Colour == colour);
            if (pot < 0)
            {
                pot = pots.Count;
                pots.Add((colour, new SKTextBlobBuilder(), null));
            }
            pots[pot].Glyphs.AddPositionedRun(run.Glyphs.AsSpan()[from..to], font, run.GlyphPositions.AsSpan()[from..to]);
            if (!look.Underlined) return;
            var underlines = pots[pot].Underlines ?? new SKPathBuilder();
            float left = run.GlyphPositions[from].X, right = to < count ? run.GlyphPositions[to].X : run.XCoord + run.Width;
            // For a size of 16 the line is 1 thick and lies from 1.6 to 2.6 below the baseline.
            float thickness = look.Size / 16;
            underlines.AddRect(new(left, baseline + thickness * 1.6f, right, baseline + thickness * 2.6f));
            // The tuple is a value, so a newly made path must be written back or it would be lost.
            pots[pot] = pots[pot] with { Underlines = underlines };
        }
    }

    /// <summary>
    /// Null already means the graphic's own colour, so glyphs that are not painted need a marker of
    /// their own.
    /// </summary>
    private static readonly Colour? Hidden = new Colour(float.MinValue, 0, 0, 0);
}

/// <summary>Height of a face above and below the base line, for a size of 1.</summary>
internal readonly record struct FaceMetrics(float Ascent, float Descent)
{
    /// <summary>
    /// Shared by all layouts and used only under its lock. The key is the face alone, because the
    /// metrics are for size 1 and hold for any size.
    /// </summary>
    private static readonly Dictionary<SKTypeface, FaceMetrics> Known = [];

    public static FaceMetrics Of(TextLook look)
    {
        lock (Known)
        {
            var face = look.Typeface;
            if (Known.TryGetValue(face, out var metrics)) return metrics;
            using var font = new SKFont(face, 1000);
            // Skia counts y downwards, so its ascent is negative: -900 at size 1000 becomes 0.9.
            return Known[face] = new(-font.Metrics.Ascent / 1000, font.Metrics.Descent / 1000);
        }
    }
}
