using System.Numerics;
using Mapsui.Layers;

namespace Lumavo.Map.Ground;

/// <summary>
/// The painted ground below the markers. A worker paints somewhat more than the screen shows, so that the map can move at
/// once; the next picture comes before its edge, and whenever the size of things has changed.
/// </summary>
/// <param name="marked">What lies on the ground now, so that no name is written below it.</param>
/// <param name="ways">Drawn on the streets, below their names.</param>
internal sealed class GroundSurface(
    MapRenderer map, GroundSource source, MapColours colours,
    Func<IEnumerable<MarkedPlace>> marked, Func<IEnumerable<ILayer>> ways) : Component
{
    /// <summary>Painted on each side, in shares of the screen.</summary>
    private const float Margin = 0.2f;

    private const float Depth = -1;

    /// <summary>Degrees that names may lean before a small map, which turns all the time, is painted anew.</summary>
    private const float MostLean = 30;

    private readonly GroundPainter painter = new(colours.Ground);
    private readonly Material material = new("Unlit") { Name = "Map" };
    private MeshRenderer surface = null!;
    private Texture? shown, spare;
    private GroundView painted;
    private int paintedVersion;
    private bool isPainting, isStale;

    protected override async void OnCreated()
    {
        surface = Node.Child("Surface").Add(new MeshRenderer { Mesh = Mesh.Plane(1, 1), SharedMaterial = material, CastsShadow = false, Visible = false });
        surface.Node.Layer = Node.Layer;
        await source.Open(Alive);
        map.IsInitialized = true;
    }

    protected override void OnLateUpdate()
    {
        if (Host.Options.Mode == HostMode.Headless || !map.IsInitialized) return;
        var wanted = Wanted();
        source.Look(wanted);
        if (!isPainting && source.Layers.Count > 0 && !Suffices(wanted)) Paint(wanted);
        Lay();
    }

    protected override void OnDestroyed()
    {
        shown?.Destroy();
        spare?.Destroy();
        painter.Dispose();
    }

    private GroundView Wanted()
    {
        float density = MapRenderer.MapPixel * MapRenderer.InterfaceUnits * Screen.UnitScale * Graphics.Sharpness;
        // A small map turns within its picture.
        var shown = map.IsSmall ? new(map.Camera.PixelSize.Length()) : Screen.Size * Graphics.Sharpness;
        bool leansLittle = map.IsSmall && Math.Abs(Angles.Difference(painted.Bearing, map.Bearing)) < MostLean;
        var pixels = shown * (1 + 2 * Margin);
        return new(map.Centre, map.MetresPerPixel, new(MathF.Ceiling(pixels.X), MathF.Ceiling(pixels.Y)), density, leansLittle ? painted.Bearing : map.Bearing);
    }

    /// <summary>Names find new places when the markers have changed.</summary>
    public void Refresh() => isStale = true;

    /// <summary>Half of the margin is left for the way that the map goes while the next picture is painted.</summary>
    private bool Suffices(GroundView wanted)
    {
        if (isStale || painted with { Centre = wanted.Centre } != wanted || paintedVersion != source.Version) return false;
        var (away, room) = ((painted.Centre - wanted.Centre).SeenFrom(wanted.Bearing), wanted.Size * (Margin / (1 + 2 * Margin) / 2));
        return Math.Abs(away.X) <= room.X && Math.Abs(away.Y) <= room.Y;
    }

    private async void Paint(GroundView view)
    {
        (isPainting, isStale) = (true, false);
        try
        {
            var (width, height, version) = ((int)view.Pixels.X, (int)view.Pixels.Y, source.Version);
            if (spare is null || spare.Width != width || spare.Height != height)
            {
                spare?.Destroy();
                spare = new Texture(width, height) { Name = "Map" };
            }
            int streets = Math.Max(0, source.Layers.Count - source.NameLayers);
            List<ILayer> layers = [MarkedPlace.Layer(marked()), .. source.Layers.Take(streets), .. ways(), .. source.Layers.Skip(streets)];
            await spare.Paint(canvas => painter.Paint(canvas, layers, view), Alive);
            (shown, spare, painted, paintedVersion) = (spare, shown, view, version);
            material.MainTexture = shown;
            surface.Visible = map.IsPainted = true;
            Lay();
        }
        catch (OperationCanceledException)
        {
            // The map has gone, and its picture with it.
        }
        finally
        {
            isPainting = false;
        }
    }

    /// <summary>Puts the picture where its part of the world is now.</summary>
    private void Lay()
    {
        if (shown is null) return;
        var size = painted.Size * (1 / map.MetresPerUnit);
        surface.Node.LocalPosition = map.ToWorld(painted.Centre) + new Vector3(0, Depth, 0);
        surface.Node.LocalAngles = new(0, painted.Bearing - map.Bearing, 0);
        surface.Node.LocalScale = new((float)size.X, 1, (float)size.Y);
    }
}
