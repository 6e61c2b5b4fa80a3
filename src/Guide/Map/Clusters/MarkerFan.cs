using System.Numerics;

namespace Lumavo.Map;

/// <summary>Stations at one and the same place: their markers stand round it, each at the end of a thin line.</summary>
internal sealed class MarkerFan(MapRenderer map, Cluster cluster, Vector2 aside) : Component
{
    private const float Height = 0.2f, Nearest = 1.3f, Apart = 1.2f, LineWidth = 0.05f, DotSize = 0.1f;

    /// <summary>Of the circle that is left when another marker stands beside.</summary>
    private const float OpenSide = 0.6f;

    private readonly List<Node> lines = [];

    public Cluster Cluster => cluster;

    protected override void OnCreated()
    {
        var colour = Global.Instance.settings.theme!.GetColor("ViewForegroundColor");
        var dot = Node.Child("Dot");
        dot.LocalAngles = new(90, 0, 0);
        dot.Add(new MeshRenderer { Mesh = MapShapes.Dot(DotSize), SharedMaterial = MapMaterials.Flat(colour), CastsShadow = false });
        foreach (var _ in cluster.stations)
        {
            var line = Node.Child("Line");
            line.Add(new MeshRenderer { Mesh = MapShapes.Line(LineWidth), SharedMaterial = MapMaterials.Flat(colour), CastsShadow = false });
            lines.Add(line);
        }
        MapMaterials.PutOnMap(Node);
        var places = Places(cluster.stations.Count, aside);
        for (int i = 0; i < places.Length; i++) cluster.stations[i].Stand(aside + places[i]);
        OnLateUpdate();
    }

    protected override void OnLateUpdate()
    {
        Node.LocalPosition = map.ToWorld(cluster.Place) + new Vector3(aside.X, Height, aside.Y);
        for (int i = 0; i < lines.Count; i++)
        {
            var way = cluster.stations[i].Beside - aside;
            lines[i].LocalAngles = new(90, float.RadiansToDegrees(MathF.Atan2(way.X, way.Y)), 0);
            lines[i].LocalScale = new(1, Math.Max(way.Length(), LineWidth), 1);
        }
    }

    /// <summary>Rings round the middle, the first marker at the top; beside another marker they open on the far side of it.</summary>
    internal static Vector2[] Places(int count, Vector2 awayFromOther)
    {
        bool isFree = awayFromOther == Vector2.Zero;
        float open = MathF.Tau * (isFree ? 1 : OpenSide), middle = isFree ? 0 : MathF.Atan2(awayFromOther.X, awayFromOther.Y);
        var places = new Vector2[count];
        float radius = Nearest;
        for (int placed = 0; placed < count; radius += Apart)
        {
            int here = Math.Min(count - placed, Math.Max(1, (int)(open * radius / Apart) + (isFree ? 0 : 1)));
            for (int i = 0; i < here; i++)
            {
                float turn = isFree ? i * open / here : here == 1 ? middle : middle + open * (i / (here - 1f) - 0.5f);
                places[placed++] = new Vector2(MathF.Sin(turn), MathF.Cos(turn)) * radius;
            }
        }
        return places;
    }
}
