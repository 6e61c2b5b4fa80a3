using System.Globalization;

namespace Lumavo.Map;

/// <summary>Stands for several stations and says how many; a tap opens it.</summary>
public sealed partial class ClusterMarkerBehaviour(MapRenderer map) : Component
{
    public int clusterID;
    public WorldText? clusterText;

    internal MapPoint Place { get; set; }

    private int placedAt = -1;

    protected override void OnEnabled()
    {
        SetShouldUpdate();
        MapShapes.Grow(Node);
    }

    protected override void OnLateUpdate()
    {
        if (placedAt == map.Version) return;
        placedAt = map.Version;
        Node.LocalPosition = map.ToWorld(Place) with { Y = Height };
    }

    public void SetShouldUpdate() => placedAt = -1;

    public void OnClick() => Global.Instance!.stationClusteringManager!.OnClickOnCluster(clusterID, Node);

    public void ChangeDisplay(int numberOfStations, int numberOfClusters)
    {
        if (clusterText is not null) clusterText.Text = numberOfStations.ToString(CultureInfo.InvariantCulture);
    }
}
