/*
 * Chooses in each frame which hint, if any, belongs on the screen, and touches the node only when
 * that choice changes. Whether an arrow is shown comes by event from DirectionIndicator; the rest
 * is asked anew. The component sits on the canvas, not on the hint, so it keeps running while the
 * hint is inactive.
 */
namespace Lumavo.AR;

/// <summary>Tells the visitor to follow the path, while there is one in view to follow; and a guest who is ready, that the guide still waits for others.</summary>
public sealed class PathIndicator(Node hint) : Component
{
    private const float Height = 0.7f;

    private bool isArrowShown;
    private string? said;

    private static Global Global => Global.Instance;

    public static void Build(Node canvas)
    {
        var hint = Hint.Build(canvas, "PathHint.Follow");
        hint.Rect.Anchor(new(0.5f, Height), new(0.5f, Height));
        // Must match said, which starts as null: OnUpdate would otherwise see no change and leave
        // the hint standing.
        hint.Active = false;
        canvas.Add(new PathIndicator(hint));
    }

    protected override void OnEnabled() => DirectionIndicator.OnDirectionIndicatorVisibilityChanged += TakeArrow;

    protected override void OnDisabled() => DirectionIndicator.OnDirectionIndicatorVisibilityChanged -= TakeArrow;

    protected override void OnUpdate()
    {
        string? words = AppStatus.Instance is { arState: AppStatus.ARState.directingToScene } ? WordsOnTheWay() : null;
        if (words == said) return;
        said = words;
        // Activated before the search below, which doesn't ask for inactive nodes.
        hint.Active = words is not null;
        if (words is not null) hint.Find<TextGraphic>()!.SetTerm(words);
    }

    private string? WordsOnTheWay()
    {
        if (!Global.guideModeController.isTourStarted) return UserManager.CurrentPersona is Guest ? "PathHint.Wait" : null;
        return Global.guidingSplineManager.IsVisible() && !isArrowShown ? "PathHint.Follow" : null;
    }

    private void TakeArrow(bool isShown) => isArrowShown = isShown;
}
