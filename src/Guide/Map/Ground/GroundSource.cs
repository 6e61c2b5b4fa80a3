using Mapsui.Layers;

namespace Lumavo.Map.Ground;

/// <summary>What a picture of the ground shows, in metres of the map, and how finely.</summary>
internal readonly record struct GroundView(MapPoint Centre, double MetresPerPixel, System.Numerics.Vector2 Pixels, float Density, float Bearing = 0)
{
    /// <summary>Along the picture's own sides.</summary>
    public MapPoint Size => new MapPoint(Pixels.X, Pixels.Y) * (MetresPerPixel / Density);

    /// <summary>From west to east and from south to north, corners included.</summary>
    public MapPoint Extent
    {
        get
        {
            MapPoint one = Size.SeenFrom(Bearing), other = (Size with { Y = -Size.Y }).SeenFrom(Bearing);
            return new(Math.Max(Math.Abs(one.X), Math.Abs(other.X)), Math.Max(Math.Abs(one.Y), Math.Abs(other.Y)));
        }
    }
}

/// <summary>Where the ground of the map comes from.</summary>
internal abstract class GroundSource
{
    /// <summary>Lowest first. A change puts a new list in place of this one, for a worker may be painting it.</summary>
    public IReadOnlyList<ILayer> Layers { get; protected set; } = [];

    /// <summary>So many of them at the end hold names: what is drawn on the ground lies below those.</summary>
    public int NameLayers { get; protected init; }

    /// <summary>There is more to paint than before.</summary>
    public int Version { get; protected set; }

    /// <summary>Ready for the first picture.</summary>
    public virtual Task Open(CancellationToken token) => Task.CompletedTask;

    /// <summary>The map shows this now.</summary>
    public virtual void Look(GroundView view) { }
}

/// <summary>The map stored on the device, in the edition's colours. Whoever travels finds another one there.</summary>
internal sealed class PlanSource : GroundSource
{
    private readonly MapColours colours;
    private string? file;
    private CancellationToken closed;

    public PlanSource(MapColours colours) => (this.colours, NameLayers) = (colours, 1);

    public override Task Open(CancellationToken token)
    {
        closed = token;
        return Read();
    }

    public override void Look(GroundView view)
    {
        if (file != Device.MapFile) Read().Forget();
    }

    private async Task Read()
    {
        string? plan = file = Device.MapFile;
        IReadOnlyList<ILayer> layers = [];
        if (plan is not null && File.Exists(plan)) layers = await Work.Run(() => Read(plan), closed);
        else Log.Warning("The device has no map of this place; the ground stays empty.");
        if (file != plan) return;
        Layers = layers;
        Version++;
    }

    private IReadOnlyList<ILayer> Read(string plan)
    {
        try
        {
            return CityPlan.Read(File.ReadAllText(plan), colours);
        }
        catch (Exception error) when (error is IOException or System.Text.Json.JsonException)
        {
            Log.Error($"The map {plan} can't be read: {error.Message}");
            return [];
        }
    }
}
