namespace Lumavo.Engine;

public enum LocationStatus { Stopped, Initialising, Running, Failed }

public readonly record struct LocationFix(double Latitude, double Longitude, double Altitude, float HorizontalAccuracy, float VerticalAccuracy, DateTime Time);

/// <summary>Satellite position and compass, fed by the simulated visitor.</summary>
public static class Location
{
    private static float leastDistance;

    static Location() => Host.OnReset(() =>
    {
        Status = LocationStatus.Stopped;
        Fix = default;
        TrueHeading = leastDistance = 0;
        EnabledByUser = true;
    });

    /// <summary>The device's own switch.</summary>
    public static bool EnabledByUser { get; set; } = true;

    public static LocationStatus Status { get; private set; }
    public static LocationFix Fix { get; private set; }

    /// <summary>Degrees clockwise from true north.</summary>
    public static float TrueHeading { get; private set; }

    private static bool IsAllowed => EnabledByUser && Permissions.StateOf(DevicePermission.Location) == PermissionState.Granted;

    /// <summary>Accuracy wanted and least distance between two positions, in metres.</summary>
    public static void Start(float accuracy = 5, float distance = 1)
    {
        leastDistance = distance;
        if (!IsAllowed) Status = LocationStatus.Failed;
        else if (Status != LocationStatus.Running) Status = LocationStatus.Initialising;
    }

    public static void Stop() => Status = LocationStatus.Stopped;

    /// <summary>The simulated visitor stands here; none is a lost signal, which leaves the last position.</summary>
    public static void Feed(LocationFix? fix, float trueHeading)
    {
        TrueHeading = trueHeading;
        if (Status is LocationStatus.Stopped or LocationStatus.Failed) return;
        if (!IsAllowed)
        {
            Status = LocationStatus.Failed;
            return;
        }
        if (fix is not { } here) return;
        if (Status == LocationStatus.Initialising || Metres(Fix, here) >= leastDistance || here.HorizontalAccuracy < Fix.HorizontalAccuracy) Fix = here;
        Status = LocationStatus.Running;
    }

    private static double Metres(LocationFix a, LocationFix b)
    {
        const double perDegree = 111_320;
        double north = (b.Latitude - a.Latitude) * perDegree;
        double east = (b.Longitude - a.Longitude) * perDegree * Math.Cos(a.Latitude * Math.PI / 180);
        return Math.Sqrt(north * north + east * east);
    }
}
