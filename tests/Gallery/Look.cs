/*
 * Two palettes and a set of text styles for the gallery's pages. Light and Dark fill the same
 * colour roles, so a page that takes its colours from the Look it is given works by day and by
 * night. The text styles are static and name no colour: callers pair them with an ink from the
 * look.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>Colours and text sizes, by day and by night.</summary>
public sealed record Look(bool IsDark, Colour Ground, Colour Surface, Colour Quiet, Colour Line, Colour Ink, Colour Second, Colour Third, Colour Accent, Colour Way)
{
    /// <summary>
    /// Nine arguments in a row share one type, so two swapped values compile and merely paint the
    /// wrong role.
    /// </summary>
    public static readonly Look Light = new(false,
        Colour.Hex("#F6F2EA"), Colour.Hex("#FFFFFF"), Colour.Hex("#F1ECE3"), Colour.Hex("#EDE7DC"),
        Colour.Hex("#16232E"), Colour.Hex("#3A4752"), Colour.Hex("#5B6873"), Colour.Hex("#C8431F"), Colour.Hex("#0E6F73"));

    public static readonly Look Dark = new(true,
        Colour.Hex("#0F1820"), Colour.Hex("#1A2630"), Colour.Hex("#263440"), Colour.Hex("#2E3D49"),
        Colour.Hex("#F4F1EA"), Colour.Hex("#C3CBD2"), Colour.Hex("#94A0AA"), Colour.Hex("#E2603A"), Colour.Hex("#3FA9AC"));

    public static readonly TextStyle Display = new() { Font = "Inter Display", Weight = 700, Size = 84, LineHeight = 102, Tracking = -1.5f };
    public static readonly TextStyle Title = new() { Font = "Inter Display", Weight = 700, Size = 60, LineHeight = 78, Tracking = -1 };
    public static readonly TextStyle Body = new() { Size = 45, LineHeight = 69 };
    public static readonly TextStyle Caption = new() { Size = 36, LineHeight = 48, Weight = 500 };
    public static readonly TextStyle Name = new() { Size = 39, LineHeight = 54, Weight = 600 };
}
