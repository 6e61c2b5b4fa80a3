/*
 * Checks single widgets, from the date picker to scrolling lists, on a canvas of the test's own
 * above a running program. Each test builds the nodes it needs, feeds them touches or sets their
 * fields, and runs the host so that layout and animation can catch up. What callbacks report goes
 * into the diary, whose order is compared. MakeList and Drag serve the tests about scrolling.
 */
using System.Numerics;

namespace Lumavo.Tests.UI;

public sealed class WidgetTests : GuideTest
{
    private readonly Node canvas;
    private readonly List<string> diary = [];

    public WidgetTests()
    {
        Enter("self-guided");
        canvas = new Node("Canvas");
        canvas.Add(new Canvas { SortOrder = 200 });
    }

    /// <summary>
    /// The month is an index from 0, so 1 is February and 4 is May. 1742 has no 29 February, 1744
    /// has one, being divisible by four. Blanks around the day are forgiven, words and an empty
    /// year are not.
    /// </summary>
    [Theory]
    [InlineData("31", 1, "1742", false)] // 31 February
    [InlineData("29", 1, "1742", false)]
    [InlineData("29", 1, "1744", true)]
    [InlineData("first", 4, "1742", false)]
    [InlineData("14", 4, "", false)]
    [InlineData(" 14 ", 4, "1742", true)]
    public void A_day_that_never_was_keeps_the_question_open(string day, int monthIndex, string year, bool isTaken)
    {
        // Stays null unless the button's callback runs, so it tells a refused date from one that
        // was taken.
        DateOnly? answer = null;
        Global.Instance.CreatePopup("When?", "", new PromptButton("Button.OK", (DateOnly date) => answer = date));
        Host.Run(0.5);
        var picker = Global.Instance.genericPopup.Node.Find<DatePicker>()!;
        // Relies on the order in the tree: the day's field comes first, the year's second.
        var fields = picker.Node.FindAll<TextField>();
        fields[0].SetQuietly(day);
        fields[1].SetQuietly(year);
        picker.Node.Find<Dropdown>()!.SetQuietly(monthIndex);
        Touch("OK");
        Assert.Equal(isTaken, answer is not null);
        Assert.Equal(isTaken, !Global.Instance.genericPopup.currentlyActive);
    }

    /// <summary>
    /// Blanks at either end are forgiven, but a dot at the end, a name around the address or a
    /// domain without a dot is refused.
    /// </summary>
    [Theory]
    [InlineData("keeper@light.house", true)]
    [InlineData("  keeper@light.house ", true)]
    [InlineData("keeper@light.house.", false)]
    [InlineData("The keeper <keeper@light.house>", false)]
    [InlineData("keeper", false)]
    [InlineData("keeper@light", false)]
    public void Only_a_bare_address_counts(string text, bool isValid) => Assert.Equal(isValid, EmailFieldController.IsValid(text));

    [Fact]
    public void A_button_with_faces_goes_through_them_rests_and_begins_again()
    {
        var node = canvas.Child("Button");
        var faces = node.Add(new MultiButton { startActive = true, deactivateAfterLastFace = true });
        foreach (var name in (string[])["slow", "fast"]) faces.buttonFaces.Add(new(null, name, isShown => diary.Add($"{name} {isShown}")));
        faces.SetActive(true);
        // Drops what the start reported, so that the list below holds the clicks alone.
        diary.Clear();
        Host.Run(0.1);
        for (int i = 0; i < 3; i++) Pointer.Click(node);
        // The first click changes slow for fast, the second goes past the last face and leaves
        // none shown, the third begins again with slow. The callback of fast hears False twice, so
        // a face's callback must bear being told the same again.
        Assert.Equal(["slow False", "fast True", "fast False", "fast False", "slow True"], diary);
    }

