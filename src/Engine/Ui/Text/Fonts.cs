using System.Collections.Concurrent;
using SkiaSharp;
using Topten.RichTextKit;

namespace Lumavo.Engine;

/// <summary>The type faces that ship with the program and those that the app adds.</summary>
public static class Fonts
{
    private const string Plain = "Inter";

    private static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "Fonts");
    private static readonly ConcurrentDictionary<(string, int, bool), SKTypeface> Found = new();
    private static readonly ConcurrentDictionary<(int, int), SKTypeface?> Substitutes = new();
    private static readonly List<Face> Faces =
    [
        new(Plain, 400, false, "Inter-Regular.otf"),
        new(Plain, 500, false, "Inter-Medium.otf"),
        new(Plain, 600, false, "Inter-SemiBold.otf"),
        new(Plain, 700, false, "Inter-Bold.otf"),
        new(Plain, 400, true, "Inter-Italic.otf"),
        new(Plain, 600, true, "Inter-SemiBoldItalic.otf"),
        new("Inter Display", 500, false, "InterDisplay-Medium.otf"),
        new("Inter Display", 600, false, "InterDisplay-SemiBold.otf"),
        new("Inter Display", 700, false, "InterDisplay-Bold.otf"),
        .. Noto("Arabic"),
        .. Noto("Hebrew"),
    ];

    static Fonts()
    {
        FontMapper.Default = new Mapper();
        FontFallback.CharacterMatcher = new Matcher();
    }

    /// <summary>Adds a face from a font file; it replaces an earlier one of the same name, weight and slant.</summary>
    public static void Add(string family, int weight, bool italic, string path)
    {
        lock (Faces)
        {
            Faces.RemoveAll(face => face.Family == family && face.Weight == weight && face.IsItalic == italic);
            Faces.Add(new(family, weight, italic, path));
        }
        Found.Clear();
    }

    /// <summary>The font file of the face nearest to what is asked for, for texts that the app paints itself.</summary>
    public static string FileOf(string family, int weight) => Path.Combine(Folder, Nearest((family, weight, false)).File);

    /// <summary>The face nearest to what is asked for; unknown families read as Inter.</summary>
    internal static SKTypeface Find(string family, int weight, bool italic) =>
        Found.TryGetValue((family, weight, italic), out var face) ? face : Found.GetOrAdd((family, weight, italic), Load);

    /// <summary>A face that knows this character, or none.</summary>
    internal static SKTypeface? Substitute(int character, int weight)
    {
        if (Scripts.Of(character) is { Length: > 0 } family) return Find(family, weight, false);
        return Substitutes.GetOrAdd((character, weight), static key =>
            SKFontManager.Default.MatchCharacter(null, new SKFontStyle(key.Item2, 5, SKFontStyleSlant.Upright), null, key.Item1));
    }

    private static Face Nearest((string Family, int Weight, bool IsItalic) wanted)
    {
        lock (Faces)
        {
            var family = Faces.Exists(face => face.Family == wanted.Family) ? wanted.Family : Plain;
            return Faces.Where(face => face.Family == family)
                .MinBy(face => (face.IsItalic == wanted.IsItalic ? 0 : 10_000) + Distance(face.Weight, wanted.Weight))!;
        }
    }

    private static SKTypeface Load((string Family, int Weight, bool IsItalic) wanted)
    {
        var path = Path.Combine(Folder, Nearest(wanted).File);
        if (SKTypeface.FromFile(path) is { } typeface) return typeface;
        Log.Warning($"The font file {path} can't be read.");
        return SKTypeface.Default;
    }

    /// <summary>Between two weights the heavier one of bold texts wins, so that bold never looks plain.</summary>
    private static int Distance(int has, int wanted) => Math.Abs(has - wanted) * 2 + (wanted >= 600 && has < wanted ? 1 : 0);

    private static IEnumerable<Face> Noto(string script) =>
        new[] { (400, "Regular"), (500, "Medium"), (600, "SemiBold"), (700, "Bold") }
            .Select(weight => new Face($"Noto Sans {script}", weight.Item1, false, $"NotoSans{script}-{weight.Item2}.ttf"));

    private sealed record Face(string Family, int Weight, bool IsItalic, string File);

    private sealed class Mapper : FontMapper
    {
        public override SKTypeface TypefaceFromStyle(IStyle style, bool ignoreFontVariants) =>
            style is TextLook look ? look.Typeface : Find(style.FontFamily, style.FontWeight, style.FontItalic);
    }

    private sealed class Matcher : ICharacterMatcher
    {
        public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character) =>
            character < 0x20 || character is >= 0x200B and <= 0x200F or >= 0x2028 and <= 0x202E or >= 0x2060 and <= 0x206F or >= 0xFE00 and <= 0xFE0F or 0xFEFF
                ? null
                : Substitute(character, weight);
    }
}

/// <summary>Tells writing systems apart that have faces of their own.</summary>
internal static class Scripts
{
    public const string Arabic = "Noto Sans Arabic";
    public const string Hebrew = "Noto Sans Hebrew";

    /// <summary>The family made for this character, or "" when the text's own family has it.</summary>
    public static string Of(int character) => character switch
    {
        < 0x0590 => "",
        <= 0x05FF or >= 0xFB1D and <= 0xFB4F => Hebrew,
        <= 0x06FF or >= 0x0750 and <= 0x077F or >= 0x0870 and <= 0x08FF or >= 0xFB50 and <= 0xFDFF or >= 0xFE70 and <= 0xFEFE => Arabic,
        _ => "",
    };

    /// <summary>Whether the first letter of a text is written from right to left; figures alone never are, and what has neither follows the language.</summary>
    public static bool IsRightToLeft(ReadOnlySpan<char> text)
    {
        bool hasFigure = false;
        foreach (char character in text)
        {
            if (character < 0x0590 ? char.IsAsciiLetter(character) || character >= 0xC0 : Of(character).Length == 0 && char.IsLetter(character)) return false;
            if (character == 0x200F || Of(character).Length > 0 && char.IsLetter(character)) return true;
            hasFigure |= char.IsAsciiDigit(character);
        }
        return Ui.IsRightToLeft && !hasFigure;
    }
}
