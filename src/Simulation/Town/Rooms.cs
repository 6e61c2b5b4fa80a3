/*
 * Turns the rooms, doors and windows of a ground plan into the surfaces of a house. The
 * constructor reads the plan once; Pieces then splits each wall into closed and opened stretches
 * by way of Cut. Build gives each piece an inner face, and an outer one where no other room lies
 * behind it, then adds the ceilings and one common roof. A room's outline has the room on its
 * left, and the inner and outer faces as well as the test for outer walls depend on that
 * direction.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using NetTopologySuite.Geometries;

namespace Lumavo.Simulation.Town;

/// <summary>Rooms of a house: floor, walls with doors and windows, ceiling, and what keeps sun and rain out.</summary>
public sealed class Rooms
{
    private const float Reach = 0.3f, Thickness = 0.24f, Overhang = 0.4f;
    private static readonly Rgb Paper = Rgb.Parse("#F0E4CF"), Skirting = Palette.Frame, Ceiling = Rgb.Parse("#FBF7EE");

    /// <summary>
    /// Rooms and outlines share their index; Pieces pairs them by it.
    /// </summary>
    private readonly PlanFeature[] rooms;
    private readonly Vector2[][] outlines;
    private readonly Gap[] gaps;

    /// <summary>A door or a window.</summary>
    private sealed record Gap(Vector2 From, Vector2 To, float Bottom, float Top);

    /// <summary>A straight piece of wall with the opening in it, if any: from 0 for doors, from the sill for windows.</summary>
    public readonly record struct Piece(Vector2 From, Vector2 To, float Bottom, float Top)
    {
        /// <summary>
        /// A closed piece has Bottom and Top at 0 and is neither door nor window.
        /// </summary>
        public bool IsDoor => Top > 0 && Bottom <= 0;

        public bool IsWindow => Bottom > 0;
    }

    public Rooms(GroundPlan plan)
    {
        rooms = [.. plan.Of(PlanKind.Room)];
        outlines = [.. rooms.Select(room => Ground.Rings(room.Shape).First())];
        // A door's opening starts at the floor, a window's at its sill.
        gaps = [.. plan.Of(PlanKind.Door).Select(door => GapOf(door, 0)), .. plan.Of(PlanKind.Window).Select(window => GapOf(window, window.Sill))];
    }

    /// <summary>All walls, each cut where something opens it. The room lies to the left.</summary>
    public IEnumerable<(PlanFeature Room, Piece Piece)> Pieces()
    {
        foreach (var (room, ring) in rooms.Zip(outlines))
        {
            // Begins at 1 and joins each corner to the one before, so the ring has to end on its
            // first corner.
            for (var i = 1; i < ring.Length; i++)
            {
                foreach (var piece in Cut(ring[i - 1], ring[i])) yield return (room, piece);
            }
        }
    }

    /// <summary>Whether that spot lies in one of them.</summary>
    public bool Hold(Vector2 at)
    {
        foreach (var ring in outlines)
            if (Planar.Inside(ring, at)) return true;
        return false;
    }

    public void Build(Shape shape)
    {
        foreach (var (room, piece) in Pieces())
        {
            BuildInside(shape, room, piece);
            if (IsOuter(piece)) BuildOutside(shape, room, piece);
        }
        foreach (var room in rooms) BuildCeiling(shape, room);
        if (rooms.Length > 0) BuildRoof(shape);
    }

    private static void BuildInside(Shape shape, PlanFeature room, Piece piece)
    {
        var colour = room.WallColour ?? Paper;
        // Runs from To back to From, against the direction in BuildOutside, because this face
        // looks into the room and the other away from it.
        var wall = new Facade(shape, piece.To, piece.From, 0);
        // For a closed piece Top is 0 and this is the whole wall; otherwise it is the strip above
        // the opening. Below a window the next panel but one fills in, and a door leaves the floor
        // free, without skirting.
        wall.Panel(0, piece.Top, wall.Length, room.Height, colour);
        wall.Block(0, room.Height - 0.07f, wall.Length, room.Height, 0.05f, Ceiling);
        if (piece.Bottom > 0) wall.Panel(0, 0, wall.Length, piece.Bottom, colour);
        if (!piece.IsDoor) wall.Block(0, 0, wall.Length, 0.14f, 0.02f, Skirting);
        if (piece.Top > 0) BuildFrame(wall, piece);
    }

    private static void BuildFrame(Facade wall, Piece piece)
    {
        const float trim = 0.09f;
        wall.Block(-trim, piece.Top, wall.Length + trim, piece.Top + trim, 0.035f, Skirting);
        // The two uprights stand beside the opening, from -trim to 0 and from Length to Length +
        // trim, so they take nothing from its width.
        foreach (var side in new[] { -trim, wall.Length }) wall.Block(side, piece.Bottom, side + trim, piece.Top, 0.035f, Skirting);
        if (!piece.IsWindow) return;
        wall.Block(-trim, piece.Bottom - 0.05f, wall.Length + trim, piece.Bottom, 0.14f, Skirting);
    }

    /// <summary>The outer face stands a little away, so that walls have a thickness where one looks through them. It goes round corners.</summary>
    private void BuildOutside(Shape shape, PlanFeature room, Piece piece)
    {
        var along = Vector2.Normalize(piece.To - piece.From);
        var outwards = Planar.Right(along) * Thickness;
        var colour = room.RoofColour ?? Palette.Walls[0];
        // Moving a wall outwards leaves a square notch at an outer corner; lengthening both walls
        // there by the thickness closes it. Ends at an opening are not lengthened, or the wall
        // would cover part of it.
        var wall = new Facade(shape, piece.From + outwards - along * Overlap(piece.From), piece.To + outwards + along * Overlap(piece.To), 0);
        wall.Panel(0, piece.Top, wall.Length, room.Height + Thickness, colour);
        if (piece.Bottom > 0) wall.Panel(0, 0, wall.Length, piece.Bottom, colour);
        if (piece.Top <= 0) return;
        // Lines the depth of the wall between the outer face and the inner one.
        wall.Reveal(0, piece.Bottom, wall.Length, piece.Top, Thickness, Skirting);
        if (piece.IsWindow) BuildSashes(wall, piece);
        else BuildDoorstep(wall);
    }

    /// <summary>Without one, the opening's lower side and the ground would lie in each other.</summary>
    private static void BuildDoorstep(Facade wall)
    {
        const float height = 0.03f, beyond = 0.05f;
        wall.Block(0, 0, wall.Length, height, beyond, Palette.Kerb, behind: -Thickness);
        wall.Back(0, 0, wall.Length, height, Palette.Kerb, -Thickness);
    }

    private static void BuildSashes(Facade wall, Piece piece)
    {
        const float bar = 0.05f;
        // Panes are about 0.7 m wide and there is at least one: an opening of 1.6 m gives 1.6 /
        // 0.7 ≈ 2.3, so two panes and three uprights. The outermost uprights are centred on the
        // edge and Bar cuts them to half their width.
        var panes = Math.Max(1, (int)MathF.Round(wall.Length / 0.7f));
        for (var i = 0; i <= panes; i++) Bar(wall.Length * i / panes - bar / 2, piece.Bottom, wall.Length * i / panes + bar / 2, piece.Top);
        foreach (var height in new[] { piece.Bottom, float.Lerp(piece.Bottom, piece.Top, 0.66f), piece.Top - bar }) Bar(0, height, wall.Length, height + bar);

        // Seen from both sides.
        void Bar(float left, float bottom, float right, float top)
        {
            (left, right) = (Math.Max(0, left), Math.Min(wall.Length, right));
            // The bars sit inside the wall, from 0.08 to 0.13 m behind the outer face; the call to
            // Back adds the side seen from the room.
            wall.Block(left, bottom, right, top, -0.08f, Skirting, behind: -0.13f);
            wall.Back(left, bottom, right, top, Skirting, -0.13f);
        }
    }

    private static void BuildCeiling(Shape shape, PlanFeature room)
    {
        foreach (var corners in Ground.Triangles(room.Shape))
            shape.Fan([.. corners.Reverse().Select(c => c.Up(room.Height))], -Vector3.UnitY, Ceiling);
    }

    /// <summary>One flat roof over all rooms; without it the sun shines through every joint.</summary>
    private void BuildRoof(Shape shape)
    {
        // Rooms are united before widening, so that the overhang grows only around the whole and
        // not over the joints between them. Mitred joins keep the corners pointed.
        var cover = NetTopologySuite.Operation.Union.UnaryUnionOp.Union(rooms.Select(room => room.Shape).ToArray<Geometry>()).Buffer(Overhang, Square);
        // The tallest room decides: with rooms of 2.5 and 3 m the roof lies at 3.24, just where
        // the outer walls of the taller one end.
        var height = rooms.Max(room => room.Height) + Thickness;
        foreach (var corners in Ground.Triangles(cover))
        {
            shape.Fan([.. corners.Select(c => c.Up(height))], Vector3.UnitY, Palette.Slate);
            // A second sheet with its corners reversed, to be seen from below; 2 cm lower, so that
            // the two do not share a plane.
            shape.Fan([.. corners.Reverse().Select(c => c.Up(height - 0.02f))], -Vector3.UnitY, Palette.Frame);
        }
    }

    private static readonly NetTopologySuite.Operation.Buffer.BufferParameters Square =
        new(4, NetTopologySuite.Operation.Buffer.EndCapStyle.Square, NetTopologySuite.Operation.Buffer.JoinStyle.Mitre, 3);

    /// <summary>
    /// An end counts as a corner if it lies within 1 cm of one in any room's outline; ends made by
    /// an opening normally do not.
    /// </summary>
    private float Overlap(Vector2 end) => Array.Exists(outlines, ring => Array.Exists(ring, corner => (corner - end).Length() < 0.01f)) ? Thickness : 0;

    /// <summary>
    /// Probes a spot one wall thickness beyond the middle of the piece. If a room holds it, the
    /// wall is an inner one and needs no outer face.
    /// </summary>
    private bool IsOuter(Piece piece) => !Hold((piece.From + piece.To) / 2 + Planar.Right(Vector2.Normalize(piece.To - piece.From)) * Thickness);

    /// <summary>
    /// Walks along the wall and returns its pieces in order. On a wall of 5 m with a door from 2 to
    /// 3 they are 0–2 closed, 2–3 open and 3–5 closed. The two ends must differ, since the
    /// direction is divided by the length.
    /// </summary>
    private List<Piece> Cut(Vector2 from, Vector2 to)
    {
        var length = (to - from).Length();
        var along = (to - from) / length;
        // An opening belongs to this wall if both its ends lie within Reach of the wall's line, so
        // one drawn between two close parallel walls opens both. Its ends are put in order along
        // the wall and clamped to it; what then measures 0.3 m or less is dropped, which also
        // removes openings on the same line but beyond the wall.
        var openings = gaps
            .Where(gap => Offset(gap.From) < Reach && Offset(gap.To) < Reach)
            .Select(gap => (Start: At(gap.From), End: At(gap.To), gap.Bottom, gap.Top))
            .Select(gap => (Start: Math.Clamp(Math.Min(gap.Start, gap.End), 0, length), End: Math.Clamp(Math.Max(gap.Start, gap.End), 0, length), gap.Bottom, gap.Top))
            .Where(gap => gap.End - gap.Start > 0.3f)
            .OrderBy(gap => gap.Start);

        var pieces = new List<Piece>();
        var done = 0f;
        foreach (var (start, end, bottom, top) in openings)
        {
            if (start > done) pieces.Add(new Piece(from + along * done, from + along * start, 0, 0));
            pieces.Add(new Piece(from + along * Math.Max(start, done), from + along * end, bottom, top));
            done = end;
        }
        if (done < length) pieces.Add(new Piece(from + along * done, to, 0, 0));
        return pieces;

        float At(Vector2 point) => Vector2.Dot(point - from, along);
        float Offset(Vector2 point) => MathF.Abs(Planar.Cross(along, point - from));
    }

    /// <summary>
    /// Only the first and last points of the drawn line count; bends between them are ignored.
    /// </summary>
    private static Gap GapOf(PlanFeature feature, float bottom) => new(Point(feature, 0), Point(feature, feature.Shape.NumPoints - 1), bottom, feature.Height);

    private static Vector2 Point(PlanFeature feature, int index) =>
        new((float)feature.Shape.Coordinates[index].X, (float)feature.Shape.Coordinates[index].Y);
}
