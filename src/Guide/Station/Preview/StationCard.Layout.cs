/*
 * Builds a station's card in three forms: Small over the map, Large beside it, and WithStory for a
 * station that is read instead of entered. The first two put the same helpers together in a
 * different order and size: Name, LeadToPlace, Badge, Chips and Enter. Name must run before Enter,
 * because it creates the navigator that the button calls. WithStory has no Enter; it scrolls
 * pictures, player and words in the height it is given, and the caller's finish action ends it.
 */
namespace Lumavo.UI.Panels;

public sealed partial class StationCard
{
    /// <summary>
    /// Thumbnail is also the least height of the large card's picture. AroundStory is what
    /// WithStory takes off its greatest height for everything outside the scrolled part.
    /// </summary>
    private const float Thumbnail = 255, PictureHeight = 552, AroundStory = 570;

    /// <summary>With the gaps below them.</summary>
    private const float PictureAndPlayer = PictureHeight + 500;

    /// <summary>
    /// Half of it, 39, is the corner radius, which makes the square a circle.
    /// </summary>
    private const float BadgeSize = 78;

    /// <summary>Larger letters need the room of the picture and of the small facts for the name, and leave more of the map so.</summary>
    private const float MostWithPicture = 1.4f;

    /// <summary>
    /// Inset is the large card's padding and is taken off its width twice when the story is
    /// measured; both uses must agree, or the measured height is wrong.
    /// </summary>
    private const int Inset = 60, MostLines = 4;

    /// <summary>Over the map: small, with the picture beside the name.</summary>
    public static StationCard Small(Node under, StationRecord station)
    {
        var node = under.Card("Station Card");
        var card = node.Add(new StationCard { Station = station });
        var head = node.Row("Head", 36, alignment: Alignment.UpperLeft);
        var picture = station.GetThumbnail();
        var frame = Picture(head, Thumbnail, Thumbnail, picture).OnlyWith(picture);
        card.Badge(frame);
        // At letters of 1.4 the frame still stands, at 1.5 it is gone. A load that has ended
        // without a picture hides it too, while one still running keeps it. Completion is asked
        // along with Result, since Result of an unfinished task would block.
        head.Add(new LetterWatch(letters => frame.Active = letters <= MostWithPicture && picture is not { IsCompletedSuccessfully: true, Result: null }));
        var texts = head.Column("Texts", 6);
        texts.Add(new LayoutElement { FlexibleWidth = 1 });
        card.Name(texts);
        card.LeadToPlace(texts);
        var facts = card.Chips(node);
        node.Add(new LetterWatch(letters => facts.Active = letters <= MostWithPicture));
        card.Enter(node);
        return card;
    }

    /// <summary>Beside the map: tall, with a large picture, how the story begins and what comes then.</summary>
    public static StationCard Large(Node under, float width, StationRecord station, StationRecord? then)
    {
        var node = under.Card("Station Card", 36, Inset);
        var card = node.Add(new StationCard { Station = station });
        // The picture asks for 552 and may give way down to 255 when the card runs short of
        // height.
        var pictures = StationGallery.Build(node, station, PictureHeight).OnlyWith(station.GetThumbnail());
        (pictures.Get<LayoutElement>()!.MinimumHeight, pictures.Get<LayoutElement>()!.GivesWay) = (Thumbnail, true);
        card.Badge(pictures);
        var texts = node.Column("Texts", 9);
        card.Name(texts);
        card.LeadToPlace(texts);
        card.Chips(node);
        // An empty story adds no label, so no gap is left for it.
        if (card.Story() is { Length: > 0 } story)
        {
            var label = node.Say("Body", story, "SecondInkColor");
            label.Shortens = true;
            label.Place = TextPlace.Top;
            // Story may also return the text of a station without AR or of its first active scene.
            // The description component belongs only to a label that shows the station's own
            // description, so the texts are compared.
            if (Global.GetTermTranslationOrEmpty(PoiStationDescriptionComponent.TermOf(station)) == story)
                label.Node.Add(new PoiStationDescriptionComponent(label.Node.Get<Localise>()!));
            // The label asks for its measured height, but for four lines at most, and keeps at
            // least one. With a line of 50 and an enlargement of 1.2 a line takes 60: a text of
            // 180 gets 180, one of 400 gets 240.
            label.Node.Add(new LayoutElement
            {
                GivesWay = true,
                MinimumHeight = label.LineHeight * label.Enlargement,
                PreferredHeight = MathF.Min(MostLines * label.LineHeight * label.Enlargement, label.Measure(story, width - 2 * Inset).Y),
            });
        }
        card.Enter(node);
        if (then is not null) card.Then(node, then);
        return card;
    }

