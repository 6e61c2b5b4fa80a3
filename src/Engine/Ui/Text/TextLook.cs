using SkiaSharp;
using Topten.RichTextKit;

namespace Lumavo.Engine;

/// <summary>How a stretch of text looks; stretches in one look are shaped together.</summary>
internal sealed record TextLook : IStyle
{
    public required string Font { get; init; }
    public required int Weight { get; init; }
    public required float Size { get; init; }
    public float Tracking { get; init; }
    public bool Italic { get; init; }
    public bool Underlined { get; init; }

    /// <summary>None takes the graphic's.</summary>
    public Colour? Colour { get; init; }

    public string? Link { get; init; }

    public SKTypeface Typeface => Fonts.Find(Font, Weight, Italic);

    /// <summary>The same look in the face of another writing system, whose letters may have to join.</summary>
    public TextLook In(string family) =>
        family.Length == 0 ? this : this with { Font = family, Italic = false, Tracking = family == Scripts.Arabic ? 0 : Tracking };

    string IStyle.FontFamily => Font;
    float IStyle.FontSize => Size;
    int IStyle.FontWeight => Weight;
    SKFontStyleWidth IStyle.FontWidth => SKFontStyleWidth.Normal;
    bool IStyle.FontItalic => Italic;
    UnderlineStyle IStyle.Underline => UnderlineStyle.None;
    StrikeThroughStyle IStyle.StrikeThrough => StrikeThroughStyle.None;
    float IStyle.LineHeight => 1;
    SKColor IStyle.TextColor => SKColors.Black;
    SKColor IStyle.BackgroundColor => SKColor.Empty;
    SKColor IStyle.HaloColor => SKColor.Empty;
    float IStyle.HaloWidth => 0;
    float IStyle.HaloBlur => 0;
    float IStyle.LetterSpacing => Tracking;
    FontVariant IStyle.FontVariant => FontVariant.Normal;
    TextDirection IStyle.TextDirection => TextDirection.Auto;
    char IStyle.ReplacementCharacter => '\0';
}

/// <summary>A stretch of plain text and its look.</summary>
internal readonly record struct TextSpan(int Start, int Length, TextLook Look);
