/*
 * Hands what the last walk has sorted into runs and pieces to a target. Each level gives its
 * painted run first, then its pieces: live graphics, or inner layers that go through the same
 * steps with their own matrix and alpha. Veils on the way add fading and masks, and each mask
 * pushed for a piece is popped after it.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

// Hands the painted runs, inner layers and live graphics over, from bottom to top.
internal sealed partial class Layer
{
    /// <summary>Hands over a whole canvas, from bottom to top.</summary>
    public void Compose(ILayerTarget target)
    {
        float alpha = 1;
        for (var at = node; at is not null; at = at.Parent) alpha *= AlphaOf(at);
        if (alpha > 0) Compose(target, Matrix4x4.Identity, alpha, this);
    }

    private void Compose(ILayerTarget target, in Matrix4x4 toCanvas, float alpha, Layer root)
    {
        // Level 0 is visited even without a run, since a canvas may hold nothing but pieces.
        for (int level = 0; level < Math.Max(runs.Count, 1); level++)
        {
            if (level < runs.Count) Compose(runs[level], target, toCanvas, alpha);
            foreach (var piece in pieces)
                if (piece.Level == level) Compose(piece, target, toCanvas, alpha, root);
        }
    }

    private void Compose(PaintRun run, ILayerTarget target, in Matrix4x4 toCanvas, float alpha)
    {
        foreach (var band in run.Bands.Areas)
            if (Pixels.Shared(band, run.Area) is { IsEmpty: false } seen) target.Draw(run, seen, PixelsToUnits(seen), toCanvas, alpha);
    }

    private void Compose(in Piece piece, ILayerTarget target, in Matrix4x4 toCanvas, float alpha, Layer root)
    {
        int masks = 0;
        // Fades multiply: 0.5 inside 0.5 leaves 0.25.
        for (var veil = piece.Veil; veil is not null; veil = veil.Outer) alpha *= veil.Alpha;
        Push(piece.Veil, target, toCanvas, ref masks);
        if (piece.Graphic is { } graphic) ComposeLive(graphic, target, piece.Place * toCanvas, alpha);
        else if (piece.Layer is { } inner)
        {
            // The inner node's own alpha is in no veil, because the walk hands the node over
            // before it fades anything. It is applied here, together with the node's matrix.
            float own = AlphaOf(inner.Node) * alpha;
            if (own > 0) inner.Compose(target, inner.OnGrid(inner.Node.LocalMatrix * piece.Place * toCanvas, root), own, root);
        }
        for (; masks > 0; masks--) target.PopMask();
    }

    /// <summary>Painted pixels that are shown one to one must fall on whole pixels, or text gets blurred.</summary>
    private Matrix4x4 OnGrid(Matrix4x4 toCanvas, Layer root)
    {
        // Leads from the inner layer's pixels through units to the root's pixels.
        var place = toPixelsBack * Flat(toCanvas) * root.toPixels;
        bool isOneToOne = MathF.Abs(place.M11 - 1) < 0.002f && MathF.Abs(place.M22 - 1) < 0.002f && place.M12 == 0 && place.M21 == 0;
        if (!isOneToOne) return toCanvas;
        // The signs differ because pixels count downwards and units upwards. A shift of 0.3 pixels
        // at density 2 is 0.15 units.
        toCanvas.M41 += (Pixels.NearestFor(place.M31) - place.M31) / root.Density;
        toCanvas.M42 -= (Pixels.NearestFor(place.M32) - place.M32) / root.Density;
        return toCanvas;
    }

    private static void Push(Veil? veil, ILayerTarget target, in Matrix4x4 toCanvas, ref int masks)
    {
        if (veil is null) return;
        // Outer masks go first, so that they enclose the inner ones.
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

    /// <summary>What the node itself takes away from itself and all below.</summary>
    public static float AlphaOf(Node at)
    {
        float dimming = at.HasRect ? at.Rect.Dimming : 1;
        var components = at.Components;
        // The first enabled group decides; later ones on the same node are not looked at.
        for (int i = 0; i < components.Count; i++)
            if (components[i] is CanvasGroup { IsEnabledNow: true } group) return Math.Clamp(group.Opacity, 0, 1) * dimming;
        return dimming;
    }

    private Rectangle PixelsToUnits(SKRectI area)
    {
        // The lower left pixel corner becomes the origin, as units run upwards.
        var corner = Vector2.Transform(new(area.Left, area.Bottom), toPixelsBack);
        return new(corner.X, corner.Y, area.Width / Density, area.Height / Density);
    }
}
