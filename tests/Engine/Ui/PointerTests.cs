/*
 * Checks how presses, moves and releases are turned into clicks, drags and hits on canvas
 * surfaces, and how buttons, toggles, sliders and scroll views use them. Small handler components
 * write node name and event to one shared list, and the Diary property returns that text and
 * empties the list, so an assertion covers what happened since the last read. A test lays out
 * surfaces, drives the finger with the helpers inherited from UiTest, then compares the diary, a
 * hit test or a control's value. Creation order is part of the setup: where siblings overlap, the
 * one made later lies on top.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class PointerTests : UiTest
{
    private readonly List<string> diary = [];

    private string Diary
    {
        // Reading has a side effect: the list is cleared, so a second read without new events
        // gives an empty text. Read it once per step, and read it before a step whose events
        // should stand alone.
        get
        {
            var text = string.Join(" ", diary);
            diary.Clear();
            return text;
        }
    }

    private sealed class Clicks(List<string> diary) : Component, IPointerDown, IPointerUp, IPointerClick
    {
        public void OnPointerDown(PointerEvent pointer) => diary.Add(Node.Name + ".down");
        public void OnPointerUp(PointerEvent pointer) => diary.Add(Node.Name + ".up");
        public void OnPointerClick(PointerEvent pointer) => diary.Add(Node.Name + ".click");
    }

    private sealed class Drags(List<string> diary) : Component, IBeginDrag, IDrag, IEndDrag
    {
        public void OnBeginDrag(PointerEvent pointer) => diary.Add(Node.Name + ".begin");
        public void OnDrag(PointerEvent pointer) => diary.Add(Node.Name + ".drag");
        public void OnEndDrag(PointerEvent pointer) => diary.Add(Node.Name + ".end");
    }

    private sealed class Target(List<string> diary) : Component, IDrop, IPointerEnter, IPointerExit
    {
        public void OnDrop(PointerEvent pointer) => diary.Add(Node.Name + ".drop");
        public void OnPointerEnter(PointerEvent pointer) => diary.Add(Node.Name + ".enter");
        public void OnPointerExit(PointerEvent pointer) => diary.Add(Node.Name + ".exit");
    }

    /// <summary>
    /// Takes its own node away on the click, which uncovers whatever surface lies beneath for the
    /// next tap.
    /// </summary>
    private sealed class Vanishes : Component, IPointerClick
    {
        public void OnPointerClick(PointerEvent pointer) => Node.Active = false;
    }

    /// <summary>
    /// The first tap removes the upper surface, so the second lands on "next". After 0.1 s it still
    /// counts as the other half of a double click and "next" must hear nothing, not even a down;
    /// after 0.5 s it is a tap of its own and gives the full down, up, click.
    /// </summary>
    [Theory]
    [InlineData(0.1, "")]
    [InlineData(0.5, "next.down next.up next.click")]
    public void The_second_half_of_a_double_click_is_not_for_what_came_up_meanwhile(double pause, string expected)
    {
        var next = Surface(CanvasNode, "next", 0, 0, 200, 200);
        next.Add(new Clicks(diary));
        // Made after "next" with the same rectangle, so it covers it completely and takes the
        // first tap.
        Surface(CanvasNode, "first", 0, 0, 200, 200).Add(new Vanishes());
        Tap(100, 100);
        Host.Run(pause);
        Tap(105, 100);
        Assert.Equal(expected, Diary);
    }

    [Fact]
    public void The_topmost_surface_is_hit_and_the_nearest_handler_answers()
    {
        var low = Surface(CanvasNode, "low", 0, 0, 200, 200);
        low.Add(new Clicks(diary));
        var high = Surface(CanvasNode, "high", 100, 0, 200, 200);
        high.Add(new Clicks(diary));
        // Has no handler of its own. It covers 150 to 170 across and 50 to 70 up on the canvas, so
        // the tap at (160, 60) hits it and the events climb to "high", its parent.
        var inner = Surface(high, "inner", 50, 50, 20, 20);
        Tap(50, 50);
        Assert.Equal("low.down low.up low.click", Diary);
        Tap(150, 50);
        Assert.Equal("high.down high.up high.click", Diary);
        Tap(160, 60);
        Assert.Equal("high.down high.up high.click", Diary);
        // The full list runs from the topmost surface down, and a child comes before its parent.
        Assert.Equal([inner, high, low], Pointer.HitTestAll(new(160, 60)));

        var front = new Node("Front");
        front.Add(new Canvas { SortOrder = 1 });
        var shield = Surface(front, "shield", 0, 0, 100, 100);
        Assert.Same(shield, Pointer.HitTest(new(50, 50)));
        // The order is changed on a live canvas, and the very next hit test has to respect it:
        // with 1 the shield covers "low", with -1 it lies behind.
        front.Get<Canvas>()!.SortOrder = -1;
        Assert.Same(low, Pointer.HitTest(new(50, 50)));
    }

    [Fact]
    public void Groups_masks_and_flags_decide_what_can_be_touched()
    {
        var low = Surface(CanvasNode, "low", 0, 0, 400, 400);
        var panel = Surface(CanvasNode, "panel", 0, 0, 100, 100);
        // Covers 50 to 150 both ways and so sticks out of the 100 by 100 panel. The point (120,
        // 120) is on the child but off the panel, which lets the checks below tell clipping from
        // plain overlap.
        var child = Surface(panel, "child", 50, 50, 100, 100);
        // Full transparency alone doesn't stop touches; the two hits that follow happen at Alpha
        // 0.
        var group = panel.Add(new CanvasGroup { Alpha = 0 });
        Assert.Same(panel, Pointer.HitTest(new(10, 10)));
        Assert.Same(child, Pointer.HitTest(new(120, 120)));
        var mask = panel.Add(new Mask());
        Assert.Same(low, Pointer.HitTest(new(120, 120)));
        // The mask has to be off again before the group and the flag are tried, or its clipping
        // alone would give "low" at (120, 120) and prove nothing about them.
        mask.Enabled = false;
        group.BlocksInput = false;
        Assert.Same(low, Pointer.HitTest(new(120, 120)));
        group.BlocksInput = true;
        child.Get<TouchSurface>()!.TakesTouches = false;
        Assert.Same(low, Pointer.HitTest(new(120, 120)));
        // The point (10, 10) was on the panel before. Scaled and turned, the panel no longer
        // covers it, so the hit test must follow the transform and not just the layout rectangle.
        panel.LocalScale = new(2, 2, 1);
        panel.LocalAngles = new(0, 0, 90);
        Assert.Same(low, Pointer.HitTest(new(10, 10)));
        CanvasNode.Get<Canvas>()!.Enabled = false;
        Assert.Null(Pointer.HitTest(new(10, 10)));
    }

    [Fact]
    public void A_canvas_before_a_camera_and_one_in_the_world_are_hit_too()
    {
        var camera = new Node("Camera").Add(new Camera { IsMain = true });
        var sign = new Node("Sign");
        sign.Add(new Canvas { Kind = CanvasKind.World });
        sign.Rect.SizeDelta = new(2, 1);
        sign.Position = new(0, 0, 5);
        sign.Add(new TouchSurface());
        // The pixel is worked out through the camera, as the part of the screen the sign covers
        // depends on the view. It lies near a corner of the sign, so 60 pixels further right is
        // already beside it.
        var edge = camera.WorldToScreen(new(0.9f, 0.4f, 5));
        Assert.Same(sign, Pointer.HitTest(new(edge.X, edge.Y)));
        Assert.Null(Pointer.HitTest(new(edge.X + 60, edge.Y)));

        var view = new Node("View");
        view.Add(new Canvas { Kind = CanvasKind.Camera, Distance = 3 });
        var corner = Surface(view, "corner", 0, 0, 100, 100);
        Assert.Same(corner, Pointer.HitTest(new(99, 99)));
        Assert.Null(Pointer.HitTest(new(101, 99)));
        // The camera turns away and one step runs, after which the same pixel must still hit the
        // surface: this kind of canvas goes along with its camera.
        camera.Node.LookAt(new(1, 0, 0));
        Host.Step(Frame);
        Assert.Same(corner, Pointer.HitTest(new(99, 99)));
    }

    /// <summary>
    /// The row takes the press while its parent takes the drag, so the test shows the press
    /// changing hands. Moving from 50 to 60 is exactly ten pixels and starts nothing; 61 makes
    /// eleven and begins the drag, and the row then gets its up without a click.
    /// </summary>
    [Fact]
    public void A_drag_begins_after_ten_pixels_takes_the_press_away_and_ends_in_order()
    {
        var list = Surface(CanvasNode, "list", 0, 0, 400, 400);
        var receiver = list.Add(new Drags(diary));
        Surface(list, "row", 0, 0, 400, 100).Add(new Clicks(diary));
        Surface(CanvasNode, "bin", 300, 300, 100, 100).Add(new Target(diary));
        Press(50, 50);
        Move(50, 60);
        Assert.Equal("row.down", Diary);
        Move(50, 61);
        Assert.Equal("list.begin list.drag row.up", Diary);
        // A drag under way stays with the component that began it: even disabled, it still
        // receives the drag and the end below.
        receiver.Enabled = false;
        Move(350, 350);
        Assert.Equal("bin.enter list.drag", Diary);
        Release();
        // The drop comes first, while the drag is still open, then the end goes to the list, and
        // the bin is left last.
        Assert.Equal("bin.drop list.end bin.exit", Diary);
    }

    /// <summary>
    /// The button has no drag handler above it, so moving 40 pixels both ways doesn't cost it the
    /// press. Only the place of release decides: at (150, 50) it is off the button and gives an up
    /// alone, at (90, 90) a click follows.
    /// </summary>
    [Fact]
    public void A_click_needs_a_release_over_the_same_handler()
    {
        Surface(CanvasNode, "button", 0, 0, 100, 100).Add(new Clicks(diary));
        Press(50, 50);
        Move(90, 90);
        Move(150, 50);
        Release();
        Assert.Equal("button.down button.up", Diary);
        Press(50, 50);
        Move(90, 90);
        Release();
        Assert.Equal("button.down button.up button.click", Diary);
    }

    /// <summary>
    /// Eight pixels stay below the drag threshold and end in a click, which makes the row inactive;
    /// sixty scroll the list. The row is 400 high and moves with the content, so it is still under
    /// the finger at the end, and only the drag can have withheld the click.
    /// </summary>
    [Theory, InlineData(8, true), InlineData(60, false)]
    public void A_swipe_that_scrolls_a_list_clicks_nothing_in_it(float way, bool isClick)
    {
        var list = Surface(CanvasNode, "list", 0, 0, 400, 400);
        var content = list.Child("content");
        content.Rect.Pin(0, 1, 400, 800);
        list.Add(new ScrollView { Content = content.Rect });
        var row = Surface(content, "row", 0, 400, 400, 400);
        row.Add(new Vanishes());
        Drag(new(200, 100), new(200, 100 + way), 0.1f);
        Assert.Equal(isClick, !row.Active);
    }

    [Fact]
    public void A_button_in_a_disabled_group_does_nothing_but_still_shields()
    {
        int clicks = 0;
        Surface(CanvasNode, "behind", 0, 0, 100, 100).Add(new Clicks(diary));
        var panel = CanvasNode.Child("panel");
        panel.Rect.Fill();
        var group = panel.Add(new CanvasGroup());
        var button = Surface(panel, "button", 0, 0, 100, 100).Add(new Button());
        button.Click += () => clicks++;
        Tap(50, 50);
        Assert.Equal((1, button.Node), (clicks, Engine.Ui.Selected));
        group.Interactable = false;
        Tap(50, 50);
        Pointer.Click(button.Node);
        // The diary hasn't been read before, so the empty text covers both taps: the surface
        // behind got nothing while the button worked, nor while its group was disabled. The count
        // stays at 1 because the direct Pointer.Click is refused as well.
        Assert.Equal((1, ""), (clicks, Diary));
        group.Interactable = true;
        Pointer.Click(button.Node);
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void Toggles_of_a_group_take_turns()
    {
        var group = new Node("Group").Add(new ToggleGroup());
        var toggles = new Toggle[3];
        for (int i = 0; i < 3; i++)
        {
            // A copy per round for the closure. A lambda over the loop variable itself would see
            // its final value, and all toggles would report 3.
            int number = i;
            toggles[i] = Surface(CanvasNode, "t" + i, i * 100, 0, 100, 100).Add(new Toggle { Group = group });
            toggles[i].Changed += on => diary.Add($"{number}{(on ? "+" : "-")}");
        }
        Tap(50, 50);
        Tap(150, 50);
        // The old toggle reports off before the new one reports on, so a listener doesn't find two
        // on at once.
        Assert.Equal("0+ 0- 1+", Diary);
        // Tapping the toggle that is already on changes nothing as long as the group doesn't allow
        // none.
        Tap(150, 50);
        Assert.Same(toggles[1], group.Current);
        // Moves the group's choice without a Changed call, neither for the toggle going on nor for
        // the one going off.
        toggles[2].SetQuietly(true);
        Assert.Equal((toggles[2], ""), (group.Current, Diary));
        group.AllowsNone = true;
        Tap(250, 50);
        Assert.Null(group.Current);
    }

    /// <summary>
    /// The slider spans 100 to 200 both ways and has a range of 10, so a finger 75 along the axis
    /// means 7.5, or 2.5 when the direction is reversed. The offset on the other axis is 0 and
    /// mustn't matter.
    /// </summary>
    [Theory]
    [InlineData(SliderDirection.LeftToRight, 75, 0, 7.5f)]
    [InlineData(SliderDirection.RightToLeft, 75, 0, 2.5f)]
    [InlineData(SliderDirection.BottomToTop, 0, 75, 7.5f)]
    [InlineData(SliderDirection.TopToBottom, 0, 75, 2.5f)]
    public void A_slider_follows_the_finger(SliderDirection direction, float x, float y, float expected)
    {
        var slider = Surface(CanvasNode, "slider", 100, 100, 100, 100).Add(new Slider { Maximum = 10, Direction = direction });
        float released = 0;
        slider.Released += value => released = value;
        Drag(new(150, 150), new(100 + x, 100 + y), 0.1f);
        Assert.Equal((expected, expected), (slider.Value, released));
        slider.WholeNumbers = true;
        // Switching to whole numbers rounds the value already set. MathF.Round takes halves to the
        // even neighbour, so 7.5 becomes 8 and 2.5 becomes 2.
        Assert.Equal(MathF.Round(expected), slider.Value);
    }

    /// <summary>
    /// The finger goes 2 pixels across and 180 up, so the list gets the drag. The press at 80 of
    /// 100 is far from the value 0.2, so a slider that kept what the press had set would be
    /// noticed.
    /// </summary>
    [Fact]
    public void A_drag_across_a_slider_goes_to_the_list_and_gives_the_value_back()
    {
        var list = Surface(CanvasNode, "list", 0, 0, 400, 400);
        list.Add(new Drags(diary));
        var slider = Surface(list, "slider", 0, 100, 100, 50).Add(new Slider { Value = 0.2f });
        Drag(new(80, 120), new(82, 300), 0.05f);
        Assert.Equal((0.2f, "list.begin list.drag list.drag list.drag list.end"), (slider.Value, Diary));
    }
}
