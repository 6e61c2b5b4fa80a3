using System.Numerics;
using System.Runtime.CompilerServices;

namespace Lumavo.Engine;

/// <summary>The triangles of a mesh, sorted into nested boxes in the mesh's own space, for quick ray tests.</summary>
internal sealed class MeshTree
{
    private const int TrianglesPerLeaf = 4;

    private static readonly ConditionalWeakTable<Mesh, Sorting> Known = [];

    private readonly Vector3[] vertices;
    private readonly int[] corners;
    private readonly List<Cell> cells = [];

    private sealed record Sorting(int Version, Task<MeshTree> Tree);

    /// <summary>A box of triangles, or (Count = 0) of two further boxes: the next one and the one at First.</summary>
    private record struct Cell(Vector3 Min, Vector3 Max, int First, int Count);

    public MeshTree(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> triangles)
    {
        this.vertices = vertices.ToArray();
        var centres = new Vector3[triangles.Length / 3];
        var order = new int[centres.Length];
        for (var i = 0; i < centres.Length; i++)
        {
            order[i] = i;
            centres[i] = (vertices[triangles[3 * i]] + vertices[triangles[3 * i + 1]] + vertices[triangles[3 * i + 2]]) / 3;
        }
        corners = new int[centres.Length * 3];
        if (centres.Length > 0) Build(order, centres, triangles, 0, order.Length, new float[order.Length]);
        for (var i = 0; i < order.Length; i++) triangles.Slice(3 * order[i], 3).CopyTo(corners.AsSpan(3 * i));
    }

    /// <summary>Begins to sort a mesh on a worker, so that the first question finds it done.</summary>
    public static void Prepare(Mesh mesh)
    {
        if (Known.TryGetValue(mesh, out var known) && known.Version == mesh.Version) return;
        var (positions, parts) = (mesh.Positions, mesh.Parts);
        Known.AddOrUpdate(mesh, new Sorting(mesh.Version, Task.Run(() => new MeshTree(positions, parts.SelectMany(part => part).ToArray()))));
    }

    /// <summary>The tree of a mesh as it is now.</summary>
    public static MeshTree Of(Mesh mesh)
    {
        Prepare(mesh);
        Known.TryGetValue(mesh, out var known);
        return known!.Tree.GetAwaiter().GetResult();
    }

    /// <summary>The nearest front that a ray meets within a distance, counted in lengths of the direction.</summary>
    public bool Hit(Vector3 origin, Vector3 direction, float limit, out float distance)
    {
        distance = limit;
        if (cells.Count == 0 || direction == Vector3.Zero) return false;

        var ray = new Shear(origin, direction);
        var inverse = Vector3.One / direction;
        var found = false;
        Span<int> waiting = stackalloc int[64];
        var count = 1;
        waiting[0] = 0;
        while (count > 0)
        {
            var index = waiting[--count];
            var cell = cells[index];
            if (!Meets(cell, origin, inverse, distance)) continue;
            if (cell.Count == 0)
            {
                waiting[count++] = cell.First;
                waiting[count++] = index + 1;
                continue;
            }
            for (var i = 3 * cell.First; i < 3 * (cell.First + cell.Count); i += 3)
            {
                if (!ray.Hits(vertices[corners[i]], vertices[corners[i + 1]], vertices[corners[i + 2]], out var at) || at > distance) continue;
                distance = at;
                found = true;
            }
        }
        return found;
    }

    private void Build(int[] order, Vector3[] centres, ReadOnlySpan<int> triangles, int first, int count, float[] keys)
    {
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        var (low, high) = (min, max);
        for (var i = first; i < first + count; i++)
        {
            (low, high) = (Vector3.Min(low, centres[order[i]]), Vector3.Max(high, centres[order[i]]));
            foreach (var corner in triangles.Slice(3 * order[i], 3)) (min, max) = (Vector3.Min(min, vertices[corner]), Vector3.Max(max, vertices[corner]));
        }
        var cell = cells.Count;
        cells.Add(new Cell(min, max, first, count));
        if (count <= TrianglesPerLeaf) return;

        var size = high - low;
        var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
        for (var i = first; i < first + count; i++) keys[i] = centres[order[i]][axis];
        Array.Sort(keys, order, first, count);
        Build(order, centres, triangles, first, count / 2, keys);
        cells[cell] = new Cell(min, max, cells.Count, 0);
        Build(order, centres, triangles, first + count / 2, count - count / 2, keys);
    }

    /// <summary>Boxes are widened by a hair, so that rounding never hides a triangle that lies in a box's side.</summary>
    private static bool Meets(in Cell cell, Vector3 origin, Vector3 inverse, float limit)
    {
        var a = (cell.Min - origin) * inverse;
        var b = (cell.Max - origin) * inverse;
        float near = 0, far = limit;
        for (var axis = 0; axis < 3; axis++)
        {
            if (float.IsNaN(a[axis]) || float.IsNaN(b[axis])) continue;
            near = MathF.Max(near, MathF.Min(a[axis], b[axis]));
            far = MathF.Min(far, MathF.Max(a[axis], b[axis]));
        }
        return near <= far * 1.000001f + 1e-6f;
    }

    /// <summary>
    /// A ray turned so that it runs along one axis. Which side of an edge it passes is then decided by the same
    /// numbers for both triangles that share the edge, so nothing slips between them.
    /// </summary>
    private readonly struct Shear
    {
        private readonly Vector3 origin;
        private readonly int x, y, z;
        private readonly float slopeX, slopeY, slopeZ;

        public Shear(Vector3 origin, Vector3 direction)
        {
            this.origin = origin;
            var size = Vector3.Abs(direction);
            z = size.X > size.Y && size.X > size.Z ? 0 : size.Y > size.Z ? 1 : 2;
            x = (z + 1) % 3;
            y = (x + 1) % 3;
            if (direction[z] < 0) (x, y) = (y, x);
            slopeX = direction[x] / direction[z];
            slopeY = direction[y] / direction[z];
            slopeZ = 1 / direction[z];
        }

        public bool Hits(Vector3 a, Vector3 b, Vector3 c, out float distance)
        {
            a -= origin;
            b -= origin;
            c -= origin;
            double ax = a[x] - slopeX * a[z], ay = a[y] - slopeY * a[z];
            double bx = b[x] - slopeX * b[z], by = b[y] - slopeY * b[z];
            double cx = c[x] - slopeX * c[z], cy = c[y] - slopeY * c[z];
            var u = cx * by - cy * bx;
            var v = ax * cy - ay * cx;
            var w = bx * ay - by * ax;
            distance = 0;
            var sum = u + v + w;
            if (u < 0 || v < 0 || w < 0 || sum == 0) return false;
            distance = (float)((u * a[z] + v * b[z] + w * c[z]) * slopeZ / sum);
            return distance >= 0;
        }
    }
}
