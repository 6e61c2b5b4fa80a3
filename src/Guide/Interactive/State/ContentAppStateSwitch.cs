/*
 * Turns changes of the edit toolbar and of the scene into events for content. It follows the
 * toolbar only while enabled.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Tells when an author begins and ends editing, and when the scene is shown and hidden.</summary>
[Content("ContentAppStateSwitch")]
public sealed class ContentAppStateSwitch : ContentSceneBehaviour
{
    [Setting] public InteractivePrefabBoolEvent onEnterEditMode = new(), onExitEditMode = new(), onSceneActivated = new(), onSceneDeactivated = new();

    [Operation]
    public void UpdateEditState()
    {
        if (EditToolbar.IsShown()) onEnterEditMode.Raise(true);
        else onExitEditMode.Raise(false);
    }

    public override void OnSceneActivated() => onSceneActivated.Raise(true);

    public override void OnSceneDeactivated() => onSceneDeactivated.Raise(false);

    protected override void OnEnabled()
    {
        Surroundings.FollowEditing(UpdateEditState);
        // The toolbar reports only changes, so the present state is told here; outside editing
        // this raises onExitEditMode.
        UpdateEditState();
    }

    protected override void OnDisabled()
    {
        Surroundings.IgnoreEditing(UpdateEditState);
        // Raised whether or not editing was going on, so that listeners aren't left in edit mode
        // while nobody follows the toolbar.
        onExitEditMode.Raise(false);
    }
}
