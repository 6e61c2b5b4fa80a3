using System.Numerics;
using Mapsui.Layers;

namespace Lumavo.Map.Ground;

/// <summary>
/// The painted ground below the markers. A worker paints somewhat more than the screen shows, so that the map can move at
/// once; the next picture comes before its edge, and whenever the size of things has changed.
/// </summary>
internal sealed class GroundSurface(MapRenderer map, MapColours colours) : Component
{
    /// <summary>Painted on each side, in shares of the screen.</summary>
    private const float Margin = 0.2f;

    private const float Depth = -1;

    private readonly GroundPainter painter = new(colours.Ground);
    private readonly Material material = new("Unlit") { Name = "Map" };
    private IReadOnlyList<ILayer> layers = [];
    private MeshRenderer surface = null!;
    private Texture? shown, spare;
    private Picture painted;
    private bool isPainting;

    /// <summary>What a picture shows, in metres of the map, and how finely.</summary>
    private readonly record struct Picture(MapPoint Centre, double MetresPerPixel, Vector2 Pixels, float Density)
    {
        public MapPoint Size => new MapPoint(Pixels.X, Pixels.Y) * (MetresPerPixel / Density);
    }

    protected override async void OnCreated()
    {
        surface = Node.Child("Surface").Add(new MeshRenderer { Mesh = Mesh.Plane(1, 1), SharedMaterial = material, CastsShadow = false, Visible = false });
        surface.Node.Layer = Node.Layer;
        if (Device.MapFile is { } file && File.Exists(file))
            layers = await Work.Run(() => CityPlan.Read(File.ReadAllText(file), colours), Alive);
        else Log.Warning("The device has no map of this place; the ground stays empty.");
        map.Open();
    }

    protected override void OnLateUpdate()
    {
        if (Host.Options.Mode == HostMode.Headless || layers.Count == 0) return;
        var wanted = Wanted();
        if (!isPainting && !Suffices(wanted)) Paint(wanted);
        Lay();
    }

    protected override void OnDestroyed()
    {
        shown?.Destroy();
        spare?.Destroy();
        painter.Dispose();
    }

    private Picture Wanted()
    {
        float density = 3 * Screen.UnitScale * Graphics.Sharpness;
        var pixels = Screen.Size * Graphics.Sharpness * (1 + 2 * Margin);
        return new(map.Centre, map.MetresPerPixel, new(MathF.Ceiling(pixels.X), MathF.Ceiling(pixels.Y)), density);
    }

    /// <summary>Half of the margin is left for the way that the map goes while the next picture is painted.</summary>
    private bool Suffices(Picture wanted)
    {
        if (painted with { Centre = wanted.Centre } != wanted) return false;
        var (away, room) = (painted.Centre - wanted.Centre, wanted.Size * (Margin / (1 + 2 * Margin) / 2));
        return Math.Abs(away.X) <= room.X && Math.Abs(away.Y) <= room.Y;
    }

    private async void Paint(Picture picture)
    {
        isPainting = true;
        try
        {
            var (width, height) = ((int)picture.Pixels.X, (int)picture.Pixels.Y);
            if (spare is null || spare.Width != width || spare.Height != height)
            {
                spare?.Destroy();
                spare = new Texture(width, height) { Name = "Map" };
            }
            await spare.Paint(canvas => painter.Paint(
                canvas, layers, picture.Centre, picture.MetresPerPixel, width / picture.Density, height / picture.Density, picture.Density), Alive);
            (shown, spare, painted) = (spare, shown, picture);
            material.MainTexture = shown;
            surface.Visible = true;
            Lay();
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
        surface.Node.LocalScale = new((float)size.X, 1, (float)size.Y);
    }
}
