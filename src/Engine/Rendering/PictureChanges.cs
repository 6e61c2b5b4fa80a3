using System.Runtime.InteropServices;

namespace Lumavo.Engine.Rendering;

/// <summary>Sums up everything that the cameras' pictures depend on, so that an unchanged frame isn't drawn again.</summary>
internal static class PictureChanges
{
    /// <summary>The same number as long as nothing looks different.</summary>
    public static long Sum(List<Camera> cameras, (int Width, int Height) window)
    {
        var sum = new Sum64();
        sum.Add(window.Width);
        sum.Add(window.Height);
        sum.Add(Screen.Width);
        sum.Add(Shader.Globals.Version);
        sum.Add(CanvasChanges.Version);
        sum.Add(Texture.Changes);
        sum.Add(Desk.IsDeviceSmall ? 1 : 0);
        sum.Add(Desk.Backdrop?.Id ?? 0);
        // What is asked for frame by frame may stand elsewhere each time.
        if (Crowds.Any) sum.Add((int)Clock.Frame);
        var light = Lighting.OfScenes();
        sum.Add(MemoryMarshal.AsBytes(new ReadOnlySpan<Lighting>(in light)));
        foreach (var camera in cameras) Add(ref sum, camera);
        foreach (var canvas in Canvas.All)
            if (canvas.Kind != CanvasKind.Overlay) sum.Add(canvas.Node.PoseVersion);
        foreach (var outline in Outline.All)
        {
            sum.Add(outline.Id);
            sum.Add(HashCode.Combine(outline.Width, outline.Colour));
        }
        foreach (var renderer in Renderer.All)
            if (renderer.IsSeen || renderer.CastsShadow) Add(ref sum, renderer);
        return sum.Value;
    }

    private static void Add(ref Sum64 sum, Camera camera)
    {
        sum.Add(camera.Id);
        sum.Add(camera.Node.PoseVersion);
        sum.Add(camera.Order);
        sum.Add(camera.LayerMask);
        sum.Add((int)camera.Clear);
        sum.Add(camera.Background.GetHashCode());
        sum.Add(camera.Projection.GetHashCode());
        sum.Add(camera.Effects?.GetHashCode() ?? 0);
        Add(ref sum, camera.BackgroundPass);
    }

    private static void Add(ref Sum64 sum, Renderer renderer)
    {
        sum.Add(renderer.Id);
        sum.Add(renderer.Visible ? 1 : 0);
        sum.Add(renderer.Node.PoseVersion);
        sum.Add(renderer.Node.Layer);
        sum.Add(renderer.ContentVersion);
        Add(ref sum, renderer.Overrides);
        foreach (var material in renderer.SharedMaterials) Add(ref sum, material);
    }

    private static void Add(ref Sum64 sum, Material? material)
    {
        if (material.OrNull() is not { } present) return;
        sum.Add(present.Id);
        sum.Add(present.Version);
    }

    private struct Sum64
    {
        public long Value { get; private set; }

        public void Add(int part) => Value = (Value ^ part) * 0x100000001B3;

        public void Add(ReadOnlySpan<byte> parts)
        {
            foreach (int part in MemoryMarshal.Cast<byte, int>(parts)) Add(part);
        }
    }
}
