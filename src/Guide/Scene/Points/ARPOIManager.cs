using System.Numerics;

namespace Lumavo.AR;

/// <summary>Knows the current scene's points: the one that the visitor looks at, those that stand alone, and the one that is open.</summary>
public sealed class ARPOIManager : Singleton<ARPOIManager>
{
    private const float Nowhere = 1e-5f;

    private readonly List<ARPOISelection> _aRPOIs = [], _isolatedPOIs = [];
    private Camera? _mainCamera;
    private ARPOISelection? _selectedARPOI;
    private Node? _selection;
    private bool _hasSetPOIs, hasNews;

    static ARPOIManager() => Host.OnReset(() => OnPOISelected = OnPOIUnselected = null);

    /// <summary>Some point was opened, or closed.</summary>
    public static event Action? OnPOISelected, OnPOIUnselected;

    /// <summary>Cosine of the widest angle between the view and a point that is looked at.</summary>
    public float triggerThreshold { get; set; }

    /// <summary>Metres; a point with no other one so near stands alone.</summary>
    public float distanceThreshold { get; set; }

    public bool userHasSelectedAPOI { get; private set; }

    public ARPOISelection? selectedARPOI => _selectedARPOI.OrNull();

    /// <summary>The point that the visitor looks at, or none.</summary>
    public Node? GetObjectTransform() => _selection.OrNull();

    /// <summary>A tap on a point: it opens and the last one closes, or it closes itself.</summary>
    public void OnSelection(ARPOISelection poi)
    {
        if (selectedARPOI == poi)
        {
            userHasSelectedAPOI = false;
            OnPOIUnselected.Raise();
            _selectedARPOI = null;
            return;
        }
        selectedARPOI?.OnClick();
        _selectedARPOI = poi;
        OnPOISelected.Raise();
        userHasSelectedAPOI = true;
    }

    public void ResetPOIs()
    {
        if (!_hasSetPOIs) return;
        selectedARPOI?.selectionManager?.Close();
        _aRPOIs.Clear();
        _isolatedPOIs.Clear();
        _selectedARPOI = null;
        _hasSetPOIs = userHasSelectedAPOI = false;
    }

    /// <summary>Finds the points of the current scene, and those among them that stand alone.</summary>
    public void GetAndSetPOIs()
    {
        _aRPOIs.Clear();
        _isolatedPOIs.Clear();
        if (Global.Instance.contentManager.currentScene is not { } scene || FindScene(scene.sceneID) is not { } sceneGO) return;
        _aRPOIs.AddRange(sceneGO.Children.Where(child => child.Active).Select(child => child.Get<ARPOISelection>()).OfType<ARPOISelection>());
        foreach (var poi in _aRPOIs)
            if (poi.selectionManager is { } selection) selection.isIsolated = false;
        _isolatedPOIs.AddRange(_aRPOIs.Where(poi => IsIsolated(_aRPOIs, poi)));
        if (_isolatedPOIs.Count > 0) TriggerIsolatedPOIs(_isolatedPOIs);
    }

    public bool IsIsolated(List<ARPOISelection> pois, ARPOISelection poi) =>
        !pois.Exists(other => other != poi && Vector3.Distance(other.Node.Position, poi.Node.Position) <= distanceThreshold);

    /// <summary>They shine always, as if they were looked at.</summary>
    public void TriggerIsolatedPOIs(List<ARPOISelection> pois)
    {
        foreach (var poi in pois)
        {
            _aRPOIs.Remove(poi);
            if (poi.selectionManager is not { } selection) continue;
            selection.Enabled = false;
            selection.Enabled = true;
            selection.isIsolated = true;
            selection.OnObjectSelected.Raise();
        }
    }

    /// <summary>Through the middle of the view.</summary>
    public Ray GetRay() => _mainCamera is { } camera ? camera.RayAt(camera.PixelSize / 2) : default;

    /// <summary>A point has arrived after the others.</summary>
    internal void LookAgain() => hasNews = true;

    protected override void OnStarted()
    {
        base.OnStarted();
        EditToolbar.onHideToolbar += GetAndSetPOIs;
        Global.Instance.objectManipulation.OnObjectDeselected += GetAndSetPOIs;
    }

    protected override void OnEnabled()
    {
        _mainCamera = PlaceCamera.Current;
        userHasSelectedAPOI = false;
    }

    protected override void OnUpdate()
    {
        if (!PlaceCamera.SeesScene) return;
        if (!_hasSetPOIs || hasNews)
        {
            _hasSetPOIs = true;
            hasNews = false;
            GetAndSetPOIs();
        }
        GetSelection();
    }

    protected override void OnDisabled() => ResetPOIs();

    protected override void OnDestroyed()
    {
        EditToolbar.onHideToolbar -= GetAndSetPOIs;
        if (Global.isInstantiated) Global.Instance.objectManipulation.OnObjectDeselected -= GetAndSetPOIs;
    }

    private static Node? FindScene(string id)
    {
        var origin = Global.Instance.objectsOrigin;
        return origin.Name == id ? origin : origin.FindNode(id);
    }

    private void GetSelection()
    {
        _selection = null;
        if (!_mainCamera.Exists()) _mainCamera = PlaceCamera.Current;
        if (_mainCamera is null || _aRPOIs.Count == 0) return;
        var ray = GetRay();
        float best = 0;
        for (int i = _aRPOIs.Count - 1; i >= 0; i--)
            if (!_aRPOIs[i].Exists()) _aRPOIs.RemoveAt(i);
        foreach (var poi in _aRPOIs)
        {
            var way = poi.Node.Position - ray.Origin;
            float length = way.Length();
            poi.LookPercentage = length < Nowhere ? 0 : Vector3.Dot(ray.Direction, way / length);
            if (poi.LookPercentage <= best || poi.LookPercentage <= triggerThreshold) continue;
            _selection = poi.Node;
            best = poi.LookPercentage;
        }
    }
}
