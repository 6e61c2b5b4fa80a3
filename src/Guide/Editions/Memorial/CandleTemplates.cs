namespace Lumavo.General;

/// <summary>Candles, all from the same wax: hundreds of them are drawn in one go.</summary>
internal static class CandleTemplates
{
    private static readonly Colour Light = Colour.Hex("#FFA245");

    private static Material? wax, glow, pool;

    static CandleTemplates() => Host.OnReset(() => wax = glow = pool = null);

    /// <summary>The visitor's own. What hangs below it is only there once it stands.</summary>
    public static readonly Template Own = Template.Of("Candle", root =>
    {
        Burn(root);
        root.Add(new MoveTowards { Enabled = false });
        LightGround(root.Child("On The Ground"));
        root.Children[0].Active = false;
    });

    /// <summary>One that somebody has left.</summary>
    public static readonly Template Left = Template.Of("Small Candle", root =>
    {
        Burn(root);
        LightGround(root);
        root.Add(new CandleFadeIn());
    });

    public static Material Wax => wax ??= new Material("Unlit");

    private static Material Glow => glow ??= Shine(0.4f, radius: 0.42f, queue: 2970);

    private static Material Pool => pool ??= Shine(0.26f, radius: 0, queue: 2960);

    private static void Burn(Node root)
    {
        root.Add(new MeshRenderer { Mesh = MemorialShapes.Candle, SharedMaterial = Wax, CastsShadow = false });
        root.Add(new MeshRenderer { Mesh = MemorialShapes.Glow, SharedMaterial = Glow, CastsShadow = false });
    }

    private static void LightGround(Node node) => node.Add(new MeshRenderer { Mesh = MemorialShapes.Pool, SharedMaterial = Pool, CastsShadow = false });

    /// <param name="radius">None lies on the ground.</param>
    private static Material Shine(float strength, float radius, int queue)
    {
        var light = new Material("Glow") { MainColour = Light.WithAlpha(strength), Queue = queue };
        light.Set("_Height", MemorialShapes.FlameHeight);
        light.Set("_Radius", radius);
        light.Set("_Flicker", 0.12f);
        return light;
    }
}
