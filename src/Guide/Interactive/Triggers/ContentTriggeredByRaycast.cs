/*
 * Turns taps in the scene into selection events for its node. SceneTaps passes a ray to Follow,
 * which looks for the nearest hit and compares it with the node. Listening starts when the
 * component is enabled and ends when it is disabled; preparing and resetting do nothing.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Tells when its node is tapped, and when something else is tapped afterwards.</summary>
[Content("ContentTriggeredByRaycast")]
public class ContentTriggeredByRaycast : Component, IInteractivePrefab
{
    /// <summary>Metres.</summary>
    [Setting] public float raycastMaxDistance = 100;

    [Setting] public LayerMask hitLayer = LayerMask.Everything;
    [Setting] public bool ignoreInputOnEditMode;

    [Setting] public InteractivePrefabEvent onPrefabSelected = new(), onPrefabDeselected = new();

    private readonly SceneTaps taps;
    private bool _isSelected;

    /// <summary>
    /// Created here because a field initialiser can't refer to the instance method Follow.
    /// </summary>
    public ContentTriggeredByRaycast() => taps = new(Follow);

    [Operation]
    public virtual void PreparePrefab() { }

    [Operation]
    public virtual void ResetPrefab() { }

    [Operation]
    public virtual void StartPrefab() => taps.Listen(ignoreInputOnEditMode);

    [Operation]
    public virtual void StopPrefab()
    {
        taps.Leave();
        // Forgets the selection without raising onPrefabDeselected.
        _isSelected = false;
    }

    [Operation]
    public void UpdateEditState() => taps.UpdateEditState();

    protected override void OnEnabled() => StartPrefab();

    protected override void OnDisabled() => StopPrefab();

    protected override void OnDestroyed()
    {
        onPrefabSelected.RemoveAll();
        onPrefabDeselected.RemoveAll();
    }

    private void Follow(Ray ray)
    {
        // Only the nearest hit counts, so a tap on something in front of the node, or on nothing,
        // deselects it. A second tap on the node raises onPrefabSelected again.
        if (Collisions.Nearest(ray, raycastMaxDistance, hitLayer) is { } hit && hit.Node == Node)
        {
            _isSelected = true;
            onPrefabSelected.Raise(Node);
        }
        else if (_isSelected)
        {
            _isSelected = false;
            onPrefabDeselected.Raise(Node);
        }
    }
}
