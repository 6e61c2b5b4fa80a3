using System.Numerics;

namespace Lumavo.UI;

/// <summary>The pieces from which all views are put together, in the edition's colours and text classes.</summary>
public static class Pieces
{
    public const float CardRadius = 72;
    public const float ButtonRadius = 48;
    public const float PictureRadius = 42;
    public const float ButtonHeight = 156;
    public const float RoundButtonSize = 144;
    public const float RowHeight = 180;

    /// <summary>A text of that class. Known terms follow the language, everything else stays as it is.</summary>
    public static RichLabel Say(this Node under, string textClass, string termOrText, string? colour = null)
    {
        var style = Theme.Text(textClass);
        var node = under.Child(termOrText.Length is > 0 and < 40 ? termOrText : textClass);
        var label = new RichLabel { Colour = colour is null ? style.textColor : Theme.Colour(colour), Align = style.alignment, TakesTouches = false };
        label.Apply(style.Style);
        node.Add(label).SetTerm(termOrText);
        node.Add(new NativeFontSettings());
        return label;
    }

    /// <summary>What somebody typed, letter for letter: it is no term, and has no markup.</summary>
    public static Label Write(this Node under, string textClass, string text = "", string? colour = null)
    {
        var style = Theme.Text(textClass);
        var label = new Label { Text = text, Colour = colour is null ? style.textColor : Theme.Colour(colour), Align = style.alignment, TakesTouches = false };
        label.Apply(style.Style);
        var node = under.Child(textClass);
        node.Add(label);
        node.Add(new NativeFontSettings());
        return label;
    }

    /// <summary>Shows a term's translation, now and after every change of language, or else the text itself.</summary>
    public static void SetTerm(this TextGraphic label, string? termOrText)
    {
        label.Text = termOrText ?? "";
        label.Node.GetOrAdd<Localise>().Term = termOrText ?? "";
    }

    public static Node Column(this Node under, string name, float spacing = 24, Padding padding = default, Alignment alignment = Alignment.UpperLeft)
    {
        var node = under.Child(name);
        node.Add(new VerticalLayout { Spacing = spacing, Padding = padding, Alignment = alignment, ExpandsWidth = alignment == Alignment.UpperLeft });
        return node;
    }

    public static Node Row(this Node under, string name, float spacing = 24, Padding padding = default, Alignment alignment = Alignment.MiddleLeft)
    {
        var node = under.Child(name);
        node.Add(new HorizontalLayout { Spacing = spacing, Padding = padding, Alignment = alignment });
        return node;
    }

