/*
 * Builds the sentence spoken for a ReaderElement. Of starts with NameOf, adds the kind and state
 * of the control on the node, and joins what is not empty with commas. NameOf takes the element's
 * own text, else what Gather collects below the node, else the icon's name, and passes it through
 * Spell. Nothing is kept between calls, and ScreenReader also calls NameOf, Below and Spell
 * directly.
 */
using System.Text.RegularExpressions;

namespace Lumavo.Engine;

/// <summary>What the reader says of an element: name, kind and state, with signs and units as words.</summary>
internal static partial class ReaderWords
{
    /// <summary>Units as they are written, and the terms that say them.</summary>
    private static readonly Dictionary<string, string> Units = new(StringComparer.OrdinalIgnoreCase)
    {
        ["m"] = "Metre", ["km"] = "Kilometre", ["min"] = "Minute", ["h"] = "Hour", ["s"] = "Second", ["%"] = "Percent",
        ["م"] = "Metre", ["كم"] = "Kilometre", ["د"] = "Minute", ["س"] = "Hour",
    };

    public static string Of(ReaderElement element)
    {
        var node = element.Node;
        var parts = new List<string> { NameOf(element), element.Shows.OrNull() is { } label ? Spell(PlainText(label)) : "" };
        switch (node.Get<Control>())
        {
            case Slider slider: parts.AddRange([DeviceLayer.Say("Reader.Slider"), Spell($"{MathF.Round(slider.Share * 100)} %")]); break;
            // A dropdown, like the text field after it, replaces the list instead of adding to it,
            // so the words gathered below and the label from Shows are dropped.
            case Dropdown choice: parts = [Spell(element.Text), DeviceLayer.Say("Reader.Choice"), choice.Options.ElementAtOrDefault(choice.Value) ?? ""]; break;
            case TextField field: parts = [Spell(element.Text.Length > 0 ? element.Text : field.Placeholder), DeviceLayer.Say("Reader.Field"), Typed(field)]; break;
            case Toggle toggle: parts.AddRange(Switch(toggle)); break;
            // Has to stand before the plain Button case, which matches these rows too but says
            // nothing of on or off.
            case Button when OwnToggle(node) is { } toggle: parts.AddRange(Switch(toggle)); break;
            case Button: parts.Add(DeviceLayer.Say("Reader.Button")); break;
        }
        if (element.IsChosen) parts.Add(DeviceLayer.Say("Reader.Chosen"));
        return string.Join(", ", parts.Where(static part => part.Length > 0));
    }

    public static string NameOf(ReaderElement element)
    {
        string name = element.Text.Length > 0 ? element.Text : Below(element.Node);
        // Runs before Spell because it writes short units for Spell to say: "03:05" becomes "3 min
        // 5 s" here and gets its words there.
        if (element.TellsLength) name = Length().Replace(name, static found => InUnits(found.Groups["minutes"].Value, found.Groups["seconds"].Value));
        return Spell(name.Length > 0 ? name : IconOf(element.Node));
    }

    /// <summary>The words that belong to a node: all below it but those of controls of their own.</summary>
    public static string Below(Node node)
    {
        var words = new List<string>();
        Gather(node, node, words);
        return string.Join(", ", words);
    }

    /// <summary>The name of what only shows a drawing.</summary>
    public static string IconOf(Node node) => node.Find<IconImage>() is { Name.Length: > 0 } icon ? Localisation.Translate("Reader." + icon.Name) : "";

    /// <summary>The one switch that a row turns when it is pressed.</summary>
    public static Toggle? OwnToggle(Node row) => row.Get<Toggle>() is null && row.FindAll<Toggle>() is [var toggle] ? toggle : null;

    /// <summary>Signs between facts become pauses, and short units words: "30 m · 1 min" is "30 metres, 1 minute".</summary>
    public static string Spell(string text)
    {
        text = text.Replace(" · ", ", ", StringComparison.Ordinal).Replace(" / ", ", ", StringComparison.Ordinal).Replace('\n', ' ');
        return Measure().Replace(text, static found =>
        {
            // A word that is no known unit leaves the match as it was, so "3 cards" stays.
            if (!Units.TryGetValue(found.Groups["unit"].Value, out var term)) return found.Value;
            string number = found.Groups["number"].Value;
            // "Min." is a word cut short, not the end of a sentence.
            string end = term == "Minute" ? "" : found.Groups["point"].Value;
            // Only the exact text "1" takes the singular term; "0" and "1.5" take the one ending
            // in s.
            return $"{number} {DeviceLayer.Say(number == "1" ? $"Unit.{term}" : $"Unit.{term}s")}{end}";
        }).Trim();
    }

    /// <summary>
    /// Leading zeros go, and a part of nothing but zeros is left out: "02:00" gives "2 min",
    /// "00:45" gives "45 s", yet "00:00" still gives "0 s".
    /// </summary>
    private static string InUnits(string minutes, string seconds)
    {
        (minutes, seconds) = (minutes.TrimStart('0'), seconds.TrimStart('0'));
        return minutes == "" ? $"{(seconds == "" ? "0" : seconds)} s" : seconds == "" ? $"{minutes} min" : $"{minutes} min {seconds} s";
    }

    private static void Gather(Node root, Node node, List<string> words)
    {
        // Returning here skips the whole branch, so nothing below a group faded under 0.05 is
        // read.
        if (!node.ActiveInTree || node.Get<CanvasGroup>() is { Enabled: true, Opacity: < 0.05f }) return;
        // The root is exempt, or a button could not collect its own label.
        if (node != root && node.Get<Control>() is not null) return;
        if (node != root && node.Get<ReaderElement>() is { Text.Length: > 0 } named) words.Add(named.Text);
        else
        {
            if (node.Get<TextGraphic>() is { Enabled: true, Text.Length: > 0 } label && PlainText(label) is { Length: > 0 } text) words.Add(text);
            foreach (var child in node.Children) Gather(root, child, words);
        }
    }

    public static string PlainText(TextGraphic label) => (label is RichLabel rich ? rich.PlainText : label.Text).Trim();

    private static string[] Switch(Toggle toggle) => [DeviceLayer.Say("Reader.Switch"), DeviceLayer.Say(toggle.IsOn ? "Reader.On" : "Reader.Off")];

    /// <summary>
    /// Emptiness is tested first, so an empty password field says so too; a filled one gives one
    /// bullet per character, which tells its length but not its content.
    /// </summary>
    private static string Typed(TextField field) =>
        field.Text.Length == 0 ? DeviceLayer.Say("Reader.Empty") : field.Kind == InputKind.Password ? new string('•', field.Text.Length) : field.Text;

    [GeneratedRegex(@"(?<minutes>[0-9]+):(?<seconds>[0-5][0-9])")]
    private static partial Regex Length();

    [GeneratedRegex(@"(?<number>\d+([.,٫]\d+)?)\s?(?<unit>%|\p{L}+)(?!\p{L})(?<point>\.?)")]
    private static partial Regex Measure();
}
