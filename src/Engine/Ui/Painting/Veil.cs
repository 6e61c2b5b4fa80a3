using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>What a mask or a faded group does to everything below it; veils hang together up to the layer's root.</summary>
internal sealed class Veil
{
    private static int changes;

    public Veil? Outer { get; private set; }

    /// <summary>Grows when anything about this veil or one round it changes.</summary>
    public int Version { get; private set; }

    /// <summary>From the node to its layer, in units.</summary>
    public Matrix3x2 Place { get; private set; }

    /// <summary>From the area's top left, y down, to the layer's pixels.</summary>
    public Matrix3x2 ToPixels { get; private set; }

    public Rectangle Area { get; private set; }
    public Corners Radii { get; private set; }

    /// <summary>1 for masks.</summary>
    public float Alpha { get; private set; } = 1;

    public bool IsMask { get; private set; }

    /// <summary>The pixels of the layer that can be seen through it and those round it.</summary>
    public SKRectI Bounds { get; private set; }

    private int outerVersion;

    public Veil Cut(Veil? outer, in Matrix3x2 place, in Matrix3x2 toPixels, Rectangle area, Corners radii)
    {
        bool isSame = IsMask && outer == Outer && (outer?.Version ?? 0) == outerVersion && place == Place && toPixels == ToPixels && area == Area && radii == Radii;
        if (isSame) return this;
        var bounds = Pixels.Covered(new(0, 0, area.Width, area.Height), toPixels);
        (Place, ToPixels, Area, Radii, Alpha, IsMask) = (place, toPixels, area, radii, 1, true);
        Set(outer, outer is null ? bounds : Pixels.Shared(bounds, outer.Bounds));
        return this;
    }

    public Veil Fade(Veil? outer, float alpha)
    {
        if (!IsMask && outer == Outer && (outer?.Version ?? 0) == outerVersion && alpha == Alpha) return this;
        (Alpha, IsMask) = (alpha, false);
        Set(outer, outer?.Bounds ?? Pixels.Everything);
        return this;
    }

    public bool IsWithin(Veil? other)
    {
        for (var veil = this; veil is not null; veil = veil.Outer)
            if (veil == other) return true;
        return other is null;
    }

    private void Set(Veil? outer, SKRectI bounds)
    {
        (Outer, Bounds) = (outer, bounds);
        outerVersion = outer?.Version ?? 0;
        Version = ++changes;
    }
}

/// <summary>Rectangles of whole pixels, y down.</summary>
internal static class Pixels
{
    private const float Tolerance = 0.01f;

    public static readonly SKRectI Everything = new(-1_000_000, -1_000_000, 1_000_000, 1_000_000);

    public static SKRectI Shared(SKRectI a, SKRectI b)
    {
        var shared = new SKRectI(Math.Max(a.Left, b.Left), Math.Max(a.Top, b.Top), Math.Min(a.Right, b.Right), Math.Min(a.Bottom, b.Bottom));
        return shared.Left < shared.Right && shared.Top < shared.Bottom ? shared : default;
    }

    public static SKRectI Joined(SKRectI a, SKRectI b) => a.IsEmpty ? b : b.IsEmpty ? a :
        new(Math.Min(a.Left, b.Left), Math.Min(a.Top, b.Top), Math.Max(a.Right, b.Right), Math.Max(a.Bottom, b.Bottom));

    public static bool Touch(SKRectI a, SKRectI b) => a.Left < b.Right && b.Left < a.Right && a.Top < b.Bottom && b.Top < a.Bottom;

    public static bool Contains(SKRectI outer, SKRectI inner) =>
        inner.IsEmpty || outer.Left <= inner.Left && outer.Top <= inner.Top && outer.Right >= inner.Right && outer.Bottom >= inner.Bottom;

    /// <summary>
    /// To a whole pixel. Halves go up inside a layer and down where it is put, so that an odd number of pixels round a
    /// middle stays in its place.
    /// </summary>
    public static float Nearest(float place) => MathF.Floor(place + 0.5f + Tolerance);

    public static float NearestFor(float layer) => MathF.Ceiling(layer - 0.5f - Tolerance);

    public static long AreaOf(SKRectI area) => (long)area.Width * area.Height;

    /// <summary>The pixels that a rectangle touches after a transformation.</summary>
    public static SKRectI Covered(SKRect area, in Matrix3x2 matrix)
    {
        Vector2 a = Vector2.Transform(new(area.Left, area.Top), matrix), b = Vector2.Transform(new(area.Right, area.Top), matrix);
        Vector2 c = Vector2.Transform(new(area.Left, area.Bottom), matrix), d = Vector2.Transform(new(area.Right, area.Bottom), matrix);
        var least = Vector2.Clamp(Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)), new(-1e6f), new(1e6f));
        var most = Vector2.Clamp(Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)), new(-1e6f), new(1e6f));
        return new((int)MathF.Floor(least.X), (int)MathF.Floor(least.Y), (int)MathF.Ceiling(most.X), (int)MathF.Ceiling(most.Y));
    }
}

/// <summary>A few rectangles that together cover everything that changed.</summary>
internal sealed class ChangedPixels
{
    private const int Most = 8;

    private readonly List<SKRectI> areas = [];

    public bool IsEmpty => areas.Count == 0;
    public int Count => areas.Count;
    public SKRectI this[int index] => areas[index];

    /// <summary>Joins rectangles where painting both costs as much as painting what surrounds them.</summary>
    public void Add(SKRectI area)
    {
        if (area.IsEmpty) return;
        for (int i = 0; i < areas.Count; i++)
        {
            var joined = Pixels.Joined(areas[i], area);
            if (Pixels.AreaOf(joined) > (Pixels.AreaOf(areas[i]) + Pixels.AreaOf(area)) * 1.2 && areas.Count < Most) continue;
            areas.RemoveAt(i);
            Add(joined);
            return;
        }
        areas.Add(area);
    }

    public void Clear() => areas.Clear();
}
