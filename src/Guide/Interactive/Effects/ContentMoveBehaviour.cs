/*
 * Moves the node by tweens. StartMoving and MoveToTransform find a goal and hand it to
 * MoveToPosition, which replaces whatever is running. StartPrefab notes the pose to which
 * ResetPrefab and MoveToStartPosition return. While the scene is active, showing the edit toolbar
 * resets the node, and hiding it notes the pose anew, so an edited place becomes the new start.
 */
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Moves its node to another one or to a point, once or to and fro.</summary>
[Content("ContentMoveBehaviour")]
public class ContentMoveBehaviour : ContentSceneBehaviour
{
    private const float Closest = 0.00001f;

    /// <summary>Seconds of one way.</summary>
    [Setting] public float moveDuration = 1;

    [Setting] public Node? target;

    /// <summary>Taken off the target's place; it turns with the target. The node's local place goes over the numbers.</summary>
    [Setting] public Vector3 targetPositionOffset;

    [Setting] public Node? targetTransformOffset;
    [Setting] public bool playOnAwake, loopMovement;
    [Setting] public bool useTargetRotation = true;
    [Setting] public Vector3 TargetRotationMultiplier = Vector3.One;
    [Setting] public Ease loopEase = Ease.Linear;
    [Setting] public LoopKind loopType = LoopKind.Yoyo;

    [Setting] public InteractivePrefabEvent onStartMoving = new(), onTargetReached = new();

    private readonly List<Tween> running = [];
    /// <summary>
    /// Null until StartPrefab has run; until then there is no pose to go back to.
    /// </summary>
    private Pose? start;

    public Node GetTransform() => Node;

    [Operation]
    public void SetTarget(Node to) => target = to;

    [Operation]
    public void StartMoving()
    {
        if (target.Exists())
        {
            MoveToTransform(target);
            return;
        }
        Log.Warning($"\"{Node.Name}\" has no target to move to.");
        MoveToPosition(Vector3.Zero, Vector3.Zero);
    }

    [Operation]
    public void MoveToTransform(Node to) => MoveToPosition(to.Position, Angles.From(to.Rotation));

    public void MoveToPosition(Vector3 position, Vector3 rotation)
    {
        // The old tweens must go first, or they would pull the node against the new ones.
        StopMovement();
        onStartMoving.Raise(Node);
        // Works on each angle by itself: (0, 1, 0) makes (10, 90, 5) into (0, 90, 0), which leaves
        // only the heading.
        if (useTargetRotation) rotation *= TargetRotationMultiplier;
        var turn = Angles.ToRotation(rotation);
        // For a target at (3, 0, 5) and an offset of (0, 0, 1), the goal is (3, 0, 4); if the
        // target is turned half round about Y, it is (3, 0, 6).
        var end = position + Vector3.Transform(-(targetTransformOffset.OrNull()?.LocalPosition ?? targetPositionOffset), turn);
        // A negative, infinite or NaN duration becomes 0; a distance divided by a tiny speed can
        // overflow to infinity.
        float seconds = float.IsFinite(moveDuration) ? Math.Max(0, moveDuration) : 0;

        var move = Node.MoveTo(end, seconds).Eased(loopEase);
        running.Add(move);
        if (useTargetRotation) running.Add(Node.TurnTo(turn, seconds).Eased(loopEase));
        if (loopMovement)
        {
            // A looping move ends here: it leaves the scale alone and does not raise
            // onTargetReached.
            foreach (var way in running) way.Looped(-1, loopType);
            return;
        }
        running.Add(Node.ScaleTo(1, seconds));
        move.WhenDone(() => onTargetReached.Raise(Node));
    }

    [Operation]
    public void MoveToStartPosition()
    {
        if (start is { } pose && Vector3.Distance(Node.Position, pose.Position) >= Closest) MoveToPosition(pose.Position, Angles.From(pose.Rotation));
    }

    [Operation]
    public void StartPrefab()
    {
        start = Node.WorldPose;
        if (playOnAwake) StartMoving();
    }

    /// <summary>Back home at once; what never started is only stopped.</summary>
    [Operation]
    public void ResetPrefab()
    {
        StopMovement();
        if (start is { } pose) Node.WorldPose = pose;
    }

    [Operation]
    public void StopMovement()
    {
        foreach (var way in running) way.Kill();
        running.Clear();
    }

    public override void OnSceneActivated()
    {
        // Taking the handlers off first keeps a second activation from adding them twice.
        StopFollowing();
        EditToolbar.onShowToolbar += ResetPrefab;
        EditToolbar.onHideToolbar += StartPrefab;
        if (!EditToolbar.IsShown()) StartPrefab();
    }

    public override void OnSceneDeactivated()
    {
        StopFollowing();
        ResetPrefab();
    }

    protected override void OnDestroyed()
    {
        StopFollowing();
        StopMovement();
    }

    private void StopFollowing()
    {
        EditToolbar.onShowToolbar -= ResetPrefab;
        EditToolbar.onHideToolbar -= StartPrefab;
    }
}
