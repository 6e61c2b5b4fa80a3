/*
 * Drives the map's camera with made-up fingers, taps and wheel turns and checks where the view
 * ends up. Begin puts the view on Start at zoom 16. Input then goes in through InputFeed, and Host
 * steps the frames in which it takes effect. Most checks compare the map point found by Under
 * before and after a gesture, or the view's centre and zoom. Drag leaves its finger down, so a
 * test that wants the finger lifted has to release it.
 */
using System.Numerics;

namespace Lumavo.Tests.Map;

public sealed class MapCameraTests : MapTest
{
    /// <summary>
    /// A pixel of the screen where the bare map takes the gesture; once the settings are shown, the
    /// wheel at this same pixel no longer reaches the map.
    /// </summary>
    private static readonly Vector2 Place = new(1900, 500);

    /// <summary>
    /// Asking for View also starts the program if it isn't running yet. Open sets zoom 17, so a
    /// test that needs both calls Open first.
    /// </summary>
    private static void Begin() => View.SetView(Start, 16);

    private static MapPoint Under(Vector2 place) => View.ToMap(View.Camera.ScreenToWorld(new(place, 10)));

    /// <summary>
    /// The tolerance holds for X and Y separately and in the units of MapPoint: two points 0.5
    /// apart on both axes, about 0.71 in a straight line, still pass.
    /// </summary>
    private static void Near(MapPoint expected, MapPoint actual, double metres = 0.5)
    {
        Assert.Equal(expected.X, actual.X, metres);
        Assert.Equal(expected.Y, actual.Y, metres);
    }

    /// <summary>
    /// Presses at the start, waits a frame and moves in equal steps, one for each frame of a
    /// sixtieth of a second. With (-300, 200) in 10 frames that is 30 pixels to the left and 20
    /// along Y in each.
    /// </summary>
    private static void Drag(Vector2 from, Vector2 to, int frames)
    {
        InputFeed.Press(0, from);
        Host.Step(1 / 60.0);
        for (int i = 1; i <= frames; i++)
        {
            // Without the cast the division would be one of whole numbers and give 0 until the
            // last frame, so the finger would jump.
            InputFeed.Move(0, Vector2.Lerp(from, to, i / (float)frames));
            Host.Step(1 / 60.0);
        }
    }

    [Fact]
    public void The_place_under_the_finger_stays_under_it_and_a_fling_goes_on()
    {
        Begin();
        var held = Under(Place);
        Drag(Place, Place + new Vector2(-300, 200), 10);
        // The finger is still down here, so no fling can have shifted the map yet.
        Near(held, Under(Place + new Vector2(-300, 200)));
        InputFeed.Release(0);
        Host.Step(1 / 60.0);
        var released = View.Centre;
        Host.Run(0.2);
        // The finger went left, so the map's centre has to go on to the east, where X grows.
        Assert.True(View.Centre.X - released.X > 20);
        Host.Run(3);
        var rested = View.Centre;
        Host.Run(1);
        // Compared exactly: after three seconds the fling must have ended, not just become slow.
        Assert.Equal(rested, View.Centre);
    }

    [Fact]
    public void A_finger_that_rests_before_it_leaves_flings_nothing()
    {
        Begin();
        Drag(Place, Place + new Vector2(300, 0), 10);
        // This rest, with the finger down, is the one thing that must keep the drag from turning
        // into a fling.
        Host.Run(0.5);
        InputFeed.Release(0);
        Host.Step(1 / 60.0);
        var released = View.Centre;
        Host.Run(0.5);
        Near(released, View.Centre, 0.01);
    }

