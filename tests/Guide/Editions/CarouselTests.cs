/*
 * Drives a MediaCarouselPanel as a visitor would, by touches sent through InputFeed, by its arrow
 * methods and, for stories, by voices that come to their end. A test first fills the arrays of
 * stone and then calls Open, which builds the panel, fills it and runs it until it has appeared.
 * After that the tests let simulated time pass and read which item is centred, which captions show
 * and which voices play. Carousel, Centred and At go through the panel field, so they follow the
 * latest Open.
 */
using System.Numerics;
using PanelType = Lumavo.General.MediaCarouselPanel.PanelType;

namespace Lumavo.Tests.Editions;

/// <summary>A carousel on a card that stands turned in the world, a metre and a half before the camera.</summary>
public sealed class CarouselTests : HostTest
{
    private readonly DataConfig stone;
    private readonly Node root;
    private MediaCarouselPanel panel = null!;

    public CarouselTests()
    {
        LeaveTestRunner();
        Theme.Use(Edition.Load("memoriva").Configuration.theme!);
        root = new Node("Memorial");
        root.Child("Eye").Add(new Camera { IsMain = true });
        stone = root.Add(new DataConfig());
        Host.Run(0.1);
    }

    private SnapScrollCtrl Carousel => panel.scrollCtrl!;

    private int Centred => Carousel.GetItems().IndexOf(Carousel.curShowItem!);

    private void Open(PanelType type)
    {
        panel = MediaCarouselPanel.Build(root, type, () => { });
        panel.Node.LocalPosition = new(1, 0, 1.2f);
        panel.Node.LocalRotation = Angles.ToRotation(0, 40, 0);
        panel.Node.LocalScale = new(0.4f);
        // The eye is the first child of root. It turns only after the panel has its place, because
        // touches are points on the panel projected to the screen.
        root.Children[0].LookAt(panel.Node.Position);
        Await(panel.Fill());
        panel.Node.Active = true;
        panel.Node.Get<CanvasAppear>()!.MakeAppear();
        Host.Run(2);
    }

    private static Texture Picture() => new(40, 30);

    private void FillGallery(int count) => stone.arrayBildGallery = [.. Enumerable.Range(1, count).Select(number =>
        new DataConfig.BildGallery { bildGalleryImage = Picture(), descriptionText = $"Picture {number}" })];

    /// <summary>
    /// Takes a point in the scroll view's own space, so the tests can give distances on the card
    /// although it stands turned and scaled to 0.4.
    /// </summary>
    private Vector2 At(float x, float y) => Pointer.ScreenPoint(Carousel.scrollRect!.Node, new(x, y));

    /// <summary>
    /// Moves the finger evenly, one move per frame and at least one, so less time means a faster
    /// finger: 0.4 in 0.12 seconds takes 7 frames. The last move lands exactly on the end point.
    /// </summary>
    private void Drag(float from, float to, float seconds)
    {
        InputFeed.Press(0, At(from, 0));
        int steps = Math.Max(1, (int)(seconds * 60));
        for (int i = 1; i <= steps; i++)
        {
            Host.Step(1 / 60.0);
            InputFeed.Move(0, At(from + (to - from) * i / steps, 0));
        }
        Host.Step(1 / 60.0);
        InputFeed.Release(0);
    }

    /// <summary>
    /// Waits 1.5 seconds for the movement to end, then checks that everything agrees on the resting
    /// item: the current item, its place at x 0 of the view, its scale of 1.35 against 1 for the
    /// others, the white dot and the arrows. An arrow is active only if an item lies on its side,
    /// so the first of nine has just the next arrow.
    /// </summary>
    private void AssertRestsOn(int index)
    {
        Host.Run(1.5);
        Assert.Equal(index, Centred);
        var items = Carousel.GetItems();
        var place = Carousel.scrollRect!.Node.ToLocal(items[index].Node.Position);
        Assert.Equal(0, place.X, 0.001f);
        Assert.All(items, (item, i) => Assert.Equal(i == index ? 1.35f : 1, ((MediaCarouselItem)item).mScaleTarget!.LocalScale.X, 0.001f));
        Assert.Equal(index, Carousel.PaginationImages.FindIndex(dot => dot.Colour == Colour.White));
        Assert.Equal((index > 0, index < items.Count - 1), (Carousel.PrevBtn!.Active, Carousel.NextBtn!.Active));
    }

