using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Meshes that were asked for many times over, for this frame only.</summary>
internal static class Crowds
{
    private static readonly List<Crowd> Asked = [];
    private static readonly List<Matrix4x4> Places = [];

    static Crowds() => Host.OnReset(Clear);

    public static bool Any => Asked.Count > 0;

    public static void Add(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer)
    {
        if (places.IsEmpty) return;
        Asked.Add(new(mesh, material, Places.Count, places.Length, layer));
        Places.AddRange(places);
    }

    public static void Collect(DrawList list, Gpu gpu, int layerMask, in Frustum frustum)
    {
        foreach (var crowd in Asked)
        {
            if ((layerMask >> crowd.Layer & 1) == 0 || !crowd.Mesh.Exists() || !crowd.Material.Exists()) continue;
            var mesh = crowd.Mesh.OnGpu(gpu);
            for (int i = crowd.First; i < crowd.First + crowd.Count; i++)
            {
                var box = crowd.Mesh.Bounds.Transform(Places[i]);
                if (frustum.Touches(box)) list.Add(mesh, 0, mesh.IndexCount, crowd.Material, Places[i], box.Centre);
            }
        }
    }

    public static void Clear()
    {
        Asked.Clear();
        Places.Clear();
    }

    private readonly record struct Crowd(Mesh Mesh, Material Material, int First, int Count, int Layer);
}
