using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Lumavo.Engine.Rendering;

/// <summary>What all shaders know about the picture being drawn, laid out as they read it.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct FrameValues
{
    public Matrix4x4 ViewProjection;
    public Matrix4x4 ShadowMatrix;
    public Vector4 Eye;
    public Vector4 Forward;
    public Vector4 SunDirection;
    public Vector4 SunColour;
    public HarmonicValues Ambient;
    public Vector4 Viewport;

    /// <summary>Seconds in x; in w how far shadows start above their surface, in metres.</summary>
    public Vector4 Time;
}

/// <summary>Harmonics of order 2, sorted for quick reading.</summary>
[InlineArray(7)]
internal struct HarmonicValues
{
    private Vector4 first;
}

/// <summary>One sun and the light from everywhere else, in linear colours.</summary>
internal readonly struct Lighting(Vector3 towardsSun, Vector3 sunColour, float shadowStrength, HarmonicValues ambient)
{
    public readonly Vector3 TowardsSun = towardsSun;
    public readonly Vector3 SunColour = sunColour;
    public readonly float ShadowStrength = shadowStrength;
    public readonly HarmonicValues Ambient = ambient;

    /// <summary>The app's own light.</summary>
    public static Lighting OfScenes()
    {
        var ambient = Engine.Ambient.Harmonics is { Length: 9 } harmonics ? Sorted(harmonics) : Even(Engine.Ambient.Colour);
        if (SunLight.Current is not { } sun) return new(Vector3.UnitY, Vector3.Zero, 0, ambient);
        var colour = LinearLight.From(sun.Colour) * sun.Intensity;
        if (sun.Temperature > 0) colour *= Kelvin(sun.Temperature);
        return new(-sun.Node.Forward, colour, sun.ShadowStrength, ambient);
    }

    /// <summary>The same light from all sides.</summary>
    public static HarmonicValues Even(Colour colour)
    {
        var light = LinearLight.From(colour);
        var values = new HarmonicValues();
        (values[0], values[1], values[2]) = (new(0, 0, 0, light.X), new(0, 0, 0, light.Y), new(0, 0, 0, light.Z));
        return values;
    }

    /// <summary>One light from above and another from below.</summary>
    public static HarmonicValues Between(Colour sky, Colour ground)
    {
        Vector3 above = LinearLight.From(sky), below = LinearLight.From(ground), mean = (above + below) / 2, slope = (above - below) / 2;
        var values = new HarmonicValues();
        (values[0], values[1], values[2]) = (new(0, slope.X, 0, mean.X), new(0, slope.Y, 0, mean.Y), new(0, slope.Z, 0, mean.Z));
        return values;
    }

    /// <summary>Nine coefficients in their usual order (constant; y, z, x; xy, yz, 3z²−1, xz, x²−y²), already weighted for diffuse surfaces.</summary>
    private static HarmonicValues Sorted(Vector3[] c)
    {
        var values = new HarmonicValues();
        for (int i = 0; i < 3; i++)
        {
            values[i] = new(c[3][i], c[1][i], c[2][i], c[0][i] - c[6][i]);
            values[3 + i] = new(c[4][i], c[5][i], c[6][i] * 3, c[7][i]);
        }
        values[6] = new(c[8], 0);
        return values;
    }

    /// <summary>The tint of a glowing body, from candlelight to blue sky.</summary>
    private static Vector3 Kelvin(float temperature)
    {
        float t = Math.Clamp(temperature, 1000, 40000) / 100;
        float red = t <= 66 ? 1 : 1.2929f * MathF.Pow(t - 60, -0.1332f);
        float green = t <= 66 ? 0.3901f * MathF.Log(t) - 0.6318f : 1.1299f * MathF.Pow(t - 60, -0.0755f);
        float blue = t >= 66 ? 1 : t <= 19 ? 0 : 0.5432f * MathF.Log(t - 10) - 1.1963f;
        return LinearLight.From(new Colour(Math.Clamp(red, 0, 1), Math.Clamp(green, 0, 1), Math.Clamp(blue, 0, 1)));
    }
}
