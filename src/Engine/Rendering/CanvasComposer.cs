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
        DrawFlat(new(0, 0, size.X, size.Y), new(screen.Width, screen.Height));
    }

    /// <summary>The canvases beside the device, into the window.</summary>
    public void DrawOnDesk()
    {
        Find(null, onDesk: true);
        if (Sorted.Count > 0) DrawFlat(Desk.Area, Desk.Size);
    }

    /// <summary>The canvases that stand in a camera's world or hang before it.</summary>
    public void DrawInView(Camera camera, Predicate<Canvas> isMeant)
    {
        Find(camera);
        var frustum = Frustum.Of(camera.View * camera.Projection);
        foreach (var canvas in Sorted)
            if (!isMeant(canvas.SortedRoot) || canvas.Kind == CanvasKind.World && !frustum.Touches(AreaOf(canvas.Node.Rect))) continue;
            else if (canvas.WasDrawn) Draw(canvas, behindSolids: true);
            else DrawNew(canvas);
    }

    /// <summary>A large one is painted for one picture and comes with the next.</summary>
    private void DrawNew(Canvas canvas)
    {
        if (!painters.Newcomers.Enter()) return;
        CanvasPainter.Paint(canvas);
        painters.Newcomers.Leave();
        if (!painters.Newcomers.Enter()) return;
        Draw(canvas, behindSolids: true);
        canvas.WasDrawn = true;
        painters.Newcomers.Leave();
    }

    /// <summary>A canvas in the world paints nothing beyond its rectangle; a film on it may stick out a little.</summary>
    private static Bounds AreaOf(UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        var (min, max) = (corners[0], corners[0]);
        foreach (var corner in corners) (min, max) = (Vector3.Min(min, corner), Vector3.Max(max, corner));
        return new((min + max) / 2, new((max - min).Length()));
    }

    private void DrawFlat(Rectangle seen, Vector2 pixels)
    {
        var flat = Matrix4x4.CreateOrthographicOffCenterLeftHanded(seen.X, seen.X + seen.Width, seen.Y, seen.Y + seen.Height, -1000, 1000);
        painters.Scenes.Look(new View(Matrix4x4.Identity, flat, Vector3.Zero, Vector3.UnitZ, IsFlat: true), default, pixels);
        foreach (var canvas in Sorted) Draw(canvas, behindSolids: false);
        gpu.NoScissor();
    }

    private void Draw(Canvas canvas, bool behindSolids)
    {
        painters.Composer.Begin(canvas.Node.WorldMatrix, behindSolids);
        CanvasPainter.Compose(canvas, painters.Composer);
    }

    /// <summary>Sorts out the canvases of one camera, or those of the screen or the desk.</summary>
    private static void Find(Camera? camera, bool onDesk = false)
    {
        Sorted.Clear();
        var layers = Canvas.FrontToBack();
        for (int i = layers.Count - 1; i >= 0; i--)
            if (layers[i].SortedRoot.IsOnDesk == onDesk && IsShownBy(layers[i], camera)) Sorted.Add(layers[i]);
    }

    private static bool IsShownBy(Canvas canvas, Camera? camera) => canvas.SortedRoot.Kind switch
    {
        CanvasKind.Overlay => camera is null,
        CanvasKind.World => camera is not null && (camera.LayerMask >> canvas.Node.Layer & 1) != 0,
        _ => camera is not null && canvas.ShownBy == camera,
    };
}
