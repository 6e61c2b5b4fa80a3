namespace Lumavo.AR;

/// <summary>A part of a point's sign that takes another colour while the point is chosen.</summary>
public sealed class POIGraphic
{
    [Setting] public Graphic? TargetGraphic;
    [Setting] public Colour DefaultColor = Colour.White, SelectedColor = Colour.White;
}

/// <summary>Tells when its point is looked at, opened and closed, and shows what a tap opens. It stands right below the point's root.</summary>
[Content("SelectionManager")]
public sealed class SelectionManager : Component
{
    /// <summary>Shown while the point is open.</summary>
    [Setting] public Node? _poiObject;

    [Setting] public List<POIGraphic> _targetGraphicsUI = [];

    /// <summary>The visitor looks at the point, or no more. One that stands alone is always looked at.</summary>
    [Setting] public Wired OnObjectSelected = new(), OnObjectUnSelected = new();

    /// <summary>A tap has opened the point, or closed it.</summary>
    [Setting] public Wired OnSelect = new(), OnDeselect = new();

    private ARPOIManager? _aRPOIManager;
    private POIObjectMediaHandler? _pOIObjectMediaHandler;
    private Canvas? titleCanvas;
    private Node? _poiInPoV;
    private bool _isInPOI, _isSelected, isListening;

    /// <summary>Once it stands alone no more, it darkens like all others that nobody looks at.</summary>
    public bool isIsolated
    {
        get;
        set
        {
            if (field && !value) _isInPOI = true;
            field = value;
        }
    }

    private Node? Point => field ??= Node.Above<ARPOISelection>()?.Node;

    public void OnSelection()
    {
        bool wasSelected = _isSelected;
        _isSelected = !wasSelected;
        if (wasSelected) OnDeselect.Raise();
        if (!_poiObject.Exists()) return;
        _poiObject.Active = !_poiObject.Active;
        if (_poiObject.Active) _pOIObjectMediaHandler?.HandlePOIObjectMediaType(_poiObject);
    }

    [Operation]
    public void TitleGraphicsSelection(bool selection)
    {
        foreach (var part in _targetGraphicsUI)
            if (part.TargetGraphic.Exists()) part.TargetGraphic.Colour = selection ? part.SelectedColor : part.DefaultColor;
    }

    internal void Close()
    {
        if (_isSelected) OnSelection();
    }

    protected override void OnEnabled() => Listen();

    protected override void OnUpdate()
    {
        if (!PlaceCamera.SeesScene || isIsolated) return;
        Listen();
        if (_aRPOIManager.OrNull()?.selectedARPOI is { } open && open.Node == Point) return;
        if (_isInPOI && _poiInPoV != Point) Darken();
        if (ARPOIManager.Instance is not { } manager) return;
        if (_aRPOIManager != manager)
        {
            _aRPOIManager = manager;
            Darken();
        }
        _poiInPoV = manager.GetObjectTransform();
        if (_poiInPoV == null || _poiInPoV != Point || _isInPOI) return;
        _isInPOI = true;
        OnObjectSelected.Raise();
    }

    protected override void OnDisabled()
    {
        isListening = false;
        ARPOIManager.OnPOISelected -= TellOpened;
        ARPOIManager.OnPOIUnselected -= ShineAgain;
    }

    protected override void OnDestroyed()
    {
        OnObjectSelected.RemoveAll();
        OnObjectUnSelected.RemoveAll();
    }

    /// <summary>At home a scene can be touched before it is there; then its points join in later.</summary>
    private void Listen()
    {
        if (isListening || !PlaceCamera.SeesScene) return;
        isListening = true;
        _pOIObjectMediaHandler ??= new();
        ARPOIManager.OnPOISelected += TellOpened;
        ARPOIManager.OnPOIUnselected += ShineAgain;
        titleCanvas = Node.FindAll<Canvas>(includeInactive: true).Find(canvas => canvas.Kind == CanvasKind.World);
        OnObjectSelected -= ShowTitle;
        OnObjectSelected += ShowTitle;
    }

    private void Darken()
    {
        _isInPOI = false;
        OnObjectUnSelected.Raise();
    }

    private void TellOpened()
    {
        if (_isSelected) OnSelect.Raise();
    }

    private void ShineAgain()
    {
        if (isIsolated || _isInPOI) OnObjectSelected.Raise();
    }

    private void ShowTitle()
    {
        if (!titleCanvas.Exists() || ARPOIManager.Instance is not { userHasSelectedAPOI: true }) return;
        titleCanvas.Enabled = true;
        if (titleCanvas.Node.Get<CanvasGroup>() is { } group) group.Interactable = true;
    }
}
