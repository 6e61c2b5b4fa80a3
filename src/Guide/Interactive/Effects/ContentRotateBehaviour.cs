/*
 * Rotates the node in two ways that share rotationSpeed: StartRotation sets a flag by which
 * OnUpdate adds a step each frame, and RotateTo starts a tween towards a point. StopRotation ends
 * both, while disabling kills the tween and leaves the flag.
 */
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Spins its node about its own axes, or turns it once to face something.</summary>
[Content("ContentRotateBehaviour")]
public sealed class ContentRotateBehaviour : Component
{
    [Setting] public Vector3 rotationAxis;

    /// <summary>Degrees a second while it spins; seconds that one turn takes.</summary>
    [Setting("rotationSpeed", "roationSpeed")] public float rotationSpeed;

    [Setting] public bool playOnAwake;

    [Setting] public InteractivePrefabEvent onStartRotating = new(), onTargetRotationReached = new();

    private Tween? turn;
    private bool isSpinning;

    [Operation]
    public void StartRotation() => isSpinning = true;

    [Operation]
    public void StopRotation()
    {
        isSpinning = false;
        turn?.Kill();
    }

    [Operation]
    public void RotateTo(Node to) => RotateTo(to.Position);

    [Operation]
    public void RotateTo(Vector3 point)
    {
        var way = point - Node.Position;
        turn?.Kill();
        onStartRotating.Raise(Node);
        // A point at the node's own place gives no direction; its present rotation is then the
        // goal, so the end is still reported.
        turn = Node.TurnTo(way == Vector3.Zero ? Node.Rotation : Angles.Look(way, Vector3.UnitY), Math.Max(0, rotationSpeed)).WhenDone(() =>
        {
            turn = null;
            onTargetRotationReached.Raise(Node);
        });
    }

    protected override void OnEnabled() => isSpinning |= playOnAwake;

    protected override void OnDisabled() => turn?.Kill();

    protected override void OnUpdate()
    {
        if (!isSpinning) return;
        // Multiplied on the right, the step turns about the node's own axes. With axis (0, 1, 0),
        // speed 90 and a frame of 0.02 seconds, it is 1.8 degrees.
        var turned = Quaternion.Normalize(Node.LocalRotation * Angles.ToRotation(rotationAxis * (rotationSpeed * Clock.Delta)));
        if (float.IsFinite(turned.LengthSquared())) Node.LocalRotation = turned;
    }
}