    /// <summary>
    /// The time counts from one press to the next. TapAt itself takes 0.1 seconds, so 0.25 leaves
    /// 0.15 to wait between the calls. At 0.35 the taps count as two single ones and the zoom
    /// stays.
    /// </summary>
    [Theory]
    [InlineData(0.25, 0.45f)]
    [InlineData(0.35, 0)]
    public void Two_quick_taps_zoom_in_about_the_finger(double between, float zoom)
    {
        Begin();
        var held = Under(Place);
        TapAt(Place);
        Host.Run(between - 0.1);
        TapAt(Place);
        Host.Run(1);
        Assert.Equal(16 + zoom, View.Zoom, 0.001f);
        Near(held, Under(Place));
    }

    [Fact]
    public void The_wheel_zooms_about_the_pointer_and_leaves_the_map_alone_over_another_view()
    {
        Begin();
        // The pointer was last here, so the check below fails if the wheel zooms about the last
        // touch and not about its own place.
        TapAt(new(1300, 800));
        var held = Under(Place);
        InputFeed.Wheel(Place, 240);
        Host.Run(1);
        float zoom = View.Zoom;
        Assert.True(zoom > 16);
        Near(held, Under(Place));

        Messages.Get<ShowSettingsMsg>().Send();
        Host.Run(1);
        InputFeed.Wheel(Place, 240);
        Host.Run(1);
        Assert.Equal(zoom, View.Zoom);
    }

    [Fact]
    public void The_next_place_comes_into_view_by_itself()
    {
        Open((0, 0), (900, 0));
        Begin();
        Content.SetCurrentStation(Station(1), true);
        Host.Run(2);
        Content.SetCurrentStation(Station(2), true);
        Host.Run(2);
        // Station 2 lies 900 metres to the east. The camera has to move there without a finger, to
        // the part of the screen between 0.3 and 0.9 of its width, and keep its zoom.
        Assert.InRange(OnScreen(Marker(2).Node).X, 0.3f * Screen.Width, 0.9f * Screen.Width);
        Assert.Equal(16, View.Zoom);
    }

