namespace Lumavo.Map;

/// <summary>Stations whose markers would cover each other.</summary>
public sealed class Cluster
{
    public int clusterID;
    public List<StationMarkerBehaviour> stations = [];
    public ClusterMarkerBehaviour? clusterMarkerBehaviour;
    public GeoLocation geoPosition = new(0, 0);

    internal MapPoint Place { get; init; }
}
