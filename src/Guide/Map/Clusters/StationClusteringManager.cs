using System.Collections;
using System.Numerics;

namespace Lumavo.Map;

/// <summary>Keeps markers from covering each other: near ones become a cluster, which opens as the map comes closer.</summary>
public sealed class StationClusteringManager(MapController map) : Component
{
    /// <summary>Interface units in one unit of the setting: 15 of them are a little more than a marker.</summary>
    private const float UnitsPerDistance = 8;

    /// <summary>Groups change in steps of the zoom, so that they rest while a finger only trembles.</summary>
    private const float ZoomStep = 0.25f, Trembling = 0.01f;

    /// <summary>Markers that come into view in one frame; the rest follow in the next ones.</summary>
    private const int MostAtOnce = 12;

    /// <summary>At the closest zoom, where nothing else would part them, markers may touch before they become a cluster.</summary>
    private const float ClosestShare = 0.75f;

    /// <summary>World units between the middles of the next station's marker and of what would lie below it.</summary>
    private const float BesideNext = 1.05f;

    /// <summary>The same between markers of which one may write its name.</summary>
    private const float BesideName = 3;

    private readonly MarkerGrouping grouping = new();
    private readonly List<StationMarkerBehaviour> _stationMarkerManagers = [];
    private List<Cluster> _clusters = [];

    /// <summary>By zoom, for as long as the markers stay the same.</summary>
    private readonly Dictionary<float, List<Cluster>> known = [];

    private readonly HashSet<int> _clusterIDs = [];

    private Node _clustersParentObject = null!;
    private ObjectPool _clusterMarkers = null!;
    private float _smallestDistance, _lastZoomValue;
    private int _currentClusterID, shownAt = -1;
    private MapPoint[] places = [];
    private StationMarkerBehaviour? next;
    private bool mayWrite;
    private MarkerFan? fan;

    /// <summary>Before all clusters are forgotten.</summary>
    public event Action? OnReInitialization;

    /// <summary>Every marker has its place, alone or in a cluster.</summary>
    public event Action? OnClusteringFinished;

    /// <summary>A tapped cluster has opened; the argument is its marker's name.</summary>
    public event Action<string>? OnSplitAfterClusteringClick;

    /// <summary>The map is on its way to a tapped cluster.</summary>
    public bool isAnimatingZoom { get; private set; }

    public IReadOnlyList<Cluster> Clusters => _clusters;

    private static ProjectConfiguration Settings => Global.Instance.settings;

    private MapRenderer Renderer => map.mapRenderer;

    private float ZoomValue => IsClosest(Renderer.Zoom) ? Settings.maxMapZoom : MathF.Floor(Renderer.Zoom / ZoomStep + Trembling) * ZoomStep;

    protected override void OnCreated()
    {
        _clustersParentObject = Node.Parent!.Child("Clusters Parent");
        _clusterMarkers = new(() => (Settings.clusterMarkerTemplate ?? ClusterMarkerBehaviour.Template).Create(active: false), _clustersParentObject);
    }

    protected override void OnEnabled() => map.OnStationMarkersCreated += TakeMarkers;

    protected override void OnDisabled()
    {
        map.OnStationMarkersCreated -= TakeMarkers;
        StopAllRoutines();
        ResetAll();
    }

    protected override void OnLateUpdate()
    {
        if (_stationMarkerManagers.Count == 0) return;
        bool isHidden = Global.Instance is { arCalibrationManager.IsAREnabled: true } && !Settings.useMiniMap
            && AppStatus.Instance?.appUIState != AppStatus.AppUIState.map;
        if (isHidden)
        {
            if (_clusters.Count > 0) Reinit();
            return;
        }
        if (_lastZoomValue != ZoomValue) SetShouldUpdateVisibility();
        else if (shownAt != Renderer.Version || mayWrite != map.NamesNext) ShowWhatIsInView();
    }

    /// <summary>Forgets all clusters; the next pass starts anew.</summary>
    public void Reinit()
    {
        OnReInitialization.Raise();
        StopAllRoutines();
        isAnimatingZoom = false;
        ResetAll();
    }

    /// <summary>Groups the markers for the present zoom.</summary>
    public void SetShouldUpdateVisibility()
    {
        _lastZoomValue = ZoomValue;
        Group();
        ShowWhatIsInView();
        OnClusteringFinished.Raise();
    }

    /// <summary>Comes closer until the cluster opens; one that no zoom would open spreads its markers out.</summary>
    public void OnClickOnCluster(int clusterID, Node clusterMarker)
    {
        if (_clusters.Find(cluster => cluster.clusterID == clusterID) is not { } cluster) return;
        if (PartsAt(Settings.maxMapZoom, cluster) > 1) StartRoutine(Open(cluster, clusterMarker.Name));
        else Spread(cluster, clusterMarker.Name);
    }

