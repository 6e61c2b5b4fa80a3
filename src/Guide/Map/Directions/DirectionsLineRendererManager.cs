using System.Numerics;

namespace Lumavo.Map;

/// <summary>A way on the map as a row of dots. They lie fixed on the ground and only vanish where the visitor has gone.</summary>
public sealed class DirectionsLineRendererManager(MapRenderer map) : Component
{
    private const float Height = 0.12f, DotSize = 0.085f, Spacing = 0.32f;
    private const int MostDots = 1500;

    private readonly Mesh dots = new() { Name = "Way" };
    private readonly List<Vector2> places = [];
    private MapPoint[] way = [];
    private (float Zoom, float Bearing, (string?, string?)? Texts) drawn;
    private StationMarkerBehaviour? end;

    protected override void OnCreated() => Node.Add(new MeshRenderer
    {
        Mesh = dots, CastsShadow = false, SharedMaterial = MapMaterials.Way(Global.Instance.settings.theme!.GetColor("WayColor")),
    });

    public void Show(MapPoint[] points)
    {
        way = points;
        drawn = default;
        Node.Active = true;
        Lay();
    }

    public void ClearWaypointsAndLines()
    {
        way = [];
        Node.Active = false;
    }

    /// <summary>Names keep away from the dots.</summary>
    internal IEnumerable<MarkedPlace> Covered()
    {
        if (way.Length == 0) yield break;
        foreach (var dot in places) yield return MarkedPlace.Round(way[^1], dot, DotSize);
    }

    protected override void OnLateUpdate()
    {
        if (way.Length > 0) Lay();
    }

    private void Lay()
    {
        Node.LocalPosition = map.ToWorld(way[^1]) with { Y = Height };
        // A small map turns all the time: its dots turn with it as they are.
        bool isDrawn = map.IsSmall ? drawn.Zoom == map.Zoom : drawn == (map.Zoom, map.Bearing, end?.Written);
        Node.LocalAngles = new(0, isDrawn ? drawn.Bearing - map.Bearing : 0, 0);
        if (isDrawn) return;
        end = Global.Instance.mapController.NextMarker;
        drawn = (map.Zoom, map.Bearing, end?.Written);
        Draw();
    }

    /// <summary>Counted from the end, so that no dot moves while the visitor walks towards it.</summary>
    private void Draw()
    {
        places.Clear();
        var origin = map.ToWorld(way[^1]);
        float next = Spacing;
        for (int i = way.Length - 1; i > 0 && places.Count < MostDots; i--)
        {
            Vector3 from = map.ToWorld(way[i]) - origin, part = map.ToWorld(way[i - 1]) - origin - from;
            float length = part.Length();
            for (; next < length && places.Count < MostDots; next += Spacing) places.Add(new Vector2(from.X, from.Z) + new Vector2(part.X, part.Z) * (next / length));
            next -= length;
        }
        // None touches the station's title or minutes.
        if (end?.Covered().ToList() is { } covered)
            places.RemoveAll(dot => covered.Exists(part => part.Covers(dot, DotSize)));
        MapShapes.FillWithDots(dots, places, DotSize);
    }
}
