/*
 * Turns the simulated daylight into the light reading of an AR camera. Of fills the values that
 * were asked for and leaves the others null; directions go through ToWorld, which turns them from
 * the place into the session and on into the origin's frame. The harmonics share one array that
 * the next call overwrites, so whoever keeps them longer must copy them.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.View;

namespace Lumavo.Simulation.Phone;

/// <summary>What the camera makes out of the light around it.</summary>
internal static class LightEstimate
{
    /// <summary>They come with every picture, so always in the same place.</summary>
    private static readonly Vector3[] harmonics = new Vector3[9];

    public static ArLight Of(Daylight light, ArLights wanted, SessionSpace space)
    {
        if (wanted == ArLights.None) return new ArLight();
        var (sun, sky) = (light.Sun, light.Sky);
        var strength = Math.Clamp((sun.Length() * 0.45f + sky.Length() * 0.5f) * 0.6f, 0.02f, 1);
        // The floor of 0.01 keeps the divisions below finite when there is no sun: the main colour
        // is then black and the temperature 6500.
        var peak = Math.Max(0.01f, Math.Max(sun.X, Math.Max(sun.Y, sun.Z)));
        return new ArLight
        {
            Brightness = Has(ArLights.Brightness) ? strength : null,
            Temperature = Has(ArLights.Temperature) ? 6500 - 3200 * Math.Clamp((sun.X - sun.Z) / peak, 0, 1) : null,
            Correction = Has(ArLights.Correction) ? new Colour(1, 0.98f, 0.95f) : null,
            MainDirection = Has(ArLights.MainDirection) ? ToWorld(space, light.Travels) : null,
            MainColour = Has(ArLights.MainColour) ? new Colour(sun.X / peak, sun.Y / peak, sun.Z / peak) : null,
            MainIntensity = Has(ArLights.MainIntensity) ? peak * 1000 : null,
            Harmonics = Has(ArLights.Harmonics) ? Harmonics(light, space) : null,
        };

        bool Has(ArLights one) => wanted.HasFlag(one);
    }

    /// <summary>Sky above, ground below, and the sun as a soft light from its side.</summary>
    private static Vector3[] Harmonics(Daylight light, SessionSpace space)
    {
        var towards = ToWorld(space, light.ToSun);
        // Entry 0 is the mean of sky and ground, 1 to 3 lean along y, z and x; entries 4 to 8 stay
        // zero.
        harmonics[0] = (light.Sky + light.Ground) / 2 * 0.886f;
        harmonics[1] = (light.Sky - light.Ground) / 2 * 0.7f + light.Sun * (0.18f * towards.Y);
        harmonics[2] = light.Sun * (0.18f * towards.Z);
        harmonics[3] = light.Sun * (0.18f * towards.X);
        return harmonics;
    }

    private static Vector3 ToWorld(SessionSpace space, Vector3 way)
    {
        // Subtracting the moved zero point takes the shift out and leaves the turn, as a direction
        // needs.
        var inSession = space.ToSession(way) - space.ToSession(Vector3.Zero);
        return ArOrigin.Current is { } origin ? Vector3.Transform(inSession, origin.Node.Rotation) : inSession;
    }
}
