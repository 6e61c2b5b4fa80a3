using System.Numerics;
using Mapsui.Layers;
using Mapsui.Nts;
using Mapsui.Styles;
using NetTopologySuite.Geometries;
using SkiaSharp;

namespace Lumavo.Map.Ground;

/// <summary>A marker that lies on the ground, and the room round its middle that it takes, in map pixels with y downwards.</summary>
internal readonly record struct MarkedPlace(MapPoint At, SKRect Room)
{
    /// <summary>For what is always painted.</summary>
    internal static readonly Geometry Everywhere = GeometryFactory.Default.ToGeometry(new(-1e9, 1e9, -1e9, 1e9));

    /// <summary>A disc; measures are those of the map's world.</summary>
    public static MarkedPlace Round(MapPoint at, Vector2 beside, float radius) => Box(at, beside, new(radius));

    /// <summary>A text beside the middle of the marker that it belongs to.</summary>
    public static MarkedPlace Text(MapPoint at, Vector2 beside, WorldText text) =>
        Box(at, beside + new Vector2(text.Node.LocalPosition.X, text.Node.LocalPosition.Y), HalfOf(text));

    /// <summary>A text whose own middle lies there.</summary>
    public static MarkedPlace Text(MapPoint at, WorldText text) => Box(at, default, HalfOf(text));

    private static Vector2 HalfOf(WorldText text) => new(text.LocalBounds.Extents.X, text.LocalBounds.Extents.Y);

    /// <summary>Whether it takes any room of a disc that lies so many units of the map's world from its place.</summary>
    public bool Covers(Vector2 beside, float radius)
    {
        var room = Room;
        room.Inflate(radius / MapRenderer.MapPixel, radius / MapRenderer.MapPixel);
        return room.Contains(beside.X / MapRenderer.MapPixel, -beside.Y / MapRenderer.MapPixel);
    }

    /// <summary>Whether both would lie on the same spot of the map as it is shown now.</summary>
    public bool Touches(MarkedPlace other, MapRenderer map)
    {
        var way = map.ToWorld(other.At) - map.ToWorld(At);
        var room = other.Room;
        room.Offset(way.X / MapRenderer.MapPixel, -way.Z / MapRenderer.MapPixel);
        return Room.IntersectsWith(room);
    }

    /// <summary>In pixels of the screen, with y upwards.</summary>
    public Rectangle OnScreen(MapRenderer map)
    {
        var at = map.Camera.WorldToScreen(map.ToWorld(At));
        float pixel = MapRenderer.MapPixel * MapRenderer.InterfaceUnits * Screen.UnitScale;
        return new(at.X + Room.Left * pixel, at.Y - Room.Bottom * pixel, Room.Width * pixel, Room.Height * pixel);
    }

    private static MarkedPlace Box(MapPoint at, Vector2 middle, Vector2 half)
    {
        const float pixel = MapRenderer.MapPixel;
        return new(at, new((middle.X - half.X) / pixel, (-middle.Y - half.Y) / pixel, (middle.X + half.X) / pixel, (-middle.Y + half.Y) / pixel));
    }

    /// <summary>Must be painted before any name.</summary>
    public static ILayer Layer(IEnumerable<MarkedPlace> places) => new MemoryLayer
    {
        Features = [new GeometryFeature(Everywhere) { Styles = { new MarkedStyle([.. places]) } }],
        Style = null,
    };
}

/// <summary>Paints nothing and keeps names away.</summary>
internal sealed class MarkedStyle(MarkedPlace[] places) : BaseStyle
{
    public MarkedPlace[] Places { get; } = places;
}
