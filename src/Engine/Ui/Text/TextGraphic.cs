using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

public enum TextAlign
{
    /// <summary>Left, in right-to-left languages right.</summary>
    Start,
    Centre,
    End,
    Left,
    Right,
    Justified,
}

public enum TextPlace { Top, Middle, Bottom }

/// <summary>What a text has beside its words; shared by labels and world texts.</summary>
public sealed record TextStyle
{
    public string Font { get; init; } = "Inter";
    public int Weight { get; init; } = 400;
    public float Size { get; init; } = 45;

    /// <summary>Distance of two base lines in units; 0 takes the font's own.</summary>
    public float LineHeight { get; init; }

    public float Tracking { get; init; }
    public bool Italic { get; init; }
    public bool Underlined { get; init; }
}

/// <summary>Text on a canvas: font, size, alignment and measures.</summary>
public abstract class TextGraphic : Graphic, ILayoutElement
{
    /// <summary>Groups that press their texts together round a little.</summary>
    private const float Nearly = 1.08f;

    /// <summary>So much smaller the letters of a line may be before it loses its end.</summary>
    private const float Tight = 0.86f;

    private TextContent? content;
    private TextLayout? unbroken, broken, shown;
    private float brokenWidth;
    private Vector2 shownSize;
    private bool shownRightToLeft;

    [Setting] public string Text { get; set => Change(ref field, value ?? "", resizes: true); } = "";
    [Setting] public string Font { get; set => Change(ref field, value, resizes: true); } = "Inter";
    [Setting] public int Weight { get; set => Change(ref field, value, resizes: true); } = 400;
    [Setting] public float Size { get; set => Change(ref field, value, resizes: true); } = 45;

    /// <summary>Between these sizes the largest is taken that fits; none switches it off.</summary>
    public (float Smallest, float Largest)? AutomaticSize { get; set => Change(ref field, value, resizes: true); }

    [Setting] public bool Italic { get; set => Change(ref field, value, resizes: true); }
    [Setting] public bool Underlined { get; set => Change(ref field, value, resizes: true); }
    [Setting] public TextAlign Align { get; set => Rearrange(ref field, value); }
    [Setting] public TextPlace Place { get; set => Rearrange(ref field, value); } = TextPlace.Middle;
    [Setting] public bool Wraps { get; set => Change(ref field, value, resizes: true); } = true;

    /// <summary>Ends what doesn't fit with an ellipsis.</summary>
    [Setting] public bool Shortens { get; set => Rearrange(ref field, value); }

