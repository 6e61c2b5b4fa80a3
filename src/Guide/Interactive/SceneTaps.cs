namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Fingers' taps into the scene, as rays from the camera. However often it is started, it hears each of them once.</summary>
internal sealed class SceneTaps(Action<Ray> heard)
{
    private bool ignoresEditing, isEdited;

    /// <param name="ignoreEditing">While an author edits the scene, taps mean something else.</param>
    public void Listen(bool ignoreEditing)
    {
        Leave();
        ignoresEditing = ignoreEditing;
        if (ignoreEditing) Surroundings.FollowEditing(UpdateEditState);
        UpdateEditState();
        Fingers.Tapped += OnTapped;
    }

    public void Leave()
    {
        Fingers.Tapped -= OnTapped;
        Surroundings.IgnoreEditing(UpdateEditState);
    }

    public void UpdateEditState() => isEdited = ignoresEditing && EditToolbar.IsShown();

    private void OnTapped(Tap tap)
    {
        if (!tap.OverUi && !isEdited && Surroundings.Camera is { } camera) heard(camera.RayAt(tap.Position));
    }
}
