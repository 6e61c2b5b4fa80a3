using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>One run of triangles with its material and place.</summary>
internal struct DrawItem
{
    public GpuMesh Mesh;
    public int First, Count, Queue;
    public Material Material;
    public Material? Overrides;
    public SkinnedRenderer? Skin;
    public Matrix4x4 World;
    public bool IsMirrored, IsBehindOpening;
}

/// <summary>What one picture is made of, put into the order of drawing. Its memory is kept from frame to frame.</summary>
internal sealed class DrawList
{
    private DrawItem[] items = new DrawItem[256];
    private ulong[] keys = new ulong[256];
    private int[] order = new int[256];
    private Vector3 eye, forward;

    public int Count { get; private set; }

    /// <summary>Holds for what is added next.</summary>
    public bool AreBehindOpenings { get; set; }

    /// <summary>The item at a place in the order of drawing.</summary>
    public ref DrawItem this[int place] => ref items[order[place]];

    public void Begin(Vector3 eye, Vector3 forward)
    {
        (this.eye, this.forward) = (eye, forward);
        Count = 0;
    }

    public void Add(GpuMesh mesh, int first, int count, Material material, in Matrix4x4 world, Vector3 centre,
        Material? overrides = null, SkinnedRenderer? skin = null)
    {
        if (count == 0) return;
        if (Count == items.Length) Grow();
        ref var item = ref items[Count];
        item.Mesh = mesh;
        item.First = first;
        item.Count = count;
        item.Material = material;
        item.Overrides = overrides;
        item.Skin = skin;
        item.World = world;
        item.IsMirrored = IsMirroring(world);
        item.IsBehindOpening = AreBehindOpenings;
        item.Queue = material.Queue;
        keys[Count] = Key(item, Vector3.Dot(centre - eye, forward));
        order[Count] = Count;
        Count++;
    }

    public void Sort() => Array.Sort(keys, order, 0, Count);

    /// <summary>Lets go of what the last picture was made of.</summary>
    public void End()
    {
        Array.Clear(items, 0, Count);
        Count = 0;
    }

    /// <summary>By queue; then solid things by material and mesh, see-through ones from back to front.</summary>
    private static ulong Key(in DrawItem item, float depth)
    {
        ulong queue = (ulong)Math.Clamp(item.Queue, 0, 0xFFFF) << 48;
        if (item.Queue > 2500)
        {
            uint bits = BitConverter.SingleToUInt32Bits(depth);
            uint ascending = (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
            return queue | (ulong)~ascending << 16 | (uint)(item.First & 0xFFFF);
        }
        return queue | (ulong)(item.Material.Id & 0xFFFFFF) << 24 | (uint)(item.Mesh.Id & 0xFFFF) << 8 | (uint)(item.First & 0xFF);
    }

    private static bool IsMirroring(in Matrix4x4 m) =>
        m.M11 * (m.M22 * m.M33 - m.M23 * m.M32) - m.M12 * (m.M21 * m.M33 - m.M23 * m.M31) + m.M13 * (m.M21 * m.M32 - m.M22 * m.M31) < 0;

    private void Grow()
    {
        int room = items.Length * 2;
        Array.Resize(ref items, room);
        Array.Resize(ref keys, room);
        Array.Resize(ref order, room);
    }
}
