/*
 * Drives touches, a mouse with Ctrl and keys through the input feed and checks what Fingers and
 * Keys report. Input is fed first and takes effect in the following Host step, where the events
 * are raised, so handlers are attached before it. Tap, Drag, Press, Surface and CanvasNode come
 * from the base class.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests.Ui;

public sealed class FingerTests : UiTest
{
    [Fact]
    public void A_touch_is_told_to_the_ui_first_and_remembers_where_it_began()
    {
        var diary = new List<string>();
        // The click hides the canvas before the finger is lifted, yet the first tap still counts
        // as over the UI, because that is settled when the finger goes down. The second tap finds
        // no UI, and the wait of 0.4 seconds starts the count again at 1.
        Surface(CanvasNode, "button", 0, 0, 100, 100).Add(new Button()).Click += () =>
        {
            diary.Add("click");
            CanvasNode.Active = false;
        };
        Fingers.Down += finger => diary.Add("down " + finger.BeganOverUi);
        Fingers.Up += finger => diary.Add("up " + finger.Phase);
        Fingers.Tapped += tap => diary.Add($"tap {tap.Count} {tap.OverUi}");
        Tap(50, 50);
        Tap(50, 50);
        Host.Run(0.4);
        Tap(50, 50);
        Assert.Equal("down True, click, up Ended, tap 1 True, down False, up Ended, tap 2 False, down False, up Ended, tap 1 False",
            string.Join(", ", diary));
        Host.Step(Frame);
        Assert.Empty(Fingers.All);
    }

    [Theory]
    [InlineData(15, 0.3f, true, false)]
    [InlineData(15, 0.6f, false, false)]
    [InlineData(40, 0.2f, false, false)]
    [InlineData(60, 0.2f, false, true)]
    public void Taps_and_swipes_differ_by_way_and_time(float way, float seconds, bool isTap, bool isSwipe)
    {
        // Swiped is raised in all four cases; its last value tells whether way and time were
        // enough, so 40 in 0.2 seconds is neither tap nor swipe.
        int taps = 0;
        Swipe? swipe = null;
        Fingers.Tapped += _ => taps++;
        Fingers.Swiped += told => swipe = told;
        Drag(new(500, 500), new(500 + way, 500), seconds);
        Assert.Equal((isTap ? 1 : 0, new Swipe(new(500, 500), new(500 + way, 500), isSwipe)), (taps, swipe));
    }

    [Fact]
    public void The_finger_that_Ctrl_adds_presses_nothing_that_the_hand_does_not_touch()
    {
        int clicks = 0;
        var button = new Node("Canvas").Add(new Canvas()).Node.Child("Button");
        button.Rect.Pin(0, 0, 200, 200);
        button.Add(new Image());
        button.Add(new Button()).Click += () => clicks++;
        Host.Step(Frame);
        foreach (bool isDown in new[] { true, false })
        {
            // Ctrl adds a finger mirrored about the middle of the screen. The mouse, 50 from the
            // far corner, puts it at (50, 50), right on the button, where it must neither click
            // nor count as over the UI.
            InputFeed.Mouse(Screen.Size - new Vector2(50), isDown, isControlHeld: true);
            Host.Step(Frame);
            if (isDown) Assert.Equal([false, false], Fingers.All.Select(finger => finger.BeganOverUi));
        }
        Assert.Equal(0, clicks);
    }

    [Fact]
    public void Ctrl_and_the_mouse_pinch_and_twist_about_the_middle()
    {
        var middle = Screen.Size / 2;
        float spread = 1, twist = 0;
        Fingers.Held += finger =>
        {
            // Held is raised for each finger, but spread and twist belong to the pair, so they are
            // taken once a frame.
            if (finger.Index != 0) return;
            spread *= Fingers.Spread(Fingers.All);
            twist += Fingers.Twist(Fingers.All);
        };
        void Mouse(float x, float y, bool isDown = true)
        {
            InputFeed.Mouse(middle + new Vector2(x, y), isDown, isControlHeld: true);
            Host.Step(Frame);
        }
        Mouse(0, 100);
        Assert.Equal(2, Fingers.All.Count);
        Assert.Equal(middle, Fingers.Centre(Fingers.All));
        Mouse(0, 150);
        // Spread is the ratio to the frame before, so the factors multiply: 150 / 100 * 300 / 150
        // = 3. The quarter turn that follows keeps the distance and adds -90 degrees, clockwise.
        Mouse(0, 300);
        Assert.Equal(3, spread, 0.001f);
        Mouse(300, 0);
        Assert.Equal((3, -90), (MathF.Round(spread, 3), MathF.Round(twist, 3)));
        Assert.Equal(Vector2.Zero, Fingers.MeanDelta(Fingers.All));
        Mouse(300, 0, isDown: false);
        Host.Step(Frame);
        Assert.Empty(Fingers.All);
    }

    [Fact]
    public void Keys_are_pressed_for_one_frame_and_held_until_released()
    {
        InputFeed.KeyDown(Key.W);
        Host.Step(Frame);
        Assert.True(Keys.IsPressed(Key.W) && Keys.IsHeld(Key.W));
        // A second key down without a release, as when a key repeats, is no new press.
        InputFeed.KeyDown(Key.W);
        Host.Step(Frame);
        Assert.True(!Keys.IsPressed(Key.W) && Keys.IsHeld(Key.W));
        InputFeed.KeyUp(Key.W);
        Host.Step(Frame);
        Assert.False(Keys.IsHeld(Key.W));
    }

    [Fact]
    public void A_device_that_goes_to_the_background_lets_go_of_everything()
    {
        int lifted = 0;
        Fingers.Up += _ => lifted++;
        Press(50, 50);
        App.SetFocus(false);
        // This press arrives without focus and must be dropped; nothing ever lifts it, so it would
        // otherwise still be in Fingers.All at the end.
        InputFeed.Press(1, new(60, 60));
        Host.Run(0.5);
        App.SetFocus(true);
        Host.Run(0.1);
        Assert.Equal((1, 0), (lifted, Fingers.All.Count));
    }
}
