using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>
/// A subtree that is painted in its own space: a canvas, or whatever is moving or fading just now. Changing its place
/// or alpha repaints nothing. What only the GPU can draw, and layers inside, lie between its painted runs.
/// </summary>
internal sealed partial class Layer(Node node) : IDisposable
{
    /// <summary>Frames without movement after which a subtree is painted with the rest again; later for what moves now and then.</summary>
    private const int FirstRest = 45, LaterRest = 1200;

    /// <summary>Frames without movement after which it is painted as finely as it is shown.</summary>
    private const int SettlingFrames = 4;

    private static int rounds;

    private readonly List<PaintRun> runs = [];
    private List<Piece> pieces = [], piecesBefore = [];
    private Matrix3x2 toPixels = Matrix3x2.Identity, toPixelsBack = Matrix3x2.Identity;
    private Rectangle rootArea;
    private int round, lastRound, seenVersion = -1;
    private Layer? holder;
    private bool hasTravelled;

    /// <summary>Something between the painted runs: a layer or a live graphic.</summary>
    /// <param name="Area">The pixels that it may cover while it moves.</param>
    /// <param name="Level">It lies over the run of this number and below the next.</param>
    private readonly record struct Piece(Layer? Layer, Graphic? Graphic, Matrix4x4 Place, Veil? Veil, SKRectI Area, int Level);

    public Node Node => node;

    /// <summary>Something inside has to be looked at again.</summary>
    public bool IsStale { get; private set; } = true;

    /// <summary>Its own place or alpha changed.</summary>
    public bool IsMoved;

    public long LastMove = Clock.Frame;

    private bool IsResting => Clock.Frame - LastMove > Rest;

    private bool IsSettling => Clock.Frame - LastMove <= SettlingFrames;

    private int Rest => node.Rect.Journeys > 1 ? LaterRest : FirstRest;

    /// <summary>Stays a layer while at rest.</summary>
    public required bool IsLasting { get; init; }

    /// <summary>Pixels per unit.</summary>
    public float Density { get; private set; }

    /// <summary>The pixels that its content touches.</summary>
    public SKRectI Content { get; private set; }

    public void MarkStale() => IsStale = true;

    /// <summary>Brings a whole canvas up to date; free when nothing on any canvas has changed.</summary>
    public void Refresh(float density)
    {
        if (seenVersion == CanvasChanges.Version && density == Density) return;
        seenVersion = CanvasChanges.Version;
        Look(density);
        Paint(new(0, 0, (int)MathF.Ceiling(rootArea.Width * density), (int)MathF.Ceiling(rootArea.Height * density)));
    }

    /// <summary>Paints what is new in the given pixels.</summary>
    private void Paint(SKRectI view)
    {
        foreach (var piece in pieces)
            if (piece.Layer is { } inner) inner.Paint(ViewInto(piece, view));
        foreach (var run in runs) run.Paint(view);
    }

    public void Dispose()
    {
        if (node.HasRect && node.Rect.Layer == this) node.Rect.Layer = null;
        foreach (var run in runs) run.Dispose();
        foreach (var piece in pieces) End(piece);
        pieces.Clear();
    }

    /// <summary>Finds out what there is and where, without painting.</summary>
    private void Look(float density)
    {
        var area = node.Rect.Local;
        if (density != Density || area != rootArea)
        {
            (Density, rootArea, IsStale) = (density, area, true);
            // The grid begins at the top left of canvases and at the pivot of everything else.
            var origin = IsLasting ? new Vector2(area.X, area.Top) : Vector2.Zero;
            toPixels = new(density, 0, 0, -density, -origin.X * density, origin.Y * density);
            toPixelsBack = new(1 / density, 0, 0, -1 / density, origin.X, origin.Y);
        }
        foreach (var piece in pieces)
            if (piece.Layer is { } inner && HasLeft(inner, piece)) IsStale = true;
        if (IsStale) Walk();
    }

    /// <summary>Asks to be looked at again once it is still, even if nothing else changes.</summary>
    private void WakeLater()
    {
        if (IsSettling) CanvasChanges.WakeAt(LastMove + SettlingFrames + 1);
        else if (!IsLasting) CanvasChanges.WakeAt(LastMove + Rest + 1);
    }

    /// <summary>Whether an inner layer came to rest, went away or outgrew the room that is kept for it.</summary>
    private bool HasLeft(Layer inner, in Piece piece)
    {
        if (!inner.Node.ActiveInTree) return true;
        inner.Look(inner.DensityIn(this));
        if (inner.IsMoved) inner.LastMove = Clock.Frame;
        else if (!inner.IsLasting && inner.IsResting) return true;
        inner.IsMoved = false;
        inner.WakeLater();
        if (Pixels.Contains(piece.Area, Pixels.Shared(Reach(inner, PlaceOf(inner)), piece.Veil?.Bounds ?? Pixels.Everything))) return false;
        inner.hasTravelled = true;
        return true;
    }

    /// <summary>Ends an inner layer, unless another one has taken it over.</summary>
    private void End(in Piece piece)
    {
        if (piece.Layer is { } inner && inner.holder == this) inner.Dispose();
    }

    /// <summary>At rest as fine as it is shown; while it grows or shrinks it keeps its pixels as long as they look good.</summary>
    private float DensityIn(Layer outer)
    {
        var matrix = LocalPlace(node);
        float exact = outer.Density * MathF.Sqrt(MathF.Abs(matrix.GetDeterminant()));
        if (exact <= 0) return Density > 0 ? Density : outer.Density;
        bool isClose = Density > 0 && exact / Density is > 0.5f and < 1.3f;
        return isClose && (IsMoved || IsSettling) ? Density : exact;
    }

    private Matrix4x4 PlaceOf(Layer inner)
    {
        foreach (var piece in pieces)
            if (piece.Layer == inner) return inner.Node.LocalMatrix * piece.Place;
        return inner.Node.LocalMatrix;
    }

    /// <summary>The pixels of this layer that an inner one touches.</summary>
    private SKRectI Reach(Layer inner, in Matrix4x4 toUnits) =>
        inner.Content.IsEmpty ? default : Pixels.Covered(inner.Content, inner.toPixelsBack * Flat(toUnits) * toPixels);

    private SKRectI ViewInto(in Piece piece, SKRectI seen)
    {
        var inner = piece.Layer!;
        if (piece.Veil is { } veil) seen = Pixels.Shared(seen, veil.Bounds);
        var matrix = Flat(inner.Node.LocalMatrix * piece.Place);
        if (seen.IsEmpty || !Matrix3x2.Invert(matrix, out var inverse)) return default;
        return Pixels.Covered(seen, toPixelsBack * inverse * inner.toPixels);
    }

    private static Matrix4x4 Deep(in Matrix3x2 flat) => new(flat);

    private static Matrix3x2 Flat(in Matrix4x4 matrix) => new(matrix.M11, matrix.M12, matrix.M21, matrix.M22, matrix.M41, matrix.M42);
}
