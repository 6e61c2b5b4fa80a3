/*
 * Chains three players through their callbacks: the first completed step of the tween starts the
 * turn and the path, and the path's end starts the idle animation. Without a tween nothing runs.
 */
namespace Lumavo.AR.ObjectPrefabHelpers;

/// <summary>An hourglass that comes in, rights itself on its way, and then runs.</summary>
[Content("HourglassAnimation")]
public sealed class HourglassAnimation : Component
{
    private const float SecondsToTurn = 3;

    [Setting] public PathPlayer? animationPath;
    [Setting] public TweenPlayer? tweenAnimationComponent;
    [Setting] public AnimationPlayer? idleAnimation;

    protected override void OnStarted()
    {
        if (!tweenAnimationComponent.Exists()) return;
        // Read before the tween plays, so its movement can't alter the Y and Z angles to which the
        // node turns.
        var recorded = Angles.From(Node.Rotation);
        bool hasTurned = false;
        tweenAnimationComponent.StepCompleted.Add(_ =>
        {
            if (hasTurned) return;
            hasTurned = true;
            Node.TurnTo(Angles.ToRotation(0, recorded.Y, recorded.Z), SecondsToTurn);
            if (animationPath.Exists()) animationPath.Play();
        });
        if (animationPath.Exists()) animationPath.Completed.Add(() => idleAnimation.OrNull()?.Play());
        // Played last, when the callbacks are in place.
        tweenAnimationComponent.Play();
    }
}
