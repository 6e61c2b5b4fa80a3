/*
 * Fills a page with four cards of controls: buttons, switches and choices, sliders, and fields.
 * Build adds the cards from top to bottom, and the helpers share no state beyond the page and look
 * they are given. Pressed and disabled states are set up in code beside working controls, so they
 * can be compared without touching anything. Handlers keep the labels beside buttons and sliders
 * up to date.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>All controls: at rest, pressed and disabled.</summary>
public static class ControlsPage
{
    public static void Build(Node page, Look look)
    {
        AddButtons(page, look);
        AddToggles(page, look);
        AddSliders(page, look);
        AddFields(page, look);
    }

    private static void AddButtons(Node page, Look look)
    {
        var card = page.Card(look, "Buttons");
        foreach (var (name, fill, ink) in new[] { ("Open the camera", look.Accent, Colour.White), ("Show the way", look.Quiet, look.Ink) })
        {
            var row = card.Line(name);
            var answer = row.PushButton(look, name, fill, ink);
            // Sends a pointer press with finger -1 and no release after it, so the button shows
            // its pressed state without a touch.
            row.PushButton(look, "Pressed", fill, ink, 360).OnPointerDown(new() { Finger = -1 });
            row.PushButton(look, "Disabled", fill, ink, 360).Interactable = false;
            var count = row.Say("Not tapped yet", Look.Caption, look.Third);
            // Declared inside the loop, so the two buttons count apart. The count rises before it
            // is compared: the first tap gives "Tapped once", the second "Tapped 2 times".
            int taps = 0;
            answer.Click += () => count.Text = ++taps == 1 ? "Tapped once" : $"Tapped {taps} times";
        }
    }

    private static void AddToggles(Node page, Look look)
    {
        var card = page.Card(look, "Switches and choices");
        var row = card.Row("Switches", 24);
        row.Switch(look, isOn: true);
        row.Switch(look, isOn: false);
        row.Switch(look, isOn: true).Interactable = false;
        row.CheckBox(look, isOn: true);
        row.CheckBox(look, isOn: false);
        row.CheckBox(look, isOn: true).Interactable = false;
        var choices = card.Row("Choices", 24);
        var group = choices.Add(new ToggleGroup());
        // The four choices share one group, and the comparison switches on just "At home" at the
        // start.
        foreach (var name in new[] { "On site", "At home", "Both", "None" }) choices.Choice(look, name, group, isOn: name == "At home");
    }

    private static void AddSliders(Node page, Look look)
    {
        var card = page.Card(look, "Sliders");
        AddSlider(card, look, 0.35f);
        AddSlider(card, look, 0.7f).Interactable = false;
    }

    /// <summary>
    /// Returns the slider so that the caller can disable it. The percent format multiplies by 100:
    /// 0.35 reads as 35%, first from the starting value and later from Changed.
    /// </summary>
    private static Slider AddSlider(Node card, Look look, float value)
    {
        var row = card.Row("Slider", 48);
        var slider = row.Slider(look, value);
        var number = row.Say($"{value:0%}", Look.Name, look.Second);
        number.Wraps = false;
        slider.Changed += now => number.Text = $"{now:0%}";
        return slider;
    }

    private static void AddFields(Node page, Look look)
    {
        var card = page.Card(look, "Fields and lists of options");
        var row = card.Line("Fields");
        new TextField { Placeholder = "Your name" }.Dressed(row, look);
        new TextField { Kind = InputKind.Password, Text = "lighthouse" }.Dressed(row, look);
        row = card.Line("More");
        new RichTextField { Kind = InputKind.Multiline, Text = "She came in on the evening tide,\ntwo days late.", MinimumHeight = 156 }.Dressed(row, look);
        row.Dropdown(look, "English", "Deutsch", "Français", "Italiano", "Polski", "العربية", "עברית");
    }
}
