namespace Lumavo.AR;

/// <summary>Tells the visitor to follow the path, while there is one in view to follow.</summary>
public sealed class PathIndicator(Node hint) : Component
{
    private const float Height = 0.7f;

    private bool isArrowShown;

    public static void Build(Node canvas)
    {
        var hint = Hint.Build(canvas, "PathHint.Follow");
        hint.Rect.Anchor(new(0.5f, Height), new(0.5f, Height));
        hint.Active = false;
        canvas.Add(new PathIndicator(hint));
    }

    protected override void OnEnabled() => DirectionIndicator.OnDirectionIndicatorVisibilityChanged += TakeArrow;

    protected override void OnDisabled() => DirectionIndicator.OnDirectionIndicatorVisibilityChanged -= TakeArrow;

    protected override void OnUpdate()
    {
        bool isGuided = AppStatus.Instance is { arState: AppStatus.ARState.directingToScene } && Global.Instance.guidingSplineManager.IsVisible();
        bool isWanted = isGuided && !isArrowShown;
        if (hint.Active != isWanted) hint.Active = isWanted;
    }

    private void TakeArrow(bool isShown) => isArrowShown = isShown;
}
