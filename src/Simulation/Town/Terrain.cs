/*
 * Answers how high the ground lies at a point, from the contours and the steps of a ground plan.
 * The constructor nests the contours into a tree, outer ones above those they enclose, and then
 * lays the flights of steps, whose ends take their heights from that tree. Height tries the
 * flights first and falls back on Slope, which walks down the tree and blends between two
 * contours.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using NetTopologySuite.Geometries;

namespace Lumavo.Simulation.Town;

/// <summary>How high the ground lies: between two contours it rises evenly, on steps it follows them.</summary>
public sealed class Terrain
{
    private readonly List<Contour> roots = [];
    private readonly List<Flight> flights = [];

    public Terrain(GroundPlan plan)
    {
        // Largest first, because Nest hangs a contour under those already placed: an inner ring
        // that came before its outer one would stay a root.
        var contours = plan.Of(PlanKind.Contour)
            .OrderByDescending(f => f.Shape.Area)
            .Select(f => new Contour(f.Elevation, Ring(((Polygon)f.Shape).ExteriorRing), (Polygon)f.Shape))
            .ToList();
        foreach (var contour in contours) Nest(contour);
        All = contours;
        // The flights come last, since FlightOf asks Slope for the heights of their ends.
        foreach (var steps in plan.Of(PlanKind.Steps)) flights.Add(FlightOf(steps));
    }

    public IReadOnlyList<Contour> All { get; }

    public IReadOnlyList<Flight> Flights => flights;

    public float Height(Vector2 at)
    {
        foreach (var flight in flights)
        {
            if (flight.TryHeight(at, out var height)) return height;
        }
        return Slope(at);
    }

    /// <summary>The ground's height where there are no steps.</summary>
    public float Slope(Vector2 at)
    {
        Contour? below = null;
        var inner = roots;
        while (Holding(inner, at) is { } next) (below, inner) = (next, next.Inner);
        if (below == null) return 0;
        if (inner.Count == 0) return below.Elevation;

        // The nearest child counts as the other side, and the two distances set the share. At 3 m
        // from a contour at height 2 and 1 m from its child at 4, the share is 0.75 and the height
        // 3.5.
        var (above, toAbove) = (inner[0], float.MaxValue);
        foreach (var contour in inner)
        {
            var distance = contour.Distance(at);
            if (distance < toAbove) (above, toAbove) = (contour, distance);
        }
        var fromBelow = below.Distance(at);
        var share = fromBelow / Math.Max(fromBelow + toAbove, 1e-5f);
        return below.Elevation + (above.Elevation - below.Elevation) * share;
    }

    private static Contour? Holding(List<Contour> contours, Vector2 at)
    {
        foreach (var contour in contours)
        {
            if (contour.Holds(at)) return contour;
        }
        return null;
    }

    /// <summary>The ground's normal, softened over a few metres.</summary>
    public Vector3 Normal(Vector2 at, float reach = 2.2f)
    {
        // Takes Slope and not Height, so steps leave no mark on the normal. A rise of 1.1 over the
        // 4.4 m from west to east gives (-1.1, 4.4, 0) before normalising, which leans away from
        // the rise.
        var east = Slope(at + new Vector2(reach, 0)) - Slope(at - new Vector2(reach, 0));
        var north = Slope(at + new Vector2(0, reach)) - Slope(at - new Vector2(0, reach));
        return Vector3.Normalize(new Vector3(-east, reach * 2, -north));
    }

    private void Nest(Contour contour)
    {
        var home = roots;
        while (home.Find(c => c.Outline.Covers(contour.Outline)) is { } outer) home = outer.Inner;
        home.Add(contour);
    }

    private Flight FlightOf(PlanFeature steps)
    {
        var line = Ring((LineString)steps.Shape);
        var (from, to) = (line[0], line[^1]);
        // From becomes the lower end, whichever way the line was drawn.
        if (Slope(from) > Slope(to)) (from, to) = (to, from);
        return new Flight(from, to, steps.Width, Slope(from), Slope(to));
    }

    private static Vector2[] Ring(LineString line) => [.. line.Coordinates.Select(c => new Vector2((float)c.X, (float)c.Y))];

    /// <summary>A closed line along which the ground has one height.</summary>
    public sealed class Contour(float elevation, Vector2[] ring, Polygon outline)
    {
        private readonly Vector2 min = ring.Aggregate(Vector2.Min);
        private readonly Vector2 max = ring.Aggregate(Vector2.Max);

        public float Elevation { get; } = elevation;
        public Polygon Outline { get; } = outline;
        public List<Contour> Inner { get; } = [];
        public ReadOnlySpan<Vector2> Line => ring;

        /// <summary>
        /// The box rules out distant points before the costlier walk round the ring.
        /// </summary>
        public bool Holds(Vector2 at) =>
            at.X >= min.X && at.Y >= min.Y && at.X <= max.X && at.Y <= max.Y && Planar.Inside(ring, at);

        public float Distance(Vector2 at)
        {
            var nearest = float.MaxValue;
            // The ring repeats its first point at its end, so these pairs include the closing
            // edge.
            for (var i = 1; i < ring.Length; i++) nearest = Math.Min(nearest, Planar.DistanceSquared(at, ring[i - 1], ring[i]));
            return MathF.Sqrt(nearest);
        }
    }

    /// <summary>A straight flight of steps from one height to another.</summary>
    public sealed record Flight(Vector2 From, Vector2 To, float Width, float Low, float High)
    {
        public Vector2 Along => Vector2.Normalize(To - From);
        public float Length => (To - From).Length();

        /// <summary>
        /// The height is set even for a point off the flight and counts only when the result is
        /// true. A flight without length yields NaN, which fails the range test, so no point lies
        /// on it.
        /// </summary>
        public bool TryHeight(Vector2 at, out float height)
        {
            var along = Vector2.Dot(at - From, Along) / Length;
            var aside = MathF.Abs(Planar.Cross(Along, at - From));
            height = Low + (High - Low) * along;
            return along is >= 0 and <= 1 && aside <= Width / 2;
        }
    }
}
