using System.Numerics;

namespace Lumavo.General;

/// <summary>Where the visitor stands, and how far everything is.</summary>
public sealed partial class CurrentLocationManager : Component
{
    /// <summary>Metres within which a station lets visitors in, and within which they are there.</summary>
    internal const double CloseEnough = 200, Arrived = 15;

    internal const double MetresPerMinute = 84;

    /// <summary>The visitor's position; where the map starts until the device knows better.</summary>
    public double currentLatitude, currentLongitude;

    public double lastGPSLatitude, lastGPSLongitude;
    public double lastGlobalLatitude, lastGlobalLongitude;

    /// <summary>Positions arrive, or never will.</summary>
    public bool isGPSInitialized;

    /// <summary>The way into AR is under way, or AR is on.</summary>
    public bool isCameraUIStarted;

    public bool arWasClosedManually;
    public float lastObjectsOriginOffset;
    public bool didApplyWorldmap, didTryDownloadingWorldmapForCurrentScene;
    public bool isDatabaseDownloaded, isDatabaseDownloading;

    /// <summary>Metres from the current station beyond which the visitor hears that it is far away.</summary>
    public float stationDistanceWarning = 1000;

    public bool resetCheckHandlerAdded;

    /// <summary>Where the camera stood when the position was last taken from AR.</summary>
    public Vector3 lastARCameraPosition;

    private string? _downloadDatabaseFromUser;

    public bool updateLocationUsingAR
    {
        get;
        set
        {
            field = value;
            if (Camera.Main is { } eye) lastARCameraPosition = eye.Node.Position;
        }
    } = true;

    public bool IsLocationPermissionDenied { get; private set; }

    /// <summary>The device has told where the visitor is, and still may.</summary>
    public bool IsLocationKnown => isGPSInitialized && !IsLocationPermissionDenied;

    /// <summary>What is told about it, metres and minutes, still holds.</summary>
    public bool IsLocationFresh => IsLocationKnown && !Global.mapLocationService.IsSilent;

    /// <summary>Another login brings another database.</summary>
    public string? DownloadDatabaseFromUser
    {
        get => _downloadDatabaseFromUser;
        set
        {
            bool isNew = _downloadDatabaseFromUser != value;
            _downloadDatabaseFromUser = value;
            if (!isNew || value is null) return;
            isDatabaseDownloaded = false;
            Global.databaseManager.DownloadDatabaseFromLogin(value).Forget();
        }
    }

    private static Global Global => Global.Instance;

    public Location.GeoLocation GetCurrentLocation() => new(currentLatitude, currentLongitude);

    /// <summary>Metres along the great circle.</summary>
    public static double GeoDistance(double latitude, double longitude, double otherLatitude, double otherLongitude)
    {
        double from = double.DegreesToRadians(latitude), to = double.DegreesToRadians(otherLatitude);
        double north = Math.Sin((to - from) / 2), east = Math.Sin(double.DegreesToRadians(otherLongitude - longitude) / 2);
        double chord = north * north + Math.Cos(from) * Math.Cos(to) * east * east;
        return 2 * Location.GeoLocation.EarthRadius * Math.Atan2(Math.Sqrt(chord), Math.Sqrt(1 - chord));
    }

    /// <summary>Metres to the north and to the east; negative the other way.</summary>
    public static (double x, double y) GeoDistanceSignedVec(double latitude, double longitude, double otherLatitude, double otherLongitude)
    {
        double north = GeoDistance(latitude, longitude, otherLatitude, longitude), east = GeoDistance(latitude, longitude, latitude, otherLongitude);
        return (latitude > otherLatitude ? -north : north, longitude > otherLongitude ? -east : east);
    }

    /// <summary>"180.0 m" or "1.2 km" in the visitor's language.</summary>
    public static string FormatDistance(double distance) => distance > 1000
        ? $"{(distance / 1000).ToString("0.0", Localisation.Culture)} {Unit("Distance.Kilometres", "km")}"
        : $"{distance.ToString("0.0", Localisation.Culture)} {Unit("Distance.Metres", "m")}";

    private static string Unit(string term, string sign) => Localisation.Translate(term) is { Length: > 0 } own ? own : sign;

    /// <summary>Metres from the visitor.</summary>
    internal double DistanceTo(StationRecord station) => GeoDistance(currentLatitude, currentLongitude, station.latitude, station.longitude);

    /// <summary>Metres, or -1 without a current station.</summary>
    public double GetDistanceToCurrentStation() => Global.Instance.contentManager.currentStation is { } station ? DistanceTo(station) : -1;

    /// <summary>Whether a visitor may enter the station from where they stand.</summary>
    internal bool IsCloseEnoughTo(StationRecord station) =>
        Global.arCalibrationManager.UseCloudAnchors ? IsUserCloseEnoughForECA() : DistanceTo(station) < CloseEnough;

    /// <summary>Anchors in the place can only be found near them.</summary>
    public bool IsUserCloseEnoughForECA() => !Global.settings.requireUserCloseEnough
        || Global.previewPanelController.lastPreviewedStation is { } station && DistanceTo(station) < CloseEnough;
}