    /// <summary>
    /// Starts from index 4. Speed counts as well as distance: 0.4 in 0.12 seconds turns a page,
    /// while 0.1 in 0.6 seconds falls back.
    /// </summary>
    [Theory]
    [InlineData(0.4f, 0.3f, 0.6f, 4)] // slowly, and not far enough
    [InlineData(0.5f, -0.4f, 0.8f, 5)] // slowly to the next
    [InlineData(0.4f, 0, 0.12f, 5)] // a flick is always meant for the next
    [InlineData(-0.4f, 0, 0.12f, 3)]
    [InlineData(0.6f, -0.6f, 0.15f, 6)] // a fling goes over some
    [InlineData(-0.9f, 0.9f, 0.05f, 0)] // and never beyond an end
    public void A_picture_always_comes_to_rest_in_the_middle(float from, float to, float seconds, int expected)
    {
        FillGallery(9);
        Open(PanelType.Gallery);
        Carousel.SetAndStickItem(Carousel.GetItems()[4]);
        AssertRestsOn(4);
        Drag(from, to, seconds);
        AssertRestsOn(expected);
    }

    [Fact]
    public void The_list_follows_the_finger_and_gives_way_at_its_ends()
    {
        FillGallery(3);
        Open(PanelType.Gallery);
        InputFeed.Press(0, At(-0.2f, 0));
        for (int i = 1; i <= 30; i++)
        {
            Host.Step(1 / 60.0);
            InputFeed.Move(0, At(-0.2f + i * 0.02f, 0));
        }
        // The finger has moved 0.6 to the right, but nothing lies before the first picture, so the
        // content may follow only part of the way and must return after the release.
        Host.Run(0.3);
        float pulled = Carousel.scrollRect!.Content!.Anchored.X;
        Assert.InRange(pulled, 0.1f, 0.45f);
        InputFeed.Release(0);
        AssertRestsOn(0);

        InputFeed.Press(0, At(0.4f, 0));
        for (int i = 1; i <= 30; i++)
        {
            Host.Step(1 / 60.0);
            InputFeed.Move(0, At(0.4f - i * 0.02f, 0));
        }
        Host.Run(0.3);
        // Towards the next picture there is room, so the content keeps up with the finger: 30
        // moves of 0.02 make -0.6.
        Assert.Equal(-0.6f, Carousel.scrollRect.Content!.Anchored.X, 0.01f);
        InputFeed.Release(0);
        AssertRestsOn(1);
    }

    [Fact]
    public void A_tap_brings_a_picture_to_the_middle_and_so_do_the_arrows()
    {
        FillGallery(3);
        Open(PanelType.Gallery);
        AssertRestsOn(0);
        Assert.Equal("Picture 1", Words());
        Tap(At(0.9f, 0.2f));
        AssertRestsOn(1);
        Assert.Equal("Picture 2", Words());
        Carousel.BtnNextItem();
        AssertRestsOn(2);
        Carousel.BtnNextItem();
        AssertRestsOn(2);
        Carousel.BtnPrevItem();
        Host.Run(0.1);
        Carousel.BtnPrevItem(); // ignored: the list is on its way
        AssertRestsOn(1);

        string Words() => panel.Node.FindNode("Description")!.Get<Label>()!.Text;
    }

    [Fact]
    public void A_touch_that_stops_a_glide_leaves_nothing_between_two_pictures()
    {
        FillGallery(9);
        Open(PanelType.Gallery);
        Drag(0.8f, -0.8f, 0.15f);
        Host.Run(0.1);
        // The tap comes while the list still glides. No certain picture is demanded afterwards,
        // only that the list rests squarely on one of them.
        Tap(At(0, 0.2f));
        Host.Run(1.5);
        AssertRestsOn(Centred);
        Assert.InRange(Centred, 1, 3);
    }

