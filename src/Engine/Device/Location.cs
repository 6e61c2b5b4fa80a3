namespace Lumavo.Engine;

public enum LocationStatus { Stopped, Initialising, Running, Failed }

public readonly record struct LocationFix(double Latitude, double Longitude, double Altitude, float HorizontalAccuracy, float VerticalAccuracy, DateTime Time);

/// <summary>Satellite position and compass, fed by the simulated visitor.</summary>
public static class Location
{
    static Location() => Host.OnReset(() =>
    {
        Status = LocationStatus.Stopped;
        Fix = default;
        TrueHeading = 0;
        EnabledByUser = true;
    });

    /// <summary>The device's own switch.</summary>
    public static bool EnabledByUser { get; set; } = true;

    public static LocationStatus Status { get; internal set; }
    public static LocationFix Fix { get; internal set; }

    /// <summary>Degrees clockwise from true north.</summary>
    public static float TrueHeading { get; internal set; }

    /// <summary>Accuracy wanted and least distance between two positions, in metres.</summary>
    public static void Start(float accuracy = 5, float distance = 1) => throw new NotImplementedException();

    public static void Stop() => throw new NotImplementedException();

    /// <summary>The simulated visitor stands here; none is a lost signal.</summary>
    public static void Feed(LocationFix? fix, float trueHeading) => throw new NotImplementedException();
}
