using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The one sun; shines along its node's forward.</summary>
public sealed class SunLight : Component
{
    private static readonly List<SunLight> Suns = [];

    static SunLight() => Host.OnReset(Suns.Clear);

    /// <summary>The one enabled last.</summary>
    public static SunLight? Current => Suns.Count > 0 ? Suns[^1] : null;

    public float Intensity { get; set; } = 1;
    public Colour Colour { get; set; } = Colour.White;

    /// <summary>In kelvin; 0 leaves the colour as it is.</summary>
    public float Temperature { get; set; }

    /// <summary>0 casts none, 1 is black.</summary>
    public float ShadowStrength { get; set; } = 0.5f;

    protected override void OnEnabled() => Suns.Add(this);

    protected override void OnDisabled() => Suns.Remove(this);
}

/// <summary>Light from everywhere.</summary>
public static class Ambient
{
    static Ambient() => Host.OnReset(() =>
    {
        Colour = new(0.5f, 0.5f, 0.5f);
        Harmonics = null;
    });

    public static Colour Colour { get; set; } = new(0.5f, 0.5f, 0.5f);

    /// <summary>Nine colours of order 2, or none for the plain colour.</summary>
    public static Vector3[]? Harmonics { get; set; }
}
