/*
 * Draws a line as a flat band of two triangles per segment, rebuilt on the CPU for each view it is
 * collected for. Collect calls Lay, which puts two corners per point into a shared array in world
 * space, then uploads just the part in use. The index array depends on the number of points alone,
 * so Grow fills it when the arrays grow and Lay leaves it as it is.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A band along points that always turns its broad side to the viewer.</summary>
[Content("LineRenderer")]
public sealed class LineRenderer : Renderer
{
    private GpuMesh? band;
    /// <summary>
    /// Both arrays only grow and may be longer than the line needs, so use them with the count that
    /// Lay returns.
    /// </summary>
    private Vertex[] corners = [];
    private int[] triangles = [];

    public LineRenderer() => CastsShadow = false;

    [Setting] public List<Vector3> Points { get; set; } = [];
    [Setting] public bool InWorldSpace { get; set; } = true;
    [Setting] public float Width { get; set; } = 0.05f;
    [Setting] public float WidthFactor { get; set; } = 1;
    [Setting] public Colour Colour { get; set; } = Colour.White;
    [Setting] public bool Closed { get; set; }

    public override Bounds LocalBounds
    {
        get
        {
            if (Points.Count == 0) return default;
            Vector3 min = Points[0], max = Points[0];
            foreach (var point in Points)
            {
                min = Vector3.Min(min, point);
                max = Vector3.Max(max, point);
            }
            // Half the width on every axis, since the band can turn any way with the viewer.
            var room = new Vector3(Width * WidthFactor / 2);
            return Bounds.FromMinMax(min - room, max + room);
        }
    }

    public override Bounds WorldBounds => InWorldSpace ? LocalBounds : base.WorldBounds;

    internal override int ContentVersion
    {
        get
        {
            var hash = new HashCode();
            // The list can be changed from outside without passing a setter, so its contents are
            // hashed instead of counting changes.
            hash.AddBytes(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(Points)));
            hash.Add(Width * WidthFactor);
            hash.Add(Colour);
            hash.Add(Closed);
            return hash.ToHashCode();
        }
    }

    internal override void Collect(DrawList list, Gpu gpu, in View view)
    {
        if (Points.Count < 2) return;
        if (band is null || band.Gpu != gpu) band = new GpuMesh(gpu);
        int count = Lay(view);
        band.Upload(corners.AsSpan(0, count * 2), triangles.AsSpan(0, (count - 1) * 6), changesOften: true);
        // The matrix is the identity because Lay has already applied the node's.
        list.Add(band, 0, (count - 1) * 6, SharedMaterial.OrNull() ?? DefaultMaterials.Plain, Matrix4x4.Identity, WorldBounds.Centre, Overrides);
    }

    /// <summary>Two corners per point, across the line as the viewer sees it.</summary>
    private int Lay(in View view)
    {
        // A closed line repeats its first point at the end: 3 points give 4 pairs of corners and 3
        // segments.
        int count = Points.Count + (Closed ? 1 : 0);
        if (corners.Length < count * 2) Grow(count);
        var place = InWorldSpace ? Matrix4x4.Identity : Node.WorldMatrix;
        float half = Width * WidthFactor / 2, length = 0, whole = Length();
        uint colour = Vertex.Pack(Colour);
        for (int i = 0; i < count; i++)
        {
            Vector3 before = At(i - 1), here = At(i), after = At(i + 1);
            // The direction runs from the neighbour before to the one after, so both segments at a
            // bend share one pair of corners and leave no gap.
            var along = Vector3.Transform(after, place) - Vector3.Transform(before, place);
            var point = Vector3.Transform(here, place);
            var toViewer = view.IsFlat ? -view.Forward : view.Eye - point;
            var across = Vector3.Cross(along, toViewer);
            // The cross product vanishes where neighbours coincide or the line points straight at
            // the viewer. Normalizing it would give NaN, so a fixed direction steps in.
            across = across.LengthSquared() > 1e-12f ? Vector3.Normalize(across) * half : Vector3.UnitX * half;
            if (i > 0) length += Vector3.Distance(At(i - 1), here);
            // Runs from 0 to 1 by distance, not by point number; it stays 0 if all points
            // coincide.
            float u = whole > 0 ? length / whole : 0;
            corners[i * 2] = new Vertex { Position = point + across, Normal = Vector3.UnitY, Uv = new(u, 1), Colour = colour };
            corners[i * 2 + 1] = new Vertex { Position = point - across, Normal = Vector3.UnitY, Uv = new(u, 0), Colour = colour };
        }
        return count;
    }

    /// <summary>
    /// Accepts an index just outside the list. With 3 points, a closed line wraps -1 to 2 and 3 to
    /// 0; an open one holds them at 0 and 2, so its ends take their direction from a single
    /// segment.
    /// </summary>
    private Vector3 At(int index)
    {
        int count = Points.Count;
        return Points[Closed ? (index + count) % count : Math.Clamp(index, 0, count - 1)];
    }

    private float Length()
    {
        float length = 0;
        for (int i = 1; i < Points.Count + (Closed ? 1 : 0); i++) length += Vector3.Distance(At(i - 1), At(i));
        return length;
    }

    private void Grow(int count)
    {
        // Room for twice the points asked for, so a line that gains points one by one seldom
        // allocates.
        corners = new Vertex[count * 4];
        triangles = new int[count * 12];
        for (int i = 0; i < count * 2; i++)
        {
            int first = i * 2;
            // Corners 0 and 1 belong to one point, 2 and 3 to the next: the triangles are 0, 2, 3
            // and 0, 3, 1.
            new ReadOnlySpan<int>([first, first + 2, first + 3, first, first + 3, first + 1]).CopyTo(triangles.AsSpan(i * 6));
        }
    }
}
