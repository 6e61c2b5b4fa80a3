using System.Numerics;

namespace Lumavo.Map;

/// <summary>Two fingers on the map: whether they mean to turn it or to take it along, or only to zoom.</summary>
internal sealed class FingerPair
{
    /// <summary>Degrees and pixels that fingers go astray while they zoom.</summary>
    private const float LeastTurn = 12, LeastWay = 40;

    private Vector2 way;
    private float turn;
    private bool turns, moves;

    /// <summary>Pixels and degrees, anticlockwise, of this frame.</summary>
    public Vector2 Way { get; private set; }

    public float Turn { get; private set; }

    /// <summary>Whether there is anything to follow in this frame.</summary>
    public bool Follow(IReadOnlyList<Finger> fingers)
    {
        var (step, twist) = (Fingers.MeanDelta(fingers), Fingers.Twist(fingers));
        way += step;
        turn += twist;
        Way = moves ? step : Vector2.Zero;
        Turn = turns ? twist : 0;
        moves |= way.Length() > LeastWay;
        turns |= Math.Abs(turn) > LeastTurn;
        return Way != Vector2.Zero || Turn != 0;
    }

    /// <summary>A finger has left; answers whether they had turned the map.</summary>
    public bool Part()
    {
        bool hadTurned = turns;
        (way, turn, turns, moves) = (Vector2.Zero, 0, false, false);
        return hadTurned;
    }
}
