using System.Numerics;
using Lumavo.Map;
using Lumavo.Map.Ground;

namespace Lumavo.General;

public sealed partial class Global
{
    public ContentManager? contentManager;
    public CurrentLocationManager? currentLocationManager;
    public MapRenderer? mapRenderer;
}

/// <summary>The map, and where on it the visitor stands.</summary>
public static class MapRoom
{
    public const string LayerName = "Map";

    private const int LayerNumber = 8;
    private const float CameraHeight = 10;

    public static void Build(Node root, Global global)
    {
        global.currentLocationManager = root.Child("Location").Add(new CurrentLocationManager());
        global.contentManager = root.Child("Progress").Add(new ContentManager());

        Layers.Define(LayerNumber, LayerName);
        var colours = new MapColours(global.settings?.theme);
        var camera = AddCamera(root, colours);
        global.mapRenderer = root.Add(new MapRenderer(camera));
        var ground = root.Child("Ground");
        ground.Layer = LayerNumber;
        ground.Add(new GroundSurface(global.mapRenderer, colours));
        global.mapRenderer.SetView(new Location.GeoLocation(54.612, 10.956), 17.2f);
    }

    /// <summary>Looks straight down at the world of the map, north up, and at nothing else.</summary>
    private static Camera AddCamera(Node root, MapColours colours)
    {
        var node = root.Child("Camera");
        node.LocalPosition = new(0, CameraHeight, 0);
        node.LocalAngles = new(90, 0, 0);
        return node.Add(new Camera { Orthographic = true, LayerMask = 1 << LayerNumber, Background = colours.Ground, Near = 0.1f, Far = 20 });
    }
}
