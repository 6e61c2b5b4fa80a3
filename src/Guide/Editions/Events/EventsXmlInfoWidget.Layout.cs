namespace Lumavo.Network;

// A small card in a corner of the map; it comes with the first news.
public sealed partial class EventsXmlInfoWidget
{
    private const float TabletWidth = 780, PhoneWidth = 570, Margin = 54;

    private Node card = null!;

    internal static void Build(Node map)
    {
        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        var place = map.Child("Next performance");
        place.Rect.Fill();
        int padding = isPhone ? 30 : 45;
        var card = place.Card("Card", 12, padding);
        card.Rect.Pin(isPhone ? 0 : 1, isPhone ? 1 : 0, isPhone ? PhoneWidth : TabletWidth, 0, isPhone ? Margin : -Margin, isPhone ? -Margin - Pieces.RoundButtonSize - 36 : Margin);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Active = false;
        card.Rect.InReadingOrder();

        var heading = card.Row("Heading", 18);
        heading.Picture("ticket", 42, Theme.Colour("WayColor"));
        heading.Say("Caption", "Events.Next", "WayColor").Weight = 600;
        var title = card.Say(isPhone ? "Body" : "Display", "");
        title.Weight = 700;
        title.Node.Add(new FewLines(lines: 3, card.Rect.Width - 2 * padding));
        var city = card.Say(isPhone ? "Caption" : "Body", "", "SecondInkColor");
        var date = card.Row("Date", 24, new Padding(36, 36, 18, 18));
        date.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(36), TakesTouches = false });
        date.Picture("calendar-days", isPhone ? 45 : 57, Theme.Colour("SecondInkColor"));
        var day = date.Say(isPhone ? "Caption" : "Label", "", "SecondInkColor");
        place.Add(new EventsXmlInfoWidget { titleText = title, productionTypeText = city, dateText = day, card = card });
    }

    private void ShowCard(bool hasNext)
    {
        card.Active = true;
        titleText.Node.Active = hasNext;
        productionTypeText.Node.Active = productionTypeText.Text.Length > 0;
    }
}
