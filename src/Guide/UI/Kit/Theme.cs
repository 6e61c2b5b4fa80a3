/*
 * Forwards look-ups of colours and text classes to one shared configuration, which Use swaps for
 * later calls and a host reset replaces with a newly constructed one; an unknown text class
 * throws.
 */
namespace Lumavo.UI;

/// <summary>The edition's colours and text classes, by name.</summary>
public static class Theme
{
    private static ThemeConfiguration current = new();

    static Theme() => Host.OnReset(() => current = new());

    public static void Use(ThemeConfiguration theme) => current = theme;

    public static Colour Colour(ColorName name) => current.GetColor(name);

    public static Colour Colour(string name) => current.GetColor(name);

    public static ThemeTextClass Text(string className) =>
        current.GetTextClass(className) ?? throw new ArgumentException($"The theme has no text class \"{className}\".");
}
