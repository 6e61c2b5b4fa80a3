/*
 * Drives the sliding sheet with a simulated finger and checks where it comes to rest, when the
 * list scrolls instead, and who receives touches. The constructor runs before every test and
 * leaves the sheet resting at Head. Drag presses, moves once per frame through Move, and by
 * default releases and waits until the sheet has settled. A test that needs the state under a
 * resting finger passes release: false and has to release it itself.
 */
using System.Numerics;

namespace Lumavo.Tests.Station;

/// <summary>The sheet under a finger, with a head of 200 units and a list much longer than the screen.</summary>
public sealed class SheetTests : GuideTest
{
    private readonly PoiPanelLayoutController sheet;

    public SheetTests()
    {
        Enter("self-guided");
        var root = new Node("Stage");
        sheet = PoiPanelLayoutController.Build(root.Screen("Canvas", CanvasOrder.Popups + 5));
        sheet.navBarContent.Sized("Head", float.NaN, 200);
        // Sixty rows of 180 units make 10800, so there is always something left to scroll.
        for (int i = 0; i < 60; i++) sheet.scrollContent.Sized("Row", float.NaN, 180);
        Host.Run(0.2);
        sheet.Show(true, false, 0);
        Host.Run(2);
    }

    /// <summary>
    /// The 200 is the height given to the head in the constructor; change both together.
    /// </summary>
    private float Head => sheet.GetLowerBound() + 60 + 200 + 12;

    [Fact]
    public void It_rests_at_its_head_its_top_or_its_handle_and_nowhere_else()
    {
        Assert.Equal(Head, sheet.Position, 1f);
        // A slow pull of 120 pixels in half a second falls back to the head. The next one, 300
        // pixels in a tenth, is fast and far enough to carry the sheet to its top.
        Drag(0, 120, seconds: 0.5);
        Assert.Equal(Head, sheet.Position, 1f);
        Drag(0, 300, seconds: 0.1);
        Assert.Equal(sheet.GetUpperBound(), sheet.Position, 1f);
        Drag(0, -2000, seconds: 0.5);
        Assert.Equal(sheet.GetLowerBound(), sheet.Position, 1f);
        Assert.True(sheet.isClosed);
    }

    [Fact]
    public void What_leaves_the_screen_is_not_held_back_by_a_finger()
    {
        sheet.Hide(fully: true);
        Host.Run(0.1);
        // The finger comes while the sheet is still on its way out. Drag waits two seconds after
        // the release, so closed and transparent is the final state.
        Drag(0, 30, seconds: 0.1);
        Assert.Equal((true, 0), (sheet.isClosed, sheet.Node.Get<CanvasGroup>()!.Alpha));
        sheet.Show(true, false, 0);
        Host.Run(2);
        Assert.Equal(Head, sheet.Position, 1f);
    }

    /// <summary>The step back to the last scene waits for it, and would be lost.</summary>
    [Fact]
    public void Whoever_waits_for_it_goes_on_when_a_finger_stops_it_on_its_way()
    {
        int ends = 0;
        sheet.Show(false, false, 0, () => ends++);
        Host.Run(0.1);
        Assert.Equal(0, ends);
        Drag(0, 30, seconds: 0.1);
        // Exactly one call: none would leave the caller waiting, and a second would make it go on
        // twice.
        Assert.Equal(1, ends);
    }

    [Theory, InlineData(1), InlineData(1.8f)]
    public void However_long_a_story_the_way_out_above_it_stays_free(float letters)
    {
        Device.FontScale = letters;
        sheet.Open();
        Host.Run(2);
        var leaving = Global.Instance.closeARButton;
        leaving.Active = true;
        Host.Run(0.1);
        // The top edge of the panel has to stay below the lower edge of the button, which was
        // switched on by hand for this.
        Assert.True(Pointer.ScreenPoint(sheet.Node, new(0, sheet.panel.Local.Top)).Y < Pointer.ScreenPoint(leaving, leaving.Rect.Local.Position).Y);
    }

