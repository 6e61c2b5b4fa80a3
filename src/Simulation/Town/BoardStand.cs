/*
 * Turns a board into boxes, either free-standing on posts or as a frame on a wall. PrintPlace
 * first works out where print and code hang, and both ways of building take their edges from its
 * Low and High, so the wood always encloses both. The box numbers fit together when a box is
 * centred on its point in width and depth and grows upwards from it.
 */
using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>The upright board that carries a print and its code: two posts, a panel and a small roof; on a wall, a frame.</summary>
public static class BoardStand
{
    private const float Margin = 0.06f, Mount = 0.05f, Moulding = 0.045f;

    public static void Build(Shape shape, Board board, Vector3 foot)
    {
        var print = new PrintPlace(board, foot);
        if (board.Hangs)
        {
            BuildFrame(shape, print);
            return;
        }
        var turn = board.Faces;
        var half = board.Width / 2 + Margin;
        var bottom = print.Low - Margin;
        var top = print.High + Margin;
        // Sets the wood back from the print: the panel, 0.05 m thick, then ends 0.005 m behind it.
        var behind = -print.Facing * 0.03f;
        var wood = Rgb.Parse("#2E4A50");
        shape.Box(foot + behind + new Vector3(0, bottom - foot.Y, 0), new Vector3(half * 2, top - bottom, 0.05f), turn, Palette.Frame);
        // The posts begin 0.3 m below the foot and are 0.36 m longer than the way up to the top,
        // so they end 0.06 m above it, level with the upper side of the roof.
        foreach (var side in new[] { -1, 1 })
            shape.Box(foot + behind + print.Right * (half + 0.04f) * side - new Vector3(0, 0.3f, 0), new Vector3(0.08f, top - foot.Y + 0.36f, 0.08f), turn, wood);
        shape.Box(foot + behind + new Vector3(0, top - foot.Y, 0), new Vector3(half * 2 + 0.3f, 0.06f, 0.26f), turn, wood);
        shape.Box(foot + behind + new Vector3(0, bottom - foot.Y - 0.05f, 0), new Vector3(half * 2, 0.05f, 0.07f), turn, wood);
    }

    /// <summary>The print lies in a white mount; what is below it, such as its code, too.</summary>
    private static void BuildFrame(Shape shape, PrintPlace print)
    {
        // Wins the angle back from the direction, since only the PrintPlace is passed in: facing
        // (1, 0, 0) gives 90 degrees.
        var turn = MathF.Atan2(print.Facing.X, print.Facing.Z) * 180 / MathF.PI;
        var (width, height) = (print.Size.X + 2 * Mount, print.High - print.Low + 2 * Mount);
        var foot = print.Centre with { Y = print.Low - Mount } - print.Facing * 0.02f;
        shape.Box(foot, new Vector3(width, height, 0.03f), turn, Palette.Frame);
        foreach (var side in new[] { -1, 1 })
        {
            // The side strips start one moulding lower and are two longer, so they fill the
            // corners; the strips below and above span only the width between them.
            var corner = foot + print.Right * ((width + Moulding) / 2 * side) - new Vector3(0, Moulding, 0);
            shape.Box(corner, new Vector3(Moulding, height + 2 * Moulding, 0.06f), turn, Palette.DarkTimber);
        }
        foreach (var at in new[] { -Moulding, height })
            shape.Box(foot + new Vector3(0, at, 0), new Vector3(width, Moulding, 0.06f), turn, Palette.DarkTimber);
    }
}

/// <summary>Where the printed things of a board hang.</summary>
public readonly struct PrintPlace
{
    private const float Gap = 0.05f;

    public PrintPlace(Board board, Vector3 foot)
    {
        var (sin, cos) = MathF.SinCos(board.Faces * MathF.PI / 180);
        // Faces 0 gives Facing (0, 0, 1) and Right (-1, 0, 0); 90 gives (1, 0, 0) and (0, 0, 1).
        Facing = new Vector3(sin, 0, cos);
        Right = new Vector3(-cos, 0, sin);
        Size = new Vector2(board.Width, board.Width * board.Aspect);
        Centre = foot + new Vector3(0, board.Height, 0);
        CodeSize = board.Code == "" ? 0 : board.CodeWidth;
        CodeCentre = Centre - new Vector3(0, Size.Y / 2 + Gap + CodeSize / 2, 0);
        High = Centre.Y + Size.Y / 2;
        // With the foot at 0, Height 1.5, Size.Y 1.4 and CodeSize 0.2, High is 2.2 and Low 0.55. A
        // CodeSize of 0 drops the gap too, and Low is the print's own edge.
        Low = Centre.Y - Size.Y / 2 - (CodeSize > 0 ? Gap + CodeSize : 0);
    }

    /// <summary>Out of the print, towards whoever reads it.</summary>
    public Vector3 Facing { get; }

    /// <summary>To the right of whoever reads it.</summary>
    public Vector3 Right { get; }

    public Vector3 Centre { get; }
    public Vector2 Size { get; }
    public Vector3 CodeCentre { get; }
    public float CodeSize { get; }
    public float Low { get; }
    public float High { get; }
}