    /// <summary>A station without AR, with all it has to tell and to show.</summary>
    public static StationCard WithStory(Node under, StationRecord station, StationMarkerBehaviour? marker, Action finish, Action? close, float mostHeight)
    {
        var node = under.Card("Station Card");
        var card = node.Add(new StationCard { Station = station });
        var head = node.Row("Head", 36, alignment: Alignment.UpperLeft);
        var texts = head.Column("Texts", 6);
        texts.Add(new LayoutElement { FlexibleWidth = 1 });
        card.Name(texts, marker);
        if (close is not null) head.RoundButton("x", close).Node.Name = "Button.Close";

        // A greatest height of 1500 leaves 930 for the story.
        float room = mostHeight - AroundStory;
        var content = node.Scrolling("Story", room);
        content.Parent!.Get<LayoutElement>()!.GivesWay = true;
        // Only the first picture goes above the words; the others follow once the order of words
        // and player is settled.
        foreach (var item in station.noARObjects.Take(1)) card.Medium(content, item);
        var player = VoiceOf(station) is { } voice ? PoiAudioComponent.Build(content, voice) : null;
        // Created in the order picture, player, words. Below a room of 552 the words move to the
        // top. Otherwise, with a player and a line of 60, a room below 1112 is too small: words
        // and then player are each moved to the front, which gives player, words, picture.
        var words = content.Say("Body", card.Story(), "SecondInkColor");
        // A phone that is held across would show the picture alone, and not all of that.
        if (room < PictureHeight) words.Node.SiblingIndex = 0;
        // A small one, or large letters, would leave no line of the story below picture and player.
        else if (player is not null && room - PictureAndPlayer < words.LineHeight * words.Enlargement)
            (words.Node.SiblingIndex, player.Node.SiblingIndex) = (0, 0);
        foreach (var item in station.noARObjects.Skip(1)) card.Medium(content, item);
        // A guest gets no button to finish with.
        if (UserManager.CurrentPersona is not Guest) node.PrimaryButton("Station.Done", finish, "check");
        return card;
    }

