using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Hides and shows what stands in its box, on all devices of a group alike.</summary>
[Content("ContentWorldTrigger")]
public sealed class ContentWorldTrigger : SharedContent, IState
{
    [Setting("_contentList", "contentList")] public List<Node> _contentList = [];
    [Setting] public LayerMask layerMask = LayerMask.Everything;

    private Collider? _coll;

    /// <summary>None until somebody has shown or hidden something: only then there is a state to tell.</summary>
    private bool? _contentShown;

    /// <summary>Adds what stands in the box: only things of scenes, and nothing that holds this trigger itself.</summary>
    [Operation]
    public void GetColliderOverlappingWithTriggerBox()
    {
        foreach (var found in Collisions.Overlapping(Node.Position, Vector3.Abs(Node.LocalScale) / 2, Node.Rotation, layerMask))
            if (found != _coll && IsContent(found.Node) && !_contentList.Contains(found.Node)) _contentList.Add(found.Node);
    }

    [Operation]
    public void ShowContent() => Show(true, tell: true);

    [Operation]
    public void HideContent() => Show(false, tell: true);

    [Operation]
    public void GetAndHideContent()
    {
        GetColliderOverlappingWithTriggerBox();
        HideContent();
    }

    [Operation]
    public void ClearContentList()
    {
        ShowContent();
        _contentList.Clear();
    }

    public void OnStateRequested(string userId)
    {
        if (_contentShown is { } shown) Tell(NetTypes.ContentWorldTrigger, shown);
    }

    public void OnStateReceived(ReceivedData networkEvent) => OnDataReceived(networkEvent);

    protected override void OnCreated() => _coll = Node.Get<Collider>();

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if (!IsMeant(NetTypes.ContentWorldTrigger)) return;
        if (_contentList.Count == 0) GetColliderOverlappingWithTriggerBox();
        Show(Serializer.GetBool(), tell: false);
    }

    private bool IsContent(Node node) =>
        !Node.IsInside(node) && Global.Instance.objectsOrigin is var origin && node != origin && node.IsInside(origin) && node.Parent != origin;

    private void Show(bool show, bool tell)
    {
        _contentShown = show;
        _contentList.RemoveAll(node => !node.Exists());
        foreach (var node in _contentList) node.Active = show;
        if (tell) Tell(NetTypes.ContentWorldTrigger, show);
    }
}
