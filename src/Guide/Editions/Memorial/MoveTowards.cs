/*
 * Each switch-on starts a glide to ToPos and to the size of objectsOrigin times originalScale.Z;
 * OnUpdate closes a share of the gap with each picture and stops by itself.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>Glides to its place and takes the size that things have there.</summary>
public sealed class MoveTowards : Component
{
    private const float EachSixtieth = 0.05f, Arrived = 1e-10f;

    public bool Move;
    public Vector3 ToPos, originalScale;

    protected override void OnEnabled() => (Move, originalScale) = (true, Node.LocalScale);

    protected override void OnUpdate()
    {
        if (!Move) return;
        float share = Sixtieths.Share(EachSixtieth);
        var size = Global.Instance.objectsOrigin.LocalScale * originalScale.Z;
        Node.LocalRotation = Quaternion.Identity;
        Node.LocalScale = Vector3.Lerp(Node.LocalScale, size, share);
        Node.Position = Vector3.Lerp(Node.Position, ToPos, share);
        // The squared distance 1e-10 stands for 0.00001 units. Position alone decides when the
        // glide ends.
        if (Vector3.DistanceSquared(Node.Position, ToPos) >= Arrived) return;
        Node.Position = ToPos;
        Move = false;
    }
}