    [Fact]
    public void One_picture_has_no_arrows_and_one_that_did_not_load_leaves_its_place()
    {
        FillGallery(1);
        Open(PanelType.Gallery);
        Assert.False(panel.Node.At("Next/Next Image")!.Active);
        Assert.False(Carousel.PrevBtn!.Active);
        Drag(0.4f, -0.4f, 0.1f);
        Host.Run(1);
        Assert.Equal(0, Carousel.scrollRect!.Content!.Anchored.X, 0.001f);

        FillGallery(3);
        // An item without an image still counts, so one step on leads to index 1 and not past it.
        stone.arrayBildGallery![1].bildGalleryImage = null;
        Open(PanelType.Gallery);
        Carousel.BtnNextItem();
        AssertRestsOn(1);
    }

    [Fact]
    public void Only_the_picture_in_the_middle_has_its_caption()
    {
        stone.arrayBasaleInfo = [.. new[] { "Her school", "", "Her house" }.Select(text => new DataConfig.BasaleInfo { basaleImage = Picture(), basaletext = text })];
        Open(PanelType.Basale);
        Assert.Equal(["Her school"], Captions());
        Carousel.BtnNextItem();
        Host.Run(1);
        Assert.Empty(Captions());
        Carousel.BtnNextItem();
        Host.Run(1);
        Assert.Equal(["Her house"], Captions());

        IEnumerable<string> Captions() => panel.items.Select(item => item.BasaleText!).Where(text => text.Node.ActiveInTree).Select(text => text.Text);
    }

    /// <summary>
    /// Position.Y is 1 at the start of a text and 0 at its end. Place searches anew at each call,
    /// because another caption may be the active one after the carousel has moved.
    /// </summary>
    [Theory]
    [InlineData(PanelType.Basale)]
    [InlineData(PanelType.Gallery)]
    public void A_long_caption_can_be_read_to_its_end_and_the_next_begins_at_its_start(PanelType type)
    {
        string tale = string.Concat(Enumerable.Repeat("They walked down to the water every evening. ", 20));
        stone.arrayBasaleInfo = [.. Enumerable.Range(0, 2).Select(_ => new DataConfig.BasaleInfo { basaleImage = Picture(), basaletext = tale })];
        FillGallery(2);
        foreach (var picture in stone.arrayBildGallery!) picture.descriptionText += tale;
        Open(type);
        Assert.Equal(1, Place().Position.Y);
        var middle = Pointer.ScreenPoint(Place().Node);
        // Twelve upward strokes of 80 pixels scroll the text to its end. They must not move the
        // carousel, which AssertRestsOn checks afterwards.
        for (int i = 0; i < 12; i++)
        {
            InputFeed.Press(0, middle);
            Host.Run(0.02);
            InputFeed.Move(0, middle + new Vector2(0, 80));
            Host.Run(0.02);
            InputFeed.Release(0);
            Host.Run(0.3);
        }
        Host.Run(1);
        Assert.Equal(0, Place().Position.Y, 0.01f);
        AssertRestsOn(0);
        Carousel.BtnNextItem();
        Host.Run(1);
        Assert.Equal(1, Place().Position.Y);

        ScrollView Place() => panel.Node.FindAll<LongCaption>(includeInactive: false).First(caption => caption.Text!.Node.ActiveInTree).Node.Get<ScrollView>()!;
    }