    /// <summary>The markers that stand round their common place go back to it.</summary>
    public void CloseSpread()
    {
        if (fan is null) return;
        fan.Node.Destroy();
        fan = null;
        shownAt = -1;
    }

    /// <summary>Within half a screen round what the map shows, in front of its camera.</summary>
    internal static bool IsOnScreen(Vector3 viewport) => viewport is { X: >= -0.5f and <= 1.5f, Y: >= -0.5f and <= 1.5f, Z: > 0 };

    /// <summary>The marker of the current station never joins a cluster.</summary>
    private void TakeMarkers()
    {
        if (Settings.markerHidingMethod != MarkerHidingMethod.Clustering) return;
        Reinit();
        _smallestDistance = Settings.smallestDistanceForClustering;
        _stationMarkerManagers.Clear();
        var current = Global.Instance.contentManager.currentStation;
        next = null;
        foreach (var marker in map.stationMarkers)
        {
            if (!marker.station.Equals(current))
            {
                _stationMarkerManagers.Add(marker);
                continue;
            }
            next = marker;
            marker.Stand(Vector2.Zero);
            marker.ShowMarker(true, false);
        }
        places = [.. _stationMarkerManagers.Select(marker => marker.Place)];
        SetShouldUpdateVisibility();
    }

    private IEnumerator Open(Cluster cluster, string name)
    {
        isAnimatingZoom = true;
        var (some, all) = ZoomsToPart(cluster);
        map.ShowAmongOthers(cluster.stations.Select(marker => marker.Place), some, all);
        yield return Wait.While(() => map.isMapAnimating);
        isAnimatingZoom = false;
        if (!_clusters.Contains(cluster)) OnSplitAfterClusteringClick.Raise(name);
    }

    /// <summary>From how close some stand apart, and from how close each has room for its name; some never have.</summary>
    private (float Some, float All) ZoomsToPart(Cluster cluster)
    {
        float some = Settings.maxMapZoom;
        double nearest = NearestIn(cluster);
        for (float zoom = _lastZoomValue + ZoomStep; zoom < Settings.maxMapZoom; zoom += ZoomStep)
        {
            if (some > zoom && PartsAt(zoom, cluster) > 1) some = zoom;
            if (some <= zoom && nearest > BesideName * MapRenderer.MetresPerUnitAt(zoom)) return (some, zoom);
        }
        return (some, some);
    }

    /// <summary>Into how many groups its stations would go at that zoom.</summary>
    private int PartsAt(float zoom, Cluster cluster)
    {
        var groupOf = grouping.Group(places, DistanceAt(zoom), out _);
        return groupOf.Where((_, i) => _stationMarkerManagers[i].clusterParent == cluster).Distinct().Count();
    }

    /// <summary>Metres of the map between the nearest two of its stations, or of them and the next one.</summary>
    private double NearestIn(Cluster cluster)
    {
        var markers = next is null ? cluster.stations : [.. cluster.stations, next];
        double nearest = double.PositiveInfinity;
        for (int i = 0; i < markers.Count; i++)
            for (int k = i + 1; k < markers.Count; k++) nearest = Math.Min(nearest, (markers[i].Place - markers[k].Place).Length);
        return nearest;
    }

    private void Spread(Cluster cluster, string name)
    {
        CloseSpread();
        var beside = cluster.clusterMarkerBehaviour?.Beside ?? Vector2.Zero;
        fan = _clustersParentObject.Child("Fan").Add(new MarkerFan(Renderer, cluster, beside));
        ShowWhatIsInView();
        map.KeepInView(cluster.Place);
        OnSplitAfterClusteringClick.Raise(name);
    }

    /// <summary>Its stations stand round it, each by itself.</summary>
    private bool IsSpread(Cluster cluster) => fan?.Cluster == cluster;

    private static bool IsClosest(float zoom) => zoom >= Settings.maxMapZoom - 0.01f;

    /// <summary>Metres of the map between markers that just don't become a cluster.</summary>
    private double DistanceAt(float zoom) =>
        _smallestDistance * UnitsPerDistance / MapRenderer.InterfaceUnits * MapRenderer.MetresPerUnitAt(zoom) * (IsClosest(zoom) ? ClosestShare : 1);

    private void Group()
    {
        var before = _clusters;
        if (!known.TryGetValue(_lastZoomValue, out var now)) known[_lastZoomValue] = now = MakeClusters(before);
        _clusters = now;
        foreach (var marker in _stationMarkerManagers) marker.SetClusterParent(null);
        foreach (var cluster in now)
            foreach (var marker in cluster.stations) marker.SetClusterParent(cluster);
        foreach (var cluster in before)
        {
            if (cluster.stations[0].clusterParent == cluster) continue;
            if (IsSpread(cluster)) CloseSpread();
            Hide(cluster);
        }
    }

