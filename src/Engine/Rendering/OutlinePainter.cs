/*
 * Draws each enabled outline in two steps: the visible renderers below its node go as plain shapes
 * into a rented texture, and Passes.Outline then uses that texture to draw the line onto the
 * target. OnPicture limits the second step to the pixels round the renderers' joint bounds. One
 * draw list serves all outlines in turn, so each must Begin and End it before the next.
 */
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Draws the lines round outlined nodes: first their shape alone, then its edge over the picture.</summary>
internal sealed class OutlinePainter(Gpu gpu, Painters painters)
{
    private readonly DrawList shapes = new();

    public void Draw(Camera camera, in View view, GpuTarget target)
    {
        foreach (var outline in Engine.Outline.All)
        {
            shapes.Begin(view.Eye, view.Forward);
            Bounds? around = null;
            foreach (var renderer in outline.Node.FindAll<Renderer>())
            {
                // The mask has one bit a layer: with mask 8 only layer 3 passes.
                if (!renderer.Visible || !renderer.IsSeen || (camera.LayerMask >> renderer.Node.Layer & 1) == 0) continue;
                renderer.Collect(shapes, gpu, view);
                around = around?.Union(renderer.WorldBounds) ?? renderer.WorldBounds;
            }
            // A renderer may have bounds and still collect nothing, so both are asked.
            if (around is { } box && shapes.Count > 0)
            {
                // From the camera's pixels to the target's: width 4 on a target 540 high for a
                // camera 1080 high becomes 2.
                float width = outline.Width * target.Height / camera.PixelSize.Y;
                var shape = RenderTexture.Rent(target.Width, target.Height);
                shape.OnGpuTarget(gpu).Bind();
                gpu.ClearTarget(0, 0, 0, 0);
                gpu.Apply(DrawState.Flat);
                painters.Scenes.DrawShapes(shapes);
                // The shape's texture is still bound here; without this the line would land in it.
                target.Bind();
                painters.Passes.Outline(shape.OnGpu(gpu), outline.Colour, width, OnPicture(box, view, target, width + 1));
                shape.Release();
            }
            shapes.End();
        }
    }

    /// <summary>The pixels that a box covers, with some room; everything when it reaches behind the viewer.</summary>
    private static Rectangle OnPicture(Bounds box, in View view, GpuTarget target, float room)
    {
        var toClip = view.Matrix * view.Projection;
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        for (int corner = 0; corner < 8; corner++)
        {
            // The three bits of the corner choose the signs: 5 gives (1, -1, 1).
            var sign = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner >> 2) * 2 - 1);
            var point = Vector4.Transform(new Vector4(box.Centre + box.Extents * sign, 1), toClip);
            // Dividing by a W of zero or less would put the corner in a wrong place, so no smaller
            // rectangle can be trusted.
            if (point.W <= 0) return new(0, 0, target.Width, target.Height);
            var place = (new Vector2(point.X, point.Y) / point.W + Vector2.One) / 2 * new Vector2(target.Width, target.Height);
            (low, high) = (Vector2.Min(low, place), Vector2.Max(high, place));
        }
        low = Vector2.Max(low - new Vector2(room), Vector2.Zero);
        high = Vector2.Min(high + new Vector2(room), new(target.Width, target.Height));
        // A box beside the picture would get a negative size, such as 800 - 900 + 1 = -99, which
        // becomes 0.
        return new(low.X, low.Y, Math.Max(0, high.X - low.X + 1), Math.Max(0, high.Y - low.Y + 1));
    }
}