    /// <summary>
    /// The second voice has only 32 samples, 0.004 seconds at 8000 a second, and must still turn
    /// its page. After the last voice nothing follows, so the list stays on index 2.
    /// </summary>
    [Fact]
    public void The_story_turns_its_pages_with_the_voice()
    {
        FillStory(4, 0.004f, 3);
        Open(PanelType.Swipe);
        Assert.Equal([0], Speaking());
        Host.RunUntil(() => Centred == 2, 8);
        Host.Run(1);
        Assert.Equal([2], Speaking());
        Assert.Equal("0 : 03", panel.items[2].Node.FindNode("Length")!.Get<Label>()!.Text);
        Host.Run(5);
        Assert.Empty(Speaking());
        AssertRestsOn(2);

        Carousel.SetAndStickItem(panel.items[0]);
        Host.Run(0.5);
        Assert.Equal([0], Speaking());
        // The voice must end together with the panel, and appearing again starts the voice of the
        // page that was left.
        panel.Node.Get<CanvasAppear>()!.Disappear();
        Host.Run(3);
        Assert.False(panel.Node.Active);
        AssertSilent();
        panel.Node.Active = true;
        panel.Node.Get<CanvasAppear>()!.MakeAppear();
        Host.Run(0.5);
        Assert.Equal([0], Speaking());
    }

    /// <summary>
    /// Voices of nine seconds outlast the second spent on each page, so no page turns by itself.
    /// The name is read straight after the language changes, with no frame in between.
    /// </summary>
    [Fact]
    public void On_every_page_the_screen_reader_knows_the_button_by_its_name()
    {
        var texts = new TermSource("texts");
        texts.ImportCsv("Term,English [en],German [de]\nMemoriva.Play,Play,Abspielen\n", replace: true);
        Localisation.Sources.Add(texts);
        FillStory(9, 9, 9);
        Open(PanelType.Swipe);
        foreach (var item in panel.items)
        {
            Carousel.SetAndStickItem(item);
            Host.Run(1);
            foreach (var (language, name) in new[] { ("en", "Play"), ("de", "Abspielen") })
            {
                Localisation.CurrentLanguage = language;
                Assert.Equal(name, item.AudioStory!.Node.Get<ReaderElement>()!.Text);
            }
        }
    }

    [Fact]
    public void A_story_that_is_held_waits_and_a_finger_on_the_list_comes_before_the_voice()
    {
        FillStory(3, 3);
        Open(PanelType.Swipe);
        var button = panel.items[0].AudioStory!.Node;
        Tap(Pointer.ScreenPoint(button));
        // Four seconds are longer than the voice of three, so staying on index 0 shows that the
        // tap holds it.
        Host.Run(4);
        Assert.Equal(0, Centred);
        Assert.Equal("play", button.Children[0].Get<IconImage>()!.Name);
        Tap(Pointer.ScreenPoint(button));
        Host.Run(0.2);
        Assert.Equal([0], Speaking());

        // The finger moves only 0.1 and then stays down past the end of the voice. The page may
        // not turn under it, but turns once the finger lifts.
        InputFeed.Press(0, At(0.2f, 0.2f));
        for (int i = 1; i <= 10; i++)
        {
            Host.Step(1 / 60.0);
            InputFeed.Move(0, At(0.2f - i * 0.01f, 0.2f));
        }
        Host.Run(4);
        Assert.Equal(0, Centred);
        InputFeed.Release(0);
        Host.Run(1);
        Assert.Equal(1, Centred);
    }

    /// <summary>
    /// Makes one page per length. The samples are all zero, since only the duration of a clip
    /// matters here.
    /// </summary>
    private void FillStory(params float[] seconds) =>
        stone.arraySwipeStory = [.. seconds.Select(length => new DataConfig.SwipeStory
        {
            swipestoryImage = Picture(),
            swipestoryAudio = AudioClip.FromSamples("voice", new float[(int)(length * 8000)], 1, 8000),
        })];

    private int[] Speaking() => [.. Enumerable.Range(0, panel.items.Count).Where(i => panel.items[i].AudioStory!.IsPlaying)];

    private void AssertSilent() => Assert.Empty(Speaking());

    /// <summary>
    /// Keeps the finger in one place from press to release, so that the touch isn't a drag.
    /// </summary>
    private static void Tap(Vector2 place)
    {
        InputFeed.Press(0, place);
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.05);
    }
}
