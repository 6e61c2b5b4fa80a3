using System.Numerics;

namespace Lumavo.General;

/// <summary>Mirrors a flat thing when it is seen from behind, so that it can be read from both sides.</summary>
[Content("FlipToFaceCamera")]
public sealed class FlipToFaceCamera : Component
{
    private const float Touching = 1e-5f;

    private Vector3 defaultLocalScale = Vector3.One;

    protected override void OnEnabled() => defaultLocalScale = Node.LocalScale;

    protected override void OnDisabled() => Node.LocalScale = defaultLocalScale;

    protected override void OnUpdate()
    {
        if (Surroundings.CameraNode is not { } eye) return;
        var way = eye.Position - Node.Position;
        bool isBefore = way.Length() >= Touching && Vector3.Dot(way, Node.Forward) < 0;
        Node.LocalScale = isBefore ? defaultLocalScale : defaultLocalScale with { X = -defaultLocalScale.X };
    }
}
