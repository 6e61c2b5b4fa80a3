namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Names the language in which names and stories are read and written, and changes it.</summary>
internal sealed class LanguageChip(Dropdown choice) : Component, IUiComponent
{
    private const float Height = 96, ListWidth = 420;

    public static Node Build(Node under)
    {
        var chip = under.Row("Language", 15, new Padding(36, 30, 0, 0), Alignment.MiddleCentre);
        chip.Add(new LayoutElement { MinimumWidth = ListWidth, MinimumHeight = Height, PreferredHeight = Height });
        chip.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(Height / 2) });
        chip.Picture("languages", 45, Theme.Colour("SecondInkColor"));
        var name = chip.Say("Caption", "", "SecondInkColor");
        (name.Wraps, name.Weight) = (false, 600);
        chip.Picture("chevron-down", 45, Theme.Colour("SecondInkColor"));
        var choice = chip.Add(new Dropdown { Caption = name, ListColour = Theme.Colour("SurfaceColor"), TextColour = Theme.Colour(ColorName.ViewForegroundColor), ChosenColour = Theme.Colour("WayColor") });
        choice.Options.AddRange(Localisation.Languages.Select(language => Localisation.Translate("LocalizedLanguage", language.Code)));
        choice.Changed += place => Global.Instance.settingsViewController.SetLanguage(Localisation.Languages[place].Code);
        chip.Add(new LanguageChip(choice));
        return chip;
    }

    protected override void OnEnabled()
    {
        Localisation.Localised += Follow;
        Follow();
    }

    protected override void OnDisabled() => Localisation.Localised -= Follow;

    private void Follow() => choice.SetQuietly(Localisation.Languages.TakeWhile(language => language.Code != Localisation.CurrentCode).Count());
}
