using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>
/// A subtree that is painted in its own space: a canvas, or whatever is moving or fading just now. Changing its place
/// or alpha repaints nothing. What only the GPU can draw, and layers inside, lie between its painted runs.
/// </summary>
internal sealed class Layer(Node node) : IDisposable
{
    /// <summary>Frames without movement after which a subtree is painted with the rest again; later for what moves now and then.</summary>
    private const int FirstRest = 45, LaterRest = 1200;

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

    /// <summary>Hands over a whole canvas, from bottom to top.</summary>
    public void Compose(ILayerTarget target)
    {
        float alpha = 1;
        for (var at = node; at is not null; at = at.Parent) alpha *= AlphaOf(at);
        if (alpha > 0) Compose(target, Matrix4x4.Identity, alpha, this);
    }

    /// <summary>Paints what is new in the given pixels.</summary>
    private void Paint(SKRectI view)
    {
        foreach (var piece in pieces)
            if (piece.Layer is { } inner) inner.Paint(ViewInto(piece, view));
        foreach (var run in runs) run.Paint(view);
    }

    private void Compose(ILayerTarget target, in Matrix4x4 toCanvas, float alpha, Layer root)
    {
        for (int level = 0; level < Math.Max(runs.Count, 1); level++)
        {
            if (level < runs.Count) Compose(runs[level], target, toCanvas, alpha);
            foreach (var piece in pieces)
                if (piece.Level == level) Compose(piece, target, toCanvas, alpha, root);
        }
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

    /// <summary>Whether an inner layer came to rest, went away or outgrew the room that is kept for it.</summary>
    private bool HasLeft(Layer inner, in Piece piece)
    {
        if (!inner.Node.ActiveInTree) return true;
        inner.Look(inner.DensityIn(this));
        if (inner.IsMoved)
        {
            inner.LastMove = Clock.Frame;
            CanvasChanges.RestIn(Clock.Frame + inner.Rest + 1);
        }
        else if (!inner.IsLasting && inner.IsResting) return true;
        inner.IsMoved = false;
        if (Pixels.Contains(piece.Area, Pixels.Shared(Reach(inner, PlaceOf(inner)), piece.Veil?.Bounds ?? Pixels.Everything))) return false;
        inner.hasTravelled = true;
        return true;
    }

    private void Walk()
    {
        IsStale = false;
        round = ++rounds;
        (pieces, piecesBefore) = (piecesBefore, pieces);
        pieces.Clear();
        foreach (var run in runs) run.Begin();

        if (node.ActiveInTree) Visit(node, Matrix3x2.Identity, null);

        Content = default;
        foreach (var run in runs)
        {
            run.End(round);
            Content = Pixels.Joined(Content, run.Content);
        }
        foreach (var piece in pieces) Content = Pixels.Joined(Content, piece.Area);
        foreach (var piece in piecesBefore)
            if (piece.Layer is { } old && old.lastRound != round) End(piece);
        piecesBefore.Clear();
    }

    /// <summary>Ends an inner layer, unless another one has taken it over.</summary>
    private void End(in Piece piece)
    {
        if (piece.Layer is { } inner && inner.holder == this) inner.Dispose();
    }

    private void Visit(Node at, in Matrix3x2 place, Veil? veil)
    {
        Mask? mask = null;
        CanvasGroup? group = null;
        Shadow? shadow = null;
        Border? border = null;
        bool isCanvas = false;
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
        {
            if (!components[i].IsEnabledNow) continue;
            switch (components[i])
            {
                case Mask found: mask = found; break;
                case CanvasGroup found: group = found; break;
                case Shadow found: shadow = found; break;
                case Border found: border = found; break;
                case Canvas { IsLayer: true } when at != node: return;
                case Canvas: isCanvas = true; break;
            }
        }

        float alpha = (group?.Alpha ?? 1) * (at.HasRect ? at.Rect.Dimming : 1);
        if (at != node)
        {
            if (IsOwnLayer(at, isCanvas, alpha))
            {
                Add(at, place, veil, isCanvas);
                return;
            }
            if (alpha <= 0) return;
            if (alpha < 1) veil = (at.Rect.Fading ??= new()).Fade(veil, alpha);
        }

        var here = at == node ? Matrix3x2.Identity : LocalPlace(at) * place;
        if (at.HasRect && at.Rect.Size is { X: > 0, Y: > 0 })
        {
            var (toSurface, size) = Snap(here, at.Rect);
            if (shadow is not null) Add(shadow, here, toSurface, size, veil);
            for (int i = 0; i < components.Count; i++)
                if (components[i] is Graphic { IsEnabledNow: true } graphic) Add(graphic, here, toSurface, size, veil);
            if (border is not null) Add(border, here, toSurface, size, veil);
            if (mask is not null) veil = mask.Veil.Cut(veil, here, toSurface, at.Rect.Local with { Width = size.X, Height = size.Y }, mask.Radii);
        }
        else if (mask is not null) return;

        var children = at.Children;
        for (int i = 0; i < children.Count; i++)
            if (children[i].ActiveInTree) Visit(children[i], here, veil);
    }

    private void Add(Visual visual, in Matrix3x2 here, Matrix3x2 toSurface, Vector2 size, Veil? veil)
    {
        if (visual is TouchSurface) return;
        var graphic = visual as Graphic;
        if (!visual.IsSnapped)
        {
            var rect = visual.Node.Rect;
            (toSurface, size) = (FromCorner(here, rect), rect.Size);
        }
        var over = visual.Overhang;
        var bounds = Pixels.Covered(new(-over.Left, -over.Top, size.X + over.Right, size.Y + over.Bottom), toSurface);
        // Smoothed edges reach one pixel further.
        bounds.Inflate(1, 1);
        if (veil is not null) bounds = Pixels.Shared(bounds, veil.Bounds);
        if (bounds.IsEmpty) return;

        if (graphic is { IsLive: true })
        {
            pieces.Add(new(null, graphic, Deep(here), veil, bounds, LevelOf(bounds, isPiece: true)));
            return;
        }
        int level = LevelOf(bounds, isPiece: false);
        while (runs.Count <= level) runs.Add(new PaintRun());
        var shape = graphic?.Shape ?? ShapeOf(visual.Node);
        runs[level].Add(visual, new(visual.PaintVersion, toSurface, size, shape, veil, veil?.Version ?? 0), bounds, round);
    }

    private void Add(Node at, in Matrix3x2 place, Veil? veil, bool isCanvas)
    {
        var inner = at.Rect.Layer ??= Begin(at, isCanvas || !IsFlat(at));
        (inner.holder, inner.lastRound) = (this, round);
        inner.Look(inner.DensityIn(this));
        var deep = Deep(place);
        var room = inner.hasTravelled ? Pixels.Everything : Reach(inner, at.LocalMatrix * deep);
        // What slides mostly slides as far as it is large.
        if (!inner.IsLasting && at.Rect.IsSliding) room.Inflate(room.Width, room.Height);
        if (veil is not null) room = Pixels.Shared(room, veil.Bounds);
        pieces.Add(new(inner, null, deep, veil, room, LevelOf(room, isPiece: true)));
    }

    private static Layer Begin(Node at, bool isLasting)
    {
        var layer = new Layer(at) { IsLasting = isLasting };
        at.Rect.Journeys++;
        if (!isLasting) CanvasChanges.RestIn(Clock.Frame + layer.Rest + 1);
        return layer;
    }

    /// <summary>As low as possible, but above everything that lies below and touches it.</summary>
    private int LevelOf(SKRectI area, bool isPiece)
    {
        int level = 0;
        foreach (var piece in pieces)
            if (Pixels.Touch(piece.Area, area)) level = Math.Max(level, isPiece ? piece.Level : piece.Level + 1);
        for (int i = runs.Count - 1; i > level; i--)
            if (Pixels.Touch(runs[i].Content, area)) return i;
        return level;
    }

    private static bool IsOwnLayer(Node at, bool isCanvas, float alpha)
    {
        if (!at.HasRect) return false;
        var rect = at.Rect;
        var place = LocalPlace(at);
        bool isMoving = rect.SeenAlpha >= 0 && (place != rect.SeenPlace || alpha != rect.SeenAlpha);
        bool wasMoving = Clock.Frame - rect.LastMove is > 0 and <= 3;
        if (isMoving) (rect.LastMove, rect.IsSliding) = (Clock.Frame, place.Translation != rect.SeenPlace.Translation);
        (rect.SeenPlace, rect.SeenAlpha) = (place, alpha);
        if (isCanvas || !IsFlat(at)) return true;
        return rect.Layer is { } layer ? !layer.IsResting : isMoving && wasMoving;
    }

    /// <summary>Whether it lies in its parent's plane, as nearly everything does.</summary>
    private static bool IsFlat(Node at) => at.LocalRotation is { X: 0, Y: 0 };

    private static Matrix3x2 LocalPlace(Node at)
    {
        var position = at.LocalPosition;
        var scale = at.LocalScale;
        if (at.LocalRotation == Quaternion.Identity) return new(scale.X, 0, 0, scale.Y, position.X, position.Y);
        var matrix = at.LocalMatrix;
        return new(matrix.M11, matrix.M12, matrix.M21, matrix.M22, matrix.M41, matrix.M42);
    }

    private static Corners ShapeOf(Node at)
    {
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is Graphic graphic) return graphic.Shape;
        return default;
    }

