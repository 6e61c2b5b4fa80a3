namespace Lumavo.General;

public sealed partial class Global
{
    public ScavengerHuntProgressbar scavengerHuntProgressbar { get => Given(field); set; } = null!;
}

/// <summary>
/// Pieces that make scenes lively. Authors put them together in a bundle's text: triggers notice the visitor, and what they
/// tell calls effects. None of them knows another.
/// </summary>
public static class InteractiveRoom
{
    /// <summary>What lies on it is seen through doors into other worlds only.</summary>
    public const string BehindDoorsLayer = "BehindDoors";

    private const int Layer = 12;

    public static void Build(Node ui, Global global)
    {
        DefineWords();
        global.scavengerHuntProgressbar = ScavengerHuntProgressbar.Build(ui);
    }

    /// <summary>Content names layers and shaders, so they are known before any is read.</summary>
    public static void DefineWords()
    {
        Layers.Define(Layer, BehindDoorsLayer);
        PortalObjectMaterialSwapper.DefineShaders();
    }
}
