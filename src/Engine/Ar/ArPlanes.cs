/*
 * Turns the device's plane readings into nodes with an ArPlane and tells listeners what was added,
 * updated or removed. Take finds or creates the plane by its id, lets it Read pose and outline,
 * raises Changed and only then drops the removed ones, so listeners can still look at them. Create
 * and Drop change the list and the id table together. Each ArPlane also works out its own mesh and
 * the distance to its outline.
 */
using System.Numerics;

namespace Lumavo.Engine;

public enum ArPlaneAlignment { None, HorizontalUp, HorizontalDown, Vertical }

public readonly record struct ArPlanesChange(IReadOnlyList<ArPlane> Added, IReadOnlyList<ArPlane> Updated, IReadOnlyList<ArPlane> Removed);

/// <summary>Finds flat surfaces while enabled. Disabled it stays silent; known planes stay and can be hit.</summary>
public sealed class ArPlanes : Component, IArManager
{
    private readonly List<ArPlane> planes = [];
    private readonly Dictionary<int, ArPlane> byId = [];
    /// <summary>
    /// Makes the next notice name the planes kept from before enabling, even if the device reports
    /// nothing; cleared once a notice goes out.
    /// </summary>
    private bool listsAll;

    static ArPlanes() => Host.OnReset(() => Current = null);

    public static ArPlanes? Current { get; private set; }

    /// <summary>Draws each plane; none leaves them unseen.</summary>
    public Template? Template { get; set; }

    public IReadOnlyList<ArPlane> Planes => planes;

    public event Action<ArPlanesChange>? Changed;

    void IArManager.Forget()
    {
        // Drop takes entries out of the list, so the loop needs a copy. Changed is not raised
        // here.
        foreach (var plane in planes.ToArray()) Drop(plane);
    }

    internal void Take(IReadOnlyList<ArPlaneReading> seen, IReadOnlyList<int> gone)
    {
        if (seen.Count + gone.Count == 0 && !listsAll) return;
        List<ArPlane> added = [], updated = [], removed = [];
        foreach (var reading in seen)
        {
            // A plane whose node has been destroyed counts as new, so its id gets a fresh node.
            var isNew = !byId.TryGetValue(reading.Id, out var plane) || !plane.Exists();
            if (isNew) plane = Create(reading);
            (isNew ? added : updated).Add(plane!);
            plane!.Read(reading, byId);
        }
        foreach (var id in gone)
        {
            if (byId.TryGetValue(id, out var plane)) removed.Add(plane);
        }
        // Planes updated above are in the list as well, so this wider selection covers them.
        if (listsAll) updated = [.. planes.Except(added).Except(removed)];
        if (added.Count + updated.Count + removed.Count == 0) return;
        listsAll = false;
        Changed.Raise(new ArPlanesChange(added, updated, removed));
        foreach (var plane in removed) Drop(plane);
    }

    protected override void OnEnabled()
    {
        Current = this;
        listsAll = planes.Count > 0;
    }

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }

    private ArPlane Create(ArPlaneReading reading)
    {
        var home = ArOrigin.Current?.Node ?? Node;
        var node = Template?.Create(home) ?? home.Child("Plane");
        node.Name = $"Plane {reading.Id}";
        var plane = node.Find<ArPlane>() ?? node.Add(new ArPlane());
        planes.Add(plane);
        byId[reading.Id] = plane;
        return plane;
    }

    private void Drop(ArPlane plane)
    {
        planes.Remove(plane);
        // Relies on Read having set PlaneId to the id under which Create stored the plane.
        byId.Remove(plane.PlaneId);
        if (plane.Exists() && plane.DestroyOnRemoval) plane.Node.Destroy();
    }
}

/// <summary>One flat surface: its node lies in the middle, +y is the way it faces.</summary>
public sealed class ArPlane : Component
{
    public int PlaneId { get; private set; }
    public ArPlaneAlignment Alignment { get; private set; }

    /// <summary>Corners in the node's own x and z, clockwise as seen from the front.</summary>
    public IReadOnlyList<Vector2> Boundary { get; private set; } = [];

    public Vector3 Centre => Node.Position;

    /// <summary>Width and depth of the box around the outline.</summary>
    public Vector2 Size { get; private set; }

