/*
 * Fills one gallery page with eight cards that put the guide's small widgets to work. Build opens
 * the guide room, then hands a fresh card to one Add method after another. Those methods create
 * the nodes, attach the widget under test and wire its callbacks, often to a caption on the same
 * card that reports what was heard or chosen. Nothing is kept in fields of the page: what a
 * callback needs lives on in its closure. Within a method the order matters wherever one widget
 * takes another as a property, as the song lists do with their pager. SampleDesk, at the end,
 * stands in for the help centre's two views.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.MessageBus;
using Lumavo.Scripts.UI.Widgets;
using Lumavo.Scripts.UI.Zendesk;
using Lumavo.UI;
using Lumavo.UI.Helpers;
using Lumavo.UI.Widgets;

namespace Lumavo.Gallery.Pages;

/// <summary>The guide's small pieces, each at work.</summary>
public static class PiecesPage
{
    public static void Build(Node page, Look look)
    {
        GuideRoom.Open();
        AddButtons(page.Card(look, "Buttons with faces"), look);
        AddFields(page.Card(look, "Fields that judge what is typed"), look);
        AddTags(page.Card(look, "Entries in as many rows as they need"));
        AddStrips(page.Card(look, "Strips"), look);
        AddSongs(page.Card(look, "Lists within lists"), look);
        AddMoving(page.Card(look, "Moving and late"), look);
        AddSupport(page.Card(look, "Help centre"), look);
        AddPicture(page.Card(look, "A picture with its text"), look);
    }

    private static void AddButtons(Node card, Look look)
    {
        var row = card.Line("Faces", 24);
        var heard = card.Say("Nothing heard yet", Look.Caption, look.Third);
        List<MultiButton> group = [];
        // One pass makes one button with three faces and puts it in the group list. Both loop
        // variables are fresh on each pass, so a face's callback reports its own words: the second
        // face of the first button writes "Walk briskly: on" or "Walk briskly: off".
        foreach (string name in (string[])["Walk", "Ride"])
        {
            var button = row.Field(name, 480, 156);
            button.Add(new TouchSurface());
            button.Add(new Border { Colour = look.Line });
            var label = button.Say(name, Look.Name, look.Third);
            label.Align = TextAlign.Centre;
            label.Node.Rect.Fill();
            var faces = button.Add(new MultiButton { activeColor = look.Accent, inactiveColor = look.Third, deactivateAfterLastFace = true });
            foreach (string face in (string[])["slowly", "briskly", "fast"])
                faces.buttonFaces.Add(new(null, $"{name} {face}", isOn => heard.Text = $"{name} {face}: {(isOn ? "on" : "off")}"));
            group.Add(faces);
        }
        // Added after the loop, when the list already holds both buttons.
        card.Add(new MultiButtonGroup { buttonGroup = group });

        var panel = card.Row("Panel", 24);
        // The knob and the panel need each other: ExpandPanel takes the knob as a property, while
        // the knob's click calls the panel. So the knob starts with an empty action, and
        // ToggleMenu is hooked on once the panel exists.
        var knob = panel.RoundButton(look, "chevron-down", static () => { });
        var inside = card.Say("What was folded away", Look.Body, look.Second);
        var fold = panel.Add(new ExpandPanel { content = inside.Node, knob = knob });
        knob.Get<Button>()!.Click += fold.ToggleMenu;
        var slider = panel.Slider(look, 0.35f);
        slider.Maximum = 100;
        // The "35" is typed by hand to go with the 0.35 above and the maximum of 100.
        // SliderValueToText is handed neither slider nor label, so all it has to go by is the node
        // it sits on; keep the label under the slider's node.
        var number = slider.Node.Say("35", Look.Name, look.Second);
        number.Node.Rect.Pin(0.5f, 1, 120, 54);
        number.Node.Add(new SliderValueToText());
    }

    private static void AddFields(Node card, Look look)
    {
        // The first pass makes the address field, the second the name field. Both get the text
        // about staying empty; the name pass ends at the continue, so the second text and the
        // EmailFieldController belong to the address alone.
        foreach (bool isMail in (bool[])[true, false])
        {
            var field = card.Field(isMail ? "Your address" : "Your name", InputKind.Plain);
            var empty = card.Say("This can’t stay empty.", Look.Caption, look.Accent).Node;
            // The outline is the Border that comes with the field itself, so the controller
            // colours the very line that is drawn round it. Field has to put a Border on its node
            // for this to work.
            var outline = field.Node.Get<Border>()!;
            if (!isMail)
            {
                card.Add(new LoginInputFieldController
                {
                    inputField = field, outline = outline,
                    errorFeedbackColor = look.Accent, successFeedbackColor = look.Way, defaultFeedbackColor = look.Line,
                    errorFeedbackText = empty,
                });
                continue;
            }
            var wrong = card.Say("That is no address.", Look.Caption, look.Accent).Node;
            // Hidden by hand before the controller takes it over; the text about staying empty is
            // handed over as it is.
            wrong.Active = false;
            card.Add(new EmailFieldController
            {
                inputField = field, outline = outline,
                errorFeedbackColor = look.Accent, successFeedbackColor = look.Way, defaultFeedbackColor = look.Line,
                errorFeedbackText = empty, errorEmailIDText = wrong,
            });
        }
    }

    private static void AddTags(Node card)
    {
        var flow = card.Child("Tags");
        var tags = flow.Add(new FlexibleGridLayoutGroup { spacing = 24 });
        // One template serves all the words. It fixes the corner and a height of 90; the width of
        // 0 is replaced for each entry, once the length of its word is known.
        var tag = Template.Of("Tag", static root => root.Rect.Pin(0, 1, 0, 90));
        foreach (string word in "harbour lighthouse salt fog rope keeper storm tide lantern signal".Split(' '))
        {
            var entry = tag.Create(flow);
            // The width grows with the word: "fog" gets 90 + 24 * 3 = 162, "lighthouse" 90 + 24 *
            // 10 = 330. Uneven widths are what gives the grid rows to break. The radius of 45
            // below is half the height, which makes the ends round; change both together.
            entry.Rect.SetSize(new Vector2(90 + 24 * word.Length, 90));
            entry.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(45) });
            var label = entry.Say("Caption", word);
            label.Align = TextAlign.Centre;
            label.Node.Rect.Fill();
            // A tapped entry is switched off and not destroyed, so that "All again" can bring it
            // back. The grid is told afterwards, because its rows must be worked out anew without
            // the entry.
            entry.Add(new Button()).Click += () =>
            {
                entry.Active = false;
                tags.SetDirty();
            };
        }
        card.Choices(("All again", () =>
        {
            // Relies on switched-off entries still being among the children of the flow. The grid
            // is marked once, after the last of them is back.
            foreach (var entry in flow.Children) entry.Active = true;
            tags.SetDirty();
        }));
    }

    private static void AddStrips(Node card, Look look)
    {
        var frame = card.Field("Headings", float.NaN, 126);
        // Cuts off what reaches beyond the frame, since the strip inside has a fixed width of 1400
        // whatever the width of the card.
        frame.Add(new Mask());
        var strip = frame.Row("Strip", 60);
        strip.Rect.Pin(0.5f, 0.5f, 1400, 126);
        strip.Add(new TouchSurface());
        var menu = strip.Add(new HorizontalScrollMenu());
        var chosen = card.Say("Nothing chosen yet", Look.Caption, look.Third);
        foreach (string name in (string[])["Stations", "Scenes", "Objects", "Anchors"])
        {
            var label = strip.Say(name, Look.Title, look.Ink);
            label.Wraps = false;
            menu.pages.Add(new(label.Node, () => chosen.Text = name + " chosen"));
        }

        var filters = card.Field("Filters", float.NaN, 126);
        filters.Add(new RoundedImage { Colour = look.Ink, Radii = new(48) });
        filters.Add(new Mask());
        var carousel = filters.Add(new Carousel { Spacing = 60 });
        // The index, 0 to 4, tells each item its place in the carousel, so it has to follow the
        // order in which the entries are added. The carousel is made before the loop because the
        // items take it in their constructor.
        foreach (var (index, name) in new[] { "Plain", "Evening", "Fog", "Old print", "Night" }.Index())
        {
            var entry = filters.Child(name);
            entry.Rect.SetSize(new Vector2(300, 126));
            var label = entry.Say(name, Look.Body, Colour.White);
            label.Align = TextAlign.Centre;
            label.Node.Rect.Fill();
            entry.Add(new TouchSurface());
            var item = entry.Add(new VedirCarouselItem(carousel, label, index));
            entry.Add(new Button()).Click += item.OnSelect;
        }
    }

    /// <summary>A list of songs by name, whose small buttons are easy to hit. A drag to the side moves the pages around it.</summary>
    private static void AddSongs(Node card, Look look)
    {
        var heard = card.Say("Nothing plays", Look.Caption, look.Third);
        var frame = card.Field("Albums", float.NaN, 480);
        frame.Add(new RoundedImage { Colour = look.Quiet, Radii = new(48) });
        frame.Add(new Mask { Radii = new(48) });
        // Made before the albums, since each album's PassScrollEventToParentScrollRect is given
        // this pager as the one to pass sideways drags to.
        var albums = frame.Add(new Pager());
        foreach (string place in (string[])["At the harbour", "At sea"])
        {
            var album = frame.Child(place);
            album.Add(new TouchSurface());
            var songs = album.Column("Songs", 30, new Padding(48));
            // The column is tied to the top edge over the full width, with its pivot at the top,
            // so it grows downwards as the fitter sets its height. The 100 below is only a
            // starting height.
            songs.Rect.Anchor(new(0, 1), Vector2.One);
            songs.Rect.Pivot = new(0.5f, 1);
            songs.Rect.SizeDelta = new(0, 100);
            songs.Add(new SizeFitter { Vertical = Fit.Preferred });
            songs.Say(place, Look.Title, look.Ink);
            // The rows are made in the order of the titles and gathered in a list first, so the
            // sorting below works on a finished set and not on children that are being moved.
            List<Node> rows = [.. "the tide;Fog horn;last lantern;Eleven barrels;a rope of nine ells;Salt and tar".Split(';')
                .Select(title => Song(songs, look, title, heard))];
            // Sorts by sending each row to the end in turn: with B and A under the heading, A goes
            // last, then B goes last, which leaves heading, A, B. The heading is never moved and
            // so stays on top. It counts on an index past the end meaning the last place.
            foreach (var row in rows.Order(new OrderSongs())) row.SiblingIndex = int.MaxValue;
            album.Add(new ScrollView { Content = songs.Rect });
            album.Add(new PassScrollEventToParentScrollRect { otherSwipePager = albums });
        }
    }

    private static Node Song(Node songs, Look look, string title, TextGraphic heard)
    {
        var row = songs.Row(title, 60);
        var song = row.Add(new SongData { title = title, artist = "The keepers" });
        var play = row.Field("Play", 60, 60);
        play.Add(new IconImage { Name = "play", Colour = look.Accent });
        // Reads the name of the row's node at the time of the click. That is the title, because
        // the row was created under it; renaming the node would change what is reported.
        play.Add(new Button()).Click += () => heard.Text = $"{song.Node.Name} plays";
        play.Add(new ButtonHitAreaExpander { hitBoxPixelIncrease = 40 });
        row.Say(title, Look.Body, look.Second);
        return row;
    }

    private static void AddMoving(Node card, Look look)
    {
        var row = card.Row("Moving", 48);
        // Eight windows of 64 by 128, each 8 further to the right: they start at 0, 8 and so on up
        // to 56, and the last ends at 120. The picture must be at least 120 wide and 128 high.
        // Both animations below share the array.
        Sprite[] sprites = [.. Enumerable.Range(0, 8).Select(step => new Sprite(Patterns.Landscape(), new(step * 8, 0, 64, 128)))];
        var once = row.Field("Once", 120, 240);
        once.Add(new ImageAnimation { image = once.Add(new Image()), sprites = sprites, fadeIn = true });
        var round = row.Field("Round", 120, 240);
        round.Add(new UISpritesAnimation { image = round.Add(new Image()), sprites = sprites, duration = 2 });
        row.Say("60fps", Look.Name, look.Second).Node.Add(new FPS_());
        row.Say("Here after a second", Look.Name, look.Second).Node.Add(new DelayedEnabler());
        row.Say("", Look.Name, look.Second).Node.Add(new SetLanguage("Guten Tag", "Good morning"));
        var hint = card.Child("Hint");
        // Keeps the hint out of the card's layout, so that the hand can be moved to its target
        // without the row or the buttons making room for it.
        hint.Add(new LayoutElement { Ignored = true });
        var hand = hint.Picture("pointer", 96, look.Accent);
        var nudge = hint.Add(new NudgeHelper { icon = hand });
        card.Choices(("Point at the pictures", () => nudge.ScheduleNudge(once, isScreenSpace: true, 0)), ("Enough", nudge.CancelNudge));
    }

    private static void AddSupport(Node card, Look look)
    {
        // One desk plays both parts, articles and errors, which is why it is passed twice to Init.
        // Both write to the same caption.
        var desk = new SampleDesk(card.Say("Nothing read yet", Look.Caption, look.Third));
        (string Category, string Section)[] sections =
            [("At the place", "The picture trembles"), ("", "I hear nothing"), ("Before you go", "A section that is gone")];
        // The position in the list doubles as the section id: 0 and 1 have an article, 2 has none
        // and shows the way an error takes. The second entry has an empty category, to show a
        // section without a heading of its own.
        foreach (var (number, (category, section)) in sections.Index())
        {
            var row = card.Column("Section", 12);
            var heading = row.Say("", Look.Name, look.Third);
            var button = row.SecondaryButton(" ");
            // Takes the heading's node as well as its text, and the text found inside the button,
            // so the button must be built with a label before this line.
            var entry = row.Add(new GenerateButtons(heading.Node, heading, button.Node.Find<TextGraphic>()!));
            button.Click += entry.button_OpenSection;
            entry.Init(category, section, number, desk, desk);
        }
        var news = card.Row("News", 24);
        var badge = news.Chip("");
        badge.Node.Parent!.Add(new ZendeskNotificationListener(badge));
        // The first action looks its message up on each click, as it has a number to pass. The
        // second is a method group, so its message is fetched once, while the card is being built.
        card.Choices(("Two answers came", () => Messages.Get<NewZendeskMessage>().Send(2)), ("All read", Messages.Get<AllZendeskMessagesRead>().Send));
    }

    private static void AddPicture(Node card, Look look)
    {
        var screen = card.Field("Screen", float.NaN, 700);
        screen.Add(new Image { Colour = look.Ink });
        var frame = screen.Child("Frame");
        frame.Rect.Fill();
        var picture = frame.Child("Picture");
        picture.Add(new RawImage { Texture = Kit.Landscape(600, 400) });
        // The ratio of 1.5 is that of the picture, 600 by 400; change one with the other or the
        // picture is stretched.
        picture.Add(new AspectFitter { Mode = AspectMode.FitInParent, Ratio = 1.5f });
        var close = screen.Child("Head");
        // Head and foot are only tied to the upper and lower edge here. Their heights, 60 and 120,
        // are given to the behaviour below, which is added last because it takes the rects of all
        // four parts.
        close.Rect.Anchor(new(0, 1), Vector2.One);
        var foot = screen.Child("Foot");
        foot.Rect.Anchor(Vector2.Zero, new(1, 0));
        foot.Rect.Bottom = 0;
        foot.Say("The harbour, seen from the lighthouse", Look.Caption, Colour.White).Node.Rect.Fill(24, 24, 12, 0);
        screen.Add(new AdditionalMediaFulltitleSubtitleUiBehaviour
        {
            additionalMediaFullscreeneRawImageParent = frame.Rect,
            additionalMediaFullscreeneRawImage = picture.Rect,
            additionalMediaFullscreeneSubtitleParent = foot.Rect,
            additionalMediaFullscreeneCloseButtonParent = close.Rect,
            addtnlMdaFllscrnCloseButtonParetHeight = 60,
            addtnlMdaFllscrnSubtitleParentHeight = 120,
        });
    }

    /// <summary>Knows two sections of articles.</summary>
    private sealed class SampleDesk(TextGraphic paper) : IHelpCentreView, ISupportErrorView
    {
        private static readonly string[] Articles = ["Hold the phone still for a moment.", "Turn up the volume at the side."];

        /// <summary>
        /// The id is used directly as an index into Articles. Any id but 0 and 1 throws at the call
        /// itself, before a task is returned, so a caller has to guard the call and not just the
        /// await.
        /// </summary>
        public Task LoadArticles(long sectionId)
        {
            paper.Text = Articles[sectionId];
            return Task.CompletedTask;
        }

        /// <summary>
        /// Answers in the same way whatever the two flags say.
        /// </summary>
        public void ShowErrorPage(bool fullScreen, bool withReload) => paper.Text = "That page can’t be had now.";
    }
}
