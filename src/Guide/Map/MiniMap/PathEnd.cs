namespace Lumavo.Map;

/// <summary>
/// Where on the map the path to the scene ends. The camera view knows where that is from the visitor, and a mean over their
/// positions brings it to rest; before that the scene's stored place has to do.
/// </summary>
internal sealed class PathEnd
{
    private const double BetweenLooks = 0.25;

    /// <summary>Looks over which the mean is taken, once there are so many.</summary>
    private const int Memory = 32;

    /// <summary>The metres by which it must have gone elsewhere.</summary>
    private const float LeastMove = 1;

    private Node? end;
    private MapPoint mean;
    private int known;
    private double looked = double.NegativeInfinity;

    public MapPoint? Place { get; private set; }

    private static Global Global => Global.Instance;

    /// <summary>Many scenes have no place of their own.</summary>
    private static MapPoint? Stored => Global.contentManager is { currentStation: { } station, currentScene: { } scene }
        ? scene is not { latitude: 0, longitude: 0 } && GeoLocation.IsOnEarth(scene.latitude, scene.longitude)
            ? MapPoint.At(scene.latitude, scene.longitude)
            : MapPoint.At(station.latitude, station.longitude)
        : null;

    /// <summary>It hardly moves, and the scene may hold hundreds of things among which it is to be found.</summary>
    public bool IsLookDue => Clock.Time >= looked + BetweenLooks;

    public void Look()
    {
        looked = Clock.Time;
        if (Global.arSceneManager.GetNavigationTarget(onlyIfMoved: false) is not { } now
            || now.Parent?.Name != Global.contentManager.currentScene?.sceneID
            || !Global.currentLocationManager.IsLocationFresh || ARSceneManager.PlaceOnEarth(now) is not { } seen)
        {
            (end, Place) = (null, Stored);
            return;
        }
        var place = MapPoint.At(seen);
        if (now != end) (end, known, mean, Place) = (now, 0, place, place);
        known = Math.Min(known + 1, Memory);
        mean += (place - mean) * (1.0 / known);
        if ((mean - Place!.Value).Length > LeastMove * mean.Stretch) Place = mean;
    }
}