    [Fact]
    public void A_button_that_was_held_can_be_pressed_by_ear()
    {
        var node = canvas.Child("Colour");
        node.Rect.Pin(0.5f, 0.5f, 200, 200);
        node.Add(new TouchSurface());
        LongPress.Build(node.Add(new Button()), () => diary.Add("tapped"), () => diary.Add("held"));
        InputFeed.Press(0, Screen.Size / 2);
        Host.Run(1.1);
        InputFeed.Release(0);
        Host.Run(0.1);
        // Letting go after a hold must not count as a tap as well.
        Assert.Equal(["held"], diary);
        // This click comes without a press before it, as from a screen reader. The earlier hold
        // must not swallow it.
        Pointer.Click(node);
        Assert.Equal(["held", "tapped"], diary);
    }

    [Fact]
    public void Entries_that_do_not_fit_begin_a_row_and_an_empty_list_hides_until_it_is_marked()
    {
        var node = canvas.Child("Grid");
        node.Rect.Pin(0, 1, 500, 10);
        var grid = node.Add(new FlexibleGridLayoutGroup { padding = new Padding(10), spacing = 20 });
        foreach (int width in (int[])[200, 200, 300]) node.Child("Entry(Clone)").Rect.SetSize(new Vector2(width, 60));
        Host.Run(0.2);
        // Two entries take 200 + 20 + 200 = 420 of the 480 between the paddings; the third would
        // need 740 and begins a row. That row starts at 10 + 60 + 20 = 90 below the top.
        Assert.Equal([new(10, -10), new(230, -10), new(10, -90)], node.Children.Select(entry => entry.Rect.Anchored));
        // Two rows of 60, the gap of 20 and a padding of 10 at top and bottom; the height of 10
        // set above is overruled.
        Assert.Equal(160, node.Rect.Height);

        foreach (var entry in node.Children) entry.Active = false;
        grid.SetDirty();
        Host.Run(0.2);
        Assert.False(node.Active);
        node.Children[1].Active = true;
        // The list has switched its own node off by now, so marking it must work on an inactive
        // node too.
        grid.SetDirty();
        Host.Run(0.2);
        Assert.True(node.Active);
    }

    [Fact]
    public void A_screen_turned_and_turned_back_is_told_of_twice()
    {
        DetectDeviceOrientationChange.Listen(() => diary.Add(Screen.Width > Screen.Height ? "lying" : "upright"));
        Screen.Hold(ScreenOrientation.Portrait);
        // Long enough for the first turn to be noticed, though the screen turns back at once; both
        // turns must be told, the last with the final shape.
        Host.Run(0.12);
        Screen.Hold(ScreenOrientation.LandscapeLeft);
        Host.Run(1);
        Assert.Equal("lying", diary[^1]);
        Assert.Equal(2, diary.Count);
    }

    [Theory]
    [InlineData(MobileDeviceClassByScreen.iPhoneXXS13, false, 1)]
    [InlineData(MobileDeviceClassByScreen.iPhoneXXS13, true, 0.8f)]
    [InlineData(MobileDeviceClassByScreen.iPhone6sToXR, false, 1.5f)] // not listed: the fallback's
    public void An_exact_scale_comes_before_the_fallback(MobileDeviceClassByScreen device, bool isLying, float scale)
    {
        // The tablet is listed twice, and a device without an entry gets 1.5, from the later of
        // the two. The phone stands between them, so its exact match must win over an entry that
        // follows. The two numbers are the upright and the lying scale.
        var preset = new OrientationScalerPreset
        {
            scaleDefinitions =
            [
                new(MobileDeviceClassByScreen.iPadPro, 1.2f, 1.2f),
                new(MobileDeviceClassByScreen.iPhoneXXS13, 1, 0.8f),
                new(MobileDeviceClassByScreen.iPadPro, 1.5f, 1.5f),
            ],
        };
        Assert.Equal(scale, preset.ScaleFor(device, isLying));
        // Without definitions there is nothing to fall back on but the fixed 0.9.
        Assert.Equal(0.9f, new OrientationScalerPreset().ScaleFor(device, isLying));
    }

