/*
 * Builds and refills the card that ends a tour. Build makes the lasting parts once: backdrop, blur
 * and an empty card that grows with its content. Show must then be called with the visited places;
 * it clears the card, fills it anew with pictures, texts and buttons, and only then shows the
 * view.
 */
using Lumavo.UI.Widgets;

namespace Lumavo.UI.Panels;

/// <summary>Closes a tour: all its places in one picture, and thanks.</summary>
public sealed class TourEndViewController : AbstractViewController
{
    private const float Width = 936, PictureHeight = 480, Gap = 9;
    private const int Padding = 60, Margin = 24, MostPictures = 6;

    private Node card = null!;

    public static TourEndViewController Build(Node ui)
    {
        var view = ui.Screen("Tour End Canvas", CanvasOrder.Popups).Child("Tour End");
        view.Rect.Fill();
        view.Add(new BlurPanel { Colour = Colour.White });
        view.Add(new BlurEnabler());
        var card = view.Safe().Card("Card", 0, Padding);
        card.Rect.Pin(0.5f, 0.5f, Width, 100);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        return view.Add(new TourEndViewController { ClosesOnBack = true, card = card });
    }

    /// <param name="more">What there is to do afterwards, besides closing it.</param>
    public void Show(IReadOnlyList<StationRecord> places, Action? more)
    {
        // Show can run again on the same card, so the last tour's content goes first. The array
        // keeps the loop independent of the child list while nodes are destroyed.
        foreach (var old in card.Children.ToArray()) old.DestroyNow();
        var content = card.ScrollingOnCard("Content", 2 * (Padding + Margin), 30);
        Picture(content, places);
        content.Say("Display", "Popup.EndOfTour.Title");
        content.Say("Body", "Popup.EndOfTour.Message", "SecondInkColor");
        content.Say("Caption", string.Join(" · ", places.Select(place => Global.Instance!.GetTermTranslationOrTerm(place.titleTerm))));
        var buttons = content.Column("Buttons", 24, new Padding(0, 0, 24, 0));
        // Without a further offer, closing is the main button; otherwise it steps back to second
        // place.
        if (more is null) buttons.PrimaryButton("Popup.EndOfTour.StartOverButton", Hide);
        else
        {
            buttons.PrimaryButton("Popup.EndOfTour.PodcastButton", more);
            buttons.SecondaryButton("Popup.EndOfTour.StartOverButton", Hide);
        }
        Show();
    }

    /// <summary>A strip of each place, side by side; of a long tour only as many as can be told apart.</summary>
    private static void Picture(Node under, IReadOnlyList<StationRecord> places)
    {
        var frame = under.Row("Places", Gap);
        frame.Add(new LayoutElement { PreferredHeight = PictureHeight });
        frame.Add(new Mask { Radii = new(Pieces.PictureRadius) });
        int count = Math.Min(places.Count, MostPictures);
        for (int i = 0; i < count; i++)
        {
            // Spreads the picks over the whole tour: of 10 places, 6 strips show indices 0, 1, 3,
            // 5, 6 and 8. Up to six places, each is shown once.
            var place = places[i * places.Count / count];
            // The strips share what padding and gaps leave: six get (936 - 120 - 45) / 6 = 128.5
            // each. With no places the loop never divides.
            var strip = frame.Sized(place.stationID, (Width - 2 * Padding - (count - 1) * Gap) / count, PictureHeight);
            strip.Add(new Image { Colour = Theme.Colour("QuietFillColor"), TakesTouches = false });
            strip.Cover(place.GetThumbnail());
        }
    }
}