    [Fact]
    public void It_follows_the_finger_and_gives_way_beyond_its_top()
    {
        float before = sheet.Position, scale = sheet.Node.WorldScale.Y;
        var at = Pointer.ScreenPoint(sheet.navBarContent);
        InputFeed.Press(0, at);
        Host.Step(1 / 60.0);
        for (int i = 1; i <= 10; i++) Move(at + new Vector2(0, i * 20));
        // Ten moves of 20 pixels are 200 on the screen; dividing by the scale turns them into the
        // sheet's units.
        Assert.Equal(before + 200 / scale, sheet.Position, 25f);
        for (int i = 11; i <= 200; i++) Move(at + new Vector2(0, i * 20));
        // By now the finger has gone 4000 pixels. The sheet may pass its top by at least 1 unit,
        // but by no more than half of that way.
        Assert.InRange(sheet.Position, sheet.GetUpperBound() + 1, sheet.GetUpperBound() + 4000 / scale * 0.5f);
        InputFeed.Release(0);
        Host.Run(2);
        Assert.Equal(sheet.GetUpperBound(), sheet.Position, 1f);
    }

    /// <summary>One movement opens the sheet and then scrolls the list; back down the list comes first.</summary>
    [Fact]
    public void The_list_scrolls_only_while_the_sheet_is_open()
    {
        sheet.Open();
        Host.Run(2);
        float top = sheet.Position;
        // Starts 400 pixels below the head, on the list. The finger stays down so that the offset
        // is read before a release can change anything.
        Drag(-400, 300, seconds: 0.3, release: false);
        Assert.True(sheet.scrollRect.Offset.Y > 100);
        Assert.Equal(top, sheet.Position, 1f);
        InputFeed.Release(0);
        Host.Run(2);
        float scrolled = sheet.scrollRect.Offset.Y;
        // Pulling down has to bring the list back first, while the sheet keeps its place.
        Drag(-400, -100, seconds: 0.3, release: false);
        Assert.True(sheet.scrollRect.Offset.Y < scrolled);
        Assert.Equal(top, sheet.Position, 1f);
        InputFeed.Release(0);
    }

    /// <summary>What can't be read can't be pressed either, though it lies there.</summary>
    [Fact]
    public void The_closed_list_takes_no_touches()
    {
        sheet.scrollContent.Children[0].Add(new TouchSurface());
        // The row is 180 high, so 85 above its centre is 5 below its top edge. While the list is
        // closed, the sheet itself has to take the touch there.
        var row = Pointer.ScreenPoint(sheet.scrollContent.Children[0], sheet.scrollContent.Children[0].Rect.Local.Centre + new Vector2(0, 85));
        Assert.Same(sheet.Node, Pointer.HitTest(row));
        sheet.Open();
        Host.Run(2);
        Assert.Same(sheet.scrollContent.Children[0], Pointer.HitTest(Pointer.ScreenPoint(sheet.scrollContent.Children[0])));
    }

    /// <summary>The introduction borrows the sheet before its first frame, and gives back what it found.</summary>
    [Fact]
    public void It_knows_its_bounds_from_the_start()
    {
        var young = PoiPanelLayoutController.Build(new Node("Stage").Screen("Canvas", CanvasOrder.Popups));
        // No frame has run since Build, so both orientations must have their area worked out by
        // then.
        Assert.True(young._portrait.scrollableScreenArea > 0.5f && young._landscape.scrollableScreenArea > 0.5f);
    }

    private void Drag(float fromHead, float pixels, double seconds, bool release = true)
    {
        var at = Pointer.ScreenPoint(sheet.navBarContent) + new Vector2(0, fromHead);
        InputFeed.Press(0, at);
        Host.Step(1 / 60.0);
        // One move per frame at 60 frames a second: 0.1 seconds give 6 moves, and 300 pixels are
        // then 50 for each. The way is counted from the start, so the last move lands exactly on
        // it.
        int steps = (int)(seconds * 60);
        for (int i = 1; i <= steps; i++) Move(at + new Vector2(0, pixels * i / steps));
        if (!release) return;
        InputFeed.Release(0);
        Host.Run(2);
    }

    private static void Move(Vector2 to)
    {
        InputFeed.Move(0, to);
        // Each position gets a frame of its own; without it several moves would run together and
        // the speed of the drag would be lost.
        Host.Step(1 / 60.0);
    }
}
