using NetTopologySuite.Geometries;
using NetTopologySuite.Geometries.Prepared;
using NetTopologySuite.Operation.Union;

namespace Lumavo.Map;

/// <summary>A way on foot, from where it begins to where it ends.</summary>
public sealed record WalkingRoute(MapPoint[] Points, double Metres)
{
    /// <summary>Half of the way lies behind somebody who stands there.</summary>
    public MapPoint Middle
    {
        get
        {
            double left = Points.Zip(Points.Skip(1), static (from, to) => (to - from).Length).Sum() / 2;
            for (int i = 1; i < Points.Length; i++)
            {
                double length = (Points[i] - Points[i - 1]).Length;
                if (length >= left && length > 0) return Points[i - 1] + (Points[i] - Points[i - 1]) * (left / length);
                left -= length;
            }
            return Points[0];
        }
    }
}

/// <summary>Where people can walk: along streets, paths and steps, and straight across squares and quays.</summary>
internal sealed class WalkingNet
{
    /// <summary>Metres: how far from any way somebody may stand, how wide the gap before a street may be, and what doesn't count as a detour.</summary>
    private const double FarthestStart = 200, WidestGap = 12, Detour = 8;

    /// <summary>Metres that one may leave an open place, and keeps from its edge.</summary>
    private const double Overstep = 3, FromEdge = 1.5;

    private readonly List<MapPoint> points = [];
    private readonly List<List<Link>> links = [];
    private readonly List<(int From, int To)> parts = [];
    private readonly Dictionary<(long, long), int> numbers = [];
    private readonly List<OpenPlace> places = [];

    private readonly record struct Link(int To, double Length);

    /// <summary>The way between somebody beside the net and one of its points, with the corner that lies between.</summary>
    private readonly record struct Access(int To, double Length, MapPoint? Corner);

    private sealed record OpenPlace(IPreparedGeometry Ground, List<int> Points)
    {
        public bool Holds(MapPoint from, MapPoint to) => Ground.Covers(new LineString([new(from.X, from.Y), new(to.X, to.Y)]));
    }

    private double stretch = 1;

    /// <summary>Takes long enough to belong on a worker.</summary>
    public static WalkingNet Read(string geoJson)
    {
        var net = new WalkingNet();
        var ways = new List<LineString>();
        var open = new List<Geometry>();
        foreach (var (kind, _, shape) in CityPlan.Shapes(geoJson))
        {
            if (kind is "street" or "path" or "steps") ways.AddRange(LinesOf(shape));
            else if (kind is "square" or "quay" or "mole" or "jetty") open.Add(shape);
        }
        if (ways.Count > 0)
        {
            net.stretch = new MapPoint(0, ways[0].StartPoint.Y).Stretch;
            // Their union has a common point wherever two of them cross.
            var crossing = UnaryUnionOp.Union(ways);
            for (int i = 0; i < crossing.NumGeometries; i++) net.Add(crossing.GetGeometryN(i).Coordinates);
        }
        foreach (var way in ways)
        {
            net.JoinEnd(way.StartPoint);
            net.JoinEnd(way.EndPoint);
        }
        if (open.Count > 0) net.Add(UnaryUnionOp.Union(open.ConvertAll(place => place.Buffer(Overstep * net.stretch))));
        return net;
    }

    /// <summary>A street may be drawn in several pieces.</summary>
    private static IEnumerable<LineString> LinesOf(Geometry shape) => Enumerable.Range(0, shape.NumGeometries).Select(shape.GetGeometryN).OfType<LineString>();

    /// <summary>The shortest way, or none where there is no way near.</summary>
    public WalkingRoute? Find(MapPoint from, MapPoint to)
    {
        if (places.Exists(place => place.Holds(from, to))) return Finish([from, to]);
        var (start, end) = (Nearest(from, FarthestStart, -1), Nearest(to, FarthestStart, -1));
        // On one and the same piece of a street nobody goes by its corner.
        List<MapPoint>? along = start is { } here && end is { } there && here.Part == there.Part ? [from, here.Place, there.Place, to] : null;
        var way = Search(from, AccessFrom(from, start), to, AccessFrom(to, end), along is null ? double.PositiveInfinity : LengthOf(along)) ?? along;
        return way is null ? null : Finish(way);
    }

