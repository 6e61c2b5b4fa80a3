/// <summary>Floats above the visitor while the camera view is open: from there the small plan looks down on them.</summary>
/// <param name="above">Rests with the camera view; this component stays awake on a node of its own.</param>
public sealed class RoomTrackingCameraBehaviour(Node above) : Component
{
    private const float Height = 5;

    protected override void OnUpdate()
    {
        var camera = Global.Instance.arSetupManager.OrNull()?.arCamera;
        if (above.Active != camera.Exists()) above.Active = camera.Exists();
        if (camera.Exists()) above.Position = camera.Node.Position with { Y = Height };
    }
}
