/*
 * Puts the picture back to its first size and place whenever its node is switched on, then waits
 * for Move. OnUpdate glides it to ToPos and ToSize, and End switches the node off 1.5 seconds
 * after it arrived.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>The picture that a panel shows while one looks at it; once the panel is chosen it grows to its place in what opens.</summary>
public sealed class GazeMove : Component, IUiComponent
{
    private const float Share = 0.6f, Arrived = 0.001f, StaysFor = 1.5f;

    private static readonly Vector2 FirstSize = new(0.35f);
    private static readonly Vector3 FirstPlace = new(0, 0.35f, 0.125f);

    public bool Move;
    public Vector3 ToPos;
    public Vector2 ToSize;

    protected override void OnEnabled()
    {
        Move = false;
        Node.Rect.SizeDelta = FirstSize;
        Node.LocalPosition = FirstPlace;
    }

    protected override void OnUpdate()
    {
        if (!Move) return;
        float share = Sixtieths.Share(Share);
        Node.LocalPosition = Vector3.Lerp(Node.LocalPosition, ToPos, share);
        Node.Rect.SizeDelta = Vector2.Lerp(Node.Rect.SizeDelta, ToSize, share);
        Node.LocalRotation = Quaternion.Identity;
        // Height alone tells whether it has arrived; setting both goals below closes what is left
        // of the rest.
        if (MathF.Abs(Node.LocalPosition.Y - ToPos.Y) >= Arrived) return;
        // Cleared before End starts, so one glide starts one routine.
        Move = false;
        (Node.LocalPosition, Node.Rect.SizeDelta) = (ToPos, ToSize);
        StartRoutine(End());
    }

    private IEnumerator End()
    {
        yield return Wait.Seconds(StaysFor);
        Node.Active = false;
    }
}