    /// <summary>Distance of two base lines in units; 0 takes the font's own.</summary>
    [Setting] public float LineHeight { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Extra space between characters in units.</summary>
    [Setting] public float Tracking { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Shows the letters, their lines and distances so much larger than designed.</summary>
    public float Enlargement { get; set => Change(ref field, value, resizes: true); } = 1;

    /// <summary>Bolder than designed, if need be.</summary>
    public int LeastWeight { get; set => Change(ref field, value, resizes: true); }

    [Setting] public Padding Margins { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Characters shown from the start; int.MaxValue shows all.</summary>
    [Setting] public int VisibleCharacters { get; set => Rearrange(ref field, value); } = int.MaxValue;

    /// <summary>Number of lines in the rectangle as it is.</summary>
    public int LineCount => Content.Text.Length == 0 ? 0 : Shown(Node.Rect.Size).LineCount;

    public Vector2 MinimumSize => Vector2.Zero;

    /// <summary>The width of the unbroken text, and the height that it takes at the rectangle's own width.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            if (Content.Text.Length == 0) return Edges;
            float width = Unbroken.Size.X;
            float room = Inside(Node.Rect.Size).X;
            return new Vector2(width, !Wraps || room >= width ? Unbroken.Size.Y : Broken(room).Size.Y) + Edges;
        }
    }

    internal float PreferredWidth => Content.Text.Length == 0 ? Edges.X : Unbroken.Size.X + Edges.X;

    public Vector2 FlexibleSize => Vector2.Zero;

    /// <summary>The size that this text would take with this much room.</summary>
    public Vector2 Measure(string text, float width = float.PositiveInfinity)
    {
        var measured = text == Text ? Content : Compose(text, LargestSize);
        if (measured.Text.Length == 0) return Edges;
        float room = width - Edges.X;
        if (ReferenceEquals(measured, Content)) return (Unbroken.Size.X <= room || !Wraps ? Unbroken : Broken(room)).Size + Edges;
        return new TextLayout(measured.Text, measured.Spans, Frame(Wraps ? room : float.PositiveInfinity)).Size + Edges;
    }

    public void Apply(TextStyle style)
    {
        Font = style.Font;
        Weight = style.Weight;
        Size = style.Size;
        LineHeight = style.LineHeight;
        Tracking = style.Tracking;
        Italic = style.Italic;
        Underlined = style.Underlined;
    }

    /// <summary>The caret before a character, in the node's own space; an empty text has one too.</summary>
    public Rectangle CaretAt(int character)
    {
        var layout = Content.Text.Length == 0 ? Arranged(new TextLayout(" ", Compose(" ", LargestSize).Spans, Frame(float.PositiveInfinity))) : Shown(Node.Rect.Size);
        return FromText(layout.Caret(character), layout);
    }

    /// <summary>The place between two characters that is nearest to a point in the node's own space.</summary>
    public int CharacterNear(Vector2 point)
    {
        if (Content.Text.Length == 0) return 0;
        var layout = Shown(Node.Rect.Size);
        return Math.Min(layout.CharacterNear(ToText(point, layout)), Content.Text.Length);
    }

    /// <summary>The rectangles that a range of characters covers, in the node's own space; for selections.</summary>
    public IReadOnlyList<Rectangle> Covered(int first, int count)
    {
        var covered = new List<Rectangle>();
        if (Content.Text.Length == 0 || count <= 0) return covered;
        var layout = Shown(Node.Rect.Size);
        layout.Cover(first, count, covered);
        for (int i = 0; i < covered.Count; i++) covered[i] = FromText(covered[i], layout);
        return covered;
    }

    /// <summary>Moves the text within its rectangle, y down: how a field keeps its caret in view.</summary>
    internal Vector2 Slide { get; set => Change(ref field, value); }

    internal TextContent Content => content ??= Compose(Text, LargestSize);

    private protected TextLook Look(float size) => new()
    {
        Font = Font, Weight = Math.Max(Weight, LeastWeight), Size = Math.Max(0.01f, size), Italic = Italic, Underlined = Underlined, Tracking = Tracking * Enlargement,
    };

    private protected abstract TextContent Compose(string text, float size);

    /// <summary>Single characters in colours of their own.</summary>
    private protected virtual IReadOnlyList<(int First, int Count, Colour Colour)>? Recoloured => null;

    private protected override void OnChanged(bool resizes)
    {
        if (!resizes) return;
        content = null;
        unbroken = broken = shown = null;
    }

    private protected void ForgetInk() => shown?.ForgetInk();

    /// <summary>Text that doesn't fit is shown all the same; letters also lean and reach out of their lines.</summary>
    internal override SKRect Overhang
    {
        get
        {
            if (Content.Text.Length == 0) return SKRect.Empty;
            var size = Node.Rect.Size;
            var layout = Shown(size);
            var origin = Origin(size, layout);
            float letters = LargestSize * 0.3f;
            return new(
                letters + Math.Max(0, -origin.X - layout.Extent.Left), letters + Math.Max(0, -origin.Y),
                letters + Math.Max(0, origin.X + layout.Extent.Right - size.X), letters + Math.Max(0, origin.Y + layout.Size.Y - size.Y));
        }
    }

    internal override bool IsSnapped => false;

    internal override bool IsLive => false;

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        if (Content.Text.Length == 0) return;
        var layout = Shown(size);
        var origin = Origin(size, layout);
        canvas.Translate(origin.X, origin.Y);
        if (Material.OrNull() is { } material) Paint(canvas, layout, material);
        else layout.Paint(canvas, Ink, VisibleCharacters, Recoloured);
        canvas.Translate(-origin.X, -origin.Y);
    }

    private void Paint(SKCanvas canvas, TextLayout layout, Material material)
    {
        CanvasChanges.Watch(this, material);
        var outline = material.Has("_OutlineColor") ? material.GetColour("_OutlineColor") : Colour.Clear;
        if (outline.A > 0) layout.PaintOutline(canvas, outline, LargestSize * 0.1f, VisibleCharacters, Recoloured);
        layout.Paint(canvas, material.Has("_FaceColor") ? Ink * material.GetColour("_FaceColor") : Ink, VisibleCharacters, Recoloured);
    }

