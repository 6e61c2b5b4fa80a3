using Lumavo.Location;
using Lumavo.Map;
using Lumavo.Map.Ground;

namespace Lumavo.General;

public sealed partial class Global
{
    public ContentManager? contentManager;
    public CurrentLocationManager? currentLocationManager;
    public MapLocationService? mapLocationService;
    public MapRenderer? mapRenderer;
    public MapController? mapController;
    public MapUIController? mapUIController;
    public StationClusteringManager? stationClusteringManager;

    public Node? centerOnUserButton;
    public RawImage? viewClosestSceneButtonThumbnail;
}

/// <summary>The map, and where on it the visitor stands. It is a small world on a layer of its own, below a camera of its own.</summary>
public static class MapRoom
{
    public const string LayerName = "Map";

    private const int LayerNumber = 9;
    private const float CameraHeight = 10;

    public static void Build(Node root, Global global)
    {
        var location = root.Child("Location");
        global.mapLocationService = location.Add(new MapLocationService());
        global.currentLocationManager = location.Add(new CurrentLocationManager());
        global.contentManager = root.Child("Progress").Add(new ContentManager());

        Layers.Define(LayerNumber, LayerName);
        var world = root.Child("World");
        var colours = new MapColours(global.settings!.theme);
        var camera = AddCamera(root, colours);
        var renderer = global.mapRenderer = world.Add(new MapRenderer(camera));
        var ground = world.Child("Ground");
        ground.Layer = LayerNumber;

        var markers = world.Child("Markers");
        global.mapController = world.Add(new MapController
        {
            mapParent = world,
            stationMarkersParent = markers,
            userLocationMarker = UserLocationMarkerController.Build(world, renderer, global.settings.theme!),
            mapRenderer = renderer,
            stationMarkerTemplate = global.settings.stationMarkerTemplate ?? StationMarkerBehaviour.Template,
        });
        global.stationClusteringManager = markers.Add(new StationClusteringManager(global.mapController));
        var movement = camera.Node.Add(new MapCameraMovementController(renderer));
        var touch = root.Child("Touch");
        touch.Add(new MapTouch(camera));
        global.mapUIController = MapUIController.Build(root, global, movement, touch);
        ground.Add(new GroundSurface(renderer, colours));
    }

    /// <summary>Looks straight down with north at the top.</summary>
    private static Camera AddCamera(Node root, MapColours colours)
    {
        var node = root.Child("Camera");
        node.LocalPosition = new(0, CameraHeight, 0);
        node.LocalAngles = new(90, 0, 0);
        return node.Add(new Camera { Orthographic = true, LayerMask = 1 << LayerNumber, Background = colours.Ground, Near = 0.1f, Far = CameraHeight * 2 });
    }
}