    /// <summary>Through the points of the net; none unless it is shorter than that.</summary>
    private List<MapPoint>? Search(MapPoint from, List<Access> starts, MapPoint to, List<Access> ends, double shorterThan)
    {
        var length = new double[points.Count];
        Array.Fill(length, double.PositiveInfinity);
        var before = new int[points.Count];
        var queue = new PriorityQueue<int, double>();
        foreach (var start in starts)
        {
            if (start.Length >= length[start.To]) continue;
            (length[start.To], before[start.To]) = (start.Length, -1);
            queue.Enqueue(start.To, start.Length);
        }
        (double Length, Access? End) best = (shorterThan, null);
        while (queue.TryDequeue(out int here, out double gone) && gone < best.Length)
        {
            if (gone > length[here]) continue;
            foreach (var end in ends)
                if (end.To == here && gone + end.Length < best.Length) best = (gone + end.Length, end);
            foreach (var link in links[here])
            {
                if (gone + link.Length >= length[link.To]) continue;
                (length[link.To], before[link.To]) = (gone + link.Length, here);
                queue.Enqueue(link.To, gone + link.Length);
            }
        }
        if (best.End is not { } access) return null;

        var way = new List<MapPoint> { to };
        if (access.Corner is { } last) way.Add(last);
        int point = access.To;
        for (; before[point] >= 0; point = before[point]) way.Add(points[point]);
        way.Add(points[point]);
        if (starts.Where(start => start.To == point).MinBy(start => start.Length).Corner is { } first) way.Add(first);
        way.Add(from);
        way.Reverse();
        return way;
    }

    /// <summary>Without the hooks that come from walking to the middle of the street first, or past the goal and back.</summary>
    private WalkingRoute Finish(List<MapPoint> way)
    {
        if (way.Count > 2 && (way[1] - way[0]).Length < Detour * stretch) way.RemoveAt(1);
        if (way.Count > 2 && (way[^1] - way[^2]).Length < Detour * stretch) way.RemoveAt(way.Count - 2);
        return new([.. way], LengthOf(way) / stretch);
    }

    private static double LengthOf(List<MapPoint> way)
    {
        double length = 0;
        for (int i = 1; i < way.Count; i++) length += (way[i] - way[i - 1]).Length;
        return length;
    }

    private List<Access> AccessFrom(MapPoint place, (int Part, MapPoint Place)? nearest)
    {
        var ways = new List<Access>();
        foreach (var open in places)
            foreach (int point in open.Points)
                if (open.Holds(place, points[point])) ways.Add(new(point, (points[point] - place).Length, null));
        if (nearest is not var (part, corner)) return ways;
        double aside = (corner - place).Length;
        foreach (int end in (int[])[parts[part].From, parts[part].To]) ways.Add(new(end, aside + (points[end] - corner).Length, corner));
        return ways;
    }

    private void Add(Coordinate[] way)
    {
        int before = -1;
        foreach (var at in way)
        {
            int point = Number(new(at.X, at.Y));
            if (before >= 0 && before != point)
            {
                Join(before, point);
                parts.Add((before, point));
            }
            before = point;
        }
    }

    /// <summary>A way that ends just before another one leads into it.</summary>
    private void JoinEnd(Point end)
    {
        int point = Number(new(end.X, end.Y));
        if (Nearest(points[point], WidestGap, point) is not var (part, corner)) return;
        int joint = Number(corner);
        Join(point, joint);
        var (from, to) = parts[part];
        if (joint == from || joint == to) return;
        Join(from, joint);
        Join(joint, to);
        parts[part] = (from, joint);
        parts.Add((joint, to));
    }

    private void Add(Geometry open)
    {
        for (int i = 0; i < open.NumGeometries; i++)
        {
            var ground = open.GetGeometryN(i);
            var place = new OpenPlace(PreparedGeometryFactory.Prepare(ground), []);
            for (int point = 0; point < points.Count; point++)
                if (place.Ground.Covers(new Point(points[point].X, points[point].Y))) place.Points.Add(point);
            foreach (var corner in ground.Buffer(-(Overstep + FromEdge) * stretch).Coordinates) place.Points.Add(Number(new(corner.X, corner.Y)));
            for (int a = 0; a < place.Points.Count; a++)
                for (int b = a + 1; b < place.Points.Count; b++)
                    if (place.Holds(points[place.Points[a]], points[place.Points[b]])) Join(place.Points[a], place.Points[b]);
            places.Add(place);
        }
    }

    /// <summary>The number of the nearest part of a way within so many metres, and the place on it; parts that begin or end at one point can be left out.</summary>
    private (int Part, MapPoint Place)? Nearest(MapPoint from, double metres, int without)
    {
        double least = metres * stretch;
        (int, MapPoint)? nearest = null;
        for (int part = 0; part < parts.Count; part++)
        {
            var (first, last) = parts[part];
            if (first == without || last == without) continue;
            var (start, way) = (points[first], points[last] - points[first]);
            var away = from - start;
            double share = Math.Clamp((away.X * way.X + away.Y * way.Y) / (way.X * way.X + way.Y * way.Y), 0, 1);
            var place = start + way * share;
            if ((place - from).Length >= least) continue;
            least = (place - from).Length;
            nearest = (part, place);
        }
        return nearest;
    }

    /// <summary>Points within half a metre are the same one.</summary>
    private int Number(MapPoint place)
    {
        var key = ((long)Math.Round(place.X * 2), (long)Math.Round(place.Y * 2));
        if (numbers.TryGetValue(key, out int known)) return known;
        points.Add(place);
        links.Add([]);
        return numbers[key] = points.Count - 1;
    }

    private void Join(int a, int b)
    {
        if (a == b) return;
        double length = (points[a] - points[b]).Length;
        links[a].Add(new(b, length));
        links[b].Add(new(a, length));
    }
}