    /// <summary>The character under a point in the node's own space, or -1.</summary>
    private protected int CharacterUnder(Vector2 point)
    {
        if (Content.Text.Length == 0) return -1;
        var layout = Shown(Node.Rect.Size);
        return layout.CharacterUnder(ToText(point, layout));
    }

    private float LargestSize => (AutomaticSize?.Largest ?? Size) * Enlargement;

    private Vector2 Edges => new(Margins.Left + Margins.Right, Margins.Top + Margins.Bottom);

    private TextLayout Unbroken => unbroken ??= new(Content.Text, Content.Spans, Frame(float.PositiveInfinity));

    private TextLayout Broken(float width)
    {
        if (broken is not null && brokenWidth == width) return broken;
        brokenWidth = width;
        broken = new(Content.Text, Content.Spans, Frame(width));
        return Enlargement > 1 && AutomaticSize is null && broken.BreaksWords ? broken = WithWholeWords(width) : broken;
    }

    /// <summary>Letters that the device's owner wants larger grow only as far as the longest word has room.</summary>
    private TextLayout WithWholeWords(float width)
    {
        var best = At(Size);
        for (float low = Size, high = LargestSize; high - low > 0.5f && !best.BreaksWords;)
        {
            float middle = (low + high) / 2;
            var tried = At(middle);
            if (tried.BreaksWords) high = middle;
            else (low, best) = (middle, tried);
        }
        return best;

        TextLayout At(float size)
        {
            var sized = Compose(Text, size);
            return new(sized.Text, sized.Spans, Frame(width, size));
        }
    }

    private TextFrame Frame(float width, float? size = null) => new(Math.Max(0, width), Size > 0 ? LineHeight * (size ?? LargestSize) / Size : 0);

    private Vector2 Inside(Vector2 size) => Vector2.Max(Vector2.Zero, size - Edges);

    private void Rearrange<T>(ref T field, T value)
    {
        shown = null;
        Change(ref field, value);
    }

    /// <summary>The lines as they stand in a rectangle of this size.</summary>
    private TextLayout Shown(Vector2 size)
    {
        if (shown is not null && shownSize == size && shownRightToLeft == Ui.IsRightToLeft) return shown;
        (shownSize, shownRightToLeft) = (size, Ui.IsRightToLeft);
        var room = Inside(size);
        // Layouts are moved when they are shown, so the measured ones may serve as long as they are the same.
        var layout = AutomaticSize is { } range ? LargestFitting(room, range.Smallest)
            : !Wraps && (Enlargement > 1 || Shortens) ? Squeezed(room)
            : Fitting(room);
        return shown = Arranged(layout, room.X);
    }

    private TextLayout Arranged(TextLayout layout, float? width = null)
    {
        layout.Align(Align, width ?? Inside(Node.Rect.Size).X);
        return layout;
    }

    private TextLayout Fitting(Vector2 room)
    {
        bool isBroken = Wraps && Unbroken.Size.X > room.X;
        var all = isBroken ? Broken(room.X) : Unbroken;
        if (!Shortens || all.Size.Y <= room.Y + 1 && all.Size.X <= room.X + 1)
            return Align == TextAlign.Justified ? new(Content.Text, Content.Spans, Frame(isBroken ? room.X : float.PositiveInfinity)) : all;
        int lines = Wraps ? Math.Max(1, (int)((room.Y + 1) / (all.Size.Y / all.LineCount))) : all.LineCount;
        return new(Content.Text, Content.Spans, Frame(room.X) with { MaximumLines = lines, Shortens = true });
    }

    /// <summary>A line grows as far as it has room, if the designed one has, and takes slightly smaller letters before it loses its end.</summary>
    private TextLayout Squeezed(Vector2 room)
    {
        if (Unbroken.Size.X <= room.X + 1) return Enlargement > 1 ? Unbroken : Fitting(room);
        float least = Shortens ? Tight : 1;
        bool hasRoom = Unbroken.Size.X / Enlargement * least <= room.X * (Shortens ? 1 : Nearly);
        if (!hasRoom && (!Shortens || Enlargement <= 1)) return Fitting(room);
        // What loses its end all the same loses less of it in the designed size.
        return LargestFitting(room with { Y = float.PositiveInfinity }, Size * (hasRoom ? least : 1) / Enlargement);
    }

