namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Lets the path on the floor lead to a thing of the scene.</summary>
[Content("ContentSplineController")]
public sealed class ContentSplineController : Component
{
    /// <summary>Metres from which the visitor has arrived.</summary>
    private const float Near = 0.75f;

    /// <summary>None takes the own node.</summary>
    [Setting] public Node? splineTarget;

    private bool isVisable;

    private static GuidingSplineManager Path => Global.Instance.guidingSplineManager;

    [Operation]
    public void ShowSpline()
    {
        if (isVisable || Path is not { } path) return;
        path.SetTarget(splineTarget.OrNull() ?? Node, Near, null);
        path.FadeInSplineFromCameraToTarget(forceFadeIn: true);
        isVisable = true;
    }

    [Operation]
    public void HideSpline()
    {
        if (!isVisable || Path is not { } path) return;
        path.FadeOutSplineFromCameraToTarget();
        isVisable = false;
    }
}
