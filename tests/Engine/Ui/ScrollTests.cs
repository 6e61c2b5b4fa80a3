/*
 * Drives scroll views, pagers and carousels with simulated fingers and wheels and checks where
 * their content comes to stand. View and NewPager build what a test needs, Drag, Press, Move and
 * Release act on it, and Host.Step or Host.Run lets time pass before a result is read. Screen
 * places count upwards. Offset.Y grows from 0 at the top of the content, so an upward drag raises
 * it, while Position.Y falls from 1 at the top to 0 at the bottom.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class ScrollTests : UiTest
{
    /// <summary>A view of 400 by 1000 on content of the given height.</summary>
    private ScrollView View(float height, float width = 400)
    {
        var node = Surface(CanvasNode, "view", 0, 0, 400, 1000);
        var content = node.Child("content");
        // The range is the height less the view's 1000: content of 20000 scrolls by 19000, content
        // of 3000 by 2000. The offsets in the tests rest on this.
        content.Rect.Pin(0, 1, width, height);
        return node.Add(new ScrollView { Content = content.Rect });
    }

    [Fact]
    public void Content_sticks_to_the_finger_glides_on_and_comes_to_rest()
    {
        var view = View(20000);
        var told = new List<float>();
        view.Scrolled += position => told.Add(position.Y);
        Assert.Equal(Vector2.One, view.Position);
        // 400 in 0.2 seconds makes about 2000 a second, the speed checked below. The finger stays
        // down so that the offset is read before a glide adds to it.
        Drag(new(200, 300), new(200, 700), 0.2f, lift: false);
        Assert.Equal(400, view.Offset.Y, 0.01f);
        Release();
        Assert.InRange(view.Velocity.Y, 1800, 2100);
        Host.Run(5);
        Assert.Equal(Vector2.Zero, view.Velocity);
        Assert.InRange(view.Offset.Y, 1200, 1450);
        Assert.Equal(view.Position.Y, told[^1]);
        Assert.Equal(1 - view.Offset.Y / 19000, view.Position.Y, 0.0001f);
    }

    /// <summary>Its first entries stand at the right, and a finger that goes there brings up what follows.</summary>
    [Fact]
    public void A_mirrored_row_begins_at_the_right()
    {
        var view = View(1000, width: 900);
        (view.Horizontal, view.Vertical, view.Content!.IsMirrored) = (true, false, true);
        Host.Step(Frame);
        Assert.Equal(400, view.Content.WorldCorners[2].X);
        Drag(new(100, 500), new(300, 500), 0.2f, lift: false);
        Assert.Equal(600, view.Content.WorldCorners[2].X, 0.01f);
    }

    [Fact]
    public void A_finger_that_rests_before_it_lets_go_leaves_the_content_there()
    {
        var view = View(20000);
        Drag(new(200, 300), new(200, 700), 0.2f, lift: false);
        Host.Run(0.3);
        Release();
        Host.Run(1);
        Assert.Equal(400, view.Offset.Y, 0.01f);
    }

    [Fact]
    public void A_fling_goes_equally_far_at_any_frame_rate()
    {
        (float Gliding, float Beyond) Fling(int rate)
        {
            var view = View(3000);
            view.Velocity = new(0, 5000);
            // Half a second takes 60 steps at a rate of 120 and 10 at 20. At full speed 5000 would
            // lead to 2500 by then; 1580 shows how the glide slows down.
            for (int i = 0; i < rate / 2; i++) Host.Step(1.0 / rate);
            float gliding = view.Offset.Y;
            for (int i = 0; i < rate / 2; i++) Host.Step(1.0 / rate);
            float beyond = view.Offset.Y;
            Host.Run(2);
            Assert.Equal((2000, 0), (view.Offset.Y, view.Velocity.Y));
            view.Node.DestroyNow();
            return (gliding, beyond);
        }
        var (fast, slow) = (Fling(120), Fling(20));
        Assert.Equal(1580, fast.Gliding, 1f);
        Assert.Equal(fast.Gliding, slow.Gliding, 0.1f);
        Assert.True(fast.Beyond > 2015);
        Assert.Equal(fast.Beyond, slow.Beyond, 0.1f);
    }

    [Fact]
    public void Beyond_an_end_it_gives_way_and_comes_back_unless_clamped()
    {
        var view = View(3000);
        Drag(new(200, 900), new(200, 500), 0.2f, lift: false);
        // The content follows a pull beyond the top by only about half of the 400. At -200,
        // Position.Y would be 1 + 200 / 2000 = 1.1.
        Assert.InRange(view.Offset.Y, -220, -150);
        Assert.True(view.Position.Y > 1);
        Release();
        Host.Run(1);
        Assert.Equal((1, 0), (view.Position.Y, view.Velocity.Y));

        view.Elastic = false;
        Drag(new(200, 900), new(200, 500), 0.2f, lift: false);
        Assert.Equal(0, view.Offset.Y);
        Release();
        view.Velocity = new(0, 9000);
        Host.Run(2);
        Assert.Equal((2000, 0), (view.Offset.Y, view.Position.Y));
    }

    [Fact]
    public void A_touch_on_gliding_content_stops_it_and_presses_nothing()
    {
        var view = View(20000);
        int clicks = 0;
        Surface(view.Content!.Node, "row", 0, 0, 400, 20000).Add(new Button()).Click += () => clicks++;
        Drag(new(200, 300), new(200, 700), 0.1f);
        Press(200, 500);
        // Read right after the press: if the glide went on, the offset would differ a second
        // later. The button covers all the content, so a missing click can't come from a finger
        // beside it.
        float place = view.Offset.Y;
        Release();
        Host.Run(1);
        Assert.Equal((place, 0), (view.Offset.Y, clicks));
        Tap(200, 500);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Events_given_twice_or_from_outside_count_once()
    {
        var view = View(20000);
        var inner = Surface(view.Content!.Node, "inner", 0, 0, 400, 20000);
        // The forwarder lies over the content and hands each drag event to the view twice. Adding
        // up both would give 800 in place of 400.
        inner.Add(new Forwarder(view));
        Drag(new(200, 300), new(200, 700), 0.2f, lift: false);
        Assert.Equal(400, view.Offset.Y, 0.01f);
    }

    [Fact]
    public void A_second_finger_doesnt_pull_the_content_about()
    {
        var view = View(20000);
        Drag(new(200, 300), new(200, 500), 0.2f, lift: false);
        Press(300, 900, finger: 1);
        // 800 downwards by finger 1 must change nothing, while the first finger, going on from 500
        // to 600, still adds its 100.
        Move(300, 100, finger: 1);
        Assert.Equal(200, view.Offset.Y, 0.01f);
        Release(1);
        Move(200, 600);
        Assert.Equal(300, view.Offset.Y, 0.01f);
    }

    [Fact]
    public void The_wheel_over_a_row_of_cards_moves_the_list_around_it()
    {
        var view = View(3000);
        // Places count from the bottom, so 2000 to 3000 is the top of the content, the part in
        // view under the wheel. The row scrolls only sideways and has to leave the movement to the
        // list.
        var row = Surface(view.Content!.Node, "row", 0, 2000, 400, 1000);
        var cards = row.Child("cards");
        cards.Rect.Pin(0, 1, 900, 1000);
        row.Add(new ScrollView { Content = cards.Rect, Horizontal = true, Vertical = false });
        InputFeed.Wheel(new(200, 500), -120);
        Host.Run(1);
        Assert.Equal(240, view.Offset.Y);
    }

    private sealed class Forwarder(ScrollView to) : Component, IBeginDrag, IDrag, IEndDrag
    {
        public void OnBeginDrag(PointerEvent pointer) { to.OnBeginDrag(pointer); to.OnBeginDrag(pointer); }
        public void OnDrag(PointerEvent pointer) { to.OnDrag(pointer); to.OnDrag(pointer); }
        public void OnEndDrag(PointerEvent pointer) { to.OnEndDrag(pointer); to.OnEndDrag(pointer); }
    }

    [Fact]
    public void The_wheel_moves_within_the_ends_and_the_bar_shows_and_sets_the_place()
    {
        var view = View(2000);
        var bar = Surface(CanvasNode, "bar", 400, 0, 20, 1000);
        var handle = bar.Child("handle");
        handle.Rect.Fill();
        view.VerticalBar = bar.Add(new Scrollbar { Handle = handle.Rect });
        InputFeed.Wheel(new(200, 500), -120);
        Host.Run(1);
        Assert.Equal(240, view.Offset.Y);
        // 1000 of 2000 are in view, so the handle fills half the bar. Value counts from the top,
        // unlike Position: 240 of a range of 1000 is 0.24.
        Assert.Equal(500, handle.Rect.Height);
        Assert.Equal(0.24f, view.VerticalBar.Value, 0.001f);
        InputFeed.Wheel(new(200, 500), 1200);
        Host.Run(1);
        Assert.Equal(0, view.Offset.Y);
        // The handle has 1000 - 500 = 500 to travel; 250 down is half of that, and so half of the
        // range.
        Drag(new(410, 900), new(410, 650), 0.1f);
        Assert.Equal(500, view.Offset.Y, 0.1f);
    }

    [Fact]
    public void Content_that_shrinks_is_brought_back_and_what_fits_reads_as_top()
    {
        var view = View(3000);
        view.Position = Vector2.Zero;
        Assert.Equal(2000, view.Offset.Y);
        view.Content!.SetSize(Axis.Vertical, 1500);
        Host.Run(2);
        Assert.Equal((500, 0), (view.Offset.Y, view.Position.Y));
        // Content lower than the view leaves no range to measure a position by, so it has to read
        // as 1, the top.
        view.Content.SetSize(Axis.Vertical, 800);
        Host.Run(2);
        Assert.Equal((0, 1), (view.Offset.Y, view.Position.Y));
    }

    private Pager NewPager(int pages)
    {
        var pager = Surface(CanvasNode, "pager", 0, 0, 1000, 1000).Add(new Pager());
        for (int i = 0; i < pages; i++) Surface(pager.Node, "page" + i, 0, 0, 10, 10);
        // The step lets the pager take in its new pages and stretch them from 10 by 10 to its own
        // size.
        Host.Step(Frame);
        return pager;
    }

    /// <summary>
    /// 300 in 0.1 seconds is a swipe and turns the page. In 2 seconds the nearer page wins: 0.3 of
    /// the width falls back to 0, 0.6 goes on to 1.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 300, 0, 1)]
    [InlineData(0.1f, 300, 2, 1)]
    [InlineData(2f, 300, 0, 0)]
    [InlineData(2f, 600, 0, 1)]
    public void A_swipe_turns_one_page_a_slow_drag_the_nearer_one(float seconds, float way, int start, int expected)
    {
        var pager = NewPager(3);
        pager.GoTo(start, animated: false);
        var told = new List<int>();
        pager.PageChanged += told.Add;
        if (start > expected) way = -way;
        Drag(new(500 + way / 2, 500), new(500 - way / 2, 500), seconds);
        Host.Run(1);
        Assert.Equal(expected, pager.Index);
        Assert.Equal(expected == start ? [] : [expected], told);
        Assert.Equal((expected, new Vector2(1000)), (pager.Progress, pager.Pages[expected].Rect.Size));
        Assert.Equal("page" + expected, Pointer.HitTest(new(500, 500))!.Name);
    }

    [Fact]
    public void A_pager_around_a_list_takes_the_sideways_drags()
    {
        var pager = NewPager(2);
        var view = View(5000);
        view.Node.SetParent(pager.Pages[0], keepWorldPose: false);
        // 200 sideways against 20 down belongs to the pager; the second drag, 20 sideways against
        // 200 up, belongs to the list.
        Drag(new(300, 500), new(100, 480), 0.1f);
        Host.Run(1);
        Assert.Equal((1, 0), (pager.Index, view.Offset.Y));
        pager.GoTo(0);
        Host.Run(1);
        Drag(new(300, 500), new(280, 700), 0.1f);
        Assert.True(view.Offset.Y > 190);
        Assert.Equal(0, pager.Index);
    }

    [Fact]
    public void Hidden_pages_leave_and_the_shown_one_stays()
    {
        var pager = NewPager(4);
        pager.GoTo(2, animated: false);
        var page = pager.Pages[2];
        // Without page 0 the shown page moves from number 2 to 1, so the index has to follow the
        // page.
        pager.Pages[0].Active = false;
        pager.Refresh();
        Assert.Equal((1, page, 3), (pager.Index, pager.Pages[pager.Index], pager.Pages.Count));
    }

    [Fact]
    public void A_carousel_lands_with_a_card_in_the_middle()
    {
        var carousel = Surface(CanvasNode, "carousel", 0, 0, 1000, 200).Add(new Carousel { Spacing = 20 });
        for (int i = 0; i < 20; i++) Surface(carousel.Node, "card" + i, 0, 0, 100 + i % 2 * 60, 200);
        Host.Step(Frame);
        int changed = -1;
        carousel.Changed += index => changed = index;
        // Neighbouring cards are 50 + 20 + 80 = 150 apart from middle to middle. The drag alone
        // covers two of them, so a selection of 5 or more needs the glide.
        Drag(new(800, 100), new(500, 100), 0.1f);
        Host.Run(2);
        Assert.InRange(carousel.Selected, 5, 19);
        Assert.Equal(carousel.Selected, changed);
        var card = carousel.Node.Children[changed].Rect;
        Assert.Equal(500, (card.WorldCorners[0].X + card.WorldCorners[2].X) / 2, 0.01f);
        carousel.ScrollTo(0, animated: false);
        Assert.Equal("card0", Pointer.HitTest(new(500, 100))!.Name);
    }

    [Fact]
    public void A_carousel_turns_round_with_the_language()
    {
        var texts = new TermSource("texts");
        texts.ImportCsv("Term,English [en],Arabic [ar]\nHello,Hello,مرحبا\n", replace: true);
        Engine.Localisation.Sources.Add(texts);
        var carousel = Surface(CanvasNode, "carousel", 0, 0, 1000, 200).Add(new Carousel());
        for (int i = 0; i < 2; i++) Surface(carousel.Node, "card" + i, 0, 0, 200, 200);
        Host.Step(Frame);
        // With card0 in the middle at 500, its 200 wide neighbour covers 700, and 300 once the
        // language is Arabic.
        Assert.Equal("card1", Pointer.HitTest(new(700, 100))!.Name);
        Engine.Localisation.CurrentLanguage = "ar";
        Host.Step(Frame);
        Assert.Equal("card1", Pointer.HitTest(new(300, 100))!.Name);
    }
}
