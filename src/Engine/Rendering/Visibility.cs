namespace Lumavo.Engine.Rendering;

/// <summary>Finds out in every frame which renderers come into view or leave it, also when nothing is drawn.</summary>
internal static class Visibility
{
    private static readonly List<(Frustum Frustum, int LayerMask)> Views = [];
    private static readonly List<Renderer> Changed = [];

    public static void Step(List<Camera> cameras)
    {
        Views.Clear();
        foreach (var camera in cameras) Views.Add((Frustum.Of(camera.View * camera.Projection), camera.LayerMask));
        foreach (var renderer in Renderer.All)
            if (renderer.IsSeen != IsInView(renderer)) Changed.Add(renderer);
        Tell();
    }

    private static bool IsInView(Renderer renderer)
    {
        if (!renderer.Visible) return false;
        var bounds = renderer.WorldBounds;
        int layer = 1 << renderer.Node.Layer;
        foreach (var (frustum, mask) in Views)
            if ((mask & layer) != 0 && frustum.Touches(bounds)) return true;
        return false;
    }

    /// <summary>Listeners may switch renderers, so they hear about it after the search.</summary>
    private static void Tell()
    {
        if (Changed.Count == 0) return;
        foreach (var renderer in Changed.ToArray())
        {
            if (!renderer.IsActiveAndEnabled) continue;
            renderer.IsSeen = !renderer.IsSeen;
            renderer.Node.Tell(renderer.IsSeen ? Callback.Seen : Callback.Unseen);
        }
        Changed.Clear();
    }
}