    [Fact]
    public void A_thin_thing_over_the_map_is_looked_past_only_once()
    {
        Begin();
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas { SortOrder = 200 });
        var strip = canvas.Child("Strip");
        // Anchors and pivot in the corner at zero make Anchored the strip's own corner, so it
        // covers the pixels from 0.4 of the width less 10 up to 0.4 of the width, over the full
        // height.
        strip.Rect.AnchorMin = strip.Rect.AnchorMax = strip.Rect.Pivot = Vector2.Zero;
        // It ends at a whole pixel that is a whole share of the screen.
        strip.Rect.Anchored = new(0.4f * Screen.Width - 10, 0);
        strip.Rect.SizeDelta = new(10, Screen.Height);
        strip.Add(new TouchSurface());
        Host.Run(0.1);
        Map.MoveTo(MapPoint.At(Start), 16);
        Host.Run(1);
        // The free part of the screen runs from 0.4 to 1 of its width, and its middle is (0.4 + 1)
        // / 2 = 0.7.
        Assert.Equal(0.7f * Screen.Width, View.Camera.WorldToScreen(View.ToWorld(Start)).X, 1f);
    }

    [Fact]
    public void Spreading_two_fingers_zooms_and_panning_waits_until_all_are_lifted()
    {
        Begin();
        Vector2 middle = new(1300, 800), half = new(150, 0);
        InputFeed.Press(0, middle - half);
        InputFeed.Press(1, middle + half);
        Host.Run(0.1);
        InputFeed.Move(0, middle - half - new Vector2(50, 0));
        InputFeed.Move(1, middle + half + new Vector2(50, 0));
        Host.Step(1 / 60.0);
        // The gap between the fingers grows from 300 to 400 pixels. The zoom gains 0.3, not the
        // 0.415 that the base-2 logarithm of 400 / 300 would give.
        Assert.Equal(16.3f, View.Zoom, 0.001f);
        InputFeed.Release(1);
        Host.Run(0.1);
        var centre = View.Centre;
        // Finger 0 is still down and moves far, but after a gesture of two fingers the one left
        // over must not pan.
        InputFeed.Move(0, middle + new Vector2(300, 300));
        Host.Run(0.1);
        Assert.Equal(centre, View.Centre);
    }

    [Theory]
    [InlineData(60, true)]
    [InlineData(-60, true)]
    [InlineData(10, false)]
    public void Two_fingers_turn_the_map_about_the_place_between_them(float degrees, bool turns)
    {
        Begin();
        Vector2 middle = new(1300, 800);
        var held = Under(middle);
        for (int i = 0; i <= 30; i++)
        {
            // The angle grows evenly over 30 frames, 2 degrees in each for a turn of 60. The
            // fingers stay 600 pixels apart, so the gesture asks for no zoom.
            var (sine, cosine) = MathF.SinCos(float.DegreesToRadians(degrees * i / 30));
            var half = new Vector2(cosine, sine) * 300;
            if (i == 0) InputFeed.Press(0, middle - half);
            else InputFeed.Move(0, middle - half);
            if (i == 0) InputFeed.Press(1, middle + half);
            else InputFeed.Move(1, middle + half);
            Host.Step(1 / 60.0);
        }
        InputFeed.Release(0);
        InputFeed.Release(1);
        Host.Run(1);
        Near(held, Under(middle));
        // A turn of 60 degrees must bring a bearing of more than 40. After 10 degrees the next
        // check wants exactly 0, as Math.Sign gives 0 for nothing else.
        Assert.Equal(turns, Math.Abs(View.Bearing) > 40);
        // Fingers that turn to the left take the east up.
        Assert.Equal(turns ? Math.Sign(degrees) : 0, Math.Sign(View.Bearing));
        Movement.TurnNorth();
        Host.Run(1);
        Assert.Equal(0, View.Bearing);
    }

    [Theory]
    [InlineData(100, 17.75f)]
    [InlineData(-100, 2)]
    public void Zooming_ends_at_the_editions_limits(float factor, float expected)
    {
        Begin();
        // A step far beyond the range must stop at its end. The zoom is read without a frame in
        // between, so ZoomMap has to work at once.
        Movement.ZoomMap(factor, new(Place, 10));
        Assert.Equal(expected, View.Zoom);
    }

    [Fact]
    public void Nobody_moves_a_map_that_is_not_theirs()
    {
        Begin();
        UserManager.CurrentPersona = new Guest();
        Movement.ZoomMap(1, new(Place, 10));
        Assert.Equal(16, View.Zoom);

        AppStatus.Instance!.appUIState = AppStatus.AppUIState.onboarding;
        var centre = View.Centre;
        Drag(Place, Place + new Vector2(300, 0), 5);
        Assert.Equal(centre, View.Centre);
    }

    [Fact]
    public void The_map_stays_with_the_visitor_until_a_finger_takes_it_elsewhere()
    {
        Begin();
        Stand(0, 0);
        Messages.Get<CenterMapOnUserMsg>().Send();
        Host.Run(2);
        var visitor = Map.userLocationMarker;
        var seen = OnScreen(visitor);
        // 40 metres north and 30 east: the map must move under the marker, which stays within 5
        // pixels of where it was seen.
        Stand(40, 30);
        Host.Run(2);
        Assert.Equal(0, Vector2.Distance(seen, OnScreen(visitor)), 5f);

        // Zooming alone doesn't end the following; the drag further down does.
        Movement.ZoomMap(-1, new(Place, 10));
        Stand(80, 30);
        Host.Run(2);
        Assert.Equal(0, Vector2.Distance(seen, OnScreen(visitor)), 5f);

        Drag(Place, Place + new Vector2(300, 0), 5);
        InputFeed.Release(0);
        Host.Run(2);
        var left = View.Centre;
        Stand(0, 0);
        Host.Run(2);
        Assert.Equal(left, View.Centre);
    }

    /// <summary>
    /// Looked up in the scene at each use. Unlike View it doesn't start the program, so Begin has
    /// to come first.
    /// </summary>
    private static MapCameraMovementController Movement => Scenes.Find<MapCameraMovementController>()!;
}