    [Fact]
    public void A_theme_dresses_by_name_and_an_unknown_name_changes_nothing()
    {
        var node = canvas.Child("Text");
        var label = node.Add(new RichLabel { Colour = Colour.White.WithAlpha(0.5f) });
        var colour = node.Add(new ApplyColorTheming { colorName = "AccentColor", dontSetAlphaValue = true });
        var text = node.Add(new ApplyTextTheming { textClassName = "Display" });
        // Adding the component has already applied the theme. The colour comes from the theme,
        // while the half transparency stays the label's own because of dontSetAlphaValue.
        Assert.Equal(Colour.Hex("#C8431F").WithAlpha(0.5f), label.Colour);
        Assert.Equal(84, label.Size);
        (colour.colorName, text.textClassName) = ("NoSuchColour", "NoSuchClass");
        colour.ApplyTheme(false);
        text.ApplyTheme(false);
        Assert.Equal(Colour.Hex("#C8431F").WithAlpha(0.5f), label.Colour);
        Assert.Equal(84, label.Size);
    }

    [Fact]
    public void A_hint_that_was_taken_back_while_it_waited_never_shows()
    {
        var node = canvas.Child("Nudge");
        var icon = node.Child("Icon").Add(new Image());
        var nudge = node.Add(new NudgeHelper { icon = icon });
        nudge.ScheduleNudge(canvas, isScreenSpace: true, waitTimeInSeconds: 1);
        Host.Run(0.5);
        // Changes the state halfway through the second of waiting, which calls the hint off; the 3
        // seconds after it would have been ample to show it.
        AppStatus.Instance!.arState = AppStatus.ARState.calibrated;
        Host.Run(3);
        Assert.False(node.Active);

        // Shows that the same helper still works afterwards, so the silence above came from the
        // calling off.
        nudge.ScheduleNudge(canvas, isScreenSpace: true, waitTimeInSeconds: 0);
        Host.Run(1);
        Assert.Equal(1, icon.Colour.A);
    }

    [Fact]
    public void What_reaches_the_edge_goes_down_by_what_the_screen_keeps_free()
    {
        // The device is changed before the program is entered again, and the test builds a canvas
        // of its own in place of the field's.
        TakeUp(DeviceProfile.Phone);
        Screen.Hold(ScreenOrientation.LandscapeLeft);
        Enter("self-guided");
        var foot = new Node("Canvas").Add(new Canvas()).Node.Child("Foot");
        foot.Rect.Pin(0.5f, 0, 300, 100, 0, 20);
        foot.Add(new SetSafeAreaCustom());
        Host.Run(0.5);
        Assert.Equal(20, foot.Rect.Anchored.Y);
        Screen.Hold(ScreenOrientation.Portrait);
        Host.Run(0.5);
        // Makes sure the next check means something: with nothing kept free, 20 minus 0 would pass
        // without any shift.
        Assert.True(Screen.SafeArea.Y > 0);
        Assert.Equal(20 - Screen.SafeArea.Y, foot.Rect.Anchored.Y);
    }

    /// <summary>
    /// The finger goes to the left by the first number, since the test subtracts it, and up by the
    /// second. Mostly upwards moves the inner list, mostly sideways the other, and a tie of 240 to
    /// 240 stays with the inner one.
    /// </summary>
    [Theory]
    [InlineData(60, 300, 0, false)]
    [InlineData(300, 60, 200, true)] // the inner list has no use for it
    [InlineData(240, 240, 0, false)]
    public void A_drag_across_an_inner_list_moves_the_other(int right, int up, int least, bool movesOther)
    {
        var (inner, other) = (MakeList("Inner", vertical: true), MakeList("Other", vertical: false));
        inner.Node.Add(new PassScrollEventToParentScrollRect { otherScrollRect = other });
        Drag(new(700, 400), new(700 - right, 400 + up));
        Assert.Equal(movesOther, other.Offset.X > least);
        Assert.Equal(!movesOther, inner.Offset.Y > 0);
        // Whatever the passing on did to the inner list, it must be usable once the finger is up.
        Assert.True(inner.Enabled);
    }

