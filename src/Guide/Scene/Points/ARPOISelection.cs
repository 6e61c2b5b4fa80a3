namespace Lumavo.AR;

/// <summary>A point of the scene that a look lights up and a tap opens. It stands on the point's root.</summary>
[Content("ARPOISelection")]
public sealed class ARPOISelection : Component
{
    private const float TitleHeight = 100;

    /// <summary>Cosine of the angle within which the point counts as looked at.</summary>
    [Setting] public float _threshold = 0.97f;

    /// <summary>Metres; with no other point so near, this one stands alone and shines always.</summary>
    [Setting] public float _distanceThreshold = 1;

    private ARPOISceneObjectBehaviour? _aRPOISceneObjectBehaviour;

    /// <summary>Cosine of the angle between the view and this point, as of the last look.</summary>
    public float LookPercentage { get; set; }

    public SelectionManager? selectionManager => field ??= Node.Find<SelectionManager>(includeInactive: true);

    /// <summary>A visitor's tap opens and closes the point; an author's asks for its name.</summary>
    [Operation]
    public void OnClick()
    {
        if (ARPOIManager.Instance is not { } manager) return;
        if (EditToolbar.IsShown())
        {
            SetPOITitle();
            return;
        }
        selectionManager?.OnSelection();
        manager.OnSelection(this);
    }

    /// <summary>Takes part in what the visitor looks at, once the scene is there.</summary>
    internal void Join()
    {
        if (!PlaceCamera.SeesScene || ARPOIManager.Instance is not { } manager) return;
        manager.triggerThreshold = _threshold;
        manager.distanceThreshold = _distanceThreshold;
        _aRPOISceneObjectBehaviour = Node.Get<ARPOISceneObjectBehaviour>();
        manager.LookAgain();
    }

    protected override void OnEnabled() => Join();

    private void SetPOITitle()
    {
        if (_aRPOISceneObjectBehaviour is not { } point) return;
        var global = Global.Instance;
        global.CreatePopup("POI Title", "",
        [
            new(global.GetTermTranslationOrEmpty("Button.OK"), point.AddTitleToPOI, point.Title, TitleHeight),
            new(global.GetTermTranslationOrEmpty("Button.Cancel")),
        ]);
    }
}
