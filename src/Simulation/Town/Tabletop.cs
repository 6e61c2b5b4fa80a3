using System.Numerics;

namespace Lumavo.Simulation.Town;

/// <summary>The level top of a table, on which things can be put.</summary>
/// <param name="Half">Half its width and half its length, in its own axes.</param>
public readonly record struct Tabletop(Vector3 Middle, Vector2 Half, float Heading, bool IsRound)
{
    public bool Holds(Vector2 at)
    {
        var own = (at - Middle.Flat()).Turned(-Heading) / Half;
        return IsRound ? own.LengthSquared() <= 1 : MathF.Abs(own.X) <= 1 && MathF.Abs(own.Y) <= 1;
    }
}