    private Matrix3x2 FromCorner(in Matrix3x2 here, UiRect rect)
    {
        var local = rect.Local;
        return new Matrix3x2(1, 0, 0, -1, local.X, local.Top) * here * toPixels;
    }

    /// <summary>Moves upright edges to whole pixels, so that they are sharp at every size of the window.</summary>
    private (Matrix3x2 ToPixels, Vector2 Size) Snap(in Matrix3x2 here, UiRect rect)
    {
        var matrix = FromCorner(here, rect);
        var size = rect.Size;
        if (matrix.M12 != 0 || matrix.M21 != 0 || matrix.M11 <= 0 || matrix.M22 <= 0) return (matrix, size);
        float left = MathF.Round(matrix.M31), top = MathF.Round(matrix.M32);
        float right = Math.Max(left + 1, MathF.Round(matrix.M31 + size.X * matrix.M11)), bottom = Math.Max(top + 1, MathF.Round(matrix.M32 + size.Y * matrix.M22));
        (matrix.M31, matrix.M32) = (left, top);
        return (matrix, new((right - left) / matrix.M11, (bottom - top) / matrix.M22));
    }

    private void Compose(PaintRun run, ILayerTarget target, in Matrix4x4 toCanvas, float alpha)
    {
        foreach (var band in run.Bands.Areas)
            if (Pixels.Shared(band, run.Area) is { IsEmpty: false } seen) target.Draw(run, seen, PixelsToUnits(seen), toCanvas, alpha);
    }

