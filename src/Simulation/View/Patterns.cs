/*
 * Computes a square picture of brightness factors for each Stuff value and packs them one after
 * another into a single byte array. Paint calls Shade for each pixel with u and v from 0 up to,
 * but not including, 1, and Shade picks the formula for the stuff. The formulas combine a tone per
 * stone from Chance.Signed, soft noise from Cloud and edges rounded by Smooth. The same input
 * gives the same picture as long as Chance.Signed does.
 */
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>Small tiling pictures that break up plain surfaces: joints, cobbles, tiles, grass. 128 leaves a colour as it is.</summary>
internal static class Patterns
{
    public const int Size = 256;

    /// <summary>
    /// Paint casts the numbers 0 to Count − 1 back to Stuff, so the enum must run from 0 without
    /// gaps.
    /// </summary>
    public static readonly int Count = Enum.GetValues<Stuff>().Length;

    /// <summary>All layers, one byte a pixel.</summary>
    public static byte[] Paint()
    {
        var pixels = new byte[Size * Size * Count];
        // Each layer writes only its own Size * Size bytes, so the threads need no lock.
        Parallel.For(0, Count, layer =>
        {
            for (var y = 0; y < Size; y++)
            {
                for (var x = 0; x < Size; x++)
                    pixels[(layer * Size + y) * Size + x] = (byte)Math.Clamp(Shade((Stuff)layer, x / (float)Size, y / (float)Size) * 128, 0, 255);
            }
        });
        return pixels;
    }

    private static float Shade(Stuff stuff, float u, float v) => stuff switch
    {
        Stuff.Matte => 1 + Cloud(u, v, 4, 1) * 0.035f + Cloud(u, v, 48, 2) * 0.025f,
        Stuff.Slabs => Bricks(u, v, 3, 5, 0.012f, 0.16f, 3),
        Stuff.Cobbles => Cobbles(u, v),
        Stuff.Grass => 1 + Cloud(u, v, 6, 4) * 0.09f + Cloud(u, v, 64, 5) * 0.13f,
        Stuff.Gravel => 1 + Cloud(u, v, 5, 6) * 0.05f + Cloud(u, v, 96, 7) * 0.12f,
        Stuff.Planks => Bricks(u, v, 1, 10, 0.02f, 0.3f, 8),
        Stuff.Tiles => Tiles(u, v),
        Stuff.Leaves => 1 + Cloud(u, v, 7, 9) * 0.12f + Cloud(u, v, 28, 10) * 0.2f,
        Stuff.Masonry => Bricks(u, v, 3, 6, 0.03f, 0.14f, 11),
        _ => 1,
    };

    /// <summary>Rows of stones with joints; every second row is shifted by half a stone.</summary>
    private static float Bricks(float u, float v, int across, int rows, float joint, float depth, int seed)
    {
        var row = (int)(v * rows);
        var along = u * across + row % 2 * 0.5f;
        // The modulo joins both borders: with 3 across and an odd row, u = 0.9 gives along = 3.2
        // and thus stone 0, the one cut off at the left.
        var stone = (int)MathF.Floor(along) % across;
        var (x, y) = (along - MathF.Floor(along), v * rows - row);
        // Dividing by across and rows measures both distances in shares of the picture, so joints
        // are equally wide in both directions.
        var edge = Math.Min(Math.Min(x, 1 - x) / across, Math.Min(y, 1 - y) / rows);
        var tone = 1 + Chance.Signed(seed + row * 31 + stone, 1) * 0.045f + Cloud(u, v, 40, seed) * 0.03f;
        return tone * (1 - depth * (1 - Smooth(edge / joint)));
    }

    private static float Cobbles(float u, float v)
    {
        const int rows = 18, across = 14;
        var row = (int)(v * rows);
        var along = u * across + row % 2 * 0.5f;
        var stone = (int)MathF.Floor(along) % across;
        var (x, y) = (along - MathF.Floor(along) - 0.5f, v * rows - row - 0.5f);
        // A rounded square: 0 in the middle, 1 at the middle of a side, about 1.19 in a corner.
        // Darkening starts at 0.72.
        var round = MathF.Pow(MathF.Pow(MathF.Abs(x * 2), 4) + MathF.Pow(MathF.Abs(y * 2), 4), 0.25f);
        var tone = 1.03f + Chance.Signed(row * 131 + stone, 12) * 0.07f;
        return tone * (1 - 0.2f * Smooth((round - 0.72f) / 0.28f));
    }

    private static float Tiles(float u, float v)
    {
        const int rows = 8, across = 10;
        var row = (int)(v * rows);
        var x = u * across - MathF.Floor(u * across);
        var y = v * rows - row;
        var tone = 1 + Chance.Signed(row * 57 + (int)(u * across), 13) * 0.06f;
        return tone * (0.95f + 0.09f * MathF.Sin(x * MathF.PI)) * (0.8f + 0.22f * Smooth(y * 5));
    }

    /// <summary>Soft noise from −1 to 1 that tiles.</summary>
    internal static float Cloud(float u, float v, int cells, int seed)
    {
        float x = u * cells, y = v * cells;
        int x0 = (int)MathF.Floor(x), y0 = (int)MathF.Floor(y);
        float fx = Smooth(x - x0), fy = Smooth(y - y0);
        float a = At(x0, y0) + (At(x0 + 1, y0) - At(x0, y0)) * fx, b = At(x0, y0 + 1) + (At(x0 + 1, y0 + 1) - At(x0, y0 + 1)) * fx;
        return a + (b - a) * fy;

        // Lattice points wrap, so opposite borders meet: with 4 cells, 4 becomes 0 and −1 becomes
        // 3.
        float At(int i, int j) => Chance.Signed((i % cells + cells) % cells * 7919 + (j % cells + cells) % cells, seed);
    }

    private static float Smooth(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }
}
