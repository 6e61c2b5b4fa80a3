using System.Numerics;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Places;

/// <summary>An upright board with a printed picture and, if it has a text, a QR code.</summary>
public sealed record Board(string Id, string Title, Vector2 At, float Faces)
{
    /// <summary>Picture file of the print, absolute.</summary>
    public required string Print { get; init; }

    /// <summary>Name under which reference libraries know the print.</summary>
    public required string Marker { get; init; }

    /// <summary>Printed width of the picture in metres.</summary>
    public float Width { get; init; } = 0.42f;

    /// <summary>Height of the picture as a share of its width.</summary>
    public float Aspect { get; init; } = 1;

    public float CodeWidth { get; init; } = 0.34f;

    /// <summary>Height of the picture's centre above the ground.</summary>
    public float Height { get; init; } = 1.35f;

    /// <summary>Text of the QR code below the picture; empty for none.</summary>
    public string Code { get; init; } = "";

    /// <summary>The code is printed light on dark.</summary>
    public bool Inverted { get; init; }

    /// <summary>It hangs on the wall behind it, in a frame, instead of standing on posts.</summary>
    public bool Hangs { get; init; }
}

/// <summary>A spot that phones recognise, though nobody has left an anchor there.</summary>
public sealed record ShippedAnchor(string Id, Vector2 At, float Height = 0, float Heading = 0);

/// <summary>A pose where a visitor may begin.</summary>
public sealed record Spawn(string Name, Vector2 At, float Heading);

/// <summary>A lamp; it shines from dusk to dawn.</summary>
public sealed record Lamp(Vector2 At, float Height = 3.6f);

/// <summary>Somebody who walks to and fro along a line.</summary>
public sealed record Walker(IReadOnlyList<Vector2> Path, float Speed = 1.2f);

/// <summary>Things that stand about: benches, boats, bollards, parasols, …</summary>
public sealed record Prop(PropKind Kind, Vector2 At, float Heading = 0, float Size = 1, Rgb? Colour = null);

public enum PropKind
{
    Bench, Boat, Ship, Bollard, Parasol, Crane, Fountain, Barrel, Crate, Cart, Planter, Buoy, Sign, Table, Rug, Desk, Chair, Armchair, Shelf, Plant, Frame,
    Seat, Showcase, Bed, Washbasins, Tub, Washing, Mangle, Ironing, Cauldron, Stove, Worktop, Cupboard, Radiator, Pendant,
}

/// <summary>How well the phone's location service works here.</summary>
public sealed record Reception(float Accuracy = 4, bool Indoor = false);

/// <summary>A simulated place as its folder describes it.</summary>
public sealed class PlaceData
{
    public required string Name { get; init; }
    public required string Folder { get; init; }

    /// <summary>The GeoJSON file from which town and map are drawn, absolute.</summary>
    public required string PlanFile { get; init; }
    public required GeoFrame Frame { get; init; }
    public required GroundPlan Plan { get; init; }
    public Reception Reception { get; init; } = new();
    public IReadOnlyList<Spawn> Spawns { get; init; } = [];
    public IReadOnlyList<Board> Boards { get; init; } = [];
    public IReadOnlyList<ShippedAnchor> Anchors { get; init; } = [];
    public IReadOnlyList<Lamp> Lamps { get; init; } = [];
    public IReadOnlyList<Walker> Walkers { get; init; } = [];
    public IReadOnlyList<Prop> Props { get; init; } = [];
}
