/*
 * Folds ids, version counters and raw values into one 64-bit number that a caller can compare with
 * the one from an earlier frame. Of walks the camera, the light, the renderers that can matter to
 * this view, the outlines and the canvases; OfWindow builds on camera sums and adds what concerns
 * the window. Anything new that affects a picture must be added here too, or its changes go
 * unnoticed.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Lumavo.Engine.Rendering;

/// <summary>Sums up what a picture depends on, so that an unchanged one isn't drawn again.</summary>
internal static class PictureChanges
{
    /// <summary>The same number as long as this camera would draw the same.</summary>
    public static long Of(Camera camera, int width, int height)
    {
        var sum = new Sum64();
        sum.Add(width);
        sum.Add(height);
        sum.Add(Shader.Globals.Version + Shader.Globals.TextureVersion);
        // What is asked for frame by frame may stand elsewhere each time.
        if (Crowds.Any) sum.Add((int)Clock.Frame);
        Add(ref sum, camera);
        var light = Lighting.OfScenes();
        sum.Add(MemoryMarshal.AsBytes(new ReadOnlySpan<Lighting>(in light)));

        var frustum = Frustum.Of(camera.View * camera.Projection);
        var reach = CameraPainter.ShadowReachOf(camera);
        foreach (var renderer in Renderer.All)
        {
            // The mask has one bit per layer: 5, binary 101, lets layers 0 and 2 through.
            if (!renderer.Visible || (camera.LayerMask >> renderer.Node.Layer & 1) == 0) continue;
            var box = renderer.WorldBounds;
            // A renderer outside the view still counts if its shadow may fall into it. One that
            // enters or leaves alters the sum, as its id is then added or missing.
            if (frustum.Touches(box) || light.ShadowStrength > 0 && renderer.CastsShadow && box.Touches(reach)) Add(ref sum, renderer);
        }
        // HashCode is seeded anew for each process, so sums compare only within one run.
        foreach (var outline in Outline.All) sum.Add(HashCode.Combine(outline.Id, outline.Width, outline.Colour));
        foreach (var canvas in Canvas.All)
        {
            // Overlays are left out of a camera's sum; their changes reach OfWindow through
            // CanvasChanges.Version.
            if (canvas.Kind == CanvasKind.Overlay) continue;
            sum.Add(canvas.Node.PoseVersion);
            sum.Add(CanvasChanges.Version + Texture.Changes);
        }
        return sum.Value;
    }

    /// <summary>The same number as long as the window would show the same.</summary>
    public static long OfWindow(long cameras, (int Width, int Height) window)
    {
        var sum = new Sum64();
        // Sum64 takes ints, so both halves of the long go in, or changes in the upper one would be
        // lost.
        sum.Add((int)cameras);
        sum.Add((int)(cameras >> 32));
        sum.Add(window.Width);
        sum.Add(window.Height);
        sum.Add(Screen.Width);
        sum.Add(CanvasChanges.Version);
        sum.Add(Texture.Changes);
        sum.Add(Desk.IsDeviceSmall ? 1 : 0);
        sum.Add(Desk.Backdrop?.Id ?? 0);
        return sum.Value;
    }

    private static void Add(ref Sum64 sum, Camera camera)
    {
        sum.Add(camera.Id);
        sum.Add(camera.Node.PoseVersion);
        sum.Add(camera.LayerMask);
        sum.Add((int)camera.Clear);
        sum.Add(camera.HasSolidBackground ? 1 : 0);
        sum.Add(camera.Background.GetHashCode());
        var projection = camera.Projection;
        sum.Add(MemoryMarshal.AsBytes(new ReadOnlySpan<Matrix4x4>(in projection)));
        sum.Add(camera.ShownEffects?.GetHashCode() ?? 0);
        Add(ref sum, camera.BackgroundPass);
    }

    private static void Add(ref Sum64 sum, Renderer renderer)
    {
        sum.Add(renderer.Id);
        sum.Add(renderer.Node.PoseVersion);
        sum.Add(renderer.ContentVersion);
        Add(ref sum, renderer.Overrides);
        foreach (var material in renderer.SharedMaterials) Add(ref sum, material);
    }

    private static void Add(ref Sum64 sum, Material? material)
    {
        // An empty slot or absent material adds nothing.
        if (material.OrNull() is not { } present) return;
        sum.Add(present.Id);
        sum.Add(present.Version + present.Values.TextureVersion);
    }

    private struct Sum64
    {
        public long Value { get; private set; }

        /// <summary>
        /// Order counts, as each part is mixed into the product so far. The factor is odd, so
        /// multiplying with wrap-around maps different values to different results: if just one
        /// part differs, the sums differ.
        /// </summary>
        public void Add(int part) => Value = (Value ^ part) * 0x100000001B3;

        public void Add(ReadOnlySpan<byte> parts)
        {
            // Reads four bytes as one part, so a matrix of 64 bytes adds 16.
            foreach (int part in MemoryMarshal.Cast<byte, int>(parts)) Add(part);
        }
    }
}
