using System.Numerics;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>How much of the sky each spot of the ground sees; lanes are darker than squares.</summary>
internal sealed class Openness
{
    private const int Rays = 12;
    private static readonly float[] Steps = [0.6f, 1.3f, 2.2f, 3.6f, 5.5f, 8.5f, 13, 20];

    private readonly float[] heights;

    public Openness(GroundPlan plan, float reach)
    {
        Size = Math.Clamp((int)(reach * 2), 64, 1024);
        Reach = reach;
        heights = new float[Size * Size];
        foreach (var building in plan.Of(PlanKind.Building)) Fill(Ground.Rings(building.Shape).First(), building.Height + 1.5f);
    }

    /// <summary>Pixels along each side.</summary>
    public int Size { get; }

    public float Reach { get; }

    public byte[] Paint()
    {
        var pixels = new byte[Size * Size];
        Parallel.For(0, Size, row =>
        {
            for (var column = 0; column < Size; column++) pixels[row * Size + column] = (byte)(255 * Open(column, row));
        });
        return pixels;
    }

    private float Open(int column, int row)
    {
        var own = heights[row * Size + column];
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
                if (x < 0 || y < 0 || x >= Size || y >= Size) break;
                steepest = Math.Max(steepest, heights[y * Size + x] / step);
            }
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
                if (Planar.Inside(scaled, new Vector2(x + 0.5f, y + 0.5f))) heights[y * Size + x] = height;
            }
        }
    }
}
