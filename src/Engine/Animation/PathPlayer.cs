using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Moves a node on a smooth path at an even pace, from where it stands.</summary>
[Content("PathPlayer")]
public sealed class PathPlayer : MotionPlayer
{
    private const int Pieces = 16;

    /// <summary>Finely cut, with the way so far to each place.</summary>
    private readonly List<(Vector3 Place, float Way)> path = [];

    /// <summary>The path goes through these, in the parent's space.</summary>
    [Setting] public Vector3[] Points { get; set; } = [];

    [Setting] public float Seconds { get; set; } = 1;
    [Setting] public Ease Ease { get; set; } = Ease.Linear;

    /// <summary>Its front points ahead.</summary>
    [Setting] public bool LooksAhead { get; set; }

    protected override double Length => Math.Max(0, Seconds);

    protected override void Note()
    {
        Vector3[] through = [Moved.LocalPosition, .. Points];
        path.Clear();
        path.Add((through[0], 0));
        for (int i = 1; i < through.Length; i++)
        {
            Vector3 before = through[Math.Max(0, i - 2)], after = through[Math.Min(i + 1, through.Length - 1)];
            for (int piece = 1; piece <= Pieces; piece++)
            {
                var place = Between(before, through[i - 1], through[i], after, (float)piece / Pieces);
                path.Add((place, path[^1].Way + Vector3.Distance(path[^1].Place, place)));
            }
        }
    }

    protected override void Show(double time)
    {
        float way = (Length > 0 ? Ease.At((float)(time / Length)) : 1) * path[^1].Way;
        int next = 1;
        while (next < path.Count - 1 && path[next].Way < way) next++;
        if (next >= path.Count) return;
        var (from, to) = (path[next - 1], path[next]);
        float length = to.Way - from.Way;
        Moved.LocalPosition = length > 0 ? Vector3.Lerp(from.Place, to.Place, (way - from.Way) / length) : to.Place;
        if (LooksAhead && length > 0) Moved.LocalRotation = Angles.Look(to.Place - from.Place, Vector3.UnitY);
    }

    /// <summary>A curve through the two inner places, which takes its direction from their neighbours.</summary>
    private static Vector3 Between(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float t) =>
        0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * (t * t) + (3 * from - before - 3 * to + after) * (t * t * t));
}
