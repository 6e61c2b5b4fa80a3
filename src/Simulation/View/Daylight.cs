using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Simulation.View;

/// <summary>Sun, sky and their colours at one moment. Light is linear; the sky's own colours are as seen.</summary>
public sealed record Daylight
{
    public required Vector3 ToSun { get; init; }
    public required Vector3 Sun { get; init; }
    public required Vector3 Sky { get; init; }
    public required Vector3 Ground { get; init; }
    public required Vector3 Zenith { get; init; }
    public required Vector3 Horizon { get; init; }
    public required float Night { get; init; }

    /// <summary>Street lamps and lit windows, 0 off to 1.</summary>
    public float Lamps { get; init; }

    /// <summary>The way the sun's light travels; at night that of the moon.</summary>
    public Vector3 Travels => -ToSun;

    /// <param name="utc">When.</param>
    /// <param name="north">Heading of the place's z axis.</param>
    public static Daylight At(DateTime utc, double latitude, double longitude, float north)
    {
        var (height, heading) = SunPath.Of(utc, latitude, longitude);
        var turned = (heading - north) * Math.PI / 180;
        return From((float)height, (float)turned);
    }

    /// <param name="height">Degrees above the horizon.</param>
    /// <param name="turned">Radians from the place's z axis to its x axis.</param>
    public static Daylight From(float height, float turned)
    {
        var night = 1 - Smooth((height + 7) / 9);
        var day = Smooth((height + 4) / 16);
        var gold = Smooth((height + 5) / 6) * (1 - Smooth((height - 4) / 22));

        var shown = Math.Max(height, night > 0.5f ? 38 : 4) * MathF.PI / 180;
        if (night > 0.5f) turned += MathF.PI * 0.8f;
        var toSun = new Vector3(MathF.Sin(turned) * MathF.Cos(shown), MathF.Sin(shown), MathF.Cos(turned) * MathF.Cos(shown));

        var sun = Vector3.Lerp(new(1.2f, 1.05f, 0.83f), new(1.35f, 0.76f, 0.36f), gold) * Smooth((height + 2) / 9);
        var moon = new Vector3(0.05f, 0.07f, 0.12f) * night;
        var sky = Vector3.Lerp(new(0.075f, 0.095f, 0.165f), new(0.5f, 0.575f, 0.675f), day);
        sky = Vector3.Lerp(sky, new(0.5f, 0.44f, 0.46f), gold * 0.5f);
        return new Daylight
        {
            ToSun = toSun,
            Sun = sun + moon,
            Sky = sky,
            Ground = Vector3.Lerp(new(0.05f, 0.055f, 0.075f), new(0.34f, 0.31f, 0.27f), day),
            Zenith = Vector3.Lerp(Vector3.Lerp(new(0.045f, 0.08f, 0.16f), new(0.43f, 0.63f, 0.79f), day), new(0.42f, 0.5f, 0.64f), gold * 0.6f),
            Horizon = Vector3.Lerp(Vector3.Lerp(new(0.1f, 0.15f, 0.25f), new(0.945f, 0.925f, 0.87f), day), new(0.98f, 0.76f, 0.56f), gold * 0.75f),
            Night = night,
            Lamps = Smooth((3 - height) / 8),
        };
    }

    /// <summary>White ceilings throw the daylight back from all sides; in the evening the lamps are on.</summary>
    public Daylight Indoors() => this with
    {
        Sky = Vector3.Lerp(new(1.08f, 1.02f, 0.93f), new(0.92f, 0.72f, 0.5f), Night),
        Ground = Vector3.Lerp(new(1.02f, 0.92f, 0.78f), new(0.8f, 0.58f, 0.38f), Night),
    };

    private static float Smooth(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }
}
