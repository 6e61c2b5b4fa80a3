using System.Numerics;

namespace Lumavo.AR;

/// <summary>Makes a thing larger or smaller than it was when it appeared.</summary>
[Content("POIRescale")]
public sealed class POIRescale : Component
{
    private Vector3 _originalLocalScale;

    [Operation]
    public void ChangeScaleWithFactor(float factor) => Node.LocalScale = _originalLocalScale * factor;

    protected override void OnEnabled() => _originalLocalScale = Node.LocalScale;
}
