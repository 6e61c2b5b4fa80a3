namespace Lumavo.General;

/// <summary>Lets one control of a ready-made object show or hide others by name.</summary>
[Content("SceneObjectRelationship")]
public sealed class SceneObjectRelationship : Component
{
    [Setting("identifier")]
    public string identifier = "";

    [Setting("linkedSceneObjects")]
    public List<string> linkedSceneObjects = [];

    /// <summary>While an author edits the scene, everything stays as it is.</summary>
    [Operation]
    public void SetLinkedObjectsActive(bool value)
    {
        if (EditToolbar.IsShown()) return;
        var all = Scenes.FindAll<SceneObjectRelationship>(includeInactive: true);
        foreach (string linked in linkedSceneObjects)
            foreach (var relationship in all)
                if (relationship.identifier == linked) relationship.Enabled = relationship.Node.Active = value;
    }
}
