using System.Globalization;
using System.Numerics;

namespace Lumavo.Map;

/// <summary>Stands for several stations and says how many; a tap opens it.</summary>
public sealed partial class ClusterMarkerBehaviour(MapRenderer map) : Component
{
    public int clusterID;
    public WorldText? clusterText;

    internal MapPoint Place { get; set; }

    private int placedAt = -1;
    private StepAside aside;

    /// <summary>Where it stands now, from its place.</summary>
    internal Vector2 Beside => aside.Shown;

    protected override void OnEnabled()
    {
        SetShouldUpdate();
        aside = default;
        MapShapes.Grow(Node);
    }

    protected override void OnLateUpdate()
    {
        if (placedAt == map.Version && !aside.IsMoving) return;
        placedAt = map.Version;
        aside.Glide();
        Node.LocalPosition = map.ToWorld(Place) + new Vector3(aside.Shown.X, Height, aside.Shown.Y);
    }

    /// <summary>Goes so far aside from its place that another marker doesn't cover it.</summary>
    internal void Stand(Vector2 beside) => aside.Wanted = beside;

    public void SetShouldUpdate() => placedAt = -1;

    public void OnClick() => Global.Instance.stationClusteringManager.OnClickOnCluster(clusterID, Node);

    public void ChangeDisplay(int numberOfStations, int numberOfClusters)
    {
        if (clusterText is not null) clusterText.Text = numberOfStations.ToString(CultureInfo.InvariantCulture);
    }
}
