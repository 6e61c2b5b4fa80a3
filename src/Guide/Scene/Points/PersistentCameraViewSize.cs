using System.Numerics;

namespace Lumavo.AR;

/// <summary>Grows with its distance from the visitor, so that it looks equally large from wherever it is farther than some metres.</summary>
[Content("PersistentCameraViewSize")]
public sealed class PersistentCameraViewSize : Component
{
    /// <summary>Metres; nearer it has its own size.</summary>
    [Setting] public float _distanceThreshold = 1;

    private Node? _mainCamera;
    private Vector3 _originalScale;

    protected override void OnCreated() => _originalScale = Node.LocalScale;

    protected override void OnUpdate()
    {
        if (!PlaceCamera.SeesScene) return;
        if (!_mainCamera.Exists()) _mainCamera = PlaceCamera.Current?.Node;
        if (_mainCamera is not { } eye) return;
        float distance = Vector3.Distance(eye.Position, Node.Position);
        Node.LocalScale = distance <= _distanceThreshold ? _originalScale : new(distance);
    }
}
