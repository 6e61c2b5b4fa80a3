using System.Numerics;

namespace Lumavo.Map;

/// <summary>The visitor on the map: a dot that glides after them, a cone where they look, a ring as wide as the doubt.</summary>
public sealed partial class UserLocationMarkerController(MapRenderer map) : Component
{
    /// <summary>Seconds in which the dot has gone most of the way to a new position.</summary>
    private const float GlideTime = 0.25f;

    /// <summary>Metres beyond which the dot jumps instead.</summary>
    private const double LongestGlide = 300;

    /// <summary>Metres and degrees that nobody sees: what is so near has arrived, and the map can rest.</summary>
    private const double LeastGlide = 0.02;
    private const float LeastTurn = 0.1f;

    /// <summary>Turns with the visitor.</summary>
    public Node? rotateParent;

    /// <summary>Grows with the doubt about the position.</summary>
    public Node? userLocationAccuracyParent;

    public GeoLocation userLocation = new(0, 0);
    public float spawnScale = 1;
    public bool firstLocationUpdate = true;

    /// <summary>Where the dot is on its way.</summary>
    public MapPoint Shown { get; private set; }

    private float heading;

    protected override void OnLateUpdate()
    {
        var (location, service) = (Global.Instance.currentLocationManager, Global.Instance.mapLocationService);
        if ((userLocation.latitude, userLocation.longitude) != (location.currentLatitude, location.currentLongitude)) userLocation = location.GetCurrentLocation();
        var wanted = MapPoint.At(userLocation);
        float share = 1 - MathF.Exp(-Clock.Delta / GlideTime);
        var way = wanted - Shown;
        bool glides = !firstLocationUpdate && Math.Abs(way.X) + Math.Abs(way.Y) is > LeastGlide and < LongestGlide;
        Shown = glides ? Shown + way * share : wanted;
        firstLocationUpdate = false;
        Node.LocalPosition = map.ToWorld(Shown) with { Y = Height };
        Node.LocalScale = new Vector3(spawnScale);

        bool isKnown = service.isPositionInited && !location.IsLocationPermissionDenied;
        foreach (var part in Node.Children) part.Active = isKnown && !(service.IsSilent && part == userLocationAccuracyParent);
        dot.SharedMaterial = service.IsSilent ? pale : clear;
        Turn(service, share);
        ShowAccuracy(service);
    }

    private void Turn(MapLocationService service, float share)
    {
        if (rotateParent is null) return;
        float way = Angles.Difference(heading, service.trueHeading);
        heading = MathF.Abs(way) > LeastTurn ? heading + way * share : service.trueHeading;
        rotateParent.LocalAngles = new(0, 0, map.Bearing - heading);
    }

    private void ShowAccuracy(MapLocationService service)
    {
        if (userLocationAccuracyParent is null) return;
        float radius = (float)(service.currentAccuracy * Shown.Stretch / map.MetresPerUnit);
        userLocationAccuracyParent.LocalScale = new Vector3(MathF.Max(radius, LeastRing));
    }
}
