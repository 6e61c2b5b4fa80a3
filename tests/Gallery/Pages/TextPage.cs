/*
 * Builds one gallery page out of cards that show text in many forms. Build lays the plain samples
 * itself and leaves markup, alignment and narrow fields to three helpers, which add their own
 * cards in the order in which they are called. The class keeps no state between calls; what a
 * sample needs later, such as the answer to a tapped link, lives in its labels and handlers. Where
 * samples stand side by side, a shelf decides when a new row begins.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>Sizes, weights, markup, alignment and what happens when there is too little room.</summary>
public static class TextPage
{
    public static void Build(Node page, Look look)
    {
        var sizes = page.Card(look, "Sizes");
        sizes.Say("The town remembers.", Look.Display, look.Ink);
        sizes.Say("The Lighthouse", Look.Title, look.Ink);
        sizes.Say("Seven places tell how a harbour became a town. Walk at your own pace; pictures, voices and ships appear where they belong.", Look.Body, look.Second);
        sizes.Say("180 m · 3 min · scene 1 of 3", Look.Name, look.Way);
        sizes.Say("14 May 1742 · Customs Quay", Look.Caption, look.Third);

        // Next hands out a row that still has room for 230, so the six samples may share one row
        // or break into several. Each takes a changed copy of Look.Body, which leaves the shared
        // style as it is.
        var weights = page.Card(look, "Weights").Shelf();
        foreach (var (weight, name) in new[] { (400, "Regular"), (500, "Medium"), (600, "Semibold"), (700, "Bold") })
            weights.Next(230).Say(name, Look.Body with { Weight = weight }, look.Ink);
        weights.Next(230).Say("Italic", Look.Body with { Italic = true }, look.Ink);
        weights.Next(230).Say("Underlined", Look.Body with { Underlined = true }, look.Ink);

        AddMarkup(page, look);
        AddPlaces(page, look);
        AddTightRooms(page, look);
    }

    private static void AddMarkup(Node page, Look look)
    {
        var card = page.Card(look, "Markup");
        // The key must match the name in the style tag of the text below, or the ship's name finds
        // no entry to take its font, weight and size from.
        var styles = new StyleSheet { Styles = { ["ship"] = new() { Font = "Inter Display", Weight = 700, Size = 54 } } };
        var text = card.Say(new RichLabel
        {
            Styles = styles,
            Text = $"She came in on the <b>evening tide</b>, <i>two days late</i>, with <color={look.Accent.ToHex()}>salt, tar</color> and "
                + $"<size=130%>eleven</size> passengers. Look down: the <link=ring><color={look.Way.ToHex()}><u>iron ring</u></color></link> of the "
                + "<style=ship>Concordia</style> is still there.",
        }, Look.Body, look.Second);
        var answer = card.Say("Tap the link.", Look.Caption, look.Third);
        text.TakesTouches = true;
        // The id is what stands in the link tag, so a tap here gives: That was the link "ring".
        text.LinkClicked += id => answer.Text = $"That was the link \"{id}\".";

        var rainbow = card.Say(new RichLabel { Text = "Every letter in a colour of its own" }, Look.Title, look.Ink);
        Colour[] colours = [look.Accent, Colour.Hex("#C98A1B"), look.Way, Colour.Hex("#1E73D8")];
        // Positions count in the plain text. With four colours, characters 0, 4 and 8 take the
        // accent; spaces use up a colour too.
        for (int i = 0; i < rainbow.PlainText.Length; i++) rainbow.ColourCharacters(i, 1, colours[i % colours.Length]);
    }

    private static void AddPlaces(Node page, Look look)
    {
        var row = page.Card(look, "Alignment").Shelf(30);
        foreach (var align in new[] { TextAlign.Start, TextAlign.Centre, TextAlign.End, TextAlign.Justified })
        {
            var field = row.Sample(look, align.ToString(), 640, 330);
            field.Add(new RoundedImage { Colour = look.Quiet, Radii = new(42) });
            var text = field.Say("Nobody had built a quay yet; they carried the barrels through the water.", Look.Caption, look.Second);
            text.Node.Rect.Fill(36);
            text.Align = align;
        }
    }

    private static void AddTightRooms(Node page, Look look)
    {
        var row = page.Card(look, "Little room").Shelf(30);
        const string words = "The harbour master's daughter kept the light for forty years";
        Put("Ellipsis", label => label.Shortens = true);
        Put("Automatic size", label => label.AutomaticSize = (20, 80));
        Put("One line", label => (label.Wraps, label.Shortens) = (false, true));

        // The given change comes last, so it falls on a label that already has its words, style
        // and place.
        void Put(string name, Action<Label> set)
        {
            var field = row.Sample(look, name, 640, 240);
            field.Add(new RoundedImage { Colour = look.Quiet, Radii = new(42) });
            var text = field.Say(words, Look.Body, look.Ink);
            text.Node.Rect.Fill(36);
            set(text);
        }
    }
}
