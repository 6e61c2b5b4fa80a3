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

    /// <summary>Pressed in this frame, and released in it or earlier.</summary>
    internal bool IsNew, IsLifted;

    /// <summary>Whether it was over the UI before the UI heard of the release.</summary>
    internal bool EndedOverUi;
}

/// <summary>A short touch in place; <paramref name="Count"/> grows while taps follow quickly.</summary>
public readonly record struct Tap(Vector2 Position, int Count, bool OverUi);

/// <summary>Told at each release; <paramref name="IsSwipe"/> when the finger went far enough.</summary>
public readonly record struct Swipe(Vector2 Start, Vector2 Current, bool IsSwipe);