    /// <summary>A calm white surface that floats on the map or the camera.</summary>
    public static Node Card(this Node under, string name, float spacing = 36, int padding = 48)
    {
        var card = under.Column(name, spacing, new Padding(padding));
        card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(CardRadius) });
        card.Add(new Shadow());
        return card;
    }

    /// <summary>The screen's one accent-coloured action.</summary>
    public static Button PrimaryButton(this Node under, string term, Action? click = null, string? icon = null) =>
        under.WideButton(term, ColorName.PrimaryButtonBackgroundColor, ColorName.PrimaryButtonForegroundColor, click, icon);

    public static Button SecondaryButton(this Node under, string term, Action? click = null, string? icon = null) =>
        under.WideButton(term, ColorName.SecondaryButtonBackgroundColor, ColorName.SecondaryButtonForegroundColor, click, icon);

    /// <summary>The one action over the camera's picture, in the middle of its foot; larger letters make it wider first. Its place is the node above it.</summary>
    public static Button ButtonAtFoot(this Node under, string term, Action click, string icon)
    {
        const float width = 720, widest = 984, fromEdge = 96;
        var place = under.Column("Foot", 0);
        place.Rect.Pin(0.5f, 0, width, ButtonHeight, 0, fromEdge);
        place.Add(new SizeFitter { Vertical = Fit.Preferred });
        place.Add(new LetterWatch(letters => place.Rect.SetSize(Axis.Horizontal, MathF.Min(width * letters, widest))));
        return place.PrimaryButton(term, click, icon);
    }

    /// <summary>Only words, for what is rarely wanted.</summary>
    public static Button QuietButton(this Node under, string term, Action? click = null, string colour = "ThirdInkColor")
    {
        var node = under.Row(term, 0, new Padding(24), Alignment.MiddleCentre);
        node.Add(new LayoutElement { MinimumHeight = 126 });
        node.Add(new TouchSurface());
        var label = node.Say("Label", term, colour);
        label.Align = TextAlign.Centre;
        return node.Pressable(click, label);
    }

    public static Button RoundButton(this Node under, string icon, Action? click = null)
    {
        var node = under.Sized("Button." + icon, RoundButtonSize, RoundButtonSize);
        var face = node.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ToolButtonBackgroundColor), Radii = new(RoundButtonSize / 2) });
        node.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });
        node.Picture(icon, 66, Theme.Colour(ColorName.ToolButtonForegroundColor)).Node.Rect.Pin(0.5f, 0.5f, 66, 66);
        return node.Pressable(click, face);
    }

    /// <summary>A round button with room for a word.</summary>
    public static Button PillButton(this Node under, string term, string icon, Action click)
    {
        var pill = under.Row(term, 24, new Padding(42, 48, 0, 0), Alignment.MiddleCentre);
        pill.Add(new LayoutElement { MinimumHeight = RoundButtonSize, PreferredHeight = RoundButtonSize });
        var face = pill.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ToolButtonBackgroundColor), Radii = new(RoundButtonSize / 2) });
        pill.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });
        pill.Add(new SizeFitter { Horizontal = Fit.Preferred });
        pill.Picture(icon, 60, Theme.Colour(ColorName.ToolButtonForegroundColor));
        pill.Say("Label", term).Wraps = false;
        return pill.Pressable(click, face);
    }

    /// <summary>A small fact: "12 min", "On site".</summary>
    public static RichLabel Chip(this Node under, string termOrText)
    {
        var node = under.Row("Chip", padding: new Padding(36, 15));
        node.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(60), TakesTouches = false });
        var label = node.Say("Caption", termOrText, "SecondInkColor");
        label.Weight = 600;
        label.Wraps = false;
        return label;
    }

    /// <summary>A round ground for a figure or an icon; it grows with the letters.</summary>
    public static Node Disc(this Node under, string name, float size, Colour colour)
    {
        var node = under.Sized(name, size, size);
        node.Add(new RoundedImage { Colour = colour, Radii = new(size), TakesTouches = false });
        node.GrowSquare(letters => size * letters);
        return node;
    }

    /// <summary>An icon by its drawing's name. Those that point along a line follow the language.</summary>
    public static IconImage Picture(this Node under, string icon, float size, Colour colour)
    {
        var node = under.Sized("Icon", size, size);
        return node.Add(new IconImage { Name = icon, Colour = colour, FollowsLanguage = PointsAlongLine(icon), TakesTouches = false });
    }

    /// <summary>One that grows with the letters beside it, though less than they do.</summary>
    public static IconImage PictureBesideWords(this Node under, string icon, float size, Colour colour)
    {
        var picture = under.Picture(icon, size, colour);
        picture.Node.GrowSquare(letters => size * MathF.Sqrt(letters));
        return picture;
    }

    public static Node Line(this Node under)
    {
        var node = under.Sized("Line", float.NaN, 3);
        node.Add(new Image { Colour = Theme.Colour("LineColor"), TakesTouches = false });
        return node;
    }

    /// <summary>A node that asks its group for this size; NaN leaves a side open.</summary>
    public static Node Sized(this Node under, string name, float width, float height)
    {
        var node = under.Child(name);
        node.Add(new LayoutElement { MinimumWidth = width, PreferredWidth = width, MinimumHeight = height, PreferredHeight = height });
        return node;
    }

    private static bool PointsAlongLine(string icon) => icon is "arrow-left" or "arrow-right" or "chevron-left" or "chevron-right" or "undo-2" or "redo-2" or "log-out";

    private static void GrowSquare(this Node node, Func<float, float> sideFor)
    {
        var room = node.Get<LayoutElement>()!;
        node.Add(new LetterWatch(letters => room.MinimumWidth = room.PreferredWidth = room.MinimumHeight = room.PreferredHeight = sideFor(letters)));
    }

    private static Button WideButton(this Node under, string term, ColorName fill, ColorName ink, Action? click, string? icon)
    {
        var node = under.Row(term, 30, new Padding(48, 30), Alignment.MiddleCentre);
        node.Add(new LayoutElement { MinimumHeight = ButtonHeight });
        var face = node.Add(new RoundedImage { Colour = Theme.Colour(fill), Radii = new(ButtonRadius) });
        if (icon is not null) node.PictureBesideWords(icon, 60, Theme.Colour(ink));
        var label = node.Say("Body", term);
        label.Colour = Theme.Colour(ink);
        label.Weight = 600;
        // Words that take several lines stay beside their icon.
        label.Align = icon is null ? TextAlign.Centre : TextAlign.Start;
        return node.Pressable(click, face);
    }

    private static Button Pressable(this Node node, Action? click, Graphic face)
    {
        var button = node.Add(new Button { Face = face });
        if (click is not null) button.Click += click;
        return button;
    }
}
