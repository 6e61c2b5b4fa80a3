namespace Lumavo.General;

/// <summary>The colour slots that every theme fills.</summary>
public enum ColorName
{
    ViewForegroundColor = 0,
    ViewBackgroundColor = 1,
    PrimaryButtonForegroundColor = 2,
    PrimaryButtonBackgroundColor = 3,
    PrimaryButtonInactiveBGColor = 4,
    SecondaryButtonForegroundColor = 5,
    SecondaryButtonBackgroundColor = 6,
    SecondaryButtonInactiveBGColor = 7,
    ToolButtonForegroundColor = 8,
    ToolButtonBackgroundColor = 9,
    NotificationInfoColor = 10,
    NotificationWarningColor = 11,
    NotificationDarkColor = 12,
    OnboardingForegroundColor = 13,
    OnboardingBackgroundColor = 14,
    DirectionIndicatorColor = 15,
    VedirButtonForegroundColor = 16,
    VedirButtonBackgroundColor = 17,
    InfoOverlayHighlightColorForeground = 18,
    InfoOverlayHighlightColorBackground = 19,
    SlidingToggleEnabledBackgroundColor = 20,
    SlidingToggleDisabledBackgroundColor = 21,
    SlidingToggleHandleColor = 22,
    NavigationTargetForegroundColor = 23,
    NavigationTargetBackgroundColor = 24,
    VideoPlayerProgressColor = 25,
    PopupBackgroundColor = 26,
    PoiPanelButtonBackgroundColor = 27,
}

public readonly record struct NamedColor(string colorName, Colour color);

[Flags]
public enum FontStyles
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
    Underline = 4,
}

/// <summary>A named text style of a theme.</summary>
public sealed class ThemeTextClass
{
    public string className = "";
    public string font = "Inter";
    public int fontWeight = 400;
    public float fontSize = 40;
    public TextAlign alignment = TextAlign.Start;
    public FontStyles fontStyles = FontStyles.Normal;
    public float autosizeFontMin = 30;
    public float autosizeFontMax = 60;
    public Colour textColor = Colour.White;
    public float characterSpacing;

    /// <summary>Distance of two base lines; 0 takes the font's own.</summary>
    public float lineSpacing;

    public TextStyle Style => new()
    {
        Font = font,
        Weight = fontStyles.HasFlag(FontStyles.Bold) ? Math.Max(fontWeight, 700) : fontWeight,
        Size = fontSize,
        LineHeight = lineSpacing,
        Tracking = characterSpacing,
        Italic = fontStyles.HasFlag(FontStyles.Italic),
        Underlined = fontStyles.HasFlag(FontStyles.Underline),
    };

    public override string ToString() => className;
}

/// <summary>An edition's colours and text styles, by name.</summary>
public sealed class ThemeConfiguration
{
    [SetAtRunTime] public LumavoProjectManager? projectManager;
    public List<ThemeTextClass> textClasses = [];

    /// <summary>The text classes again, for markup such as <c>&lt;style="Title"&gt;</c> in the information panel.</summary>
    [SetAtRunTime] public StyleSheet poiPanelStyleSheet = new();

    public List<NamedColor> colors = [];

    public Colour GetColor(ColorName colorName) => GetColor(colorName.ToString());

    /// <summary>The first colour of that name; transparent black when there is none.</summary>
    public Colour GetColor(string colorName)
    {
        foreach (var entry in colors)
            if (entry.colorName == colorName) return entry.color;
        return new Colour(0, 0, 0, 0);
    }

    public ThemeTextClass? GetTextClass(string className) => textClasses.Find(text => text.className == className);

    /// <summary>
    /// What another theme names comes in the place of what is here: colours one by one, text classes each whole. The order
    /// stays, since the first of each is for those who name none.
    /// </summary>
    public void Take(ThemeConfiguration other)
    {
        foreach (var colour in other.colors) Put(colour, colors, known => known.colorName == colour.colorName);
        foreach (var text in other.textClasses) Put(text, textClasses, known => known.className == text.className);

        static void Put<T>(T entry, List<T> all, Predicate<T> isSame)
        {
            int place = all.FindIndex(isSame);
            if (place < 0) all.Add(entry);
            else all[place] = entry;
        }
    }

    /// <summary>Gives every colour that the theme leaves out an entry in opaque black, so that the gap can be seen.</summary>
    public void OnLoaded()
    {
        foreach (var text in textClasses) poiPanelStyleSheet.Styles[text.className] = text.Style;
        foreach (string name in Enum.GetNames<ColorName>())
            if (!colors.Exists(entry => entry.colorName == name)) colors.Add(new(name, Colour.Black));
    }
}