    /// <summary>Groups of more than one; those that were there before stay the same, so that their markers don't flicker.</summary>
    private List<Cluster> MakeClusters(List<Cluster> before)
    {
        var groupOf = grouping.Group(places, DistanceAt(_lastZoomValue), out int count);
        var sizes = new int[count];
        foreach (int group in groupOf) sizes[group]++;
        var members = new List<StationMarkerBehaviour>?[count];
        for (int i = 0; i < groupOf.Length; i++)
            if (sizes[groupOf[i]] > 1) (members[groupOf[i]] ??= new(sizes[groupOf[i]])).Add(_stationMarkerManagers[i]);

        var byFirst = before.ToDictionary(cluster => cluster.stations[0]);
        return [.. members.OfType<List<StationMarkerBehaviour>>().Select(group =>
            byFirst.TryGetValue(group[0], out var same) && same.stations.SequenceEqual(group) ? same : MakeCluster(group))];
    }

    private Cluster MakeCluster(List<StationMarkerBehaviour> group)
    {
        var cluster = new Cluster
        {
            clusterID = GenerateID(), stations = group,
            Place = group.Aggregate(new MapPoint(), (sum, marker) => sum + marker.Place) * (1.0 / group.Count),
        };
        cluster.geoPosition = cluster.Place.ToGeo();
        return cluster;
    }

    /// <summary>Only what is near the screen is there at all, however many stations the tour has.</summary>
    private void ShowWhatIsInView()
    {
        int left = MostAtOnce;
        var view = Renderer.ViewSize;
        float depth = Renderer.Camera.Node.LocalPosition.Y;
        Vector3? nextAt = next is null ? null : Renderer.ToWorld(next.Place);
        bool canWrite = mayWrite = map.NamesNext;
        foreach (var marker in _stationMarkerManagers)
        {
            var at = Renderer.ToWorld(marker.Place);
            bool show = (marker.clusterParent is not { } cluster || IsSpread(cluster)) && IsInView(at);
            if (show && marker.clusterParent is null) marker.Stand(Beside(at));
            if (show) LeaveFree(at);
            if (show != marker.markerIsVisible && (!show || left-- > 0)) marker.ShowMarker(show, false);
        }
        foreach (var cluster in _clusters)
        {
            var at = Renderer.ToWorld(cluster.Place);
            bool show = !IsSpread(cluster) && IsInView(at);
            if (!show) Hide(cluster);
            else if (cluster.clusterMarkerBehaviour is null && left-- > 0) Show(cluster);
            if (show) LeaveFree(at);
            cluster.clusterMarkerBehaviour?.Stand(Beside(at));
        }
        next?.ShowTexts(canWrite && !Renderer.IsSmall);
        shownAt = left >= 0 ? Renderer.Version : -1;

        void LeaveFree(Vector3 at)
        {
            if (canWrite && nextAt is { } other) canWrite = !next!.WritesOver(new Vector2(at.X - other.X, at.Z - other.Z) + Beside(at));
        }

        bool IsInView(Vector3 at) => IsOnScreen(new(at.X / view.X + 0.5f, at.Z / view.Y + 0.5f, depth));

        Vector2 Beside(Vector3 at) => nextAt is { } other ? StepAside.From(other, at, BesideNext) : Vector2.Zero;
    }

    private void Show(Cluster cluster)
    {
        var node = _clusterMarkers.Get();
        node.SetParent(_clustersParentObject, keepWorldPose: false);
        node.LocalAngles = new(90, 0, 0);
        node.Name = $"Cluster {cluster.clusterID}";
        var marker = node.Get<ClusterMarkerBehaviour>()!;
        (marker.clusterID, marker.Place, cluster.clusterMarkerBehaviour) = (cluster.clusterID, cluster.Place, marker);
        marker.ChangeDisplay(cluster.stations.Count, 0);
        node.Active = true;
    }

    private void Hide(Cluster cluster)
    {
        if (cluster.clusterMarkerBehaviour is { } marker) _clusterMarkers.Release(marker.Node);
        cluster.clusterMarkerBehaviour = null;
    }

    private void ResetAll()
    {
        CloseSpread();
        foreach (var cluster in _clusters) Hide(cluster);
        _clusters = [];
        known.Clear();
        _clusterIDs.Clear();
        _currentClusterID = 0;
        _lastZoomValue = 0;
    }

    private int GenerateID()
    {
        do _currentClusterID++;
        while (!_clusterIDs.Add(_currentClusterID));
        return _currentClusterID;
    }
}
