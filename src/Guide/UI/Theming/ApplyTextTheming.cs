/*
 * Looks up a text class in the theme and applies its style, then alignment, size range and colour
 * as the settings allow.
 */
namespace Lumavo.UI.Theming;

/// <summary>Gives a text one of the theme's text classes by name.</summary>
[Content("ApplyTextTheming")]
public sealed class ApplyTextTheming : AbstractApplyTheming
{
    [Setting("setAutoSizing")]
    public bool setAutoSizing;

    [Setting("setAlignment")]
    public bool setAlignment = true;

    [Setting("setColor")]
    public bool setColor = true;

    [Setting("textClassName")]
    public string? textClassName;

    public List<string> GetTextClasses() => [.. Theme?.textClasses.Select(text => text.className) ?? []];

    public override void ApplyTheme(bool unused)
    {
        if (Theme is not { } theme || Node.Get<TextGraphic>() is not { } text) return;
        var classes = theme.textClasses;
        // No name, or a theme with a single class, takes the first class. Among several, an
        // unknown name finds nothing and the text stays as it is.
        var chosen = string.IsNullOrEmpty(textClassName) || classes.Count < 2 ? classes.FirstOrDefault() : classes.Find(known => known.className == textClassName);
        if (chosen is not { className.Length: > 0 }) return;
        text.Apply(chosen.Style);
        if (setAlignment) text.Align = chosen.alignment;
        if (setAutoSizing) text.AutomaticSize = (chosen.autosizeFontMin, chosen.autosizeFontMax);
        // A colour component on the same node has precedence, whichever of the two is enabled
        // first.
        if (setColor && Node.Get<ApplyColorTheming>() is null) text.Colour = chosen.textColor;
    }
}
