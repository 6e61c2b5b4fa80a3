namespace Lumavo.AR;

/// <summary>The path on the floor that leads to the scene.</summary>
public sealed partial class GuidingSplineManager : Component
{
    /// <summary>Leads to the target; within the distance (metres, level) it is reached, once.</summary>
    public void SetTarget(Node? target, float triggerDistance, Action? onTargetReached) { }

    public void FadeInSplineFromCameraToTarget(bool forceFadeIn) { }

    public void FadeOutSplineFromCameraToTarget() { }
}
