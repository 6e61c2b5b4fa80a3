namespace Lumavo.Map;

/// <summary>
/// Where on the map the path to the scene ends. The camera view knows where that is from the visitor, and a mean over their
/// positions brings it to rest; before that the scene's stored place has to do.
/// </summary>
internal sealed class PathEnd
{
    /// <summary>Seconds over which the mean is taken, once there are so many, and the metres by which it must have gone elsewhere.</summary>
    private const float Memory = 8, LeastMove = 1;

    private Node? end;
    private MapPoint mean;
    private float known;

    public MapPoint? Place { get; private set; }

    private static Global Global => Global.Instance;

    /// <summary>Many scenes have no place of their own.</summary>
    private static MapPoint? Stored => Global.contentManager is { currentStation: { } station, currentScene: { } scene }
        ? scene is not { latitude: 0, longitude: 0 } && GeoLocation.IsOnEarth(scene.latitude, scene.longitude)
            ? MapPoint.At(scene.latitude, scene.longitude)
            : MapPoint.At(station.latitude, station.longitude)
        : null;

    public void Look()
    {
        var now = Global.arSceneManager.GetNavigationTarget(onlyIfMoved: false);
        if (now?.Parent?.Name != Global.contentManager.currentScene?.sceneID || !Global.currentLocationManager.IsLocationFresh
            || ARSceneManager.PlaceOnEarth(now!) is not { } seen)
        {
            (end, Place) = (null, Stored);
            return;
        }
        var place = MapPoint.At(seen);
        if (now != end) (end, known, mean, Place) = (now, 0, place, place);
        known = Math.Min(known + Clock.Delta, Memory);
        if (known > 0) mean += (place - mean) * Math.Min(1, Clock.Delta / known);
        if ((mean - Place!.Value).Length > LeastMove * mean.Stretch) Place = mean;
    }
}
