/*
 * Rebuilds the list of what a layer shows. Walk visits the subtree from parent to child, passing
 * down place and veil, and sorts what it finds into painted runs or separate pieces. LevelOf picks
 * the level from what was added before, so the order of the visit is the order from bottom to top.
 * The round number marks inner layers met in this walk, and those that were not are ended.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

// Finds out what the subtree shows, in which order, and what has changed.
internal sealed partial class Layer
{
    private void Walk()
    {
        IsStale = false;
        round = ++rounds;
        (pieces, piecesBefore) = (piecesBefore, pieces);
        // After the swap the last walk's pieces stay at hand until the end, to be compared by
        // round.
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
        // Add stamps each inner layer it meets with this round, so an older stamp means that the
        // node has gone, is hidden or no longer needs its own layer.
        foreach (var piece in piecesBefore)
            if (piece.Layer is { } old && old.lastRound != round) End(piece);
        piecesBefore.Clear();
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
                // Such a canvas is left out with all below it.
                case Canvas { IsLayer: true } when at != node: return;
                case Canvas: isCanvas = true; break;
            }
        }

        float alpha = (group?.Opacity ?? 1) * (at.HasRect ? at.Rect.Dimming : 1);
        if (at != node)
        {
            // Asked before the test for alpha, because it also notes place and alpha for the next
            // walk. A node that has its own layer thus stays a piece even when faded out.
            if (IsOwnLayer(at, isCanvas, alpha))
            {
                Add(at, place, veil, isCanvas);
                return;
            }
            if (alpha <= 0) return;
            if (alpha < 1) veil = (at.Rect.Fading ??= new()).Fade(veil, alpha);
        }

        // A layer's own node counts as the origin. Its place is left to composing, so what is
        // painted doesn't depend on it.
        var here = at == node ? Matrix3x2.Identity : LocalPlace(at) * place;
        // Without an area the node shows nothing itself, but its children are still visited. With
        // a mask they are not, as nothing of them would be left.
        if (at.HasRect && at.Rect.Size is { X: > 0, Y: > 0 })
        {
            var (toSurface, size) = Snap(here, at.Rect);
            // Shadow, graphics and border are added in this order, to lie one above the other. The
            // mask is cut afterwards, so it clips the children but not the node's own border.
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
        // Visuals that aren't snapped keep their exact place and size.
        if (!visual.IsSnapped)
        {
            var rect = visual.Node.Rect;
            (toSurface, size) = (FromCorner(here, rect), rect.Size);
        }
        var over = visual.Overhang;
        var bounds = Pixels.Covered(new(-over.Left, -over.Top, size.X + over.Right, size.Y + over.Bottom), toSurface);
        // Smoothed edges reach one pixel further.
        bounds.Inflate(1, 1);
        // What lies wholly outside the veil takes up neither a run nor a piece.
        if (veil is not null) bounds = Pixels.Shared(bounds, veil.Bounds);
        if (bounds.IsEmpty) return;

        if (graphic is { IsLive: true })
        {
            pieces.Add(new(null, graphic, Deep(here), veil, bounds, LevelOf(bounds, isPiece: true)));
            return;
        }
        int level = LevelOf(bounds, isPiece: false);
        while (runs.Count <= level) runs.Add(new PaintRun());
        // Shadows and borders have no shape of their own and follow the node's first graphic, or
        // have square corners without one.
        var shape = graphic?.Shape ?? ShapeOf(visual.Node);
        runs[level].Add(visual, new(visual.PaintVersion, toSurface, size, shape, veil, veil?.Version ?? 0), bounds, round);
    }

    private void Add(Node at, in Matrix3x2 place, Veil? veil, bool isCanvas)
    {
        // A layer from an earlier walk is used again. A new one is lasting for a canvas or a node
        // tilted out of its parent's plane.
        var inner = at.Rect.Layer ??= Begin(at, isCanvas || !IsFlat(at));
        (inner.holder, inner.lastRound) = (this, round);
        inner.Look(inner.DensityIn(this));
        var deep = Deep(place);
        // The room only serves to find the level. It is taken generously, so that what is added
        // later and may come to touch the moving layer still goes above it.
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
        layer.WakeLater();
        return layer;
    }

    /// <summary>As low as possible, but above everything that lies below and touches it.</summary>
    private int LevelOf(SKRectI area, bool isPiece)
    {
        // A piece is composed after the run of its level, so paint that touches it must go one
        // level up, while another piece may share the level. Text over a live graphic at level 0
        // goes into run 1, and a piece over that text gets level 1.
        int level = 0;
        foreach (var piece in pieces)
            if (Pixels.Touch(piece.Area, area)) level = Math.Max(level, isPiece ? piece.Level : piece.Level + 1);
        // The highest run that touches wins, as anything lower would end up beneath its paint.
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
        // Must be read before LastMove is set below, or the difference would always be 0 for a
        // moving node.
        bool wasMoving = Clock.Frame - rect.LastMove is > 0 and <= 3;
        if (isMoving) (rect.LastMove, rect.IsSliding) = (Clock.Frame, place.Translation != rect.SeenPlace.Translation);
        (rect.SeenPlace, rect.SeenAlpha) = (place, alpha);
        // A node needs a second move within three frames to get a layer: moves in frames 10 and 12
        // do, a single jump is just painted anew. Once there, the layer stays until it is resting.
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
        // Visuals are drawn from their upper left corner downwards, while units run upwards; hence
        // the -1 and the start at Top.
        return new Matrix3x2(1, 0, 0, -1, local.X, local.Top) * here * toPixels;
    }

    /// <summary>Moves upright edges to whole pixels, so that they are sharp at every size of the window.</summary>
    private (Matrix3x2 ToPixels, Vector2 Size) Snap(in Matrix3x2 here, UiRect rect)
    {
        var matrix = FromCorner(here, rect);
        var size = rect.Size;
        // Turned or mirrored rects have no upright edges to move in this way and stay as they are.
        if (matrix.M12 != 0 || matrix.M21 != 0 || matrix.M11 <= 0 || matrix.M22 <= 0) return (matrix, size);
        float left = Pixels.Nearest(matrix.M31), top = Pixels.Nearest(matrix.M32);
        // Both edges are rounded, not the width, so that neighbours sharing an edge still meet.
        // Edges at 10.4 and 30.7 go to 10 and 31, 21 pixels apart. At least one pixel is kept, so
        // thin lines don't vanish.
        float right = Math.Max(left + 1, Pixels.Nearest(matrix.M31 + size.X * matrix.M11)), bottom = Math.Max(top + 1, Pixels.Nearest(matrix.M32 + size.Y * matrix.M22));
        (matrix.M31, matrix.M32) = (left, top);
        // The scale stays untouched and the size makes up for it: 21 pixels at scale 2 are 10.5
        // units.
        return (matrix, new((right - left) / matrix.M11, (bottom - top) / matrix.M22));
    }
}
