using System.Runtime.InteropServices;

namespace Lumavo.Engine.Rendering;

/// <summary>Halves pictures away from the graphics card, which is busy with the frames.</summary>
internal static class Mipmaps
{
    private const uint EvenBytes = 0x00FF00FF, HalfOfFour = 0x00020002;

    /// <summary>A picture with four bytes a pixel at half its size; a side of one pixel stays.</summary>
    public static byte[] Half(byte[] pixels, int width, int height)
    {
        int newWidth = Math.Max(1, width / 2), newHeight = Math.Max(1, height / 2);
        byte[] copy = new byte[newWidth * newHeight * 4];
        var source = MemoryMarshal.Cast<byte, uint>(pixels);
        var target = MemoryMarshal.Cast<byte, uint>(copy.AsSpan());
        int right = width > 1 ? 1 : 0, above = height > 1 ? width : 0;
        for (int y = 0; y < newHeight; y++)
        {
            var row = source[(y * 2 * above)..];
            for (int x = 0; x < newWidth; x++)
            {
                int at = x * 2 * right;
                target[y * newWidth + x] = Mean(row[at], row[at + right], row[at + above], row[at + above + right]);
            }
        }
        return copy;
    }

    /// <summary>Two of the four channels at a time.</summary>
    private static uint Mean(uint a, uint b, uint c, uint d)
    {
        uint even = (a & EvenBytes) + (b & EvenBytes) + (c & EvenBytes) + (d & EvenBytes) + HalfOfFour;
        uint odd = (a >> 8 & EvenBytes) + (b >> 8 & EvenBytes) + (c >> 8 & EvenBytes) + (d >> 8 & EvenBytes) + HalfOfFour;
        return (even >> 2 & EvenBytes) | (odd >> 2 & EvenBytes) << 8;
    }
}
