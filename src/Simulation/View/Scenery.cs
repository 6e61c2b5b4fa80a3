using System.Numerics;
using System.Runtime.InteropServices;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>Everything that the graphics card is to know of the town, made ready away from the main thread.</summary>
internal sealed class Scenery
{
    private readonly List<Corner> corners = new(400_000);
    private readonly List<uint> triangles = new(900_000);
    private readonly List<Part> parts = [];
    private readonly List<Range> movers = [];

    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    public readonly record struct Corner(Vector3 Position, sbyte Nx, sbyte Ny, sbyte Nz, sbyte Nw, byte R, byte G, byte B, byte Stuff);

    public readonly record struct Range(int First, int Count);

    /// <param name="IsGround">Receives shadows but casts none worth drawing.</param>
    public readonly record struct Part(Vector3 Min, Vector3 Max, Range Near, Range Far, bool IsGround);

    public Scenery(TownModel town, IReadOnlyList<Shape> moving)
    {
        var patterns = Task.Run(View.Patterns.Paint);
        var openness = Task.Run(new Openness(town).Paint);
        var (built, backdrop) = town.Build();
        foreach (var part in built)
        {
            var near = Add(part.Near);
            var isGround = ReferenceEquals(part.Near, part.Far);
            parts.Add(new Part(part.Min, part.Max, near, isGround ? near : Add(part.Far), isGround));
        }
        if (backdrop != null)
        {
            var (min, max) = backdrop.Bounds;
            var range = Add(backdrop);
            parts.Add(new Part(min, max, range, range, true));
        }
        foreach (var shape in moving) movers.Add(Add(shape));
        (Patterns, Openness) = (patterns.Result, openness.Result);
    }

    public ReadOnlySpan<Corner> Corners => CollectionsMarshal.AsSpan(corners);
    public ReadOnlySpan<uint> Triangles => CollectionsMarshal.AsSpan(triangles);
    public Part[] Parts => [.. parts];
    public Range[] Movers => [.. movers];
    public byte[] Patterns { get; }
    public (byte[] Pixels, int Side) Openness { get; }

    private Range Add(Shape shape)
    {
        var (start, first) = ((uint)corners.Count, triangles.Count);
        foreach (ref readonly var v in shape.Vertices)
            corners.Add(new Corner(v.Position, Small(v.Normal.X), Small(v.Normal.Y), Small(v.Normal.Z), 0, v.Colour.R, v.Colour.G, v.Colour.B, (byte)v.Stuff));
        foreach (var index in shape.Indices) triangles.Add(start + (uint)index);
        return new Range(first, shape.Indices.Length);
    }

    private static sbyte Small(float value) => (sbyte)MathF.Round(Math.Clamp(value, -1, 1) * 127);
}
