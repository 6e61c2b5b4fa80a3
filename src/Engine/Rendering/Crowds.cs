/*
 * Holds requests to draw one mesh at many places and turns them into draw list entries for the
 * cameras. Add puts the places into one shared list and keeps a range of it per request; Collect
 * walks these ranges and passes on the copies that touch the view. Requests last one frame: the
 * first Add of a later frame empties both lists.
 */
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Meshes that were asked for many times over, for this frame only.</summary>
internal static class Crowds
{
    private static readonly List<Crowd> Asked = [];
    private static readonly List<Matrix4x4> Places = [];

    static Crowds() => Host.OnReset(Clear);

    /// <summary>A picture taken after the frame still shows what was asked for in it.</summary>
    private static long askedIn;

    public static bool Any => Asked.Count > 0 && askedIn == Clock.Frame;

    public static void Add(Mesh mesh, Material material, ReadOnlySpan<Matrix4x4> places, int layer)
    {
        if (askedIn != Clock.Frame) Clear();
        askedIn = Clock.Frame;
        if (places.IsEmpty) return;
        // The range starts where the list ends now, so this comes before AddRange: after a crowd
        // of 3, the next gets First 3.
        Asked.Add(new(mesh, material, Places.Count, places.Length, layer));
        Places.AddRange(places);
    }

    public static void Collect(DrawList list, Gpu gpu, int layerMask, in Frustum frustum)
    {
        if (!Any) return;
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
