/*
 * Collects touches during a frame and reports them together at its end. InputFeed.Step calls
 * Begin, then feeds Press, Move, Release and Turn, then calls Tell. The feeding methods only
 * change the state of the fingers, and handlers hear of it in Tell, in the order Down, Held, Up,
 * Tapped, Swiped. A lifted finger is only marked, and the next Begin removes it. The measures of
 * movement, such as Spread and Twist, read just the positions and deltas of the fingers they are
 * given.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The fingers on the screen and their gestures. The UI hears of a touch first.</summary>
public static class Fingers
{
    /// <summary>Device pixels that a finger may slip in a tap.</summary>
    internal const float WidestTap = 20;

    /// <summary>
    /// Seconds for the first two, pixels for the last. A quick touch that ends 20 to 50 pixels away
    /// is neither a tap nor a swipe.
    /// </summary>
    private const float LongestTap = 0.5f, LongestPause = 0.3f, ShortestSwipe = 50;

    private static readonly List<Finger> Touching = [];
    private static double lastTapAt;
    private static int taps;

    /// <summary>
    /// A reset drops the subscribers as well, so they must subscribe again.
    /// </summary>
    static Fingers() => Host.OnReset(() =>
    {
        Touching.Clear();
        Down = Up = Held = null;
        Tapped = null;
        Swiped = null;
        Wheel = taps = 0;
        LastPosition = Vector2.Zero;
        lastTapAt = double.NegativeInfinity;
    });

    /// <summary>A lifted finger stays until the next frame, in the phase <see cref="FingerPhase.Ended"/>.</summary>
    public static IReadOnlyList<Finger> All => Touching;

    /// <summary>Where the screen was touched last, or the wheel turned.</summary>
    public static Vector2 LastPosition { get; private set; }

    public static event Action<Finger>? Down;
    public static event Action<Finger>? Up;

    /// <summary>Each frame for each finger.</summary>
    public static event Action<Finger>? Held;

    public static event Action<Tap>? Tapped;
    public static event Action<Swipe>? Swiped;

    /// <summary>Notches of the wheel in this frame times 120.</summary>
    public static float Wheel { get; private set; }

    public static Vector2 MeanDelta(IReadOnlyList<Finger> fingers) => Mean(fingers, static finger => finger.Delta);

    public static Vector2 Centre(IReadOnlyList<Finger> fingers) => Mean(fingers, static finger => finger.Position);

    /// <summary>Growth of the distances between the fingers in this frame; 1 is none.</summary>
    public static float Spread(IReadOnlyList<Finger> fingers)
    {
        if (fingers.Count < 2) return 1;
        var (now, before) = (Centre(fingers), CentreBefore(fingers));
        float distance = 0, distanceBefore = 0;
        for (int i = 0; i < fingers.Count; i++)
        {
            distance += Vector2.Distance(fingers[i].Position, now);
            distanceBefore += Vector2.Distance(fingers[i].Position - fingers[i].Delta, before);
        }
        // Two fingers 100 apart that move to 150 apart give 150 / 100 = 1.5. If all lie on one
        // spot, before or now, the answer is 1, which avoids dividing by zero or a scale of 0.
        return distanceBefore > 0 && distance > 0 ? distance / distanceBefore : 1;
    }

    /// <summary>Degrees that the fingers turned about their centre in this frame, anticlockwise positive.</summary>
    public static float Twist(IReadOnlyList<Finger> fingers)
    {
        if (fingers.Count < 2) return 0;
        var (now, before) = (Centre(fingers), CentreBefore(fingers));
        float sum = 0;
        // Bearings jump at 180 degrees: from 179 to -179 is a turn of 2, where plain subtraction
        // would give -358.
        for (int i = 0; i < fingers.Count; i++)
            sum += Angles.Difference(Bearing(fingers[i].Position - fingers[i].Delta - before), Bearing(fingers[i].Position - now));
        return sum / fingers.Count;
    }

    /// <summary>
    /// Must run before the frame's input, because Move and Turn add to the Delta and Wheel cleared
    /// here.
    /// </summary>
    internal static void Begin()
    {
        Wheel = 0;
        // Backwards, so that removing a finger doesn't make the loop skip the next one.
        for (int i = Touching.Count - 1; i >= 0; i--)
        {
            var finger = Touching[i];
            finger.Delta = Vector2.Zero;
            finger.Age += Clock.RealDelta;
            finger.Phase = FingerPhase.Resting;
            if (finger.IsLifted) Touching.RemoveAt(i);
        }
    }

    internal static void Press(int index, Vector2 place) => Press(index, place, isOverUi: Pointer.HitTest(place) is not null);

    /// <summary>
    /// For a caller that decides itself what counts as over the UI, as the mirrored finger takes
    /// this from the real one.
    /// </summary>
    internal static void Press(int index, Vector2 place, bool isOverUi)
    {
        // Ends a touch that still holds this index, so that Find has at most one finger to choose
        // from.
        Release(index);
        LastPosition = place;
        Touching.Add(new() { Index = index, Start = place, Position = place, BeganOverUi = isOverUi, IsNew = true });
    }

    internal static void Move(int index, Vector2 place)
    {
        if (Find(index) is not { } finger || finger.Position == place) return;
        // Several moves in a frame add up: 0 to 4 to 10 leaves a Delta of 10.
        finger.Delta += place - finger.Position;
        finger.Position = LastPosition = place;
        // A new finger stays in Began, the enum's first value, until Tell has raised Down for it.
        if (!finger.IsNew) finger.Phase = FingerPhase.Moved;
    }

    internal static void Release(int index)
    {
        if (Find(index) is not { } finger) return;
        finger.IsLifted = true;
        // Asked now because InputFeed passes the release to Pointer next, and the UI may change in
        // answer.
        finger.EndedOverUi = finger.IsOverUi;
        if (!finger.IsNew) finger.Phase = FingerPhase.Ended;
    }

    internal static void Turn(Vector2 place, float amount)
    {
        Wheel += amount;
        LastPosition = place;
    }

    /// <summary>The events of this frame, after those of the UI.</summary>
    internal static void Tell()
    {
        // By index, since foreach would throw if a handler changed the list.
        for (int i = 0; i < Touching.Count; i++)
        {
            var finger = Touching[i];
            if (finger.IsNew)
            {
                finger.IsNew = false;
                Down.Raise(finger);
            }
            // A touch pressed and released within one frame is still Began for Down, then Ended
            // for Held and Up.
            if (finger.IsLifted) finger.Phase = FingerPhase.Ended;
            Held.Raise(finger);
            if (finger.IsLifted) End(finger);
        }
    }

    private static void End(Finger finger)
    {
        Up.Raise(finger);
        // Straight from start to end, so a finger that wanders off and comes back has gone no way.
        float way = Vector2.Distance(finger.Start, finger.Position);
        if (finger.Age < LongestTap && way < WidestTap)
        {
            // The pause runs from the last tap's release to this press. After a tap at 10.0, a
            // release at 10.4 with age 0.2 was pressed at 10.2 and counts on; a release at 10.6
            // with that age starts again at 1.
            taps = Clock.RealTime - finger.Age - lastTapAt <= LongestPause ? taps + 1 : 1;
            lastTapAt = Clock.RealTime;
            var tap = new Tap(finger.Position, taps, finger.BeganOverUi || finger.EndedOverUi);
            Tapped.Raise(tap);
        }
        var swipe = new Swipe(finger.Start, finger.Position, way > ShortestSwipe);
        Swiped.Raise(swipe);
    }

    /// <summary>The finger while it touches.</summary>
    internal static Finger? Find(int index)
    {
        foreach (var finger in Touching)
            if (finger.Index == index && !finger.IsLifted) return finger;
        return null;
    }

    private static Vector2 Mean(IReadOnlyList<Finger> fingers, Func<Finger, Vector2> value)
    {
        var sum = Vector2.Zero;
        for (int i = 0; i < fingers.Count; i++) sum += value(fingers[i]);
        // No fingers give zero, not NaN.
        return fingers.Count > 0 ? sum / fingers.Count : sum;
    }

    /// <summary>
    /// The mean of the earlier positions equals the mean position less the mean movement.
    /// </summary>
    private static Vector2 CentreBefore(IReadOnlyList<Finger> fingers) => Centre(fingers) - MeanDelta(fingers);

    private static float Bearing(Vector2 way) => MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;
}
