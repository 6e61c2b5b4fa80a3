/*
 * Keeps a node's position, rotation and scale relative to its parent and derives the world pose
 * from them. Setters store a local value and call MarkMoved, which marks the cached world matrix
 * stale here and below; the next read of WorldMatrix rebuilds it, refreshing stale ancestors on
 * the way. World setters convert through the parent and end in the local ones. TakeWorldPose
 * serves SetParent, which must have set the new Parent before the call.
 */
using System.Numerics;

namespace Lumavo.Engine;

// Local and world pose. A node whose world matrix is stale has only stale descendants.
public sealed partial class Node
{
    private Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;
    private Matrix4x4 worldMatrix = Matrix4x4.Identity;
    private bool isWorldStale = true;
    /// <summary>
    /// Null until Rect is first read. From then on LocalPosition reads and writes the rectangle's
    /// position instead of localPosition.
    /// </summary>
    private UiRect? rect;

    /// <summary>Grows with every change of the world pose, so that others can keep what they derive from it.</summary>
    public int PoseVersion { get; private set; }

    /// <summary>The node's rectangle; asking for it makes this a UI node.</summary>
    public UiRect Rect => rect ??= new UiRect(this);

    /// <summary>
    /// Asks without creating a rectangle, as reading Rect would.
    /// </summary>
    public bool HasRect => rect is not null;

    public Vector3 LocalPosition
    {
        get => rect is null ? localPosition : rect.LocalPosition;
        set
        {
            if (IsDestroyed || LocalPosition == value) return;
            if (rect is null) localPosition = value;
            else rect.LocalPosition = value;
            MarkMoved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (IsDestroyed || localRotation == value) return;
            localRotation = value;
            MarkMoved();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (IsDestroyed || localScale == value) return;
            localScale = value;
            MarkMoved();
        }
    }

    /// <summary>Euler degrees, each from 0 up to 360.</summary>
    public Vector3 LocalAngles
    {
        get => Angles.From(localRotation);
        set => LocalRotation = Angles.ToRotation(value);
    }

    public Vector3 Position
    {
        get => WorldMatrix.Translation;
        // Under a parent whose matrix has no inverse, such as one with a zero scale, ToLocal gives
        // zero and the node lands on the parent's origin.
        set => LocalPosition = Parent is null ? value : Parent.ToLocal(value);
    }

    public Quaternion Rotation
    {
        // The right factor turns first: a parent at 90° about Y and a local 30° about Y give 120°.
        // Setting 120° takes the parent's 90° off again and stores 30°.
        get => Parent is null ? localRotation : Parent.Rotation * localRotation;
        set => LocalRotation = Parent is null ? value : Quaternion.Inverse(Parent.Rotation) * value;
    }

    public Vector3 WorldAngles
    {
        get => Angles.From(Rotation);
        set => Rotation = Angles.ToRotation(value);
    }

    /// <summary>The product of all scales from the root down; exact while nothing above is skewed.</summary>
    public Vector3 WorldScale => Parent is null ? localScale : Parent.WorldScale * localScale;

    public Pose WorldPose
    {
        get => new(Position, Rotation);
        set
        {
            Rotation = value.Rotation;
            Position = value.Position;
        }
    }

    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);
    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);

    public Matrix4x4 LocalMatrix =>
        Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation) * Matrix4x4.CreateTranslation(LocalPosition);

    public Matrix4x4 WorldMatrix
    {
        get
        {
            if (!isWorldStale) return worldMatrix;
            // Vectors multiply from the left, so the local matrix applies before the parent's.
            // Reading the parent's property makes it fresh first, so no fresh node is left under a
            // stale one.
            worldMatrix = Parent is null ? LocalMatrix : LocalMatrix * Parent.WorldMatrix;
            isWorldStale = false;
            return worldMatrix;
        }
    }

    public Vector3 ToWorld(Vector3 local) => Vector3.Transform(local, WorldMatrix);

    public Vector3 ToLocal(Vector3 world) =>
        Matrix4x4.Invert(WorldMatrix, out var inverse) ? Vector3.Transform(world, inverse) : Vector3.Zero;

    public void LookAt(Vector3 point) => LookAt(point, Vector3.UnitY);

    public void LookAt(Vector3 point, Vector3 up)
    {
        var direction = point - Position;
        // A point within about 0.000001 units gives no usable direction; the rotation then stays.
        if (direction.LengthSquared() > 1e-12f) Rotation = Angles.Look(direction, up);
    }

    internal void MarkMoved()
    {
        PoseVersion++;
        if (rect is not null) CanvasChanges.MarkPlace(this);
        // Descendants are stale already, so the walk can stop. Their PoseVersion doesn't grow
        // again until their matrices have been read.
        if (isWorldStale) return;
        isWorldStale = true;
        foreach (var child in children) child.MarkPoseStale();
    }

    private void MarkPoseStale()
    {
        PoseVersion++;
        if (isWorldStale) return;
        isWorldStale = true;
        foreach (var child in children) child.MarkPoseStale();
    }

    private void TakeWorldPose(Matrix4x4 world)
    {
        // Without a parent, or with one that can't be inverted, the world matrix itself serves as
        // the local one.
        var local = Parent is not null && Matrix4x4.Invert(Parent.WorldMatrix, out var inverse) ? world * inverse : world;
        // A matrix that doesn't split into scale, rotation and translation leaves the local values
        // as they were.
        if (!Matrix4x4.Decompose(local, out var scale, out var rotation, out var position)) return;
        localScale = scale;
        localRotation = rotation;
        LocalPosition = position;
        // Needed although the setter above marks too: it returns early when the position is
        // unchanged, while scale or rotation may have changed.
        MarkMoved();
    }
}