    private void Compose(in Piece piece, ILayerTarget target, in Matrix4x4 toCanvas, float alpha, Layer root)
    {
        int masks = 0;
        for (var veil = piece.Veil; veil is not null; veil = veil.Outer) alpha *= veil.Alpha;
        Push(piece.Veil, target, toCanvas, ref masks);
        if (piece.Graphic is { } graphic) ComposeLive(graphic, target, piece.Place * toCanvas, alpha);
        else if (piece.Layer is { } inner)
        {
            float own = AlphaOf(inner.Node) * alpha;
            if (own > 0) inner.Compose(target, inner.OnGrid(inner.Node.LocalMatrix * piece.Place * toCanvas, root), own, root);
        }
        for (; masks > 0; masks--) target.PopMask();
    }

    /// <summary>Painted pixels that are shown one to one must fall on whole pixels, or text gets blurred.</summary>
    private Matrix4x4 OnGrid(Matrix4x4 toCanvas, Layer root)
    {
        var place = toPixelsBack * Flat(toCanvas) * root.toPixels;
        bool isOneToOne = MathF.Abs(place.M11 - 1) < 0.002f && MathF.Abs(place.M22 - 1) < 0.002f && place.M12 == 0 && place.M21 == 0;
        if (!isOneToOne) return toCanvas;
        toCanvas.M41 += (MathF.Round(place.M31) - place.M31) / root.Density;
        toCanvas.M42 -= (MathF.Round(place.M32) - place.M32) / root.Density;
        return toCanvas;
    }

