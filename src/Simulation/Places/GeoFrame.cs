using System.Numerics;

namespace Lumavo.Simulation.Places;

/// <summary>Ties a place's metres (x, z) to latitude and longitude.</summary>
/// <param name="Latitude">Latitude of the place's zero point.</param>
/// <param name="Longitude">Longitude of the place's zero point.</param>
/// <param name="Altitude">Height of the place's zero point above the sea, in metres.</param>
/// <param name="North">Heading, in degrees from true north, towards which the place's z axis points.</param>
public sealed record GeoFrame(double Latitude, double Longitude, double Altitude = 0, double North = 0)
{
    private const double MetresPerDegree = 6378137 * Math.PI / 180;

    private double MetresPerLongitude => MetresPerDegree * Math.Cos(Latitude * Math.PI / 180);

    public (double Latitude, double Longitude) ToGeo(double x, double z)
    {
        var (sin, cos) = Math.SinCos(North * Math.PI / 180);
        var east = x * cos + z * sin;
        var north = z * cos - x * sin;
        return (Latitude + north / MetresPerDegree, Longitude + east / MetresPerLongitude);
    }

    public (double X, double Z) ToPlace(double latitude, double longitude)
    {
        var (sin, cos) = Math.SinCos(North * Math.PI / 180);
        var east = (longitude - Longitude) * MetresPerLongitude;
        var north = (latitude - Latitude) * MetresPerDegree;
        return (east * cos - north * sin, north * cos + east * sin);
    }

    public Vector2 ToPlaceVector(double latitude, double longitude)
    {
        var (x, z) = ToPlace(latitude, longitude);
        return new Vector2((float)x, (float)z);
    }
}
