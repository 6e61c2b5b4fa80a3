/*
 * Paints one panorama of the sky as bytes, from which TownPainter makes a texture that repeats
 * sideways and is clamped upwards. Paint turns every pixel into a direction, mixes a clear colour
 * with the sun's glow, then lays Cloud over it. Nothing is kept between calls, so a new light
 * needs a whole new picture.
 */
using System.Numerics;

namespace Lumavo.Simulation.View;

/// <summary>Paints the sky all around: from its pale rim up to the zenith, with a few long clouds.</summary>
internal static class SkyPicture
{
    public const int Width = 1024, Height = 256;

    /// <summary>RGB; columns run once round from behind the z axis, rows from the horizon up by the sine of the height.</summary>
    public static byte[] Paint(Daylight light)
    {
        var pixels = new byte[Width * Height * 3];
        // Rows can run in parallel because each writes only its own Width * 3 bytes.
        Parallel.For(0, Height, row =>
        {
            var up = (row + 0.5f) / Height;
            // The zenith's colour is reached at up = 0.8; the power below 1 makes the change
            // quickest near the horizon.
            var clear = Vector3.Lerp(light.Horizon, light.Zenith, MathF.Pow(Math.Clamp(up * 1.25f, 0, 1), 0.55f));
            for (var column = 0; column < Width; column++)
            {
                var turn = (column + 0.5f) / Width;
                var way = Direction(turn, up);
                var glow = MathF.Max(0, Vector3.Dot(way, light.ToSun));
                var colour = clear + light.Sun * (0.08f * glow * glow * glow);
                var cloud = Cloud(turn, up);
                var lit = Vector3.Lerp(light.Horizon, Vector3.One, 0.55f * (1 - light.Night)) + light.Sun * 0.02f * glow;
                colour = Vector3.Lerp(colour, lit, cloud);
                var at = (row * Width + column) * 3;
                for (var i = 0; i < 3; i++) pixels[at + i] = (byte)Math.Clamp(colour[i] * 255, 0, 255);
            }
        });
        return pixels;
    }

    private static float Cloud(float turn, float up)
    {
        var lift = MathF.Sqrt(up);
        var shape = Patterns.Cloud(turn, lift * 0.9f, 10, 21) * 0.5f + Patterns.Cloud(turn, lift * 1.3f, 24, 22) * 0.3f
            + Patterns.Cloud(turn, lift * 1.6f, 56, 23) * 0.17f + Patterns.Cloud(turn, lift * 1.9f, 128, 24) * 0.07f;
        var cover = Math.Clamp((shape - 0.08f) * 2.1f, 0, 1);
        // Smoothstep softens the edges. Clouds fade in until up = 1/9 and out from 0.75 to 0.95,
        // so none reach the zenith.
        return cover * cover * (3 - 2 * cover) * 0.72f * Math.Clamp(up * 9, 0, 1) * Math.Clamp((0.95f - up) * 5, 0, 1);
    }

    private static Vector3 Direction(float turn, float up)
    {
        // The middle column looks along +z, and the picture's seam lies behind.
        var (sin, cos) = MathF.SinCos((turn - 0.5f) * MathF.Tau);
        var run = MathF.Sqrt(Math.Max(0, 1 - up * up));
        return new Vector3(sin * run, up, cos * run);
    }
}
