/*
 * Turns a string with tags into plain text and a list of spans that say which look applies where.
 * Read walks the characters once: text goes to the builder, and a tag that TryTag accepts changes
 * the current look. EndSpan closes the stretch written so far and has to run before the look
 * changes, because it records the current one. Spans follow each other without gaps, and their
 * positions count in the plain text, not in the marked one.
 */
using System.Globalization;
using System.Text;

namespace Lumavo.Engine;

/// <summary>Plain text and the looks of its stretches.</summary>
internal sealed record TextContent(string Text, IReadOnlyList<TextSpan> Spans)
{
    public static TextContent Plain(string text, TextLook look)
    {
        text = text.Replace("\r", "");
        return new(text, text.Length == 0 ? [] : [new(0, text.Length, look)]);
    }
}

/// <summary>Reads the tags b, i, u, size, color, font, link and style; anything else in angle brackets is text.</summary>
internal sealed class Markup
{
    private readonly StyleSheet? styles;
    private readonly StringBuilder plain = new();
    private readonly List<TextSpan> spans = [];
    /// <summary>
    /// Each open tag with the look from before it, to which closing returns.
    /// </summary>
    private readonly Stack<(string Tag, TextLook Before)> open = [];
    private TextLook look;
    /// <summary>
    /// Where the text begins that no span covers yet.
    /// </summary>
    private int spanStart;

    private Markup(TextLook look, StyleSheet? styles)
    {
        this.look = look;
        this.styles = styles;
    }

    public static TextContent Read(string text, TextLook look, StyleSheet? styles)
    {
        var markup = new Markup(look, styles);
        markup.Read(text);
        // Covers what follows the last tag; tags left open simply last to the end.
        markup.EndSpan();
        return new(markup.plain.ToString(), markup.spans);
    }

    private void Read(string text)
    {
        for (int i = 0; i < text.Length; i++)
        {
            if (text[i] == '\r') continue;
            // If the brackets hold no tag, only the "<" becomes text and reading goes on behind
            // it. In "1 < 2 <b>" the first try sees " 2 <b" and fails, yet the real tag is still
            // found.
            int end = text[i] == '<' ? text.IndexOf('>', i) : -1;
            if (end > 0 && TryTag(text[(i + 1)..end])) i = end;
            else plain.Append(text[i]);
        }
    }

    private bool TryTag(string tag)
    {
        if (tag is "br" or "br/")
        {
            plain.Append('\n');
            return true;
        }
        if (tag.StartsWith('/')) return TryClose(tag[1..].Trim());
        int equals = tag.IndexOf('=');
        var name = (equals < 0 ? tag : tag[..equals]).TrimEnd().ToLowerInvariant();
        // Only the first equals sign divides, so a link's value may contain more of them.
        var value = equals < 0 ? "" : tag[(equals + 1)..].Trim().Trim('"', '\'');
        if (Apply(name, value) is not { } next) return false;
        EndSpan();
        open.Push((name, look));
        look = next;
        return true;
    }

    /// <summary>Ends the latest tag of this name and, as browsers do, whatever was opened inside it.</summary>
    private bool TryClose(string name)
    {
        name = name.ToLowerInvariant();
        // A closing tag without an open one vanishes if its name is known and stays as text if
        // not; Apply serves only as the test here.
        if (!open.Any(tag => tag.Tag == name)) return Apply(name, "") is not null;
        EndSpan();
        // In "<b><i>x</b>y" this pops i and then b, so y has the look from before both.
        while (open.TryPop(out var tag))
        {
            look = tag.Before;
            if (tag.Tag == name) break;
        }
        return true;
    }

    /// <summary>
    /// Null means an unknown tag, which stays visible as text. A known tag with a useless value
    /// returns the look unchanged, so that it disappears and its closing tag still finds it.
    /// </summary>
    private TextLook? Apply(string tag, string value) => tag switch
    {
        "b" => look with { Weight = Math.Max(700, look.Weight) },
        "i" => look with { Italic = true },
        "u" => look with { Underlined = true },
        "size" => look with { Size = SizeFrom(value) },
        "color" => Colour.TryHex(value, out var colour) ? look with { Colour = colour } : Named(value) is { } named ? look with { Colour = named } : look,
        "font" => look with { Font = value },
        "link" => look with { Link = value },
        "style" => styles?.Styles.GetValueOrDefault(value) is { } style ? Apply(style) : look,
        _ => null,
    };

    /// <summary>
    /// Colour and link stay those of the surrounding text.
    /// </summary>
    private TextLook Apply(TextStyle style) => look with
    {
        Font = style.Font, Weight = style.Weight, Size = style.Size, Tracking = style.Tracking,
        Italic = style.Italic, Underlined = style.Underlined,
    };

    private float SizeFrom(string value)
    {
        // From a size of 40, "50%" gives 20, "+10" gives 50, "-10" gives 30 and "24" gives 24. A
        // percent sign outweighs a plus, so "+50%" gives 20 too. Nested tags count from the size
        // around them.
        bool isShare = value.EndsWith('%');
        bool isChange = value.StartsWith('+') || value.StartsWith('-');
        if (!float.TryParse(value.TrimEnd('%'), NumberStyles.Float, CultureInfo.InvariantCulture, out float number)) return look.Size;
        return Math.Clamp(isShare ? look.Size * number / 100 : isChange ? look.Size + number : number, 1, 2000);
    }

    private static Colour? Named(string name) => name.ToLowerInvariant() switch
    {
        "black" => Colour.Black,
        "white" => Colour.White,
        "red" => Colour.Hex("#FF0000"),
        "green" => Colour.Hex("#008000"),
        "blue" => Colour.Hex("#0000FF"),
        "yellow" => Colour.Hex("#FFEB04"),
        "orange" => Colour.Hex("#FF8000"),
        "purple" => Colour.Hex("#A020F0"),
        "grey" or "gray" => Colour.Hex("#808080"),
        _ => null,
    };

    private void EndSpan()
    {
        // Tags that follow each other directly leave no text between them, and no empty span is
        // added.
        if (plain.Length > spanStart) spans.Add(new(spanStart, plain.Length - spanStart, look));
        spanStart = plain.Length;
    }
}
