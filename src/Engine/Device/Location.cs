namespace Lumavo.Engine;

public enum LocationStatus { Stopped, Initialising, Running, Failed }

public readonly record struct LocationFix(double Latitude, double Longitude, double Altitude, float HorizontalAccuracy, float VerticalAccuracy, DateTime Time);

/// <summary>Satellite position and compass, fed by the simulated visitor.</summary>
public static class Location
{
    private const double MetresPerDegree = 111_195, Patience = 20;

    private static LocationFix? place;
    private static float heading, leastDistance;
    private static DateTime? moment;
    private static double startedAt, heardAt;

    static Location() => Host.OnReset(() =>
    {
        Status = LocationStatus.Stopped;
        Fix = default;
        TrueHeading = heading = 0;
        EnabledByUser = true;
        place = null;
        moment = null;
    });

    /// <summary>The device's own switch.</summary>
    public static bool EnabledByUser { get; set; } = true;

    public static LocationStatus Status { get; private set; }

    /// <summary>The last one told; it stays when the signal is lost.</summary>
    public static LocationFix Fix { get; private set; }

    /// <summary>Seconds since the receiver last knew where it is.</summary>
    public static double Silence => Status == LocationStatus.Running ? Clock.RealTime - heardAt : 0;

    /// <summary>Degrees clockwise from true north.</summary>
    public static float TrueHeading { get; private set; }

    /// <summary>What time it is outside, in UTC: somebody who tries a place may have turned its sun on.</summary>
    public static DateTime Moment => moment ?? Clock.UtcNow;

    /// <summary>Accuracy wanted and least distance between two positions, in metres.</summary>
    public static void Start(float accuracy = 5, float distance = 1)
    {
        leastDistance = distance;
        if (Status is LocationStatus.Initialising or LocationStatus.Running) return;
        startedAt = Clock.RealTime;
        Status = IsAllowed ? LocationStatus.Initialising : LocationStatus.Failed;
    }

    public static void Stop() => Status = LocationStatus.Stopped;

    /// <summary>The simulated visitor stands here; none is a lost signal.</summary>
    public static void Feed(LocationFix? fix, float trueHeading, DateTime? outside = null)
    {
        moment = outside;
        place = fix;
        heading = trueHeading;
    }

    /// <summary>Step 2: takes over what the device's receiver knows.</summary>
    internal static void Step()
    {
        if (Status is LocationStatus.Stopped or LocationStatus.Failed) return;
        if (!IsAllowed)
        {
            Status = LocationStatus.Failed;
            return;
        }
        TrueHeading = heading;
        if (place is { } now) Take(now);
        else if (Status == LocationStatus.Initialising && Clock.RealTime - startedAt > Patience) Status = LocationStatus.Failed;
    }

    private static bool IsAllowed => EnabledByUser && Permissions.StateOf(DevicePermission.Location) == PermissionState.Granted;

    private static void Take(LocationFix now)
    {
        heardAt = Clock.RealTime;
        if (Status == LocationStatus.Running && Distance(Fix, now) < leastDistance) return;
        Fix = now;
        Status = LocationStatus.Running;
    }

    private static double Distance(LocationFix a, LocationFix b)
    {
        var north = (b.Latitude - a.Latitude) * MetresPerDegree;
        var east = (b.Longitude - a.Longitude) * MetresPerDegree * Math.Cos(a.Latitude * Math.PI / 180);
        return Math.Sqrt(north * north + east * east);
    }
}
