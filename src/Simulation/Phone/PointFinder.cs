using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Phone;

/// <summary>Spots by which a camera finds its way: corners and joints of what it looks at.</summary>
internal sealed class PointFinder(Sight sight)
{
    private const float Grid = 0.3f;

    private readonly HashSet<(int, int, int)> known = [];
    private readonly List<Vector3> fresh = [];
    private int looks;

    public void Forget() => known.Clear();

    /// <summary>What is new since the last look; good until the next one.</summary>
    public List<Vector3> Look(Lens lens, SessionSpace space)
    {
        fresh.Clear();
        for (var i = 0; i < 4; i++)
        {
            looks++;
            if (sight.Look(lens.Through(Chance.Of(looks, 1), Chance.Of(looks, 2)), 9) is not { } glimpse) continue;
            if (known.Add(CellOf(glimpse.At))) fresh.Add(space.ToSession(glimpse.At));
        }
        return fresh;
    }

    public int CountNear(Vector3 at, float reach) =>
        known.Count(k => (new Vector3(k.Item1, k.Item2, k.Item3) * Grid - at).LengthSquared() < reach * reach);

    private static (int, int, int) CellOf(Vector3 at) => ((int)MathF.Round(at.X / Grid), (int)MathF.Round(at.Y / Grid), (int)MathF.Round(at.Z / Grid));
}
