namespace Lumavo.Network;

// A small card in a corner of the map; it comes with the first news. On phones it is one line, which a tap opens, so that it hides no places.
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
        card.Rect.Pin(
            isPhone ? 0 : 1, isPhone ? 1 : 0, isPhone ? PhoneWidth : TabletWidth, 0,
            isPhone ? Margin : -Margin, isPhone ? -Margin - Pieces.RoundButtonSize - 36 : Margin);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Active = false;
        card.Rect.InReadingOrder();

        var heading = card.Row("Heading", 18);
        heading.Picture("ticket", 42, Theme.Colour("WayColor"));
        heading.Say("Caption", "Events.Next", "WayColor").Weight = 600;
        var news = card.Column("News", 12);
        var title = news.Say(isPhone ? "Body" : "Display", "");
        title.Weight = 700;
        title.Node.Add(new FewLines(lines: 3, card.Rect.Width - 2 * padding));
        var city = news.Say(isPhone ? "Caption" : "Body", "", "SecondInkColor");
        var date = news.Row("Date", 24, new Padding(36, 36, 18, 18));
        date.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(36), TakesTouches = false });
        date.Picture("calendar-days", isPhone ? 45 : 57, Theme.Colour("SecondInkColor"));
        var day = date.Say(isPhone ? "Caption" : "Label", "", "SecondInkColor");
        place.Add(new SizeWatch(() => PutInCorner(card.Rect, isPhone, isWide: place.Rect.Width > place.Rect.Height)));
        if (isPhone) OpenByTap(card, heading, news);
        place.Add(new EventsXmlInfoWidget { titleText = title, productionTypeText = city, dateText = day, card = card });
    }

    /// <summary>Where no other card stands: at the foot of a lying tablet, else at the top, below the settings if they are there.</summary>
    private static void PutInCorner(UiRect card, bool isPhone, bool isWide)
    {
        if (isWide && !isPhone) card.Pin(1, 0, TabletWidth, 0, -Margin, Margin);
        else card.Pin(0, 1, isPhone ? PhoneWidth : TabletWidth, 0, Margin, -Margin - (isWide ? 0 : Pieces.RoundButtonSize + 36));
    }

    private static void OpenByTap(Node card, Node heading, Node news)
    {
        var arrow = heading.Picture("chevron-down", 42, Theme.Colour("WayColor"));
        var fitter = card.Get<SizeFitter>()!;
        // A phone held across has little room: open, it lies over the station's card.
        card.Add(new Canvas { SortOrder = (int)CanvasOrder.Panel + 1 });
        card.Add(new Button { Face = card.Get<RoundedImage>() }).Click += () => Open(!news.Active);
        Open(false);

        void Open(bool isOpen)
        {
            news.Active = isOpen;
            arrow.Name = isOpen ? "chevron-up" : "chevron-down";
            fitter.Horizontal = isOpen ? Fit.Unchanged : Fit.Preferred;
            if (isOpen) card.Rect.SizeDelta = card.Rect.SizeDelta with { X = PhoneWidth };
        }
    }

    private void ShowCard(bool hasNext)
    {
        card.Active = true;
        titleText.Node.Active = hasNext;
        productionTypeText.Node.Active = productionTypeText.Text.Length > 0;
    }
}
