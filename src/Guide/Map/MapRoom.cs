/*
 * Builds the map from settings and links its parts through Global and events. Build creates
 * services, camera, renderer, controllers and ground in dependency order, and stores the shared
 * ones on Global, where later steps and MapController look them up. From then on events carry the
 * work: new station markers, a finished clustering or a finished directions query refreshes the
 * ground surface, which asks through a callback which places are covered. Taps that meet no
 * enabled touchable close the spread of the clustering manager.
 */
namespace Lumavo.General;

public sealed partial class Global
{
    public ContentManager contentManager { get => Given(field); set; } = null!;
    public CurrentLocationManager currentLocationManager { get => Given(field); set; } = null!;
    public MapLocationService mapLocationService { get => Given(field); set; } = null!;
    public MapRenderer mapRenderer { get => Given(field); set; } = null!;
    public MapController mapController { get => Given(field); set; } = null!;
    public MapUIController mapUIController { get => Given(field); set; } = null!;
    public StationClusteringManager stationClusteringManager { get => Given(field); set; } = null!;

    /// <summary>
    /// Set inside MapUIController.Build, so it has no value until that step of MapRoom.Build has
    /// run.
    /// </summary>
    public Node centerOnUserButton { get => Given(field); set; } = null!;
    /// <summary>Only editions whose map offers the nearest scene have it.</summary>
    public RawImage? viewClosestSceneButtonThumbnail;
}

/// <summary>
/// The map, where on it the visitor stands, and how far they have come in the tour. The map is a small world on a layer of its own,
/// below a camera of its own.
/// </summary>
public static class MapRoom
{
    public const string LayerName = "Map";

    private const int LayerNumber = 9;
    private const float CameraHeight = 10;

    /// <summary>
    /// Needs global.settings with a theme and with starting coordinates that parse as invariant
    /// numbers, because the city title is built even where it will not be shown.
    /// </summary>
    public static void Build(Node root, Global global)
    {
        var location = root.Child("Location");
        global.mapLocationService = location.Add(new MapLocationService());
        global.currentLocationManager = location.Add(new CurrentLocationManager());
        global.contentManager = root.Child("Progress").Add(new ContentManager());

        Layers.Define(LayerNumber, LayerName);
        var world = root.Child("World");
        var colours = new MapColours(global.settings.theme);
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
            cityTitle = AddCityTitle(world, renderer, global.settings),
            adminGpsMarker = AddAdminMarker(world, renderer, global.settings.theme!),
        });
        var way = world.Child("Way");
        var line = way.Add(new DirectionsLineRendererManager(renderer));
        MapMaterials.PutOnMap(way);
        var directions = world.Add(new DirectionsController(renderer, line));
        // Must be assigned before the touch handler below is attached: CloseSpread is bound to the
        // instance found at that moment, not looked up again at each tap.
        global.stationClusteringManager = markers.Add(new StationClusteringManager(global.mapController));
        var movement = camera.Node.Add(new MapCameraMovementController(renderer));
        var touch = root.Child("Touch");
        touch.Add(new MapTouch(camera)).GroundTouched += global.stationClusteringManager.CloseSpread;
        global.mapUIController = MapUIController.Build(root, global, movement, touch);
        if (global.settings.useMiniMap) MiniMapViewController.Build(root.Child("Mini Map"), global);
        // A null or empty address selects the plan source; any other text goes to the tile source.
        GroundSource source = global.settings.mapTileAddress is { Length: > 0 } address ? new TileSource(address) : new PlanSource(colours);
        // Evaluated at each call, so it reflects the markers of that moment. The surface adds the
        // places of the directions itself; other callers of OnTop do not get them.
        global.mapController.OnTop = () => Covered(global).Concat(line.Covered());
        var surface = ground.Add(new GroundSurface(renderer, source, colours, () => global.mapController.OnTop().Concat(directions.Covered()), directions.Lines));
        directions.OnDirectionsQueryFinished += surface.Refresh;
        // Handlers run in the order they are added, so the surface refreshes before the tours are
        // shown. Neither runs when the database has no station list, as CreateStationMarkers then
        // returns before raising the event.
        global.mapController.OnStationMarkersCreated += surface.Refresh;
        global.mapController.OnStationMarkersCreated += directions.ShowTours;
        global.stationClusteringManager.OnClusteringFinished += surface.Refresh;
    }

    /// <summary>
    /// Runs lazily while the caller enumerates, so stationMarkers must not be changed during the
    /// loop. Hidden markers give nothing, a visible one may give several places, and a cluster
    /// gives one, or none without a marker behaviour.
    /// </summary>
    private static IEnumerable<MarkedPlace> Covered(Global global)
    {
        foreach (var marker in global.mapController.stationMarkers)
            if (marker.markerIsVisible)
                foreach (var place in marker.Covered()) yield return place;
        foreach (var cluster in global.stationClusteringManager.Clusters)
            if (cluster.clusterMarkerBehaviour is { } marker) yield return marker.Covered;
    }

    /// <summary>The town's name, which the edition's term gives; it appears when the map is ready.</summary>
    private static Node AddCityTitle(Node world, MapRenderer renderer, ProjectConfiguration settings)
    {
        var node = world.Child("City title");
        node.LocalAngles = new(90, 0, 0);
        var text = node.Add(new WorldText
        {
            Size = 0.8f, Weight = 700,
            Colour = settings.theme!.GetColor("ViewForegroundColor"), SharedMaterial = MapMaterials.HaloedText,
        });
        node.Add(new Localise { Term = "Map.CityTitle" });
        node.Add(new TitleManager(renderer) { title = text, titleGeoLocation = MapController.StartOf(settings) });
        MapMaterials.PutOnMap(node);
        // Stays hidden until MapController.EnableTitle switches it on, one second after
        // InitUserLocation, and only if showCityTitle is set.
        node.Active = false;
        return node;
    }

    /// <summary>Shows a maker of tours where a device says that it is.</summary>
    private static Node AddAdminMarker(Node world, MapRenderer renderer, ThemeConfiguration theme)
    {
        var node = world.Child("Admin marker");
        node.LocalAngles = new(90, 0, 0);
        node.Add(new MeshRenderer { Mesh = MapShapes.Dot(0.12f), SharedMaterial = MapMaterials.Flat(theme.GetColor("NotificationWarningColor")) });
        // Must sit on this very node, since PlaceAdminGpsMarker looks for it there, then activates
        // the node and places it.
        node.Add(new AdminMarkersManager(renderer));
        MapMaterials.PutOnMap(node);
        node.Active = false;
        return node;
    }

    /// <summary>Looks straight down with north at the top.</summary>
    private static Camera AddCamera(Node root, MapColours colours)
    {
        var node = root.Child("Camera");
        node.LocalPosition = new(0, CameraHeight, 0);
        node.LocalAngles = new(90, 0, 0);
        // The mask is 1 << 9 = 512, so only the map's layer is drawn. MapTouch uses the same mask,
        // so a collider on another layer gets no taps. From height 10 the range of 0.1 to 20 puts
        // the ground at height 0 in its middle.
        return node.Add(new Camera { Orthographic = true, LayerMask = 1 << LayerNumber, Background = colours.Ground, Near = 0.1f, Far = CameraHeight * 2 });
    }
}
