using Lumavo.AR;

namespace Lumavo.General;

public sealed partial class Global
{
    public ARSceneManager arSceneManager { get => Given(field); set; } = null!;
    public GuidingSplineManager guidingSplineManager { get => Given(field); set; } = null!;
    public DirectionIndicator directionIndicator { get => Given(field); set; } = null!;
}

/// <summary>What stands in the place once the camera sees it.</summary>
public static class SceneRoom
{
    private const int Layer = 8;

    public static void Build(Node root, Global global)
    {
        Layers.Define(Layer, ARSceneManager.SceneLayer);
        var node = root.Child("Scene");
        global.arSceneManager = node.Add(new ARSceneManager());
        node.Add(new Rehearsal());
        LightEstimation.Build(root);
        global.guidingSplineManager = GuidingSplineManager.Build(root.Child("Way"));
        var canvas = root.Screen("AR Hints Canvas", CanvasOrder.Camera);
        global.directionIndicator = DirectionIndicator.Build(canvas);
        canvas.Add(new DirectionIndicatorBehaviour());
        PathIndicator.Build(canvas);
    }
}
