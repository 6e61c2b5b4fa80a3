/*
 * Collects the town's meshes and picture data in ordinary memory, without any call to OpenGL. The
 * constructor does the whole work: tasks paint the sky, papers, patterns and openness while the
 * calling thread builds the meshes, and at the end it waits for the tasks. Add appends each shape
 * to one common list of corners and one of triangles, and the Range it returns tells where the
 * shape lies. PlaceCamera runs the constructor in a task, as it blocks until everything is done.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Lumavo.Engine;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>Everything that the graphics card is to know of the town, made ready away from the main thread.</summary>
internal sealed class Scenery
{
    private readonly List<Corner> corners = [];
    private readonly List<uint> triangles = [];
    private readonly List<Part> parts = [];
    /// <summary>
    /// One range for each moving shape, in the order in which the shapes were passed in.
    /// </summary>
    private readonly List<Range> movers = [];

    /// <summary>
    /// 20 bytes without gaps: 12 for the position, 4 for the normal, 4 for colour and stuff.
    /// Whoever describes this layout to the card must change with it.
    /// </summary>
    [StructLayout(LayoutKind.Sequential, Pack = 1)]
    public readonly record struct Corner(Vector3 Position, sbyte Nx, sbyte Ny, sbyte Nz, sbyte Nw, byte R, byte G, byte B, byte Stuff);

    /// <param name="Plain">Triangles' corners that any light falls on alike.</param>
    /// <param name="Shiny">Those of glass, water and lamps, which follow.</param>
    public readonly record struct Range(int First, int Plain, int Shiny);

    /// <param name="IsGround">Receives shadows but casts none worth drawing.</param>
    public readonly record struct Part(Vector3 Min, Vector3 Max, Range Near, Range Far, bool IsGround);

    /// <param name="light">That of the first picture, as far as it is known.</param>
    public Scenery(TownModel town, IReadOnlyList<Shape> moving, Daylight light)
    {
        Light = light;
        var sky = Task.Run(() => SkyPicture.Paint(light));
        var papers = Work.EndsBeforeProgram(Task.Run(() => town.Place.Boards.Select(board => new Paper(board, town.PrintOf(board))).ToArray()));
        var patterns = Task.Run(View.Patterns.Paint);
        var openness = Task.Run(new Openness(town).Paint);
        var (built, backdrop) = town.Build();
        // Distinct counts a mesh only once where it serves as both Near and Far, just as it is
        // added only once below.
        MakeRoom([.. built.SelectMany(part => new[] { part.Near, part.Far }).Distinct(), .. moving, backdrop ?? new Shape()]);
        foreach (var part in built)
        {
            var near = Add(part.Near);
            // Sharing one mesh for near and far is what marks a part as ground.
            var isGround = ReferenceEquals(part.Near, part.Far);
            parts.Add(new Part(part.Min, part.Max, near, isGround ? near : Add(part.Far), isGround));
        }
        if (backdrop != null)
        {
            var (min, max) = backdrop.Bounds;
            var range = Add(backdrop);
            parts.Add(new Part(min, max, range, range, true));
        }
        Walls = [.. town.Walls()];
        foreach (var shape in moving) movers.Add(Add(shape));
        (Patterns, Openness, Sky, Papers) = (patterns.Result, openness.Result, sky.Result, papers.Result);
    }

    /// <summary>
    /// A view straight into the list, not a copy. It holds because nothing is added after the
    /// constructor.
    /// </summary>
    public ReadOnlySpan<Corner> Corners => CollectionsMarshal.AsSpan(corners);
    public ReadOnlySpan<uint> Triangles => CollectionsMarshal.AsSpan(triangles);
    /// <summary>
    /// Copies the list on every read, so keep the result when looping.
    /// </summary>
    public Part[] Parts => [.. parts];
    public HouseWall[] Walls { get; }
    public Range[] Movers => [.. movers];
    public Daylight Light { get; }
    public byte[] Sky { get; }
    public Paper[] Papers { get; }
    public byte[] Patterns { get; }
    public (byte[] Pixels, int Side) Openness { get; }

    /// <summary>Large arrays that grow would soon be garbage, and everybody waits while it is collected.</summary>
    private void MakeRoom(Shape[] shapes)
    {
        corners.Capacity = shapes.Sum(shape => shape.Vertices.Length);
        triangles.Capacity = shapes.Sum(shape => shape.Indices.Length);
    }

    private Range Add(Shape shape)
    {
        // Indices count from the shape's own first corner, so start moves them: after 100 corners,
        // index 3 becomes 103.
        var (start, first) = ((uint)corners.Count, triangles.Count);
        foreach (ref readonly var v in shape.Vertices)
            corners.Add(new Corner(v.Position, Small(v.Normal.X), Small(v.Normal.Y), Small(v.Normal.Z), 0, v.Colour.R, v.Colour.G, v.Colour.B, (byte)v.Stuff));
        var vertices = shape.Vertices;
        // Plain triangles must be added first, with the shiny ones right behind. With First 300,
        // Plain 60 and Shiny 12, the shiny ones start at 360.
        var plain = AddTriangles(shape, vertices, start, isShiny: false);
        return new Range(first, plain, AddTriangles(shape, vertices, start, isShiny: true));
    }

    private int AddTriangles(Shape shape, ReadOnlySpan<Vertex> vertices, uint start, bool isShiny)
    {
        var count = 0;
        var indices = shape.Indices;
        for (var i = 0; i < indices.Length; i += 3)
        {
            // The pattern is tested before the comparison, so this skips triangles of the other
            // kind. The first corner decides for the whole triangle.
            if (vertices[indices[i]].Stuff is Stuff.Glass or Stuff.Water or Stuff.Light != isShiny) continue;
            for (var k = 0; k < 3; k++) triangles.Add(start + (uint)indices[i + k]);
            count += 3;
        }
        return count;
    }

    /// <summary>
    /// Scaling by 127 keeps both signs alike: −1 becomes −127, and −128 never occurs.
    /// </summary>
    private static sbyte Small(float value) => (sbyte)MathF.Round(Math.Clamp(value, -1, 1) * 127);
}
