/*
 * Turns a dropdown into the switch for the program's language. A choice goes to the settings, not
 * to a state kept here; the chip reads the current language back from Localisation whenever it is
 * enabled or the language changes, so it also follows a change made elsewhere.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Names the language that is being written, and changes it: all texts are shown and written in the other one then.</summary>
internal sealed class LanguageChip(Dropdown choice) : Component, IUiComponent
{
    private const float Width = 330, PhoneWidth = 282, Height = 108;

    public static Node Build(Node under)
    {
        var choice = under.Choice();
        var (size, caption) = (choice.Node.Get<LayoutElement>()!, choice.Caption!);
        bool isPhone = DetailPieces.IsPhone;
        size.MinimumWidth = size.PreferredWidth = isPhone ? PhoneWidth : Width;
        size.MinimumHeight = size.PreferredHeight = Height;
        choice.Node.Get<RoundedImage>()!.Radii = new(Height / 2);
        caption.Apply(Theme.Text("Caption").Style);
        (caption.Weight, caption.Wraps, caption.Shortens) = (600, false, true);
        // Without the sign on a phone the words begin at 36. Otherwise they clear it: 36 + 51 for
        // the sign and 21 of space make 108.
        caption.Node.Rect.InReadingOrder().Fill(isPhone ? 36 : 108, 78, 0, 0);
        choice.Node.FindNode("Icon")!.Rect.InReadingOrder().Pin(1, 0.5f, 42, 42, -33);
        if (!isPhone) choice.Node.Picture("languages", 51, Theme.Colour("SecondInkColor")).Node.Rect.InReadingOrder().Pin(0, 0.5f, 51, 51, 36);
        // The place chosen is used as an index into Localisation.Languages, so Show must fill the
        // options from that list in the same order.
        choice.Changed += static place => Global.Instance.settingsViewController.SetLanguage(Localisation.Languages[place].Code);
        choice.Node.Called("Editor.Language");
        choice.Node.Add(new LanguageChip(choice));
        return choice.Node;
    }

    protected override void OnEnabled()
    {
        Localisation.Localised += Show;
        Show();
    }

    protected override void OnDisabled() => Localisation.Localised -= Show;

    private void Show()
    {
        choice.Options.Clear();
        choice.Options.AddRange(Localisation.Languages.Select(static language => LanguageNames.Of(language.Code)));
        // Set quietly because this only reports the language; it is no new choice by the user.
        choice.SetQuietly(Localisation.Languages.ToList().FindIndex(static language => language.Code == Localisation.CurrentCode));
    }
}