    [Fact]
    public void Headings_follow_a_tap_or_else_the_middle_of_the_screen()
    {
        var strip = canvas.Child("Strip");
        strip.Rect.Pin(0, 0, 3000, 100);
        strip.Add(new TouchSurface());
        var menu = strip.Add(new HorizontalScrollMenu());
        foreach (var (index, name) in new[] { "left", "middle", "right" }.Index())
        {
            var heading = strip.Child(name);
            heading.Rect.Pin(0, 0, 200, 100, 400 + 700 * index);
            menu.pages.Add(new(heading, () => diary.Add(name)));
        }
        // From and to are the same, so this is a tap, on the first heading.
        Drag(new(500, 50), new(500, 50));
        Host.Run(0.5);
        Assert.Equal(Screen.Width / 2, Pointer.ScreenPoint(menu.pages[0].selectionTransform!).X, 1f);
        // The tap left the first heading in the middle of the screen, with the second 700 to its
        // right. Dragging by 500 leaves the second 200 from the middle and the first 500, so the
        // second is chosen without a tap.
        Drag(new(1500, 50), new(1000, 50));
        Assert.Equal(["left", "middle"], diary);
    }

    [Fact]
    public void The_text_to_a_picture_stands_right_below_it_and_is_as_wide()
    {
        var screen = canvas.Child("Screen");
        screen.Rect.Pin(0, 0, 1000, 800);
        var (frame, head, foot) = (screen.Child("Frame"), screen.Child("Head"), screen.Child("Foot"));
        frame.Rect.Fill();
        head.Rect.Anchor(new(0, 1), Vector2.One);
        foot.Rect.Anchor(Vector2.Zero, new(1, 0));
        var picture = frame.Child("Picture");
        picture.Rect.SetSize(new Vector2(600, 400));
        screen.Add(new AdditionalMediaFulltitleSubtitleUiBehaviour
        {
            additionalMediaFullscreeneRawImageParent = frame.Rect, additionalMediaFullscreeneRawImage = picture.Rect,
            additionalMediaFullscreeneSubtitleParent = foot.Rect, additionalMediaFullscreeneCloseButtonParent = head.Rect,
            addtnlMdaFllscrnCloseButtonParetHeight = 100, addtnlMdaFllscrnSubtitleParentHeight = 200,
        });
        Host.Run(0.1);
        // The names mislead a little: below holds the picture's corners, above those of the text.
        // Corners run from bottom left by way of top left and top right to bottom right, so the
        // picture's lower edge is compared with the text's upper one.
        var (below, above) = (picture.Rect.WorldCorners, foot.Rect.WorldCorners);
        Assert.Equal(below[0].Y, above[1].Y, 0.1f);
        Assert.Equal((below[0].X, below[3].X), (above[1].X, above[2].X));
    }

    /// <summary>
    /// The content is 3000 each way in a window of 1000, which leaves 2000 to scroll. The upright
    /// list starts at 0 and the other at 1100, so they don't overlap and a drag from 700 begins in
    /// the upright one.
    /// </summary>
    private ScrollView MakeList(string name, bool vertical)
    {
        var node = canvas.Child(name);
        node.Rect.Pin(0, 0, 1000, 1000, vertical ? 0 : 1100);
        node.Add(new TouchSurface());
        var content = node.Child("Content");
        content.Rect.Pin(0, 1, 3000, 3000);
        return node.Add(new ScrollView { Content = content.Rect, Vertical = vertical, Horizontal = !vertical });
    }

    /// <summary>
    /// Moves in six steps with a short run before each, so the program sees a path and not one
    /// jump; a drag of 300 goes by 50 at a time. With equal ends it is a tap. The last run lets the
    /// release take effect before the caller checks.
    /// </summary>
    private static void Drag(Vector2 from, Vector2 to)
    {
        InputFeed.Press(0, from);
        for (int step = 1; step <= 6; step++)
        {
            Host.Run(0.02);
            // The 6f keeps this from being a division of whole numbers, which would stay at 0
            // until the last step.
            InputFeed.Move(0, Vector2.Lerp(from, to, step / 6f));
        }
        Host.Run(0.02);
        InputFeed.Release(0);
        Host.Run(0.05);
    }
}
