/*
 * Paints a square map of the place with two values a pixel: how open the sky is, and how much
 * lamplight falls there. The constructor enters the buildings into a grid of heights, which Paint
 * then only reads. Paint first works out the openness row by row in parallel and then adds the
 * lamps one after another. Heights count from flat ground; the terrain plays no part.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>How much of the sky each spot of the ground sees, and how much light its lamps give at night.</summary>
internal sealed class Openness
{
    private const int Rays = 12;
    private static readonly float[] Steps = [0.6f, 1.3f, 2.2f, 3.6f, 5.5f, 8.5f, 13, 20];

    private const float LampReach = 11;

    private readonly TownModel town;
    private readonly float[] heights;

    public Openness(TownModel town)
    {
        this.town = town;
        Reach = town.Reach;
        // About one pixel a metre: a reach of 80 gives 160. Small places get finer pixels and very
        // large ones coarser, so the rest of the code converts through perMetre.
        Size = Math.Clamp((int)(Reach * 2), 64, 1024);
        heights = new float[Size * Size];
        foreach (var building in town.Place.Plan.Of(PlanKind.Building)) Fill(Ground.Rings(building.Shape).First(), building.Height + 1.5f);
    }

    private int Size { get; }

    private float Reach { get; }

    /// <summary>Two bytes a pixel.</summary>
    public (byte[] Pixels, int Side) Paint()
    {
        var pixels = new byte[Size * Size * 2];
        // Rows can run side by side because each writes its own pixels and the heights no longer
        // change.
        Parallel.For(0, Size, row =>
        {
            for (var column = 0; column < Size; column++) pixels[(row * Size + column) * 2] = (byte)(255 * Open(column, row));
        });
        // Lamps add to what is already in the pixel, so they run in sequence.
        foreach (var lamp in town.Place.Lamps) Light(pixels, lamp);
        return (pixels, Size);
    }

    private void Light(byte[] pixels, Lamp lamp)
    {
        var perMetre = Size / (Reach * 2);
        var middle = (lamp.At + new Vector2(Reach)) * perMetre;
        var range = (int)(LampReach * perMetre);
        for (var row = Math.Max(0, (int)middle.Y - range); row <= Math.Min(Size - 1, (int)middle.Y + range); row++)
        {
            for (var column = Math.Max(0, (int)middle.X - range); column <= Math.Min(Size - 1, (int)middle.X + range); column++)
            {
                var distance = (new Vector2(column + 0.5f, row + 0.5f) - middle).Length() / perMetre;
                var edge = Math.Clamp(1 - distance / LampReach, 0, 1);
                // The edge factor brings the light down to zero at 11 m, so no rim shows. Under
                // the lamp it adds 200, at 5.5 m about 21, and overlapping lamps stop at 255.
                var light = 1 / (1 + distance * distance * 0.12f) * edge;
                var at = (row * Size + column) * 2 + 1;
                pixels[at] = (byte)Math.Min(255, pixels[at] + light * 200);
            }
        }
    }

    private float Open(int column, int row)
    {
        var own = heights[row * Size + column];
        // A pixel on a building gets a fixed middle value, as rays from there would start inside
        // the walls.
        if (own > 0) return 0.62f;
        var perMetre = Size / (Reach * 2);
        var sum = 0f;
        for (var ray = 0; ray < Rays; ray++)
        {
            var (sin, cos) = MathF.SinCos((ray + 0.5f) * MathF.Tau / Rays);
            var steepest = 0f;
            foreach (var step in Steps)
            {
                int x = (int)(column + 0.5f + cos * step * perMetre), y = (int)(row + 0.5f + sin * step * perMetre);
                // Beyond the map nothing is known to stand, and further steps on this ray would be
                // outside too.
                if (x < 0 || y < 0 || x >= Size || y >= Size) break;
                steepest = Math.Max(steepest, heights[y * Size + x] / step);
            }
            // The cosine of the angle up to the steepest obstacle: a height of 8.5 at 8.5 m gives
            // 0.71. If all rays met that, the result would be about 0.8; open ground gives 1.
            sum += 1 / MathF.Sqrt(1 + steepest * steepest);
        }
        return 0.3f + 0.7f * (sum / Rays);
    }

    private void Fill(Vector2[] ring, float height)
    {
        var perMetre = Size / (Reach * 2);
        Vector2[] scaled = [.. ring.Select(p => (p + new Vector2(Reach)) * perMetre)];
        var (min, max) = (scaled.Aggregate(Vector2.Min), scaled.Aggregate(Vector2.Max));
        for (var y = Math.Max(0, (int)min.Y); y <= max.Y && y < Size; y++)
        {
            for (var x = Math.Max(0, (int)min.X); x <= max.X && x < Size; x++)
            {
                // The centre of the pixel decides, and where outlines overlap the later building
                // wins.
                if (Planar.Inside(scaled, new Vector2(x + 0.5f, y + 0.5f))) heights[y * Size + x] = height;
            }
        }
    }
}
