/*
 * Opens a popup whose picture is put together here from the visited places. Show hands the popup a
 * callback, and Build fills the node it is given: first the framed thumbnail, then a row of
 * circles across its edge, ticked except for the one that counts the rest. Thumbnails arrive as
 * tasks, so the layout stands before they do.
 */
namespace Lumavo.General;

/// <summary>Thanks whoever has seen every place, with a picture of the last one and all the places that lie behind them.</summary>
internal static class TourEnd
{
    private const float PictureHeight = 480, Round = 144, Apart = 18, Rim = 9, TickSize = 48;

    /// <summary>Places that have room beside each other; of more, the last circle tells how many.</summary>
    private const int MostCircles = 5;

    private static Global Global => Global.Instance;

    /// <summary>
    /// The list must hold at least one place when last is null, because seen[0] then takes its
    /// part.
    /// </summary>
    public static void Show(IReadOnlyList<StationRecord> seen, StationRecord? last, PromptButton[] buttons) => Global.genericPopup.Show(
        new PromptRequest("Popup.EndOfTour.Title", "Popup.EndOfTour.Message", Icon.None, closeOnLostFocus: false)
        {
            promptButtons = buttons, promptPicture = under => Build(under, seen, last ?? seen[0]),
        });

    private static void Build(Node under, IReadOnlyList<StationRecord> seen, StationRecord last)
    {
        var picture = under.Sized("Last place", float.NaN, PictureHeight + Round / 2);
        // Whoever listens begins with the thanks.
        picture.Add(new ReaderGroup { Enabled = false });
        var frame = picture.Child("Frame");
        // Leaves 72 of the 552 in height free, half a circle, so that the row of 144 lies half
        // over the picture and half below it.
        frame.Rect.Fill(0, 0, 0, Round / 2);
        frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        frame.Cover(last.GetThumbnail(), Pieces.PictureRadius);

        var row = picture.Row("Places", Apart, alignment: Alignment.MiddleCentre);
        row.Rect.Anchor(default, System.Numerics.Vector2.UnitX);
        row.Rect.Pivot = new(0.5f, 0);
        row.Rect.SizeDelta = new(0, Round);
        // The count takes up a circle of its own: five places show as five, but six show as four
        // and "+2", nine as four and "+5".
        int shown = seen.Count > MostCircles ? MostCircles - 1 : seen.Count;
        foreach (var station in seen.Take(shown)) Tick(Circle(row, station.GetNumber(), station.GetThumbnail()));
        if (shown < seen.Count) Circle(row, FormattableString.Invariant($"+{seen.Count - shown}"));
    }

    /// <summary>The text stands there until the picture has come.</summary>
    private static Node Circle(Node row, string text, Task<Texture?>? coming = null)
    {
        var circle = row.Sized("Place", Round, Round);
        circle.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Round / 2), TakesTouches = false });
        var inner = circle.Child("Inner");
        inner.Rect.Fill(Rim);
        inner.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Round / 2 - Rim), TakesTouches = false });
        var label = inner.Say("Label", text);
        label.Align = TextAlign.Centre;
        label.Node.Rect.Fill();
        // The circle with the count has no picture to wait for and keeps its text.
        if (coming is null) return circle;
        label.Node.OnlyWithout(coming);
        inner.Cover(coming, Round / 2 - Rim);
        return circle;
    }

    private static void Tick(Node place)
    {
        var badge = place.Child("Seen");
        // The badge sits on a corner of the circle's square; a radius of half its size makes it a
        // disc.
        badge.Rect.InReadingOrder().Pin(1, 0, TickSize, TickSize);
        badge.Add(new RoundedImage { Colour = Theme.Colour("WayColor"), Radii = new(TickSize / 2), TakesTouches = false });
        badge.Picture("check", TickSize * 0.6f, Colour.White).Node.Rect.Pin(0.5f, 0.5f, TickSize * 0.6f, TickSize * 0.6f);
    }
}
