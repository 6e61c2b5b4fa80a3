namespace Lumavo.Map;

/// <summary>A point of the flat world map (web Mercator), in metres as they are at the equator; y grows to the north.</summary>
public readonly record struct MapPoint(double X, double Y)
{
    private const double EarthRadius = GeoLocation.EarthRadius;

    /// <summary>Each side of the map, which is square.</summary>
    public const double WorldSize = 2 * Math.PI * EarthRadius;

    public static MapPoint At(double latitude, double longitude) => new(
        EarthRadius * double.DegreesToRadians(longitude),
        EarthRadius * Math.Log(Math.Tan(Math.PI / 4 + double.DegreesToRadians(latitude) / 2)));

    public static MapPoint At(GeoLocation place) => At(place.latitude, place.longitude);

    public GeoLocation ToGeo() => new(
        double.RadiansToDegrees(2 * Math.Atan(Math.Exp(Y / EarthRadius)) - Math.PI / 2), double.RadiansToDegrees(X / EarthRadius));

    /// <summary>How much longer distances are on the map than on the ground here.</summary>
    public double Stretch => Math.Cosh(Y / EarthRadius);

    /// <summary>From the map's origin, for the way between two points.</summary>
    public double Length => Math.Sqrt(X * X + Y * Y);

    /// <summary>The same way as seen by somebody who has turned right by so many degrees.</summary>
    public MapPoint SeenFrom(float bearing)
    {
        var (sine, cosine) = Math.SinCos(double.DegreesToRadians(bearing));
        return new(X * cosine - Y * sine, X * sine + Y * cosine);
    }

    public static MapPoint operator +(MapPoint a, MapPoint b) => new(a.X + b.X, a.Y + b.Y);
    public static MapPoint operator -(MapPoint a, MapPoint b) => new(a.X - b.X, a.Y - b.Y);
    public static MapPoint operator *(MapPoint point, double factor) => new(point.X * factor, point.Y * factor);
}