    public ArTrackingState TrackingState { get; private set; }

    /// <summary>The larger plane that took this one over.</summary>
    public ArPlane? MergedInto { get; private set; }

    /// <summary>Off: the node outlives the removed plane.</summary>
    public bool DestroyOnRemoval { get; set; } = true;

    public event Action<ArPlane>? BoundaryChanged;

    /// <summary>Fills the mesh with the plane's area; false when the outline is degenerate.</summary>
    public bool TryFill(Mesh mesh)
    {
        // With fewer than three corners or less than a square centimetre the mesh stays as it was.
        if (Boundary.Count < 3 || Area() < 1e-4f) return false;
        mesh.Positions = [Vector3.Zero, .. Boundary.Select(c => new Vector3(c.X, 0, c.Y))];
        mesh.Normals = [.. mesh.Positions.Select(_ => Vector3.UnitY)];
        mesh.Uvs = [.. mesh.Positions.Select(p => new Vector2(p.X, p.Z))];
        // A fan around the node's origin at index 0, with the corners from 1 on; the remainder
        // closes the ring. Four corners give 0 1 2, 0 2 3, 0 3 4 and 0 4 1.
        mesh.Parts = [[.. Enumerable.Range(1, Boundary.Count).SelectMany(i => new[] { 0, i, i % Boundary.Count + 1 })]];
        mesh.Apply();
        return true;
    }

    /// <summary>Metres to the outline, measured along the plane; 0 right above or below it.</summary>
    public float DistanceTo(Vector3 point)
    {
        var local = Vector3.Transform(point - Node.Position, Quaternion.Inverse(Node.Rotation));
        var at = new Vector2(local.X, local.Z);
        bool isInside = Boundary.Count > 2;
        float nearest = float.PositiveInfinity;
        for (var i = 0; i < Boundary.Count; i++)
        {
            Vector2 from = Boundary[i], side = Boundary[(i + 1) % Boundary.Count] - from;
            // Clockwise corners give 0 or less on the inner side: for the square (-1,-1), (-1,1),
            // (1,1), (1,-1) the first side is (0,2) and the point (0,0) gives 0 * 1 - 2 * 1 = -2.
            // A point must pass every side, which presumes a convex outline.
            isInside &= side.X * (at.Y - from.Y) - side.Y * (at.X - from.X) <= 0;
            // Two equal corners in a row make a side without length; dividing 0 by 0 would turn
            // nearest into NaN.
            var share = side == Vector2.Zero ? 0 : Math.Clamp(Vector2.Dot(at - from, side) / side.LengthSquared(), 0, 1);
            nearest = MathF.Min(nearest, Vector2.Distance(at, from + side * share));
        }
        return isInside ? 0 : nearest;
    }

    internal void Read(ArPlaneReading reading, Dictionary<int, ArPlane> others)
    {
        var pose = ArOrigin.Current?.ToWorld(reading.Pose) ?? reading.Pose;
        Node.Position = pose.Position;
        Node.Rotation = pose.Rotation;
        PlaneId = reading.Id;
        Alignment = reading.Alignment;
        TrackingState = reading.Tracking;
        // Null as well when the larger plane is not in the table at this moment.
        MergedInto = reading.MergedInto is { } id ? others.GetValueOrDefault(id) : null;
        if (Boundary.SequenceEqual(reading.Boundary)) return;
        // The array is kept, not copied. If the sender wrote into it later, the comparison above
        // would see no change.
        Boundary = reading.Boundary;
        Size = Boundary.Count == 0 ? Vector2.Zero : Boundary.Aggregate(Vector2.Max) - Boundary.Aggregate(Vector2.Min);
        BoundaryChanged.Raise(this);
    }

    private float Area()
    {
        var sum = 0f;
        for (var i = 0; i < Boundary.Count; i++)
        {
            var (a, b) = (Boundary[i], Boundary[(i + 1) % Boundary.Count]);
            sum += a.X * b.Y - a.Y * b.X;
        }
        // Clockwise corners give a negative sum, so the sign is dropped: the square from -1 to 1
        // sums to -8 and yields 4.
        return MathF.Abs(sum) / 2;
    }
}