    private TextLayout LargestFitting(Vector2 room, float least)
    {
        var (smallest, largest) = (least * Enlargement, LargestSize);
        var best = At(largest);
        if (Fits(best)) return best;
        for (float low = smallest, high = largest; high - low > 0.5f;)
        {
            float middle = (low + high) / 2;
            var tried = At(middle);
            if (Fits(tried)) (low, best) = (middle, tried);
            else high = middle;
        }
        return Fits(best) ? best : At(smallest, Shortens);

        TextLayout At(float size, bool shortened = false)
        {
            var sized = Compose(Text, size);
            var frame = Frame(Wraps || shortened ? room.X : float.PositiveInfinity, size);
            int lines = Wraps && frame.LineHeight > 0 ? (int)Math.Clamp((room.Y + 1) / frame.LineHeight, 1, int.MaxValue / 2) : 1;
            return new(sized.Text, sized.Spans, shortened ? frame with { MaximumLines = lines, Shortens = true } : frame);
        }

        bool Fits(TextLayout layout) => layout.Size.X <= room.X + 1 && layout.Size.Y <= room.Y + 1 && !layout.BreaksWords;
    }

    /// <summary>Where the first line begins, from the rectangle's top left, y down.</summary>
    private Vector2 Origin(Vector2 size, TextLayout layout)
    {
        float left = Inside(size).Y - layout.Size.Y;
        return Slide + new Vector2(Margins.Left, Margins.Top + Place switch { TextPlace.Top => 0, TextPlace.Middle => left / 2, _ => left });
    }

    private Vector2 ToText(Vector2 point, TextLayout layout)
    {
        var local = Node.Rect.Local;
        return new Vector2(point.X - local.X, local.Top - point.Y) - Origin(local.Size, layout);
    }

    private Rectangle FromText(Rectangle area, TextLayout layout)
    {
        var local = Node.Rect.Local;
        var origin = Origin(local.Size, layout);
        return new(local.X + origin.X + area.X, local.Top - origin.Y - area.Y - area.Height, area.Width, area.Height);
    }
}

/// <summary>Plain text as it is written.</summary>
[Content("Label")]
public sealed class Label : TextGraphic
{
    private protected override TextContent Compose(string text, float size) => TextContent.Plain(text, Look(size));
}

/// <summary>Text with markup: b, i, u, size, color, font, link and style.</summary>
[Content("RichLabel")]
public sealed class RichLabel : TextGraphic, IPointerClick
{
    private List<(int First, int Count, Colour Colour)>? recoloured;

    public StyleSheet? Styles { get; set => Change(ref field, value, resizes: true); }

    [Setting] public Wired<string> LinkClicked { get; set; } = new();

    /// <summary>The text without its markup.</summary>
    public string PlainText => Content.Text;

    /// <summary>The id of the link under a screen point, or none.</summary>
    public string? LinkAt(Vector2 screenPoint)
    {
        int character = CharacterUnder(HitTest.ToLocal(Node, screenPoint));
        if (character < 0) return null;
        foreach (var span in Content.Spans)
            if (character >= span.Start && character < span.Start + span.Length) return span.Look.Link;
        return null;
    }

    /// <summary>Colours single characters of the plain text, until the text changes.</summary>
    public void ColourCharacters(int first, int count, Colour colour)
    {
        (recoloured ??= []).Add((first, count, colour));
        ForgetInk();
        Repaint();
    }

    /// <summary>Opens the link under the finger; any other click belongs to whoever stands above.</summary>
    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (LinkAt(pointer.Position) is { } link) LinkClicked.Raise(link);
        else if (Node.Parent is { } parent) Pointer.Forward<IPointerClick>(parent, handler => handler.OnPointerClick(pointer));
    }

    private protected override IReadOnlyList<(int First, int Count, Colour Colour)>? Recoloured => recoloured;

    private protected override TextContent Compose(string text, float size) => Markup.Read(text, Look(size), Styles);

    private protected override void OnChanged(bool resizes)
    {
        base.OnChanged(resizes);
        if (resizes) recoloured = null;
    }
}

/// <summary>Named styles for markup: <c>&lt;style="title"&gt;</c>.</summary>
public sealed class StyleSheet
{
    public Dictionary<string, TextStyle> Styles { get; } = [];
}
