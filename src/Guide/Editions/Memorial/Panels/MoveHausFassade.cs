/*
 * Waits after each switch-on, then glides the node to its local goals while the PanelFadeIn beside
 * it rises to 0.8. That PanelFadeIn also switches this component off after a fade-out and on again
 * in Appear, which begins a new wait.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>Lets the old façade glide into its place, three seconds after it was switched on.</summary>
public sealed class MoveHausFassade : Component
{
    private const float Pause = 3, Opacity = 0.8f, Share = 0.015f, Arrived = 0.01f;

    public Vector3 ToPos, ToScale = Vector3.One;
    public Quaternion ToRot = Quaternion.Identity;

    private Routine? waiting;

    public bool Translating { get; private set; }

    protected override void OnEnabled()
    {
        Translating = false;
        waiting = StartRoutine(SetOff());
    }

    /// <summary>
    /// A wait left over from this switch-on must not set off the glide during the next one.
    /// </summary>
    protected override void OnDisabled() => waiting?.Stop();

    protected override void OnUpdate()
    {
        if (!Translating) return;
        float share = Sixtieths.Share(Share);
        Node.LocalPosition = Vector3.Lerp(Node.LocalPosition, ToPos, share);
        Node.LocalScale = Vector3.Lerp(Node.LocalScale, ToScale, share);
        Node.LocalRotation = Quaternion.Slerp(Node.LocalRotation, ToRot, share);
        Translating = Vector3.Distance(Node.LocalPosition, ToPos) > Arrived;
    }

    private IEnumerator SetOff()
    {
        yield return Wait.Seconds(Pause);
        Translating = true;
        Node.Get<PanelFadeIn>()?.FullVisible(Opacity);
    }
}
