/*
 * Looks up a node on request or on enabling, and hands it over twice: as the return value and
 * through an event. All searches end in Tell, which stays silent when nothing was found.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Finds the camera, or a node by name or tag, for others to work with.</summary>
[Content("ContentGetTransform")]
public sealed class ContentGetTransform : Component
{
    [Setting] public bool searchOnEnable = true;
    [Setting] public bool searchARCamera, searchByName;
    [Setting] public string transformName = "";
    [Setting] public bool searchByTag;
    [Setting] public string transformTag = "";
    [Setting] public InteractivePrefabEvent OnTransformFound = new();

    [Operation]
    public Node? GetCameraTransform() => Tell(Surroundings.CameraNode);

    [Operation]
    public Node? GetTransformByName(string name) => Tell(Scenes.FindNode(name));

    [Operation]
    public Node? GetTransformByTag(string tag) => Tell(Scenes.FindNodes(tag: tag).FirstOrDefault());

    /// <summary>
    /// Only stores the name; it is used at the next enabling with searchByName on.
    /// </summary>
    [Operation]
    public void SetName(string newName) => transformName = newName;

    [Operation]
    public void SetTag(string newTag) => transformTag = newTag;

    protected override void OnEnabled()
    {
        if (!searchOnEnable) return;
        // The flags don't exclude each other. With all three on, the event can be raised three
        // times, in the order camera, name, tag.
        if (searchARCamera) GetCameraTransform();
        if (searchByName) GetTransformByName(transformName);
        if (searchByTag) GetTransformByTag(transformTag);
    }

    private Node? Tell(Node? found)
    {
        if (found != null) OnTransformFound.Raise(found);
        return found;
    }
}
