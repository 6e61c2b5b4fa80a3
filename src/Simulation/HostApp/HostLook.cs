/*
 * Holds the colours and text styles that the host's page and rows share, and registers the host's
 * fonts. Title and Name ask for the font family that AddFonts fills, so HostApp calls it before it
 * builds the page.
 */
using Lumavo.Engine;

namespace Lumavo.Simulation.Hosting;

/// <summary>The face of the town's own app, which is another maker's.</summary>
internal static class HostLook
{
    public static readonly Colour Night = Colour.Hex("#2A2140"), Paper = Colour.Hex("#F7F5FB"), Ink = Colour.Hex("#1F1A2E"), Second = Colour.Hex("#5E566F");
    public static readonly Colour Violet = Colour.Hex("#4B3A9B"), Line = Colour.Hex("#DCD6E8"), Flame = Colour.Hex("#B8791E");

    public static readonly TextStyle Title = new() { Font = Serif, Size = 66, LineHeight = 84 };
    public static readonly TextStyle Name = new() { Font = Serif, Size = 51, LineHeight = 66, Weight = 700 };
    public static readonly TextStyle Small = new() { Size = 39, LineHeight = 54 };
    public static readonly TextStyle Link = new() { Size = 39, LineHeight = 54, Weight = 600 };

    /// <summary>
    /// As a constant, Serif can be used by the styles above; a static field set down here would
    /// still be null when they are built.
    /// </summary>
    private const string Serif = "Host", Bold = "-Bold.ttf";

    /// <summary>The app brings its own letters; without them it has the device's.</summary>
    public static void AddFonts(string folder)
    {
        if (!Directory.Exists(folder)) return;
        // The files join one family, told apart by the end of their names: "-Bold.ttf" counts as
        // 700, anything else as 400, including "-bold.ttf", since capitals matter.
        foreach (string file in Directory.EnumerateFiles(folder, "*.ttf"))
            Fonts.Add(Serif, file.EndsWith(Bold, StringComparison.Ordinal) ? 700 : 400, italic: false, file);
    }
}
