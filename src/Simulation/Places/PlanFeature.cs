using Lumavo.Simulation.Town;
using NetTopologySuite.Geometries;

namespace Lumavo.Simulation.Places;

/// <summary>What a feature of the ground plan stands for.</summary>
public enum PlanKind
{
    Water, Quay, Jetty, Mole, Green, Block, Square, Street, Path, Steps, Contour, Wall, Building, Tree, Room, Door, Window,
}

/// <summary>One thing of the ground plan, in the place's metres.</summary>
public sealed record PlanFeature(PlanKind Kind, Geometry Shape)
{
    public string? Name { get; init; }

    /// <summary>Height in metres: of walls and trees, and of buildings up to the eaves.</summary>
    public float Height { get; init; }

    /// <summary>Width of a street, a path or a door.</summary>
    public float Width { get; init; }

    /// <summary>Height of the ground along a contour.</summary>
    public float Elevation { get; init; }

    /// <summary>Height at which a window begins.</summary>
    public float Sill { get; init; }

    public RoofKind Roof { get; init; }

    /// <summary>The ridge runs away from the street, so that the gable looks at it.</summary>
    public bool GableToStreet { get; init; }

    public Rgb? WallColour { get; init; }

    public Rgb? RoofColour { get; init; }

    public string? Style { get; init; }

    public FloorKind Floor { get; init; }

    /// <summary>The area that the feature covers: lines get their width.</summary>
    public Geometry Area => Shape is LineString && Width > 0
        ? Shape.Buffer(Width / 2, Flat)
        : Shape;

    private static readonly NetTopologySuite.Operation.Buffer.BufferParameters Flat =
        new(4, NetTopologySuite.Operation.Buffer.EndCapStyle.Flat, NetTopologySuite.Operation.Buffer.JoinStyle.Mitre, 3);
}

/// <summary>What one walks on in a room.</summary>
public enum FloorKind { Planks, Tiles, Stone }

public enum RoofKind { Gable, Hip, Flat, Spire, Lantern }
