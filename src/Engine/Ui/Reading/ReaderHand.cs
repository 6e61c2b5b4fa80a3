using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The gestures of whoever listens to the screen. The app hears nothing of them.</summary>
internal static class ReaderHand
{
    private const double LongestPause = 0.3;
    private const float ShortestSwipe = 50, Nudge = 0.1f;

    private static int? finger;
    private static Vector2 start, at;
    private static double pressedAt, tappedAt;
    private static bool isExploring;

    /// <summary>A touch waits whether a second one follows, which would press.</summary>
    private static Vector2? tapped;

    /// <summary>A touch on the device's screen; what belongs to the desk always takes the mouse.</summary>
    public static bool Takes(Vector2 place) =>
        ScreenReader.IsActive && Screen.Holds(place) && (Pointer.HitTest(place)?.Above<Canvas>() is not { } canvas || ReaderSight.Reads(canvas.Root));

    public static bool Holds(int which) => finger == which;

    public static void Press(int which, Vector2 place)
    {
        if (finger is not null) return;
        (finger, start, at, pressedAt, isExploring) = (which, place, place, Clock.RealTime, false);
    }

    public static void Move(Vector2 place) => at = place;

    public static void Release()
    {
        finger = null;
        var way = at - start;
        if (isExploring) return;
        if (way.Length() < Fingers.WidestTap) TakeTap();
        else if (way.Length() < ShortestSwipe) return;
        else if (MathF.Abs(way.X) > MathF.Abs(way.Y)) ScreenReader.Move(way.X > 0 ? 1 : -1);
        else Turn(way.Y > 0 ? 1 : -1);
    }

    public static void LetGo() => (finger, tapped) = (null, null);

    /// <summary>Each frame: a finger that rests explores, and the arrow keys do what swipes do.</summary>
    public static void Step()
    {
        if (tapped is { } place && Clock.RealTime - tappedAt > LongestPause)
        {
            tapped = null;
            Read(place);
        }
        if (finger is not null && (isExploring || Clock.RealTime - pressedAt > LongestPause && (at - start).Length() < Fingers.WidestTap))
        {
            isExploring = true;
            Read(at, again: false);
        }
        if (Keys.Use(Key.Right)) ScreenReader.Move(1);
        if (Keys.Use(Key.Left)) ScreenReader.Move(-1);
        if (Keys.Use(Key.Up)) Turn(1);
        if (Keys.Use(Key.Down)) Turn(-1);
        if (Keys.Use(Key.Enter)) ScreenReader.Press();
    }

    private static void TakeTap()
    {
        if (tapped is not null)
        {
            tapped = null;
            ScreenReader.Press();
        }
        else (tapped, tappedAt) = (at, Clock.RealTime);
    }

    private static void Read(Vector2 place, bool again = true) => ReaderSight.At(place)?.Select(repeat: again);

    /// <summary>More or less of what is focused, or else the page before or after.</summary>
    private static void Turn(int way)
    {
        if (ScreenReader.Focused.OrNull() is not { } focused) return;
        switch (focused.Node.Get<Control>())
        {
            case Slider { IsInteractable: true } slider:
                slider.Share += way * Nudge;
                slider.Released.Raise(slider.Value);
                Speech.Speak(focused.Spoken);
                break;
            case Dropdown { IsInteractable: true } choice:
                choice.Value -= way;
                Speech.Speak(focused.Spoken);
                break;
            default:
                if (focused.Node.Above<Pager>() is { } pager) pager.GoTo(pager.Index + way);
                break;
        }
    }
}
