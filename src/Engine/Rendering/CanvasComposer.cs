using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Lays the canvases over the pictures of the cameras. Nested ones without a number are part of those above them.</summary>
internal sealed class CanvasComposer(Gpu gpu, Painters painters)
{
    private static readonly List<Canvas> Sorted = [];

    /// <summary>The canvases above everything, in device pixels.</summary>
    public void DrawOverlays(GpuTarget screen, Vector2 size)
    {
        Find(null);
        if (Sorted.Count == 0) return;
        screen.Bind();
        var flat = Matrix4x4.CreateOrthographicOffCenterLeftHanded(0, size.X, 0, size.Y, -1000, 1000);
        painters.Scenes.Look(new View(Matrix4x4.Identity, flat, Vector3.Zero, Vector3.UnitZ, IsFlat: true), default, new(screen.Width, screen.Height));
        foreach (var canvas in Sorted) Draw(canvas, behindSolids: false);
        gpu.NoScissor();
    }

    /// <summary>The canvases that stand in a camera's world or hang before it.</summary>
    public void DrawInView(Camera camera)
    {
        Find(camera);
        foreach (var canvas in Sorted) Draw(canvas, behindSolids: true);
    }

    private void Draw(Canvas canvas, bool behindSolids)
    {
        painters.Composer.Begin(canvas.Node.WorldMatrix, behindSolids);
        CanvasPainter.Compose(canvas, painters.Composer);
    }

    /// <summary>Sorts out the canvases of one camera, or those of the screen.</summary>
    private static void Find(Camera? camera)
    {
        Sorted.Clear();
        var layers = Canvas.FrontToBack();
        for (int i = layers.Count - 1; i >= 0; i--)
            if (IsShownBy(layers[i], camera)) Sorted.Add(layers[i]);
    }

    private static bool IsShownBy(Canvas canvas, Camera? camera) => canvas.Root.Kind switch
    {
        CanvasKind.Overlay => camera is null,
        CanvasKind.World => camera is not null && (camera.LayerMask >> canvas.Node.Layer & 1) != 0,
        _ => camera is not null && canvas.ShownBy == camera,
    };
}
