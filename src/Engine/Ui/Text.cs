using System.Numerics;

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
    public string Text { get; set => Change(ref field, value ?? "", resizes: true); } = "";
    public string Font { get; set => Change(ref field, value, resizes: true); } = "Inter";
    public int Weight { get; set => Change(ref field, value, resizes: true); } = 400;
    public float Size { get; set => Change(ref field, value, resizes: true); } = 45;

    /// <summary>Between these sizes the largest is taken that fits; none switches it off.</summary>
    public (float Smallest, float Largest)? AutomaticSize { get; set => Change(ref field, value, resizes: true); }

    public bool Italic { get; set => Change(ref field, value, resizes: true); }
    public bool Underlined { get; set => Change(ref field, value); }
    public TextAlign Align { get; set => Change(ref field, value); }
    public TextPlace Place { get; set => Change(ref field, value); } = TextPlace.Middle;
    public bool Wraps { get; set => Change(ref field, value, resizes: true); } = true;

    /// <summary>Ends what doesn't fit with an ellipsis.</summary>
    public bool Shortens { get; set => Change(ref field, value); }

    /// <summary>Distance of two base lines in units; 0 takes the font's own.</summary>
    public float LineHeight { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Extra space between characters in units.</summary>
    public float Tracking { get; set => Change(ref field, value, resizes: true); }

    public Padding Margins { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Characters shown from the start; int.MaxValue shows all.</summary>
    public int VisibleCharacters { get; set => Change(ref field, value); } = int.MaxValue;

    public int LineCount => throw new NotImplementedException();

    public Vector2 MinimumSize => throw new NotImplementedException();

    /// <summary>The size that the text takes, wrapped at the rectangle's width.</summary>
    public Vector2 PreferredSize => throw new NotImplementedException();

    public Vector2 FlexibleSize => Vector2.Zero;

    /// <summary>The size that this text would take with this much room.</summary>
    public Vector2 Measure(string text, float width = float.PositiveInfinity) => throw new NotImplementedException();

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
}

/// <summary>Plain text as it is written.</summary>
public sealed class Label : TextGraphic;

/// <summary>Text with markup: b, i, u, size, color, font, link and style.</summary>
public sealed class RichLabel : TextGraphic
{
    public StyleSheet? Styles { get; set => Change(ref field, value, resizes: true); }

    /// <summary>The id of the link under a screen point, or none.</summary>
    public string? LinkAt(Vector2 screenPoint) => throw new NotImplementedException();

    public Wired<string> LinkClicked { get; set; } = new();

    /// <summary>The text without its markup.</summary>
    public string PlainText => throw new NotImplementedException();

    /// <summary>Colours single characters of the plain text.</summary>
    public void ColourCharacters(int first, int count, Colour colour) => throw new NotImplementedException();
}

/// <summary>Named styles for markup: <c>&lt;style="title"&gt;</c>.</summary>
public sealed class StyleSheet
{
    public Dictionary<string, TextStyle> Styles { get; } = [];
}

/// <summary>Text that stands in the 3D world; its size is the height of a line in metres.</summary>
public sealed class WorldText : Renderer
{
    public string Text { get; set; } = "";
    public string Font { get; set; } = "Inter";
    public int Weight { get; set; } = 600;
    public float Size { get; set; } = 0.1f;
    public Colour Colour { get; set; } = Colour.White;
    public TextAlign Align { get; set; } = TextAlign.Centre;

    /// <summary>Width in metres at which lines break; 0 never breaks.</summary>
    public float Width { get; set; }
}
