/// <summary>Turns a flat figure about its own height, so that it always faces the visitor.</summary>
[Content("CharacterBillboard")]
public sealed class CharacterBillboard : Component
{
    private const double SecondsBetweenTurns = 0.05;

    /// <summary>For pictures, which are seen from their back.</summary>
    [Setting] public bool inverse;

    private Node? _camera;
    private Timer? updateLoop;

    protected override void OnEnabled()
    {
        if (PlaceCamera.Current is not { } camera) return;
        _camera = camera.Node;
        updateLoop = Timers.Every(0, SecondsBetweenTurns, Turn);
        Turn();
    }

    protected override void OnDisabled() => updateLoop?.Abort();

    private void Turn()
    {
        if (!_camera.Exists()) return;
        var angles = Node.WorldAngles;
        Node.LookAt(_camera.Position with { Y = Node.Position.Y });
        Node.WorldAngles = angles with { Y = Node.WorldAngles.Y + (inverse ? 180 : 0) };
    }
}
