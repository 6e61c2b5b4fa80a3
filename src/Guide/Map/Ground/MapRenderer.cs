using System.Numerics;

namespace Lumavo.Map;

/// <summary>
/// Where the map looks, and where places lie in its world. The world's origin is the middle of the view, x points to the
/// right of the screen, z to its top; a hundred units of the interface make one of its own.
/// </summary>
public sealed class MapRenderer(Camera camera) : Component
{
    /// <summary>That many units of the interface make one of the map's world.</summary>
    public const float InterfaceUnits = 100;

    /// <summary>One at zoom 0 holds a 256th of the world; it is as large as three units of the interface on every device.</summary>
    public const float MapPixel = 3 / InterfaceUnits;

    private const double PixelsAtZoomZero = 256;

    private double sine, cosine = 1;

    /// <summary>The ground is known, and the map can be shown.</summary>
    public bool IsInitialized { get; internal set; }

    /// <summary>The ground has been painted for the first time.</summary>
    public bool IsPainted { get; internal set; }

    public MapPoint Centre { get; private set; }
    public float Zoom { get; private set; } = 12;

    /// <summary>The direction that lies at the top, in degrees from north to the east; -180 to 180.</summary>
    public float Bearing { get; private set; }

    /// <summary>Grows whenever the map shows another part or size.</summary>
    public int Version { get; private set; }

    public double MetresPerPixel { get; private set; } = MetresPerPixelAt(12);

    /// <summary>Metres of the flat map in one unit of the world.</summary>
    public double MetresPerUnit => MetresPerPixel / MapPixel;

    public static double MetresPerUnitAt(float zoom) => MetresPerPixelAt(zoom) / MapPixel;

    /// <summary>Interface units of the picture into which the map is drawn for now; none draws it on the whole screen.</summary>
    public float? SmallHeight { get; set; }

    public bool IsSmall => SmallHeight is not null;

    /// <summary>Width and height of the view in world units.</summary>
    public Vector2 ViewSize => new(camera.HalfHeight * 2 * camera.Aspect, camera.HalfHeight * 2);

    public Camera Camera => camera;

    private static double MetresPerPixelAt(float zoom) => MapPoint.WorldSize / PixelsAtZoomZero / Math.Pow(2, zoom);

    public void SetView(MapPoint centre, float zoom)
    {
        if (centre == Centre && zoom == Zoom) return;
        if (zoom != Zoom) MetresPerPixel = MetresPerPixelAt(zoom);
        (Centre, Zoom) = (centre, zoom);
        Version++;
    }

    /// <summary>Turns the view about its middle.</summary>
    public void Turn(float bearing)
    {
        bearing = Angles.Difference(0, bearing);
        if (bearing == Bearing) return;
        Bearing = bearing;
        (sine, cosine) = Math.SinCos(double.DegreesToRadians(bearing));
        Version++;
    }

    public void SetView(GeoLocation centre, float zoom) => SetView(MapPoint.At(centre), zoom);

    public Vector3 ToWorld(MapPoint place)
    {
        var away = (place - Centre) * (1 / MetresPerUnit);
        return new((float)(away.X * cosine - away.Y * sine), 0, (float)(away.X * sine + away.Y * cosine));
    }

    public Vector3 ToWorld(GeoLocation place) => ToWorld(MapPoint.At(place));

    public MapPoint ToMap(Vector3 world) => Centre + WayOf(world);

    /// <summary>A way over the screen as one over the map.</summary>
    public MapPoint WayOf(Vector3 world) => new MapPoint(world.X * cosine + world.Z * sine, world.Z * cosine - world.X * sine) * MetresPerUnit;

    /// <summary>The view holds as many interface units as the screen.</summary>
    protected override void OnUpdate()
    {
        float half = (SmallHeight ?? Screen.Height / Screen.UnitScale) / InterfaceUnits / 2;
        if (camera.HalfHeight == half) return;
        camera.HalfHeight = half;
        Version++;
    }
}