    private static void Push(Veil? veil, ILayerTarget target, in Matrix4x4 toCanvas, ref int masks)
    {
        if (veil is null) return;
        Push(veil.Outer, target, toCanvas, ref masks);
        if (!veil.IsMask) return;
        target.PushMask(Deep(veil.Place) * toCanvas, veil.Area, veil.Radii);
        masks++;
    }

    private static void ComposeLive(Graphic graphic, ILayerTarget target, in Matrix4x4 toCanvas, float alpha)
    {
        var area = graphic.Node.Rect.Local;
        bool isRound = !graphic.Shape.IsSquare;
        if (isRound) target.PushMask(toCanvas, area, graphic.Shape);
        target.DrawLive(graphic, toCanvas, area, graphic.Ink with { A = graphic.Ink.A * alpha });
        if (isRound) target.PopMask();
    }

    private static float AlphaOf(Node at)
    {
        float dimming = at.HasRect ? at.Rect.Dimming : 1;
        var components = at.Components;
        for (int i = 0; i < components.Count; i++)
            if (components[i] is CanvasGroup { IsEnabledNow: true } group) return Math.Clamp(group.Alpha, 0, 1) * dimming;
        return dimming;
    }

    /// <summary>At rest as fine as it is shown; while it grows or shrinks it keeps its pixels as long as they look good.</summary>
    private float DensityIn(Layer outer)
    {
        var matrix = LocalPlace(node);
        float exact = outer.Density * MathF.Sqrt(MathF.Abs(matrix.GetDeterminant()));
        if (exact <= 0) return Density > 0 ? Density : outer.Density;
        bool isClose = Density > 0 && exact / Density is > 0.5f and < 1.3f;
        return isClose && (!IsLasting || IsMoved || Clock.Frame - LastMove < 3) ? Density : exact;
    }

    private Matrix4x4 PlaceOf(Layer inner)
    {
        foreach (var piece in pieces)
            if (piece.Layer == inner) return inner.Node.LocalMatrix * piece.Place;
        return inner.Node.LocalMatrix;
    }

    /// <summary>The pixels of this layer that an inner one touches.</summary>
    private SKRectI Reach(Layer inner, in Matrix4x4 toUnits)
    {
        return inner.Content.IsEmpty ? default : Pixels.Covered(inner.Content, inner.toPixelsBack * Flat(toUnits) * toPixels);
    }

    private SKRectI ViewInto(in Piece piece, SKRectI seen)
    {
        var inner = piece.Layer!;
        if (piece.Veil is { } veil) seen = Pixels.Shared(seen, veil.Bounds);
        var matrix = Flat(inner.Node.LocalMatrix * piece.Place);
        if (seen.IsEmpty || !Matrix3x2.Invert(matrix, out var inverse)) return default;
        return Pixels.Covered(seen, toPixelsBack * inverse * inner.toPixels);
    }

    private Rectangle PixelsToUnits(SKRectI area)
    {
        var corner = Vector2.Transform(new(area.Left, area.Bottom), toPixelsBack);
        return new(corner.X, corner.Y, area.Width / Density, area.Height / Density);
    }

    private static Matrix4x4 Deep(in Matrix3x2 flat) => new(flat);

    private static Matrix3x2 Flat(in Matrix4x4 matrix) => new(matrix.M11, matrix.M12, matrix.M21, matrix.M22, matrix.M41, matrix.M42);
}
