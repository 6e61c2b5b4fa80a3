namespace Lumavo.UI.Theming;

/// <summary>Gives a graphic one of the theme's colours by name.</summary>
[Content("ApplyColorTheming")]
public sealed class ApplyColorTheming : AbstractApplyTheming
{
    private Colour _applyColor = new(0, 0, 0, 0);

    /// <summary>None takes the theme's first colour.</summary>
    [Setting("colorName")]
    public string? colorName;

    /// <summary>The graphic keeps the alpha it has.</summary>
    [Setting("dontSetAlphaValue")]
    public bool dontSetAlphaValue;

    public List<string> GetColorNames() => [.. Theme?.colors.Select(colour => colour.colorName) ?? []];

    public override void ApplyTheme(bool unused)
    {
        if (!Enabled || Theme is not { colors.Count: > 0 } theme || Node.Get<Graphic>() is not { } graphic) return;
        colorName ??= theme.colors[0].colorName;
        // Of two colours with one name the later counts; an unknown name keeps the last colour.
        int found = theme.colors.FindLastIndex(colour => colour.colorName == colorName);
        if (found >= 0) _applyColor = theme.colors[found].color;
        if (dontSetAlphaValue) _applyColor = _applyColor.WithAlpha(graphic.Colour.A);
        graphic.Colour = _applyColor;
    }
}
