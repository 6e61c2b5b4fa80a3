/*
 * Simulates how a phone gathers flat surfaces. About ten times a second Look sends 20 scattered
 * rays through the picture, Add sorts the hits into patches by surface and nearness, Merge joins
 * patches that have met, and Read turns those worth telling into session coordinates. Patches live
 * in the place's coordinates, so a slip of the session changes only what is told. Outline supplies
 * the convex hulls in a patch's own flat coordinates. Look needs the time passed at each call, and
 * Forget starts afresh.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Phone;

/// <summary>Flat surfaces as a camera comes to know them: spot by spot, growing and merging, only after some movement.</summary>
public sealed class PlaneFinder(Sight sight)
{
    private const float LeastSeconds = 1;
    private const float LeastMetres = 0.2f;
    private const float Furthest = 7;

    /// <summary>The upright part of the ground's normal at 20 degrees.</summary>
    private const float LeastLevel = 0.94f;

    /// <summary>Whoever turns with a phone in the hand moves it too.</summary>
    private const float ArmsLength = 0.4f;

    private const float LookEvery = 0.1f;
    private const float TellEvery = 0.45f;
    private const int Columns = 5, Rows = 4;

    private readonly List<Patch> patches = [];
    private readonly List<int> gone = [], told = [];
    private readonly List<ArPlaneReading> readings = [];
    private Vector3 min = new(float.MaxValue), max = new(float.MinValue);
    private float seconds, sinceLook;
    private int looks, lastId;

    /// <summary>
    /// Measures the diagonal of the box around the places where the phone was held, so rocking to
    /// and fro adds nothing. The time is checked first because the box is still inside out before
    /// the first Look.
    /// </summary>
    public bool HasMoved => seconds >= LeastSeconds && (max - min).Length() >= LeastMetres;

    /// <summary>One flat piece, known by the spots that were seen on it.</summary>
    private sealed class Patch(int id, int surface, Vector3 at, Vector3 normal)
    {
        public int Id { get; } = id;
        public int Surface { get; } = surface;
        public Vector3 Origin { get; } = at;
        public Vector3 Normal { get; } = normal;
        /// <summary>
        /// The normal becomes local y, so local x and z lie in the surface. The forward hint
        /// changes for floors because it must not run along the normal.
        /// </summary>
        public Quaternion Rotation { get; } = Angles.Look(MathF.Abs(normal.Y) > 0.9f ? Vector3.UnitZ : Vector3.UnitY, normal);
        public List<Vector2> Hull { get; private set; } = [];
        public int Spots { get; private set; }
        /// <summary>
        /// Seconds since it was last told, not since it was last seen; starting full, a new patch
        /// needn't wait.
        /// </summary>
        public float Unseen { get; set; } = TellEvery;
        public bool IsSeen { get; set; }
        public bool HasGrown { get; set; }
        public bool WasTold { get; set; }
        public Patch? Heir { get; set; }

        public Vector2 Within(Vector3 point)
        {
            var local = Vector3.Transform(point - Origin, Quaternion.Inverse(Rotation));
            return new Vector2(local.X, local.Z);
        }

        /// <summary>
        /// More than 5 cm off the plane is another patch even on the same surface, which is what
        /// cuts a slope into strips.
        /// </summary>
        public bool IsSame(int surface, Vector3 point) => Surface == surface && MathF.Abs(Vector3.Dot(point - Origin, Normal)) < 0.05f;

        /// <summary>
        /// Fewer than three corners enclose nothing, so the nearest spot counts. An empty hull
        /// would throw, so a new patch must get its first spot before this is asked.
        /// </summary>
        public float Distance(Vector2 at) => Hull.Count < 3 ? Hull.Min(h => (h - at).Length()) : Outline.Distance(Hull, at);

        public void Add(Vector2 at)
        {
            Spots++;
            IsSeen = true;
            if (Hull.Count >= 3 && Outline.Distance(Hull, at) == 0) return;
            var wider = Outline.Around([.. Hull, at]);
            if (wider.SequenceEqual(Hull)) return;
            (Hull, HasGrown) = (wider, true);
        }
    }

    /// <summary>
    /// lastId runs on, so ids from before don't come back.
    /// </summary>
    public void Forget()
    {
        patches.Clear();
        gone.Clear();
        (min, max, seconds, sinceLook) = (new(float.MaxValue), new(float.MinValue), 0, 0);
    }

    /// <summary>Looks about ten times a second and tells what has changed; the lists hold until the next look.</summary>
    public (List<ArPlaneReading> Seen, List<int> Gone) Look(Lens lens, SessionSpace space, float delta)
    {
        seconds += delta;
        sinceLook += delta;
        // Turning on the spot counts too: 30 degrees swing this point by 2 * 0.4 * sin 15 = 0.21
        // m, just enough for HasMoved.
        var held = lens.Device.Position + Vector3.Transform(Vector3.UnitZ, lens.Device.Rotation) * ArmsLength;
        (min, max) = (Vector3.Min(min, held), Vector3.Max(max, held));
        foreach (var patch in patches) patch.Unseen += delta;
        readings.Clear();
        told.Clear();
        // Ids that went in the last look are told one call later, so a reading that names the heir
        // comes first.
        told.AddRange(gone);
        gone.Clear();
        if (sinceLook < LookEvery) return (readings, told);
        sinceLook = 0;

        foreach (var patch in patches) patch.IsSeen = false;
        CastAbout(lens);
        // Spots are gathered even before this, so planes can appear as soon as the phone has moved
        // enough.
        if (!HasMoved) return (readings, told);
        Merge();
        foreach (var patch in patches)
        {
            // A patch needs 8 spots and 0.12 square metres, about 30 by 40 cm. One with an heir
            // skips both tests, since it is about to be removed.
            if (patch.Heir == null && (patch.Spots < 8 || Outline.Area(patch.Hull) < 0.12f)) continue;
            if (patch.Heir == null && !(patch.IsSeen && patch.Unseen >= TellEvery)) continue;
            if (patch.Heir == null || patch.WasTold) readings.Add(Read(patch, space));
            (patch.Unseen, patch.HasGrown, patch.WasTold) = (0, false, true);
        }
        gone.AddRange(patches.Where(p => p.Heir != null && p.WasTold).Select(p => p.Id));
        patches.RemoveAll(p => p.Heir != null);
        return (readings, told);
    }

    /// <summary>A sloping street is seen as level strips one above the other; steps and banks are too steep for any.</summary>
    private static bool IsFlat(Glimpse glimpse) => glimpse.IsWall || glimpse.Normal.Y > LeastLevel;

    private void CastAbout(Lens lens)
    {
        looks++;
        for (var i = 0; i < Columns * Rows; i++)
        {
            // One ray for each cell of the grid, shifted by chance: i = 7 is column 2 and row 1,
            // so draws from 0 to 1 put x between 0.4 and 0.6.
            var x = (i % Columns + Chance.Of(looks, i)) / Columns;
            var y = (i / Columns + Chance.Of(looks, i + 100)) / Rows;
            if (sight.Look(lens.Through(x, y), Furthest) is { } glimpse && IsFlat(glimpse)) Add(glimpse);
        }
    }

    private void Add(Glimpse glimpse)
    {
        var best = default(Patch);
        var nearest = 1.3f;
        foreach (var patch in patches)
        {
            if (!patch.IsSame(glimpse.Surface, glimpse.At)) continue;
            var distance = patch.Distance(patch.Within(glimpse.At));
            if (distance < nearest) (best, nearest) = (patch, distance);
        }
        // Ground patches are taken as level whatever the slope; a wall keeps the normal of its
        // first spot.
        if (best == null) patches.Add(best = new Patch(++lastId, glimpse.Surface, glimpse.At, glimpse.IsWall ? glimpse.Normal : Vector3.UnitY));
        best.Add(best.Within(glimpse.At));
    }

    /// <summary>Where two pieces of one surface have grown together, the older one takes over.</summary>
    private void Merge()
    {
        // New patches go to the end and removal keeps the order, so the lower index is the older.
        // A patch that has taken another over can't get an heir in the same pass, so no heir is
        // itself about to go.
        for (var i = 0; i < patches.Count; i++)
        {
            for (var k = i + 1; k < patches.Count; k++)
            {
                var (older, younger) = (patches[i], patches[k]);
                if (older.Heir != null || younger.Heir != null || !older.IsSame(younger.Surface, younger.Origin)) continue;
                var corners = younger.Hull.Select(h => older.Within(younger.Origin + Vector3.Transform(new Vector3(h.X, 0, h.Y), younger.Rotation))).ToList();
                if (corners.Min(older.Distance) > 0.25f) continue;
                // This also marks the older one as seen, even if no ray met it in this look.
                foreach (var corner in corners) older.Add(corner);
                younger.Heir = older;
            }
        }
    }

    private static ArPlaneReading Read(Patch patch, SessionSpace space)
    {
        // The pose sits in the middle of the hull's box and the corners are told from there, so a
        // growing plane may shift its centre but keeps its rotation.
        var middle = Outline.Middle(patch.Hull);
        var centre = patch.Origin + Vector3.Transform(new Vector3(middle.X, 0, middle.Y), patch.Rotation);
        var alignment = patch.Surface < 0 ? ArPlaneAlignment.HorizontalUp : ArPlaneAlignment.Vertical;
        Vector2[] boundary = [.. patch.Hull.Select(h => h - middle)];
        return new ArPlaneReading(patch.Id, space.ToSession(new Pose(centre, patch.Rotation)), alignment, boundary, ArTrackingState.Tracking, patch.Heir?.Id);
    }
}

/// <summary>The outline around a cloud of spots, clockwise.</summary>
internal static class Outline
{
    private const int MostCorners = 20;

    /// <summary>
    /// Walks the sorted spots there and back and drops corners that turn the wrong way or not at
    /// all. It reorders the given list, and returns that very list when it has fewer than three
    /// spots, so hand over one of your own.
    /// </summary>
    public static List<Vector2> Around(List<Vector2> spots)
    {
        if (spots.Count < 3) return spots;
        spots.Sort((a, b) => a.X != b.X ? a.X.CompareTo(b.X) : a.Y.CompareTo(b.Y));
        var hull = new List<Vector2>();
        for (var side = 0; side < 2; side++)
        {
            var start = hull.Count;
            foreach (var spot in spots)
            {
                while (hull.Count >= start + 2 && Planar.Cross(hull[^1] - hull[^2], spot - hull[^1]) >= 0) hull.RemoveAt(hull.Count - 1);
                hull.Add(spot);
            }
            hull.RemoveAt(hull.Count - 1);
            spots.Reverse();
        }
        while (hull.Count > MostCorners) hull.RemoveAt(Dullest(hull));
        return hull;
    }

    public static float Area(List<Vector2> ring)
    {
        var sum = 0f;
        for (var i = 0; i < ring.Count; i++) sum += Planar.Cross(ring[i], ring[(i + 1) % ring.Count]);
        return MathF.Abs(sum) / 2;
    }

    public static Vector2 Middle(List<Vector2> ring) => (ring.Aggregate(Vector2.Min) + ring.Aggregate(Vector2.Max)) / 2;

    /// <summary>0 inside.</summary>
    public static float Distance(List<Vector2> ring, Vector2 at)
    {
        if (Planar.Inside(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(ring), at)) return 0;
        var nearest = float.MaxValue;
        for (var i = 0; i < ring.Count; i++) nearest = Math.Min(nearest, Planar.DistanceSquared(at, ring[i], ring[(i + 1) % ring.Count]));
        return MathF.Sqrt(nearest);
    }

    /// <summary>
    /// The corner whose triangle with its neighbours is smallest costs the least area when it goes.
    /// </summary>
    private static int Dullest(List<Vector2> ring)
    {
        var (best, least) = (0, float.MaxValue);
        for (var i = 0; i < ring.Count; i++)
        {
            Vector2 a = ring[(i + ring.Count - 1) % ring.Count], b = ring[i], c = ring[(i + 1) % ring.Count];
            var area = MathF.Abs(Planar.Cross(b - a, c - a));
            if (area < least) (best, least) = (i, area);
        }
        return best;
    }
}
