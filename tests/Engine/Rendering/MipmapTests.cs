/*
 * Checks how Mipmaps.Half averages a picture down, with a short row of reds standing for whole
 * RGBA pixels in both the input and the expected result.
 */
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine.Tests.Rendering;

public class MipmapTests
{
    [Theory]
    [InlineData(2, 2, new byte[] { 0, 10, 20, 30 }, new byte[] { 15 })]
    [InlineData(1, 4, new byte[] { 0, 10, 20, 30 }, new byte[] { 5, 25 })]       // a side of one pixel stays
    [InlineData(5, 1, new byte[] { 255, 255, 4, 8, 99 }, new byte[] { 255, 6 })] // an odd last pixel is left out
    [InlineData(9, 2, new byte[] { 0, 2, 4, 6, 8, 10, 250, 255, 9, 0, 2, 4, 6, 8, 10, 255, 255, 9 }, new byte[] { 1, 5, 9, 254 })]
    public void Halving_takes_the_mean_of_neighbours_in_every_channel(int width, int height, byte[] reds, byte[] halved)
    {
        byte[] copy = Mipmaps.Half(Pixels(reds), width, height, room: new byte[reds.Length * 4]).ToArray();
        Assert.Equal(Pixels(halved), copy);
    }

    /// <summary>
    /// Blue runs against red, which shows that each channel is rounded alone: a mean of 253.75
    /// becomes 254 in red while 1.25 becomes 1 in blue.
    /// </summary>
    private static byte[] Pixels(byte[] reds) => [.. reds.SelectMany(red => new byte[] { red, 7, (byte)(255 - red), 255 })];
}
