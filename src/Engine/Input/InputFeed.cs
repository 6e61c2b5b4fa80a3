using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// What hands did since the last frame, as the window, a script or a test tells it; taken up in step 1.
/// Places are pixels of the device's screen.
/// </summary>
public static class InputFeed
{
    private enum Kind { Press, Mirror, Move, Release, Wheel, KeyDown, KeyUp, Text }

    private readonly record struct Happening(Kind Kind, int Finger = 0, Vector2 Place = default, float Amount = 0, Key Key = Key.None, string Text = "");

    private const int MouseFinger = 0, MirroredFinger = 1;

    private static List<Happening> waiting = [], taken = [];
    private static bool isMouseDown, isMirrored;

    static InputFeed() => Host.OnReset(() =>
    {
        waiting.Clear();
        isMouseDown = isMirrored = false;
    });

    public static void Press(int finger, Vector2 place) => Add(new(Kind.Press, finger, place));

    public static void Move(int finger, Vector2 place)
    {
        // Handlers see one movement a frame, however often the device reports.
        if (waiting.Count > 0 && waiting[^1] is { Kind: Kind.Move } last && last.Finger == finger) waiting.RemoveAt(waiting.Count - 1);
        Add(new(Kind.Move, finger, place));
    }

    public static void Release(int finger) => Add(new(Kind.Release, finger));

    /// <summary>Notches times 120; positive turns away from the hand, towards the top of a list.</summary>
    public static void Wheel(Vector2 place, float amount) => Add(new(Kind.Wheel, Place: place, Amount: amount));

    /// <summary>Also for each repetition while the key is held.</summary>
    public static void KeyDown(Key key) => Add(new(Kind.KeyDown, Key: key));

    public static void KeyUp(Key key) => Add(new(Kind.KeyUp, Key: key));

    /// <summary>Characters as the keyboard's layout makes them.</summary>
    public static void Type(string text) => Add(new(Kind.Text, Text: text));

    /// <summary>The left button is a finger; with Ctrl a second one mirrors it about the middle of the screen.</summary>
    public static void Mouse(Vector2 place, bool isDown, bool isControlHeld)
    {
        Follow(MouseFinger, Kind.Press, place, isDown, ref isMouseDown);
        Follow(MirroredFinger, Kind.Mirror, Screen.Size - place, isDown && isControlHeld, ref isMirrored);
    }

    internal static void Step()
    {
        Keys.Begin();
        Fingers.Begin();
        if (!App.HasFocus) LiftAll();
        // What a handler feeds, such as a key on the screen, is for the next frame.
        (taken, waiting) = (waiting, taken);
        foreach (var happening in taken) Take(happening);
        taken.Clear();
        Fingers.Tell();
        ScreenReader.Step();
    }

    /// <summary>A device in the background hears nothing.</summary>
    private static void Add(Happening happening)
    {
        if (App.HasFocus) waiting.Add(happening);
    }

    private static void LiftAll()
    {
        waiting.Clear();
        foreach (var finger in Fingers.All) waiting.Add(new(Kind.Release, finger.Index));
        isMouseDown = isMirrored = false;
    }

    private static void Follow(int finger, Kind press, Vector2 place, bool isDown, ref bool wasDown)
    {
        if (isDown && !wasDown) Add(new(press, finger, place));
        else if (isDown) Move(finger, place);
        else if (wasDown)
        {
            Move(finger, place);
            Release(finger);
        }
        wasDown = isDown;
    }

    private static void Take(Happening happening)
    {
        switch (happening.Kind)
        {
            case Kind.Press when ReaderHand.Takes(happening.Place): ReaderHand.Press(happening.Finger, happening.Place); break;
            case Kind.Move when ReaderHand.Holds(happening.Finger): ReaderHand.Move(happening.Place); break;
            case Kind.Release when ReaderHand.Holds(happening.Finger): ReaderHand.Release(); break;
            case Kind.Press:
                // The app knows only of fingers on its own pages.
                if (IsOnApp(happening.Place)) Fingers.Press(happening.Finger, happening.Place);
                Pointer.Press(happening.Finger, happening.Place);
                break;
            case Kind.Mirror: Mirror(happening.Place); break;
            case Kind.Move:
                Fingers.Move(happening.Finger, happening.Place);
                Pointer.Move(happening.Finger, happening.Place);
                break;
            case Kind.Release:
                Fingers.Release(happening.Finger);
                Pointer.Release(happening.Finger);
                break;
            case Kind.Wheel:
                if (IsOnApp(happening.Place)) Fingers.Turn(happening.Place, happening.Amount);
                Pointer.Wheel(happening.Place, happening.Amount);
                break;
            case Kind.KeyDown: Keys.Press(happening.Key); break;
            case Kind.KeyUp: Keys.Release(happening.Key); break;
            case Kind.Text: Keys.Type(happening.Text); break;
        }
    }

    private static bool IsOnApp(Vector2 place) => Screen.Holds(place) && !DeviceLayer.Holds(Pointer.HitTest(place));

    /// <summary>Nobody aims with the mirrored finger: it shares what the real one touches, and never presses anything of its own.</summary>
    private static void Mirror(Vector2 place)
    {
        if (Fingers.Find(MouseFinger) is not { } real) return;
        Fingers.Press(MirroredFinger, place, real.BeganOverUi);
        if (real.BeganOverUi && Pointer.ControlAt(place) is { } control && control == Pointer.ControlAt(real.Position))
            Pointer.Press(MirroredFinger, place);
    }
}
