using System.Numerics;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Keeps the painted layers of all canvases up to date and hands them on, to the GPU or into a picture.</summary>
internal static class CanvasPainter
{
    /// <summary>Sides of a world canvas's surface stay below this.</summary>
    private const float MostPixels = 4096;

    /// <summary>The ground of a full-screen view lies no deeper below its canvas.</summary>
    private const int DeepestGround = 4;

    private static readonly GpuLayerTarget OnGpu = new();
    private static bool wasRightToLeft;

    static CanvasPainter() => Host.OnReset(() => wasRightToLeft = false);

    /// <summary>All places are given in the canvas's own units: a node's world matrix times the inverse of the canvas's.</summary>
    public static void Compose(Canvas canvas, Composer composer)
    {
        var layer = Paint(canvas);
        (OnGpu.Composer, OnGpu.IsInWorld) = (composer, canvas.SortedRoot.Kind == CanvasKind.World);
        layer.Compose(OnGpu);
    }

    /// <summary>Only paints what is new, so that composing it will take less time.</summary>
    public static Layer Paint(Canvas canvas)
    {
        TurnRound();
        var layer = LayerOf(canvas);
        layer.Refresh(DensityOf(canvas));
        return layer;
    }

    /// <summary>What the canvases on the screen show, without a GPU; live textures only as far as their pixels are in memory.</summary>
    public static SKBitmap Picture(float sharpness = 1, Colour ground = default)
    {
        var picture = new SKBitmap(new SKImageInfo(
            (int)MathF.Round(Screen.Width * sharpness), (int)MathF.Round(Screen.Height * sharpness),
            SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        TurnRound();
        using var surface = new SKCanvas(picture);
        surface.Clear(ground.ToSkia());
        var layers = Canvas.FrontToBack();
        for (int i = layers.Count - 1; i >= 0; i--)
        {
            var canvas = layers[i];
            if (canvas.ShownBy is not null || canvas.Root.IsOnDesk) continue;
            var layer = LayerOf(canvas);
            layer.Refresh(canvas.Node.WorldScale.X * sharpness);
            var place = canvas.Node.WorldMatrix;
            var toScreen = new Matrix3x2(place.M11, place.M12, place.M21, place.M22, place.M41, place.M42);
            layer.Compose(new PictureLayerTarget(surface, toScreen * new Matrix3x2(sharpness, 0, 0, -sharpness, 0, picture.Height)));
        }
        return picture;
    }

    /// <summary>Whether a view with an opaque ground covers the whole screen, so that nobody sees what the cameras do.</summary>
    public static bool HidesCameras()
    {
        foreach (var canvas in Canvas.All)
            if (canvas is { IsRoot: true, Kind: CanvasKind.Overlay, IsOnDesk: false } && HidesCameras(canvas.Node, DeepestGround)) return true;
        return false;
    }

    private static bool HidesCameras(Node node, int deepest)
    {
        if (!node.ActiveInTree || !node.HasRect || node.Get<CanvasGroup>() is { Enabled: true, Opacity: < 1 } || node.Get<Mask>() is not null) return false;
        if (node.Get<Image>() is { Enabled: true, IsOpaque: true } and not RoundedImage && FillsScreen(node.Rect)) return true;
        if (deepest == 0) return false;
        foreach (var child in node.Children)
            if (HidesCameras(child, deepest - 1)) return true;
        return false;
    }

    private static bool FillsScreen(UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        return corners[0].X <= 0.5f && corners[0].Y <= 0.5f && corners[2].X >= Screen.Width - 0.5f && corners[2].Y >= Screen.Height - 0.5f;
    }

    /// <summary>Texts and arrows stand on the other side once the language runs the other way.</summary>
    private static void TurnRound()
    {
        if (wasRightToLeft == Ui.IsRightToLeft) return;
        wasRightToLeft = Ui.IsRightToLeft;
        foreach (var canvas in Canvas.All)
            foreach (var visual in canvas.Node.FindAll<Visual>()) visual.Repaint();
    }

    private static Layer LayerOf(Canvas canvas) => canvas.Node.Rect.Layer ??= new Layer(canvas.Node) { IsLasting = true };

    private static float DensityOf(Canvas canvas)
    {
        if (canvas.ShownBy is null) return canvas.Node.WorldScale.X * Drawing.Sharpness;
        if (canvas.Kind != CanvasKind.World) return canvas.ScaleFactor * Drawing.Sharpness;
        var size = canvas.Node.Rect.Size;
        return Math.Min(canvas.Density, MostPixels / Math.Max(1, Math.Max(size.X, size.Y)));
    }
}
