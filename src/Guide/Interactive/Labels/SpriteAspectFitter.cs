/*
 * Gives the sprite a drawn size one unit high and as wide as its picture's proportions ask, then
 * sizes the box collider from the bounds that result.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>Shows a flat picture undistorted, 1 m high, and fits its collider to it.</summary>
[Content("SpriteAspectFitter")]
public sealed class SpriteAspectFitter : AbstractAspectFitter
{
    private SpriteRenderer? _spriteRendererComponent;
    private BoxCollider? _boxCollider;

    public override void UpdatePreferredSize()
    {
        if (IsDestroyed || _spriteRendererComponent is not { Sprite: { Rectangle: { Height: > 0 } picture } } shown) return;
        shown.DrawnSize = new(picture.Width / picture.Height, 1);
        // Adding the node's position cancels the offset that ToLocal takes away, leaving only the
        // extent in local units; Abs drops signs that a rotation brings.
        if (_boxCollider.Exists()) _boxCollider.Size = Vector3.Abs(Node.ToLocal(Node.Position + shown.WorldBounds.Size));
    }

    protected override void OnCreated()
    {
        _spriteRendererComponent = Node.Get<SpriteRenderer>();
        _boxCollider = Node.Get<BoxCollider>();
    }
}
