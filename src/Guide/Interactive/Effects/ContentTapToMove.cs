/*
 * Turns a tap into a movement. The taps call Follow with a ray; it keeps the hit point in
 * _movementTarget, starts the turn and, unless rotateBeforeMoving is set, calls Go at once.
 * Otherwise Go comes with onTargetRotationReached, to which PreparePrefab subscribes it. Enabling
 * listens for taps, disabling leaves off.
 */
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Sends something to where the visitor taps on the collider of its node.</summary>
[Content("ContentTapToMove")]
public class ContentTapToMove : Component, IInteractivePrefab
{
    [Setting] public float raycastMaxDistance = 100;
    [Setting] public LayerMask hitLayer = LayerMask.Everything;
    [Setting] public bool ignoreInputOnEditMode;

    /// <summary>Who goes there, and how he turns.</summary>
    [Setting] public ContentMoveBehaviour? moveBehaviour;

    [Setting] public ContentRotateBehaviour? rotateBehaviour;

    /// <summary>Metres a second.</summary>
    [Setting] public float moveSpeed = 2;

    /// <summary>Seconds that a turn takes.</summary>
    [Setting] public float rotateSpeed = 10;

    [Setting] public bool rotateBeforeMoving;

    [Setting] public InteractivePrefabVectorEvent onMovementStarted = new();

    private readonly SceneTaps taps;
    private ContentRotateBehaviour? turning;
    private Vector3 _movementTarget;

    public ContentTapToMove() => taps = new(Follow);

    [Operation]
    public virtual void PreparePrefab()
    {
        // A set turning means that Go is subscribed; each enabling comes through here and would
        // otherwise add it again.
        if (turning != null || !rotateBeforeMoving || !rotateBehaviour.Exists()) return;
        turning = rotateBehaviour;
        turning.onTargetRotationReached += Go;
    }

    [Operation]
    public virtual void StartPrefab()
    {
        PreparePrefab();
        taps.Listen(ignoreInputOnEditMode);
    }

    [Operation]
    public virtual void StopPrefab() => taps.Leave();

    [Operation]
    public void UpdateEditState() => taps.UpdateEditState();

    protected override void OnEnabled() => StartPrefab();

    protected override void OnDisabled() => StopPrefab();

    protected override void OnDestroyed()
    {
        onMovementStarted.RemoveAll();
        if (turning.Exists()) turning.onTargetRotationReached.RemoveAll();
    }

    private void Follow(Ray ray)
    {
        // Only the nearest hit counts, so another collider on hitLayer in front of this node keeps
        // the tap from it.
        if (Collisions.Nearest(ray, raycastMaxDistance, hitLayer) is not { } hit || hit.Node != Node) return;
        _movementTarget = hit.Point;
        onMovementStarted.Raise(hit.Point);
        if (rotateBehaviour.Exists())
        {
            // RotateTo reads this field as seconds, so a rotateSpeed of 10 makes a turn of ten
            // seconds.
            rotateBehaviour.rotationSpeed = rotateSpeed;
            rotateBehaviour.RotateTo(hit.Point);
        }
        if (!rotateBeforeMoving) Go(Node);
    }

    private void Go(Node turned)
    {
        // Written as a negation so that a NaN speed stops here as well.
        if (!moveBehaviour.Exists() || !(moveSpeed > 0)) return;
        moveBehaviour.useTargetRotation = false;
        // Six metres at a moveSpeed of 2 take 3 seconds, measured from where the piece stands when
        // it sets off.
        moveBehaviour.moveDuration = Vector3.Distance(moveBehaviour.Node.Position, _movementTarget) / moveSpeed;
        moveBehaviour.MoveToPosition(_movementTarget, Vector3.Zero);
    }
}
