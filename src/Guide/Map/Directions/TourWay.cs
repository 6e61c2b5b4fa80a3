using Mapsui.Layers;
using Mapsui.Nts;
using NetTopologySuite.Geometries;

namespace Lumavo.Map;

/// <summary>A tour's whole way as a quiet line on the streets, with the minutes of each stretch. They make way for markers, their names and the dots.</summary>
public sealed class TourWay(MapRenderer map) : Component
{
    /// <summary>In map pixels.</summary>
    private const float Width = 3.2f;

    private const float Pale = 0.62f;

    /// <summary>Seconds between two looks at what the minutes would touch.</summary>
    private const double LookEvery = 0.2;

    private readonly List<DurationLabelManager> minutes = [];
    private double looked;

    /// <summary>Through which it leads.</summary>
    internal MapPoint[] Places { get; set; } = [];

    /// <summary>The line itself; none where there is no way.</summary>
    internal ILayer? Line { get; private set; }

    public void Show(IReadOnlyCollection<WalkingRoute> ways)
    {
        foreach (var label in minutes) label.Node.Destroy();
        minutes.Clear();
        minutes.AddRange(ways.Select(way => DurationLabelManager.Build(Node, map, way)));
        MapMaterials.PutOnMap(Node);
        looked = 0;
        Line = ways.Count > 0 ? Draw(ways) : null;
    }

    internal IEnumerable<MarkedPlace> Covered() => minutes.Where(static label => label.Node.ActiveInTree).Select(static label => label.Covered);

    protected override void OnEnabled() => Localisation.Localised += Translate;

    protected override void OnDisabled() => Localisation.Localised -= Translate;

    protected override void OnLateUpdate()
    {
        if (minutes.Count == 0 || Clock.RealTime - looked < LookEvery || !(map.IsSmall || map.Camera.Enabled)) return;
        looked = Clock.RealTime;
        MakeWay();
    }

    private static MemoryLayer Draw(IEnumerable<WalkingRoute> ways)
    {
        var lines = ways.Select(static way => (Geometry)new LineString(Array.ConvertAll(way.Points, static point => new Coordinate(point.X, point.Y)))).ToList();
        var style = new ShapeStyle(lines, new(lines[0].Coordinate.X, lines[0].Coordinate.Y))
        {
            Line = Colour.Mix(UI.Theme.Colour("WayColor"), Colour.White, Pale), LineWidth = Width,
        };
        return new() { Features = [new GeometryFeature(MarkedPlace.Everywhere) { Styles = { style } }], Style = null };
    }

    private void MakeWay()
    {
        List<MarkedPlace> others = map.IsSmall ? [] : [.. Global.Instance.mapController.OnTop()];
        foreach (var label in minutes)
        {
            bool hasRoom = !map.IsSmall && label.Minutes > 0 && !others.Exists(other => other.Touches(label.Covered, map));
            label.Node.Active = hasRoom;
            if (hasRoom) others.Add(label.Covered);
        }
    }

    private void Translate()
    {
        foreach (var label in minutes) label.Translate();
    }
}
