/*
 * Builds one stone's row in the list: portrait, name, line, candle count and the words to press.
 * The constructor lays out the nodes but leaves the changing texts empty; Refresh fills them from
 * the host's language, memory and readiness, and has to run once before the row is complete.
 * Presses go back to HostApp, which hands the stone over. The portrait loads on its own and may
 * arrive later or not at all.
 */
using System.Globalization;
using Lumavo.Engine;

namespace Lumavo.Simulation.Hosting;

/// <summary>One person in the host's list.</summary>
internal sealed class StoneRow
{
    private const float PortraitSize = 234;

    private readonly HostApp host;
    private readonly Stone stone;
    private readonly Label line, candles, see;
    private readonly Button button;

    /// <summary>None where nobody has kept the old façades.</summary>
    private readonly Label? facade;

    public StoneRow(HostApp host, Node column, Stone stone)
    {
        (this.host, this.stone) = (host, stone);
        var row = column.Child(stone.Name);
        row.Add(new HorizontalLayout { Padding = new(0, 0, 42, 24), Spacing = 42, Alignment = Alignment.UpperLeft });
        var portrait = row.Field("Portrait", PortraitSize, PortraitSize);
        portrait.Add(new RoundedImage { Colour = HostLook.Line, Radii = new(12) });
        // Takes a whole text element, not one char, so a letter made of a base and a combining
        // accent isn't cut in two. It remains visible if no portrait comes.
        var initial = portrait.Text(StringInfo.GetNextTextElement(stone.Name), HostLook.Title, HostLook.Second);
        initial.Node.Rect.Fill();
        initial.Align = TextAlign.Centre;
        // Not awaited, so a slow picture doesn't hold up the list.
        ShowPortrait(portrait).Forget();

        var words = row.Child("Words");
        words.Add(new LayoutElement { FlexibleWidth = 1 });
        words.Add(new VerticalLayout { Spacing = 6, ExpandsWidth = true });
        words.Text(stone.Name, HostLook.Name, HostLook.Ink);
        line = words.Text("", HostLook.Small, HostLook.Second);
        var lit = words.Child("Lit");
        lit.Add(new HorizontalLayout { Spacing = 15, Alignment = Alignment.MiddleLeft });
        lit.Field("Flame", 42, 42).Add(new IconImage { Name = "flame", Colour = HostLook.Flame, TakesTouches = false });
        candles = lit.Text("", HostLook.Small, HostLook.Second);
        var foot = words.Child("Foot");
        foot.Add(new HorizontalLayout { Spacing = 54 });
        (see, button) = StonesPage.Press(foot, "See", HostLook.Violet, () => host.Show(stone));
        // Needs both the scene that can put up a façade and a picture for this stone; otherwise
        // the field stays null and Refresh passes over it.
        if (host.HasFacades && stone.HasFacade) (facade, _) = StonesPage.Press(foot, "Facade", HostLook.Second, () => host.ShowFacade(stone));
        column.Field("Line", float.NaN, 3).Add(new Image { Colour = HostLook.Line, TakesTouches = false });
    }

    public void Refresh()
    {
        line.Text = Handover.In(host.Words.Language, stone.Line);
        int count = host.CandlesFor(stone);
        // Only exactly 1 takes the singular; 0 and 2 both use "Candles".
        candles.Text = host.Words.Say(count == 1 ? "Candle" : "Candles", count);
        see.Text = host.Words.Say("See");
        // Seeing a stone needs a guide that has said it is ready. The façade's button isn't held
        // back, because ShowFacade starts a scene of its own.
        button.Interactable = host.IsReady;
        see.Colour = host.IsReady ? HostLook.Violet : HostLook.Second;
        facade?.Text = host.Words.Say("Facade");
    }

    private async Task ShowPortrait(Node place)
    {
        if (stone.Portrait is not { } file) return;
        try
        {
            var picture = await Texture.Load(file);
            // The row may have been destroyed while the file was loading.
            if (!place.Exists()) return;
            place.Add(new Mask { Radii = new(12) });
            var image = place.Child("Picture");
            // The cast comes before the division: 300 by 400 gives 0.75, where whole numbers would
            // give 0. Enveloping fills the square and lets the longer side stick out, which the
            // mask cuts off.
            image.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent, Ratio = (float)picture.Width / picture.Height });
            image.Add(new RawImage { Texture = picture, TakesTouches = false });
        }
        catch (Exception fault) when (fault is IOException or InvalidDataException)
        {
            // The initial stays in place of the picture, and the other rows are not affected.
            Log.Warning($"The portrait of {stone.Name} can't be shown: {fault.Message}");
        }
    }
}
