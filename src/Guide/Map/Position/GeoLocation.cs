namespace Lumavo.Location;

/// <summary>A place on the earth, in degrees.</summary>
public sealed class GeoLocation(double latitude, double longitude)
{
    /// <summary>Metres, at the equator.</summary>
    internal const double EarthRadius = 6378137;

    public double latitude = latitude, longitude = longitude;

    /// <summary>No number, or one beyond a pole, is no place.</summary>
    internal static bool IsOnEarth(double latitude, double longitude) => Math.Abs(latitude) <= 90 && Math.Abs(longitude) <= 360;

    /// <summary>Moves it to the north and to the east.</summary>
    public void AddMeters(double latMeters, double longMeters)
    {
        double parallel = Math.Cos(double.DegreesToRadians(latitude));
        latitude += double.RadiansToDegrees(latMeters / EarthRadius);
        longitude += double.RadiansToDegrees(longMeters / EarthRadius) / parallel;
    }

    public override string ToString() => $"{latitude:f5}, {longitude:f5}";
}
