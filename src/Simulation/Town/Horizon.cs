/*
 * Builds a belt of square rings around the place, from its edge out to five times its half side.
 * Build first asks isLand once per spoke and keeps the answers in land; its local functions read
 * that array for heights, and the loop reads it to choose between Meadow and Sea. Hill supplies
 * raw heights, which Shoreward lowers near water.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

/// <summary>What lies beyond the place's edge: low hills on land, open water elsewhere.</summary>
public static class Horizon
{
    private const int Spokes = 96;
    private static readonly float[] Rings = [1, 1.5f, 2.2f, 3.4f, 5];

    /// <param name="reach">Half the side of the place.</param>
    /// <param name="isLand">Tells for a spot on the edge whether it is land.</param>
    public static Shape Build(float reach, Func<Vector2, bool> isLand)
    {
        var shape = new Shape();
        var land = Enumerable.Range(0, Spokes).Select(i => isLand(Edge(i) * reach * 0.995f) ? 1f : 0f).ToArray();
        for (var ring = 1; ring < Rings.Length; ring++)
        {
            for (var spoke = 0; spoke < Spokes; spoke++)
            {
                int next = (spoke + 1) % Spokes;
                Vector3 a = Spot(ring - 1, spoke), b = Spot(ring, spoke), c = Spot(ring, next), d = Spot(ring - 1, next);
                // The flags are 0 or 1, so the sum passes 1 only when both spokes are land; a
                // mixed strip becomes sea.
                var dry = land[spoke] + land[next] > 1;
                if (dry) Meadow(shape, a, b, c, d, ring, spoke);
                else Sea(shape, a, b, c, d);
            }
        }
        return shape;

        Vector3 Spot(int ring, int spoke)
        {
            var at = Edge(spoke) * reach * Rings[ring];
            return at.Up(land[spoke] > 0 ? Hill(ring, spoke) * Shoreward(spoke) : Ground.WaterLevel);
        }

        // Scales a hill by the distance to the nearest water spoke, looking both ways round: 1/6
        // beside water, 5/6 at five spokes, 1 beyond.
        float Shoreward(int spoke)
        {
            for (var i = 1; i <= 5; i++)
            {
                if (land[(spoke + i) % Spokes] == 0 || land[(spoke + Spokes - i) % Spokes] == 0) return i / 6f;
            }
            return 1;
        }
    }

    private static void Meadow(Shape shape, Vector3 a, Vector3 b, Vector3 c, Vector3 d, int ring, int spoke)
    {
        var colour = (spoke + ring) % 3 == 0 ? Palette.Meadow : (spoke * 7 + ring) % 4 == 0 ? Palette.Grass : Palette.Meadow.Mix(Palette.Gravel, 0.25f);
        if (ring >= 3) colour = colour.Mix(Palette.Crowns[2], 0.5f);
        shape.Quad(a, d, c, b, colour, Stuff.Grass);
    }

    private static void Sea(Shape shape, Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        a.Y = b.Y = c.Y = d.Y = Ground.WaterLevel;
        shape.Fan([a, d, c, b], Vector3.UnitY, Palette.Water, Stuff.Water);
    }

    private static float Hill(int ring, int spoke)
    {
        var turn = spoke * MathF.Tau / Spokes;
        // Whole multiples of turn let the wave close after the last spoke. It stays between 0.3
        // and 1.9, so ring 3 lies between 9 and 57.
        var wave = MathF.Sin(turn * 5 + ring) * 0.5f + MathF.Sin(turn * 11 + ring * 2.4f) * 0.3f + 1.1f;
        return ring switch { 0 => 0, 1 => 2 * wave, 2 => 10 * wave, 3 => 30 * wave, _ => 62 * wave };
    }

    /// <summary>A point on the edge of the square from −1 to 1.</summary>
    private static Vector2 Edge(int spoke)
    {
        var (sin, cos) = MathF.SinCos(spoke * MathF.Tau / Spokes);
        // Dividing by the larger component pushes the circle out onto the square: spoke 12, at 45
        // degrees, lands on (1, 1).
        return new Vector2(cos, sin) / Math.Max(MathF.Abs(cos), MathF.Abs(sin));
    }
}
