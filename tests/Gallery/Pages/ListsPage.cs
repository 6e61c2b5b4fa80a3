/*
 * Shows ten thousand entries through a recycling list, with this class as the list's source. The
 * list asks for sizes and cells by index; everything an entry shows is computed from that index,
 * so no data is stored. Two templates make the two kinds of cell, and a reused cell gets its new
 * content through Refresh. Build sets up the list, its jump buttons and the line that reports the
 * scroll offset.
 */
using Lumavo.Engine;

namespace Lumavo.Gallery.Pages;

/// <summary>A list of ten thousand entries that needs a dozen cells.</summary>
public sealed class ListsPage(Look look) : IListSource
{
    private const float RowHeight = 180, HeadHeight = 120;
    /// <summary>
    /// The heading counts as one of the twelve: index 0 is a heading, 1 to 11 are houses, 12 is the
    /// next heading. SizeOf, CellFor and both cells rely on this rhythm.
    /// </summary>
    private const int PerStreet = 12;

    private static readonly string[] Streets = ["Customs Quay", "Old Gate Lane", "Market", "Ropewalk", "Chandler's Row"];
    private static readonly string[] Icons = ["anchor", "ship", "landmark", "house", "store", "trees"];

    private readonly Template row = Template.Of("Place", root => root.Add(new PlaceRow(look)));
    private readonly Template head = Template.Of("Street", root => root.Add(new StreetHead(look)));

    public int Count => 10_000;

    public static void Build(Node page, Look look)
    {
        var card = page.Card(look, "Ten thousand places");
        var answer = card.Say("Tap one, fling the list, or jump.", Look.Caption, look.Third);
        var frame = card.Field("Frame", 100, 1260);
        var list = frame.Child("List").With(rect => rect.Fill()).Add(new RecyclingList { Source = new ListsPage(look), LookAfter = RowHeight });
        var row = card.Row("Jumps", 24);
        // Places count from zero, labels from one: the button for place 9999 reads as entry ten
        // thousand, the last.
        foreach (var place in new[] { 0, 2500, 5000, 9999 })
            row.PushButton(look, $"{place + 1:N0}", look.Quiet, look.Ink, 194).Click += () => list.JumpTo(place);
        list.OnScrolled = offset => answer.Text = $"{offset:N0} of {list.EndOf(9999):N0} units";
    }

    /// <summary>
    /// Must choose by the same test as CellFor, or a cell would get the height of the other kind. A
    /// full street takes 120 + 11 × 180 = 2100 units.
    /// </summary>
    public float SizeOf(int index) => index % PerStreet == 0 ? HeadHeight : RowHeight;

    public ListCell CellFor(RecyclingList list, int index)
    {
        var cell = list.Take(index % PerStreet == 0 ? head : row);
        // A cell may come back with the content of an earlier entry, so it is rewritten before it
        // is handed over. Refresh reads the cell's Index, which must be set by then.
        cell.Refresh();
        return cell;
    }

    /// <summary>The street that the next entries stand in.</summary>
    private sealed class StreetHead(Look look) : ListCell
    {
        private Label? title;

        protected override void OnCreated()
        {
            title = Node.Say("", Look.Name, look.Third);
            title.Node.Rect.Fill(0, 0, 0, 12);
            title.Place = TextPlace.Bottom;
        }

        /// <summary>
        /// Whole division gives the street's number, and the remainder starts the names again after
        /// five: index 60 gives 60 / 12 = 5, 5 % 5 = 0, "Customs Quay".
        /// </summary>
        public override void Refresh() => title!.Text = Streets[Index / PerStreet % Streets.Length];
    }

    /// <summary>One place: picture, name and distance.</summary>
    private sealed class PlaceRow(Look look) : ListCell
    {
        private IconImage? icon;
        private Label? title, detail;

        /// <summary>
        /// Builds the parts that stay the same for the cell's life and keeps the three that change.
        /// Refresh relies on them, so it must run after this.
        /// </summary>
        protected override void OnCreated()
        {
            Node.Add(new Image { Colour = look.Surface });
            Node.Add(new Button());
            var picture = Node.Child("Picture").With(rect => rect.Pin(0, 0.5f, 120, 120));
            picture.Add(new RoundedImage { Colour = look.Quiet, Radii = new(42), TakesTouches = false });
            icon = picture.Child("Icon").With(rect => rect.Fill(33)).Add(new IconImage { Name = Icons[0], Colour = look.Way, TakesTouches = false });
            title = Node.Say("", Look.Body with { Weight = 600 }, look.Ink);
            title.Node.Rect.Fill(162, 120, 30, 84);
            detail = Node.Say("", Look.Caption, look.Third);
            detail.Node.Rect.Fill(162, 120, 96, 30);
            Node.Child("Next").With(rect => rect.Pin(1, 0.5f, 48, 48)).Add(new IconImage { Name = "chevron-right", Colour = look.Third, TakesTouches = false });
            var line = Node.Child("Line").With(rect => rect.Anchor(new(0, 0), new(1, 0)));
            line.Rect.OffsetMin = new(162, 3);
            line.Rect.OffsetMax = new(0, 6);
            line.Add(new Image { Colour = look.Line, TakesTouches = false });
        }

        public override void Refresh()
        {
            icon!.Name = Icons[Index % Icons.Length];
            title!.Text = $"House {Index % PerStreet}, {Streets[Index / PerStreet % Streets.Length]}";
            // Multiplication and remainder come before the sum, so distances run from 40 to 939.
            // Index 9999 gives 69993 % 900 = 693, so 733 m, under the title "House 3, Ropewalk".
            detail!.Text = $"{40 + Index * 7 % 900} m · entry {Index + 1:N0}";
        }
    }
}
