namespace Lumavo.UI;

/// <summary>The page of both introductions on which the visitor chooses a language.</summary>
internal static class LanguagePage
{
    private const float LongestList = 3.5f * Pieces.ButtonHeight;

    /// <summary>Some hang far below their line, and the larger they are, the further into the list.</summary>
    private const float DepthOfLetters = 48;

    private static readonly Template languageItem = Template.Of("Language", root =>
    {
        root.Add(new HorizontalLayout { Padding = new Padding(Rows.Inset, 0), Alignment = Alignment.MiddleLeft });
        root.Add(new LayoutElement { MinimumHeight = Pieces.ButtonHeight });
        var face = root.Add(new Image { Colour = Theme.Colour("SurfaceColor") });
        var label = root.Say("Body", "");
        label.Node.Name = "Label";
        label.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        root.Picture("check", 60, Theme.Colour("WayColor")).Node.Name = "Checkmark";
        root.Add(new Button { Face = face });
    });

    public static void Fill(Node words, Action next)
    {
        var title = words.Say("Display", "Onboarding.Language.Title", nameof(ColorName.OnboardingForegroundColor));
        title.Node.Add(new LetterWatch(letters => title.Margins = new(0, 0, 0, (int)((letters - 1) * DepthOfLetters))));
        var list = words.Scrolling("Languages", LongestList).RowCard("Rows");
        list.Add(new LanguageSelectorBehaviour(list, languageItem));
        words.Gap();
        words.PrimaryButton("Button.Continue", next);
    }
}
