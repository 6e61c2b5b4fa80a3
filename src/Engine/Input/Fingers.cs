using System.Numerics;

namespace Lumavo.Engine;

public enum FingerPhase { Began, Moved, Resting, Ended }

/// <summary>One touch from press to release, in screen pixels.</summary>
public sealed class Finger
{
    public required int Index { get; init; }
    public Vector2 Position { get; internal set; }
    public Vector2 Start { get; internal init; }

    /// <summary>Movement in this frame.</summary>
    public Vector2 Delta { get; internal set; }

    /// <summary>Seconds since the press.</summary>
    public float Age { get; internal set; }

    public FingerPhase Phase { get; internal set; }
    public bool BeganOverUi { get; internal init; }
    public bool IsOverUi => Pointer.HitTest(Position) is not null;

    public Ray RayThrough(Camera camera) => camera.RayAt(Position);
}

public readonly record struct Tap(Vector2 Position, int Count, bool OverUi);

public readonly record struct Swipe(Vector2 Start, Vector2 Current, bool IsSwipe);

/// <summary>The fingers on the screen and their gestures.</summary>
public static class Fingers
{
    static Fingers() => Host.OnReset(() =>
    {
        Down = Up = Held = null;
        Tapped = null;
        Swiped = null;
    });

    public static IReadOnlyList<Finger> All { get; } = [];

    public static event Action<Finger>? Down;
    public static event Action<Finger>? Up;

    /// <summary>Each frame for each finger.</summary>
    public static event Action<Finger>? Held;

    public static event Action<Tap>? Tapped;
    public static event Action<Swipe>? Swiped;

    public static Vector2 MeanDelta(IReadOnlyList<Finger> fingers) => throw new NotImplementedException();

    /// <summary>Growth of the distances between the fingers in this frame; 1 is none.</summary>
    public static float Spread(IReadOnlyList<Finger> fingers) => throw new NotImplementedException();

    /// <summary>Degrees that the fingers turned about their centre in this frame.</summary>
    public static float Twist(IReadOnlyList<Finger> fingers) => throw new NotImplementedException();

    public static Vector2 Centre(IReadOnlyList<Finger> fingers) => throw new NotImplementedException();

    /// <summary>Notches of the wheel in this frame times 120.</summary>
    public static float Wheel { get; internal set; }

    internal static void Step()
    {
        foreach (var finger in All) Held.Raise(finger);
    }

    internal static void Tell(Finger finger, bool down)
    {
        if (down) Down.Raise(finger);
        else Up.Raise(finger);
    }

    internal static void Tell(Tap tap) => Tapped.Raise(tap);

    internal static void Tell(Swipe swipe) => Swiped.Raise(swipe);
}

/// <summary>Tells when the collider of its node is tapped, as seen by a camera.</summary>
public sealed class TapTarget : Component
{
    /// <summary>None takes the main camera.</summary>
    public Camera? Camera { get; set; }

    public Wired Tapped { get; set; } = new();
}
