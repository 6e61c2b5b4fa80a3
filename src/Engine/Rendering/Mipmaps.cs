using System.Numerics;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Lumavo.Engine.Rendering;

/// <summary>
/// Halves pictures with four bytes a pixel without the graphics card: it is busy with the frames, and some drivers
/// first build a program for each shape of picture, which takes many frames.
/// </summary>
internal static class Mipmaps
{
    private const uint EvenBytes = 0x00FF00FF, HalfOfFour = 0x00020002;

    /// <summary>Pixels of the half that are made together.</summary>
    private const int AtOnce = 4;

    /// <summary>Sizes from the whole picture down to a single pixel.</summary>
    public static int CountOf(int width, int height) => BitOperations.Log2((uint)Math.Max(width, height)) + 1;

    /// <summary>The picture at half its size, at the beginning of the room given; a side of one pixel stays.</summary>
    public static Span<byte> Half(ReadOnlySpan<byte> pixels, int width, int height, Span<byte> room)
    {
        int newWidth = Math.Max(1, width / 2), newHeight = Math.Max(1, height / 2);
        var copy = room[..(newWidth * newHeight * 4)];
        Halve(MemoryMarshal.Cast<byte, uint>(pixels), width, height, MemoryMarshal.Cast<byte, uint>(copy), new(0, 0, newWidth, newHeight));
        return copy;
    }

    /// <summary>Makes one part of the half anew, which is given in its own pixels.</summary>
    public static void Halve(ReadOnlySpan<uint> source, int width, int height, Span<uint> half, SKRectI part)
    {
        int right = width > 1 ? 1 : 0, above = height > 1 ? width : 0, newWidth = Math.Max(1, width / 2);
        for (int y = part.Top; y < part.Bottom; y++)
        {
            var row = source[(y * 2 * above)..];
            int x = part.Left;
            for (; right > 0 && x + AtOnce <= part.Right; x += AtOnce) Mean(row[(x * 2)..], above).CopyTo(half[(y * newWidth + x)..]);
            for (; x < part.Right; x++)
            {
                int at = x * 2 * right;
                half[y * newWidth + x] = Mean(row[at], row[at + right], row[at + above], row[at + above + right]);
            }
        }
    }

    /// <summary>Two of the four channels at a time.</summary>
    private static uint Mean(uint a, uint b, uint c, uint d)
    {
        uint even = (a & EvenBytes) + (b & EvenBytes) + (c & EvenBytes) + (d & EvenBytes) + HalfOfFour;
        uint odd = (a >> 8 & EvenBytes) + (b >> 8 & EvenBytes) + (c >> 8 & EvenBytes) + (d >> 8 & EvenBytes) + HalfOfFour;
        return (even >> 2 & EvenBytes) | (odd >> 2 & EvenBytes) << 8;
    }

    /// <summary>The same for four pixels of the half.</summary>
    private static Vector128<uint> Mean(ReadOnlySpan<uint> row, int above) =>
        Vector128.Narrow(MeanOfPairs(row, above), MeanOfPairs(row[AtOnce..], above));

    /// <summary>A pixel and its right neighbour lie in one number, whose lower half becomes their mean.</summary>
    private static Vector128<ulong> MeanOfPairs(ReadOnlySpan<uint> row, int above)
    {
        var (low, high) = (Vector128.Create(row), Vector128.Create(row[above..]));
        var even = (low & Vector128.Create(EvenBytes)) + (high & Vector128.Create(EvenBytes));
        var odd = (low >>> 8 & Vector128.Create(EvenBytes)) + (high >>> 8 & Vector128.Create(EvenBytes));
        return Quarter(even) | Quarter(odd) << 8;
    }

    private static Vector128<ulong> Quarter(Vector128<uint> sums)
    {
        var pairs = sums.AsUInt64();
        return (pairs + (pairs >>> 32) + Vector128.Create((ulong)HalfOfFour)) >>> 2 & Vector128.Create((ulong)EvenBytes);
    }
}