    /// <summary>A picture or a film's first one; a tap opens it large, in a group on all devices.</summary>
    private void Medium(Node under, SceneObjectRecord item)
    {
        // An image wins over a video, both as what is shown and as what a tap opens; an item with
        // neither gets no frame.
        string address = item.imagePath != "" ? item.imagePath : item.videoPath;
        if (address == "") return;
        var frame = under.Sized("Medium", float.NaN, PictureHeight);
        frame.Name = item.titleTerm != "" ? item.titleTerm : "Medium";
        var ground = frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius) });
        frame.Cover(PictureOf(item), Pieces.PictureRadius);
        // The play sign marks items that have only a video.
        if (item.imagePath == "") frame.Picture("circle-play", 144, Colour.White).Node.Rect.Pin(0.5f, 0.5f, 144, 144);
        frame.Add(new Button { Face = ground }).Click += () => OpenLarge(address);
    }

    private void Name(Node texts, StationMarkerBehaviour? marker = null)
    {
        var header = texts.Say("Caption", "", "WayColor");
        header.Weight = 600;
        // The navigator gets the still empty header to write in. Enter relies on this field, which
        // is null until here.
        navigator = texts.Add(new PoiNavigatorComponent(Station, marker, header));
        texts.Write("Title", Station.GetTitle());
        var row = texts.Row("Way", 15);
        row.PictureBesideWords("footprints", 45, Theme.Colour("ThirdInkColor"));
        var way = row.Say("Body", "", "SecondInkColor");
        way.Wraps = false;
        var distance = new PoiDistanceDisplayComponent(Station, WayThere.Describe);
        // Sign and words share the row, so an empty distance hides both. The handler is attached
        // before the component joins the tree, so that a first report can't be missed.
        distance.onDistanceChanged += text => (way.Text, row.Active) = (text, text != "");
        texts.Add(distance);
    }

    /// <summary>A tap on the name shows where on the map that is.</summary>
    private void LeadToPlace(Node name)
    {
        var ground = name.Add(new TouchSurface());
        name.Add(new Button { Face = ground }).Click += () => Global.mapController.BringBack(Station);
    }

    /// <summary>The same number that the station's marker has on the map.</summary>
    private void Badge(Node picture)
    {
        // The setting is read once, while the card is built; a later change doesn't reach a card
        // that already stands.
        if (!Global.settings.numberMapMarkers) return;
        var badge = picture.Child("Number");
        badge.Rect.InReadingOrder().Pin(0, 1, BadgeSize, BadgeSize, 18, -18);
        // Takes no touches, so that a tap on the number reaches what lies beneath it.
        badge.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(BadgeSize / 2), TakesTouches = false });
        badge.Add(new Border { Colour = Colour.White, Width = 6 });
        var number = badge.Say("Caption", Station.GetNumber());
        (number.Colour, number.Weight, number.Align) = (Colour.White, 700, TextAlign.Centre);
        number.Node.Rect.Fill();
        badge.Add(new ReaderElement { IsSilent = true });
    }

    /// <summary>
    /// Tags come first, then the facts. The row is returned so that Small can hide it when letters
    /// are large.
    /// </summary>
    private Node Chips(Node under)
    {
        var row = under.Row("Facts", 18);
        row.Get<HorizontalLayout>()!.Wraps = true;
        row.Add(new TagCardManager()).SetOrUpdateTagCards(Station);
        foreach (string fact in Facts()) row.Chip(fact);
        row.Add(new ReaderElement());
        return row;
    }

    private void Enter(Node under)
    {
        // All wordings lead to the same navigator call: placing for an AR station at home, the
        // camera for one elsewhere, reading for one without AR.
        var button = Station.isARStation
            ? under.PrimaryButton(Station.isHomeStation ? "Station.PlaceHere" : "Station.OpenCamera", navigator.OnGoButtonClicked, "camera")
            : under.PrimaryButton("Station.ReadStory", navigator.OnGoButtonClicked, "book-open");
        // The navigator must know its button before UpdateValues runs, or the first update would
        // have none to work on.
        navigator.GoButton = button.Face;
        navigator.UpdateValues();
    }

    private void Then(Node under, StationRecord station)
    {
        under.Line();
        var title = under.Say("Label", "Station.Then");
        title.Weight = 600;
        var row = under.Row("Then", 36);
        var ground = row.Add(new TouchSurface());
        // TurnTo also marks the station as chosen by hand, as opposed to one the program selected.
        row.Add(new Button { Face = ground }).Click += () => TurnTo(station);
        Picture(row, 168, 168, station.GetThumbnail());
        var texts = row.Column("Texts", 3);
        texts.Write("Body", station.GetTitle()).Weight = 600;
        // The time is for the walk from this card's station, not from where the visitor stands.
        // Minutes never goes below 1, so even neighbouring stations show a minute.
        texts.Say("Caption", Global.GetTermTranslationOrTerm("Station.FromThere")
            .Replace("{time}", WayThere.Minutes(WayThere.Between(Station, station)), StringComparison.Ordinal));
    }

    /// <summary>A rounded frame that the picture fades into when it comes; until then, and without one, a sign stands there.</summary>
    internal static Node Picture(Node under, float width, float height, Task<Texture?> coming)
    {
        var frame = under.Sized("Picture", width, height);
        frame.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        // A third of the height, up to 90: a frame of 255 gets a sign of 85, one of 168 gets 56,
        // and from 270 on it stays at 90.
        float size = MathF.Min(height / 3, 90);
        var sign = frame.Picture("image", size, Theme.Colour("ThirdInkColor").WithAlpha(0.5f)).Node.OnlyWithout(coming);
        sign.Rect.Pin(0.5f, 0.5f, size, size);
        frame.Cover(coming, Pieces.PictureRadius);
        return frame;
    }
}
