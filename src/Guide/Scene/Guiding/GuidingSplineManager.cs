using System.Numerics;

namespace Lumavo.AR;

/// <summary>The path on the floor that leads to the scene.</summary>
public sealed partial class GuidingSplineManager : Component
{
    private const float DefaultTriggerDistance = 0.75f;

    /// <summary>Where the path leads, and what happens there. From the next one on, an old one no longer counts.</summary>
    private sealed record Goal(Node Node, float Distance, Action? OnReached);

    private Goal? _goal, _nextGoal;
    private Node? target;
    private bool hasUpdatedPositionSinceTargetChanged;
    private Timer? _settling;
    private Vector3 cachedCameraPosition, cachedTargetPosition, _direction;

    /// <summary>The visitor has come close enough to the target; once for each.</summary>
    public event Action? OnTargetReached;

    public Action? OnSplineDoneAnimating;

    /// <summary>The path stays as it lies, wherever the visitor goes.</summary>
    public bool dontUpdatePosition;

    private static ARCalibrationManager Calibration => Global.Instance.arCalibrationManager;

    private static bool IsAROn => Calibration.IsAREnabled;

    private static bool IsTourStarted => Global.Instance.guideModeController.isTourStarted;

    /// <summary>Leads to the target; within the distance (metres, level) it is reached, once.</summary>
    public void SetTarget(Node? newTarget, float triggerDistance, Action? onTargetReached)
    {
        _goal = null;
        _nextGoal = newTarget == null ? null : new(newTarget, triggerDistance, onTargetReached);
        if (!IsAROn)
        {
            ResetFade();
            return;
        }
        Shrink(() =>
        {
            TakeNextGoal();
            FadeInSplineFromCameraToTarget(forceFadeIn: false);
        });
        _isChangingTarget = true;
    }

    public Node? GetTarget() => target.OrNull();

    /// <summary>Whether it leads there, or will as soon as the old path has gone.</summary>
    public bool LeadsTo(Node node) => (_isChangingTarget ? _nextGoal?.Node : target) == node;

    /// <summary>The spot on the floor at the end of the path.</summary>
    public Node Target => marker.Node;

    public Node GetNodeParent() => body;

    /// <summary>The first place on the path that isn't below the visitor's feet.</summary>
    public Node GetStartNode() => nodes[1];

    protected override void OnStarted()
    {
        Calibration.OnARChanged += OnARChanged;
        ResetFade();
    }

    protected override void OnDestroyed()
    {
        Calibration.OnARChanged -= OnARChanged;
    }

    protected override void OnUpdate()
    {
        if (!target.Exists() || !IsAROn || !IsTourStarted) return;
        if (PlaceCamera.Current is not { } camera || Global.Instance.contentManager.isCurrentStationUsingFreePlacement) return;

        if (!body.Active && !_isChangingTarget) SetOut();
        if (!dontUpdatePosition)
        {
            (cachedCameraPosition, cachedTargetPosition) = (camera.Node.Position, target.Position);
            _direction = Unit(cachedCameraPosition - cachedTargetPosition);
            LayNodes();
            CheckLook(camera.Node);
        }
        UpdateMaterial();
        UpdateDistanceLabel();
        if (IsReached()) Reach();
    }

    /// <summary>While a group gathers, the path isn't laid on the floor yet, and nobody may see it.</summary>
    private void TakeNextGoal()
    {
        body.Active = IsTourStarted;
        _isChangingTarget = false;
        (_goal, _nextGoal) = (_nextGoal, null);
        target = _goal?.Node;
        _settling?.Abort();
        _settling = null;
        hasUpdatedPositionSinceTargetChanged = false;
    }

    /// <summary>The guide has started the tour: now the path grows for all.</summary>
    private void SetOut()
    {
        ResetFade();
        FadeInSplineFromCameraToTarget(forceFadeIn: false);
    }

    /// <summary>To walk: the way from the eyes down to the floor doesn't count.</summary>
    private float MetresLeft => new Vector2(cachedCameraPosition.X - cachedTargetPosition.X, cachedCameraPosition.Z - cachedTargetPosition.Z).Length();

    private bool IsReached() => _goal is { Distance: >= 0 } goal && (goal.Distance == 0 || MetresLeft < goal.Distance);

    private void Reach()
    {
        var reached = _goal;
        _goal = null;
        OnTargetReached.Raise();
        (reached?.OnReached).Raise();
        // Whoever was told may have set the next target already.
        if (_goal == null && _nextGoal == null) SetTarget(null, DefaultTriggerDistance, null);
    }

    /// <summary>Who looks along the path before it has appeared is on the way already.</summary>
    private void CheckLook(Node camera)
    {
        if (IsVisible() || isAnimating || !hasUpdatedPositionSinceTargetChanged) return;
        if (AppStatus.Instance!.arState != AppStatus.ARState.calibrated) return;
        if (Global.Instance.contentManager.currentScene is not { objects.Count: > 0 }) return;
        if (Vector3.Dot(Unit(nodes[3].Position - camera.Position), camera.Forward) > 0.5f) Global.Instance.stationVisit.WayBegun();
    }

    private void OnARChanged()
    {
        if (!IsAROn) ResetFade();
    }

    /// <summary>Zero for vectors too short to have a direction.</summary>
    private static Vector3 Unit(Vector3 vector) => vector.Length() > 1e-5f ? Vector3.Normalize(vector) : Vector3.Zero;
}
