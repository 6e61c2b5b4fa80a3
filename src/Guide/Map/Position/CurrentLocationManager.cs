namespace Lumavo.General;

/// <summary>Where the visitor stands, and how far everything is.</summary>
public sealed partial class CurrentLocationManager : Component
{
    private const double EarthRadius = 6378137;

    public double currentLatitude, currentLongitude;
    public double lastGPSLatitude, lastGPSLongitude;
    public double lastGlobalLatitude, lastGlobalLongitude;

    /// <summary>Positions arrive, or never will.</summary>
    public bool isGPSInitialized;

    /// <summary>The way into AR is under way, or AR is on.</summary>
    public bool isCameraUIStarted;

    public bool arWasClosedManually;
    public float lastObjectsOriginOffset;

    public bool IsLocationPermissionDenied { get; set; }

    public Location.GeoLocation GetCurrentLocation() => new(currentLatitude, currentLongitude);

    /// <summary>Metres along the great circle.</summary>
    public static double GeoDistance(double latitude, double longitude, double otherLatitude, double otherLongitude)
    {
        double from = double.DegreesToRadians(latitude), to = double.DegreesToRadians(otherLatitude);
        double north = Math.Sin((to - from) / 2), east = Math.Sin(double.DegreesToRadians(otherLongitude - longitude) / 2);
        double chord = north * north + Math.Cos(from) * Math.Cos(to) * east * east;
        return 2 * EarthRadius * Math.Atan2(Math.Sqrt(chord), Math.Sqrt(1 - chord));
    }

    /// <summary>"180.0 m" or "1.2 km" in the visitor's language.</summary>
    public static string FormatDistance(double distance) => distance > 1000
        ? (distance / 1000).ToString("0.0", Localisation.Culture) + " km"
        : distance.ToString("0.0", Localisation.Culture) + " m";

    /// <summary>Metres, or -1 without a current station.</summary>
    public double GetDistanceToCurrentStation() => Global.Instance?.contentManager?.currentStation is { } station
        ? GeoDistance(currentLatitude, currentLongitude, station.latitude, station.longitude)
        : -1;
}
