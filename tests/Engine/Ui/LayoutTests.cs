/*
 * Checks where layout groups, fitters, anchors and canvases put their rectangles. A test builds a
 * tree under NewCanvas and Panel, gives the children sizes through Box, Paragraph or
 * LayoutElement, and lets a Host step or a direct Layout call settle it. Places then writes the
 * result as text measured from the parent's upper left corner, which is what the expected strings
 * hold. Changes only mark the layout as pending, so positions set by groups are read after it has
 * run.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class LayoutTests : HostTest
{
    /// <summary>Asks for a minimum and a preferred size, like a text or a picture.</summary>
    private sealed class Box(float width, float height, float minimumWidth = 0) : Component, ILayoutElement, IUiComponent
    {
        private Vector2 preferred = new(width, height);

        public Vector2 MinimumSize => new(minimumWidth, 0);
        /// <summary>
        /// The layout learns of a new wish only through Mark; without it the box would keep its old
        /// size until something else marked it.
        /// </summary>
        public Vector2 PreferredSize { get => preferred; set { preferred = value; Layout.Mark(Node); } }
        public Vector2 FlexibleSize => Vector2.Zero;
    }

    /// <summary>Needs less height the wider it is, like a paragraph.</summary>
    private sealed class Paragraph(float area) : Component, ILayoutElement, IUiComponent
    {
        public Vector2 MinimumSize => Vector2.Zero;
        /// <summary>
        /// Height follows from the width already given, so a group has to settle widths before it
        /// asks for heights: an area of 4000 on 200 wants 20.
        /// </summary>
        public Vector2 PreferredSize => new(area, area / Node.Rect.Width);
        public Vector2 FlexibleSize => Vector2.Zero;
    }

    private sealed class Listener : Component, IUiComponent
    {
        public int Count;
        /// <summary>
        /// Runs inside the notification itself, which lets a test change the layout while it is
        /// being settled.
        /// </summary>
        public Action? WhenChanged;

        protected override void OnRectChanged()
        {
            Count++;
            WhenChanged?.Invoke();
        }
    }

    private static Node NewCanvas(float scale = 1)
    {
        var root = new Node("Canvas");
        root.Add(new Canvas { ScaleFactor = scale });
        return root;
    }

    private static Node Panel(Node parent, float width, float height)
    {
        var panel = parent.Child("Panel");
        panel.Rect.Pin(0, 1, width, height);
        return panel;
    }

    /// <summary>Left, top, width and height inside the parent.</summary>
    private static string PlaceOf(Node node)
    {
        var outer = node.Parent!.Rect.Local;
        var own = node.Rect.Local;
        // LocalPosition leads to the pivot and own.X from there to the left edge: a child 60 wide
        // with a middle pivot at 160 starts at 160 - 30 = 130 when the parent's left is 0. Since y
        // points up, the distance from the top is taken the other way round.
        var corner = new Vector2(node.LocalPosition.X + own.X - outer.X, outer.Top - node.LocalPosition.Y - own.Top);
        return FormattableString.Invariant($"{corner.X:0.#},{corner.Y:0.#} {own.Width:0.#}x{own.Height:0.#}");
    }

    private static string Places(Node parent) => string.Join(" | ", parent.Children.Where(child => child.Active).Select(PlaceOf));

    [Theory]
    [InlineData(Alignment.UpperLeft, false, false, "10,5 100x40 | 130,5 60x20")]
    [InlineData(Alignment.LowerRight, false, false, "220,55 100x40 | 340,75 60x20")]
    [InlineData(Alignment.MiddleCentre, false, false, "115,30 100x40 | 235,40 60x20")]
    [InlineData(Alignment.UpperLeft, true, false, "90,5 100x40 | 10,5 60x20")]
    [InlineData(Alignment.UpperLeft, false, true, "10,5 205x40 | 235,5 165x20")]
    public void A_row_places_its_children(Alignment alignment, bool reversed, bool expands, string expected)
    {
        // Inside the padding 390 by 90 remain, and the children with their spacing need 180.
        // LowerRight therefore starts at 400 - 180 = 220 and MiddleCentre at 10 + 210 / 2 = 115;
        // expanding gives each child half of the spare 210, so 100 becomes 205 and 60 becomes 165.
        var row = Panel(NewCanvas(), 410, 100);
        row.Add(new HorizontalLayout { Padding = new(10, 10, 5, 5), Spacing = 20, Alignment = alignment, Reversed = reversed, ExpandsWidth = expands });
        row.Child("A").Add(new Box(100, 40));
        row.Child("B").Add(new Box(60, 20));
        Host.Step(0.01);
        Assert.Equal(expected, Places(row));
    }

    [Theory]
    [InlineData(300, "0,0 200x10 | 200,0 100x10")]
    [InlineData(150, "0,0 100x10 | 100,0 50x10")]
    [InlineData(0, "0,0 0x10 | 0,0 0x10")]
    public void Too_little_room_shrinks_children_towards_their_minimum(float width, string expected)
    {
        // Both minimums are 0, so the children shrink in proportion to their wishes: 150 for a
        // wanted 300 halves each, and no room leaves zero widths.
        var row = Panel(NewCanvas(), width, 10);
        row.Add(new HorizontalLayout());
        row.Child("A").Add(new Box(200, 10));
        row.Child("B").Add(new Box(100, 10));
        Host.Step(0.01);
        Assert.Equal(expected, Places(row));
    }

    /// <summary>Anchors, pivot and margins count from the other side; also where a group puts it, and when it or its parent grows.</summary>
    [Fact]
    public void A_mirrored_rectangle_stands_as_far_from_the_other_edge()
    {
        var panel = Panel(NewCanvas(), 300, 100);
        Node pinned = panel.Child("Pinned"), filling = panel.Child("Filling");
        pinned.Rect.Pin(0, 1, 50, 20, 10, -5);
        filling.Rect.Fill(30, 0, 0, 0);
        Assert.Equal("10,5 50x20 | 30,0 270x100", Places(panel));
        pinned.Rect.IsMirrored = filling.Rect.IsMirrored = true;
        // Margins now count from the right: 300 - 50 - 10 = 240 for the pinned one, while the
        // filling one keeps its 30 free on that side. After both have grown it is 400 - 80 - 10 =
        // 310.
        Assert.Equal("240,5 50x20 | 0,0 270x100", Places(panel));
        (pinned.Rect.SizeDelta, panel.Rect.SizeDelta) = (new(80, 20), new(400, 100));
        Assert.Equal("310,5 80x20 | 0,0 370x100", Places(panel));
        // Moving left by 100 takes it further from the right edge it is anchored to, so 10 grows
        // to 110.
        pinned.LocalPosition += new Vector3(-100, 0, 0);
        Assert.Equal(110, pinned.Rect.Anchored.X);

        panel.Add(new HorizontalLayout());
        filling.Add(new Box(60, 20));
        pinned.Add(new Box(40, 20));
        Layout.AllNow();
        // The group still fills from the left in the order of the children, mirrored or not.
        Assert.Equal("0,0 40x20 | 40,0 60x20", Places(panel));
    }

    [Fact]
    public void Flexible_shares_take_what_is_left_and_the_rest_keeps_its_wish()
    {
        var row = Panel(NewCanvas(), 400, 50);
        row.Add(new HorizontalLayout());
        row.Child("Fixed").Add(new Box(100, 50));
        row.Child("One").Add(new LayoutElement { FlexibleWidth = 1, FlexibleHeight = 1 });
        row.Child("Two").Add(new LayoutElement { FlexibleWidth = 2 });
        var hidden = row.Child("Hidden");
        hidden.Add(new Box(100, 50));
        hidden.Active = false;
        row.Child("Ignored").Add(new LayoutElement { Ignored = true });
        Host.Step(0.01);
        // The fixed child leaves 300, split 1 to 2. Two has neither a wish nor a flexible share in
        // height and gets 0. The comparison stops before the ignored child, whose place the row
        // does not set.
        Assert.StartsWith("0,0 100x50 | 100,0 100x50 | 200,0 200x0 | ", Places(row));

        hidden.Active = true;
        Host.Step(0.01);
        // The shown child takes 100 more, so the shares divide only 200 into 66.7 and 133.3.
        Assert.StartsWith("0,0 100x50 | 100,0 66.7x50 | 166.7,0 133.3x0 | 300,0 100x50", Places(row));
    }

    [Fact]
    public void A_group_that_the_one_around_it_leaves_alone_still_places_its_own()
    {
        var row = Panel(NewCanvas(), 600, 100);
        row.Add(new HorizontalLayout());
        var beside = row.Child("Beside");
        beside.Add(new LayoutElement { Ignored = true });
        beside.Rect.Fill();
        // The row passes over this node, yet the group on it must run: the inner box gets the full
        // 600 in width and its own 20 in height.
        beside.Add(new VerticalLayout { ExpandsWidth = true });
        var inner = beside.Child("Inner");
        inner.Add(new Box(30, 20));
        Host.Run(0.1);
        Assert.Equal(new Vector2(600, 20), inner.Rect.Size);
    }

    [Fact]
    public void A_card_grows_with_the_text_inside_it()
    {
        var card = Panel(NewCanvas(), 300, 10);
        card.Add(new VerticalLayout { Padding = new(50, 50, 10, 10), Spacing = 5 });
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Child("Text").Add(new Paragraph(4000));
        var row = card.Child("Row");
        row.Add(new HorizontalLayout());
        var box = row.Child("Box").Add(new Box(30, 20));
        Host.Step(0.01);
        // The padding leaves the text a width of 200, so it needs 4000 / 200 = 20 in height, and
        // the card 10 + 20 + 5 + 20 + 10 = 65 in place of its first 10. The box growing by 100
        // must pass through the row up to the card.
        Assert.Equal("0,0 300x65", PlaceOf(card));
        Assert.Equal("50,10 200x20 | 50,35 30x20", Places(card));

        box.PreferredSize = new(30, 120);
        Assert.True(Layout.Pending);
        Host.Step(0.01);
        Assert.Equal(165, card.Rect.Height, 0.01f);
        Assert.False(Layout.Pending);
    }

    [Fact]
    public void A_group_that_leaves_sizes_alone_follows_children_that_fit_themselves()
    {
        var column = Panel(NewCanvas(), 300, 500);
        // The column leaves heights to the children, so the first has to fit itself to 70 before
        // the second can be placed below it.
        column.Add(new VerticalLayout { ControlsHeight = false });
        var first = column.Child("First");
        first.Add(new SizeFitter { Vertical = Fit.Preferred });
        first.Add(new Box(300, 70));
        column.Child("Second").Rect.SizeDelta = new(0, 30);
        Host.Step(0.01);
        Assert.Equal("0,0 300x70 | 0,70 0x30", Places(column));
    }

    [Fact]
    public void A_group_switched_off_leaves_its_children_where_they_are()
    {
        var row = Panel(NewCanvas(), 300, 50);
        var layout = row.Add(new HorizontalLayout());
        var a = row.Child("A");
        a.Add(new Box(100, 50));
        row.Child("B").Add(new Box(100, 50));
        Host.Step(0.01);
        // While the group is off, B keeps its 100 although A is gone; switching it on closes the
        // gap.
        layout.Enabled = false;
        a.Active = false;
        Host.Step(0.01);
        Assert.Equal("100,0 100x50", Places(row));
        layout.Enabled = true;
        Host.Step(0.01);
        Assert.Equal("0,0 100x50", Places(row));
    }

    [Theory]
    [InlineData(AspectMode.WidthControlsHeight, "0,0 100x50")]
    [InlineData(AspectMode.HeightControlsWidth, "0,0 200x100")]
    [InlineData(AspectMode.FitInParent, "0,75 300x150")]
    [InlineData(AspectMode.EnvelopeParent, "-150,0 600x300")]
    public void An_aspect_fitter_keeps_proportions(AspectMode mode, string expected)
    {
        var frame = Panel(NewCanvas(), 300, 300);
        var picture = frame.Child("Picture");
        // The comparison rests on the order of the enum: the two modes led by one side come first
        // and are pinned to the upper left corner with their 100 by 100. The others sit in the
        // middle of the 300, so an enveloping 600 starts at -150.
        picture.Rect.Pin(mode < AspectMode.FitInParent ? 0 : 0.5f, mode < AspectMode.FitInParent ? 1 : 0.5f, 100, 100);
        picture.Add(new AspectFitter { Mode = mode, Ratio = 2 });
        Host.Step(0.01);
        Assert.Equal(expected, PlaceOf(picture));
    }

    [Fact]
    public void Turning_the_device_resizes_canvases_and_tells_in_the_same_frame()
    {
        var canvas = NewCanvas(scale: 0.5f);
        var panel = canvas.Child("Panel");
        panel.Rect.Fill(10);
        var listener = panel.Add(new Listener());
        var small = canvas.Child("Small").Add(new Listener());
        Assert.Equal(new Vector2(5120, 3200), canvas.Rect.Size);
        Host.Step(0.01);
        Assert.Equal((1, 1), (listener.Count, small.Count));

        Screen.Hold(ScreenOrientation.Portrait);
        Host.Step(0.01);
        // The screen of 2560 by 1600 pixels turns into 1600 by 2560, which at a scale of 0.5 is
        // 3200 by 5120 units, less 10 on each side. The small node keeps its size and is not told
        // again. World corners are in pixels, so the margin of 10 becomes 5.
        Assert.Equal(new Vector2(3180, 5100), panel.Rect.Size);
        Assert.Equal((2, 1), (listener.Count, small.Count));
        Assert.Equal(new Vector3(5, 5, 0), panel.Rect.WorldCorners[0]);
        Assert.Equal(new Vector3(1595, 2555, 0), panel.Rect.WorldCorners[2]);
    }

    [Fact]
    public void What_a_listener_changes_is_laid_out_in_the_same_step()
    {
        var card = Panel(NewCanvas(), 300, 100);
        card.Add(new VerticalLayout());
        var box = card.Child("Box").Add(new Box(50, 50));
        // Being told of the first size asks for another within the same step. The wish is the same
        // each time, so the layout comes to rest once the box measures 80 by 60.
        box.Node.Add(new Listener()).WhenChanged = () => box.PreferredSize = new(80, 60);
        Host.Step(0.01);
        Assert.Equal("0,0 80x60", Places(card));
    }

    [Fact]
    public void Layout_now_settles_one_branch_inside_the_call()
    {
        var canvas = NewCanvas();
        Node Card()
        {
            var card = Panel(canvas, 300, 10);
            card.Add(new VerticalLayout());
            card.Add(new SizeFitter { Vertical = Fit.Preferred });
            card.Child("Box").Add(new Box(50, 50));
            return card;
        }
        var (one, other) = (Card(), Card());
        // The other card stays at its 10 until the call for all.
        Layout.Now(one.Rect);
        Assert.Equal((50, 10), (one.Rect.Height, other.Rect.Height));
        Layout.AllNow();
        Assert.Equal(50, other.Rect.Height);
        Assert.False(Layout.Pending);
    }

    [Fact]
    public void A_still_frame_with_two_thousand_nodes_allocates_nothing()
    {
        var canvas = NewCanvas();
        for (int i = 0; i < 200; i++)
        {
            var row = Panel(canvas, 300, 40);
            row.Add(new HorizontalLayout());
            for (int k = 0; k < 9; k++) row.Child("Box").Add(new Box(20, 20));
        }
        // The first half second takes in the layout and whatever is allocated once. The count
        // covers this thread alone, so work on other threads does not disturb the zero.
        Host.Run(0.5);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Host.Run(0.5);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
