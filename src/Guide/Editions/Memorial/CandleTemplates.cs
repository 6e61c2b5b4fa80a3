namespace Lumavo.General;

/// <summary>Candles, all from the same wax: hundreds of them are drawn in one go.</summary>
internal static class CandleTemplates
{
    private static readonly Colour Light = new("#FFB23E");

    private static Material? wax, glow, pool;

    static CandleTemplates() => Host.OnReset(() => wax = glow = pool = null);

    /// <summary>The visitor's own.</summary>
    public static readonly Template Own = Template.Of("Candle", root =>
    {
        Burn(root);
        root.Add(new MoveTowards { Enabled = false });
    });

    /// <summary>One that somebody has left.</summary>
    public static readonly Template Left = Template.Of("Small Candle", root =>
    {
        Burn(root);
        root.Add(new CandleFadeIn());
    });

    public static Material Wax => wax ??= new Material("Unlit");

    private static Material Glow => glow ??= Shine(0.5f, stands: true);

    private static Material Pool => pool ??= Shine(0.3f, stands: false);

    private static void Burn(Node root)
    {
        root.Add(new MeshRenderer { Mesh = MemorialShapes.Candle, SharedMaterial = Wax, CastsShadow = false });
        root.Add(new MeshRenderer { Mesh = MemorialShapes.Glow, SharedMaterial = Glow, CastsShadow = false });
        root.Add(new MeshRenderer { Mesh = MemorialShapes.Pool, SharedMaterial = Pool, CastsShadow = false });
    }

    /// <summary>Light on the ground lies below that in the air.</summary>
    private static Material Shine(float strength, bool stands)
    {
        var light = new Material("Glow") { MainColour = Light.WithAlpha(strength), Queue = stands ? 2970 : 2960 };
        light.Set("_Stands", stands ? 1f : 0);
        light.Set("_Flicker", 0.12f);
        return light;
    }
}
