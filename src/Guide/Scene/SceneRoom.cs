/*
 * Names the scene's layers and assembles its managers, lights, way and on-screen hints below one
 * root. Build stores the parts that other code reaches through Global in the properties declared
 * here.
 */
namespace Lumavo.General;

public sealed partial class Global
{
    public ARSceneManager arSceneManager { get => Given(field); set; } = null!;
    public GuidingSplineManager guidingSplineManager { get => Given(field); set; } = null!;
    public SceneLightManager sceneLightManager { get => Given(field); set; } = null!;
    public DirectionIndicator directionIndicator { get => Given(field); set; } = null!;
}

/// <summary>What stands in the place once the camera sees it.</summary>
public static class SceneRoom
{
    /// <summary>
    /// Two names must not share a number, or objects of the scene and close-ups could no longer be
    /// told apart by layer.
    /// </summary>
    private const int Layer = 8, CloseUpLayer = 11;

    /// <summary>Content names layers, so they are known before any is read.</summary>
    public static void DefineLayers()
    {
        Layers.Define(Layer, ARSceneManager.SceneLayer);
        Layers.Define(CloseUpLayer, CloseUps.LayerName);
    }

    public static void Build(Node root, Global global)
    {
        // Repeated here so that Build doesn't depend on an earlier call; the scene's code looks
        // layers up by name.
        DefineLayers();
        var node = root.Child("Scene");
        global.arSceneManager = node.Add(new ARSceneManager());
        node.Add(new Rehearsal());
        node.Add(new CloseUps());
        node.Add(new ARPOIManager());
        LightEstimation.Build(root, global);
        global.guidingSplineManager = GuidingSplineManager.Build(root.Child("Way"));
        var canvas = root.Screen("AR Hints Canvas", CanvasOrder.Camera);
        global.directionIndicator = DirectionIndicator.Build(canvas);
        canvas.Add(new DirectionIndicatorBehaviour());
        PathIndicator.Build(canvas);
        // Reads global.settings, which must therefore be set before Build is called.
        TargetIndicator.Build(canvas, global.settings.indicatorSize);
    }
}
