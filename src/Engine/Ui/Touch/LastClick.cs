using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// Remembers what was clicked last. The second half of a double click is meant for the same thing: when something else
/// has come up under the finger meanwhile, nobody has seen it yet.
/// </summary>
internal static class LastClick
{
    private const float TooSoon = 0.35f, SamePlace = 60;

    private static Node? node;
    private static Vector2 place;
    private static double time;

    static LastClick() => Host.OnReset(static () => (node, time) = (null, double.NegativeInfinity));

    public static void Remember(Node clicked, Vector2 position) => (node, place, time) = (clicked, position, Clock.RealTime);

    public static bool IsEchoedBy(Vector2 position, Node? target) =>
        node is not null && target != node && Clock.RealTime - time < TooSoon && Vector2.Distance(position, place) < SamePlace
        && Pointer.NearestWith<IPointerClick>(Pointer.HitTest(place)) != node;
}
