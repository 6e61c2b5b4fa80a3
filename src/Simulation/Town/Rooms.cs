using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>Rooms of a house seen from within: floor, walls with openings for doors, ceiling.</summary>
public sealed class Rooms
{
    private const float Reach = 0.3f;

    private readonly PlanFeature[] rooms;
    private readonly (Vector2 From, Vector2 To, float Height)[] doors;

    /// <summary>A straight piece of wall, and the opening above it where it is a door.</summary>
    public readonly record struct Piece(Vector2 From, Vector2 To, float Opening);

    public Rooms(GroundPlan plan)
    {
        rooms = [.. plan.Of(PlanKind.Room)];
        doors = [.. plan.Of(PlanKind.Door).Select(d => (Point(d, 0), Point(d, d.Shape.NumPoints - 1), d.Height))];
    }

    /// <summary>All walls, each cut where a door opens it. The room lies to the left.</summary>
    public IEnumerable<(PlanFeature Room, Piece Piece)> Pieces()
    {
        foreach (var room in rooms)
        {
            var ring = Ground.Rings(room.Shape).First();
            for (var i = 1; i < ring.Length; i++)
            {
                foreach (var piece in Cut(ring[i - 1], ring[i])) yield return (room, piece);
            }
        }
    }

    public void Build(Shape shape)
    {
        foreach (var (room, piece) in Pieces()) BuildPiece(shape, room, piece);
        foreach (var room in rooms) BuildCeiling(shape, room);
    }

    private static void BuildPiece(Shape shape, PlanFeature room, Piece piece)
    {
        var colour = Rgb.ParseOr(room.WallColour, Palette.Frame);
        var wall = new Facade(shape, piece.To, piece.From, 0);
        wall.Panel(0, Math.Max(piece.Opening, 0), wall.Length, room.Height, colour);
        if (piece.Opening > 0)
        {
            wall.Block(0, piece.Opening - 0.06f, wall.Length, piece.Opening + 0.06f, 0.03f, Palette.Timber);
            foreach (var side in new[] { 0.03f, wall.Length - 0.03f }) wall.Block(side - 0.05f, 0, side + 0.05f, piece.Opening, 0.03f, Palette.Timber);
            return;
        }
        wall.Block(0, 0, wall.Length, 0.11f, 0.015f, Palette.Frame * 0.92f);
    }

    private static void BuildCeiling(Shape shape, PlanFeature room)
    {
        foreach (var corners in Ground.Triangles(room.Shape))
            shape.Fan([.. corners.Reverse().Select(c => c.Up(room.Height))], -Vector3.UnitY, Palette.Frame);
    }

    private List<Piece> Cut(Vector2 from, Vector2 to)
    {
        var length = (to - from).Length();
        var along = (to - from) / length;
        var openings = doors
            .Where(d => Offset(d.From) < Reach && Offset(d.To) < Reach)
            .Select(d => (Start: At(d.From), End: At(d.To), d.Height))
            .Select(d => (Start: Math.Clamp(Math.Min(d.Start, d.End), 0, length), End: Math.Clamp(Math.Max(d.Start, d.End), 0, length), d.Height))
            .Where(d => d.End - d.Start > 0.3f)
            .OrderBy(d => d.Start);

        var pieces = new List<Piece>();
        var done = 0f;
        foreach (var (start, end, height) in openings)
        {
            if (start > done) pieces.Add(new Piece(from + along * done, from + along * start, 0));
            pieces.Add(new Piece(from + along * Math.Max(start, done), from + along * end, height));
            done = end;
        }
        if (done < length) pieces.Add(new Piece(from + along * done, to, 0));
        return pieces;

        float At(Vector2 point) => Vector2.Dot(point - from, along);
        float Offset(Vector2 point) => MathF.Abs(Planar.Cross(along, point - from));
    }

    private static Vector2 Point(PlanFeature door, int index) =>
        new((float)door.Shape.Coordinates[index].X, (float)door.Shape.Coordinates[index].Y);
}
