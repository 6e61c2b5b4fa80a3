namespace Lumavo.AR;

/// <summary>Turns its node to the visitor: its front is parallel to the view. What is read from behind hangs below it, turned by 180°.</summary>
[Content("LookAtUser")]
public sealed class LookAtUser : Component
{
    [Setting] public float _rotationSpeed = 1;

    private Node? _mainCamera;
    private bool isOff;

    /// <summary>What appears before the camera view is on stays as it is.</summary>
    protected override void OnEnabled() => isOff = !_mainCamera.Exists() && PlaceCamera.Current == null;

    protected override void OnLateUpdate()
    {
        if (isOff) return;
        if (!_mainCamera.Exists())
        {
            if (!PlaceCamera.SeesScene) return;
            _mainCamera = PlaceCamera.Current?.Node;
        }
        if (_mainCamera is { } eye) Node.LookAt(Node.Position - eye.Forward, eye.Up);
    }
}
