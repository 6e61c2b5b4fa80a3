namespace Lumavo.Network;

// A small card in a corner of the map; it comes with the first news. On phones it is one line, which a tap opens, so that it hides no places.
public sealed partial class EventsXmlInfoWidget
{
    private const float TabletWidth = 780, PhoneWidth = 570, WidthAcross = 1080, Margin = 54, MarginAcross = 30;

    /// <summary>Larger letters leave the closed line no room beside how far one is: its picture stands for it.</summary>
    private const float MostWithWords = 1.4f;

    private Node card = null!;
    private Action arrange = null!;

    internal static void Build(Node map)
    {
        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        var place = map.Child("Next performance");
        place.Rect.Fill();
        int padding = isPhone ? 30 : 45;
        var card = place.Card("Card", 12, padding);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Add(new StaysInView());
        card.Active = false;
        card.Rect.InReadingOrder();

        var heading = card.Row("Heading", 18);
        heading.PictureBesideWords("ticket", 42, Theme.Colour("WayColor"));
        heading.Say("Caption", "Events.Next", "WayColor").Weight = 600;
        var news = isPhone ? card.Row("News", 12) : card.Column("News", 12);
        var play = news.Column("Play", 12);
        play.Add(new LayoutElement { FlexibleWidth = 1 });
        var title = play.Say(isPhone ? "Body" : "Display", "");
        title.Weight = 700;
        title.Node.Add(new FewLines(lines: 3, (isPhone ? PhoneWidth : TabletWidth) - 2 * padding));
        var city = play.Say(isPhone ? "Caption" : "Body", "", "SecondInkColor");
        var date = news.Row("Date", 24, new Padding(36, 36, 18, 18));
        date.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(36), TakesTouches = false });
        date.Picture("calendar-days", isPhone ? 45 : 57, Theme.Colour("SecondInkColor"));
        var day = date.Say(isPhone ? "Caption" : "Label", "", "SecondInkColor");
        Action arrange = isPhone ? OpenByTap(place, card, heading, news) : () => PutInCorner(place, card.Rect);
        place.Add(new SizeWatch(arrange));
        place.Add(new LetterWatch(_ => arrange()));
        place.Add(new EventsXmlInfoWidget { titleText = title, productionTypeText = city, dateText = day, card = card, arrange = arrange });
    }

    /// <summary>Where no other card stands: at the foot of a lying tablet, at the top of an upright one.</summary>
    private static void PutInCorner(Node place, UiRect card)
    {
        if (place.Rect.Width > place.Rect.Height) card.Pin(1, 0, TabletWidth, 0, -Margin, Margin);
        else card.Pin(0, 1, TabletWidth, 0, Margin, -Margin - Pieces.RoundButtonSize - 36);
    }

    /// <summary>At the top, below the settings if they are there. A phone held across has room for a wide, low card above the station's.</summary>
    private static Action OpenByTap(Node place, Node card, Node heading, Node news)
    {
        var words = heading.Find<TextGraphic>()!.Node;
        var arrow = heading.Picture("chevron-down", 42, Theme.Colour("WayColor"));
        var fitter = card.Get<SizeFitter>()!;
        var spoken = card.Add(new ReaderElement());
        // Large letters make it so tall that it reaches the station's card: it lies over that.
        card.Add(new Canvas { SortOrder = (int)CanvasOrder.Panel + 1 });
        card.Add(new Button { Face = card.Get<RoundedImage>() }).Click += () =>
        {
            news.Active = !news.Active;
            Arrange();
        };
        news.Active = false;
        return Arrange;

        void Arrange()
        {
            bool isAcross = place.Rect.Width > place.Rect.Height, hasLargeLetters = NativeFontSettings.GetFontScale() > MostWithWords;
            words.Active = arrow.Node.Active = news.Active || !hasLargeLetters;
            spoken.Text = words.Active ? "" : Global.Instance.GetTermTranslationOrEmpty("Events.Next");
            arrow.Name = news.Active ? "chevron-up" : "chevron-down";
            news.Get<HorizontalLayout>()!.Wraps = !isAcross;
            fitter.Horizontal = news.Active ? Fit.Unchanged : Fit.Preferred;
            float width = isAcross ? WidthAcross : hasLargeLetters ? place.Rect.Width - 2 * Margin : PhoneWidth;
            card.Rect.Pin(0, 1, width, 0, Margin, isAcross ? -MarginAcross : -Margin - Pieces.RoundButtonSize - 36);
        }
    }

    private void ShowCard(bool hasNext)
    {
        card.Active = true;
        titleText.Node.Active = hasNext;
        productionTypeText.Node.Active = productionTypeText.Text.Length > 0;
        arrange();
    }
}
