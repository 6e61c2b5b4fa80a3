namespace Lumavo.Map;

/// <summary>Shows the way on foot from the visitor to the current station, as the device's own map knows it.</summary>
public sealed partial class DirectionsController(MapRenderer map, DirectionsLineRendererManager directionsLineRendererManager) : Component
{
    /// <summary>Metres that the visitor walks between two questions.</summary>
    private const double AskAgainAfter = 5;

    private WalkingNet? _directions;
    private (MapPoint From, MapPoint To)? asked;

    /// <summary>The map of which the ways were asked for; whoever travels finds another one on the device.</summary>
    private string? file;

    public bool isWaitingForDirectionsQuery { get; private set; }

    /// <summary>The way that is shown.</summary>
    public WalkingRoute? Route { get; private set; }

    public event Action? OnDirectionsQueryFinished;

    protected override void OnStarted()
    {
        if (Global.Instance.settings.useMapDirections) Global.Instance.mapLocationService.OnLocationPermissionDeniedChanged += _ => ShowTours();
    }

    protected override void OnUpdate()
    {
        if (file != Device.MapFile && Global.Instance.settings.useMapDirections) Read(file = Device.MapFile).Forget();
        if (_directions is null || isWaitingForDirectionsQuery) return;
        if (Wanted() is not { } wanted)
        {
            if (asked is not null) directionsLineRendererManager.ClearWaypointsAndLines();
            (asked, Route) = (null, null);
            return;
        }
        if (asked is { } last && last.To == wanted.To && (last.From - wanted.From).Length < AskAgainAfter * wanted.From.Stretch) return;
        asked = wanted;
        Ask(_directions, wanted.From, wanted.To);
    }

    private async Task Read(string? plan)
    {
        if (plan is null || !File.Exists(plan)) return;
        try
        {
            var net = await Work.Run(() => WalkingNet.Read(File.ReadAllText(plan)), Alive);
            if (file != plan) return;
            (_directions, asked) = (net, null);
            foreach (var way in ways.Values) way.Node.Destroy();
            ways.Clear();
            ShowTours();
        }
        catch (OperationCanceledException)
        {
            // The map has gone before it was read.
        }
        catch (Exception error) when (error is IOException or System.Text.Json.JsonException)
        {
            Log.Warning($"The map {plan} tells no ways: {error.Message}");
        }
    }

    /// <summary>To the current station, or with the small map on to the scene that waits there.</summary>
    private (MapPoint From, MapPoint To)? Wanted()
    {
        if (Global.Instance is not { contentManager.currentStation: { isHomeStation: false } station } global) return null;
        if (global.currentLocationManager is not { IsLocationKnown: true } location) return null;
        var here = MapPoint.At(location.currentLatitude, location.currentLongitude);
        if (map.IsSmall) return global.mapController.PathEnd is { } end ? (here, end) : null;
        if (global.arCalibrationManager.IsAREnabled || location.DistanceTo(station) < CurrentLocationManager.Arrived) return null;
        return (here, MapPoint.At(station.latitude, station.longitude));
    }

    private async void Ask(WalkingNet net, MapPoint from, MapPoint to)
    {
        isWaitingForDirectionsQuery = true;
        try
        {
            Route = await Work.Run(() => net.Find(from, to), Alive);
        }
        catch (OperationCanceledException)
        {
            return;
        }
        isWaitingForDirectionsQuery = false;
        if (Route is null) directionsLineRendererManager.ClearWaypointsAndLines();
        else directionsLineRendererManager.Show(Route.Points);
        OnDirectionsQueryFinished.Raise();
    }
}
