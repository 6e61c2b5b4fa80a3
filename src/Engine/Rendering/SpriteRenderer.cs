/*
 * Draws a sprite as a quad of two triangles. Collect has Lay renew the quad when sprite, colour or
 * size differ from those last laid, then takes a material from WithPicture and adds both to the
 * draw list. Colour travels in the vertices and the picture in the material, so a shared material
 * is copied rather than changed.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A flat picture that faces -z, as large as it says.</summary>
[Content("SpriteRenderer")]
public sealed class SpriteRenderer : Renderer
{
    /// <summary>One for all whole pictures of 1 m: a scene may hold a hundred.</summary>
    private static Mesh? plain;

    private Mesh? surface;
    private (Sprite?, Colour, Vector2) shown;
    private Material? drawn;
    private (Material?, int, Sprite?) drawnFrom;

    static SpriteRenderer() => Host.OnReset(() => plain = null);

    /// <summary>Its texture reads as the material's main texture.</summary>
    [Setting] public Sprite? Sprite
    {
        get;
        set
        {
            field = value;
            // Only a material of its own is written to; a shared one would change for its other
            // users too.
            if (SharedMaterial is { } material && IsOwn(material)) material.MainTexture = value?.Texture;
        }
    }

    [Setting] public Colour Colour { get; set; } = Colour.White;

    /// <summary>Size in metres; none takes the sprite's own.</summary>
    [Setting] public Vector2? DrawnSize { get; set; }

    public override Bounds LocalBounds => new(Vector3.Zero, new Vector3(Size, 0) / 2);

    /// <summary>
    /// Includes the texture's version, so new pixels in the same sprite count as a change.
    /// </summary>
    internal override int ContentVersion => HashCode.Combine(Sprite, Sprite?.Texture.Version, Colour, DrawnSize);

    /// <summary>
    /// A sprite of 200 by 100 pixels at 100 pixels per unit measures 2 by 1 m.
    /// </summary>
    private Vector2 Size => DrawnSize ?? (Sprite is { } sprite ? sprite.Rectangle.Size / sprite.PixelsPerUnit : Vector2.Zero);

    internal override void Collect(DrawList list, Gpu gpu, in View view)
    {
        if (Sprite is null || !Sprite.Texture.Exists()) return;
        if (surface is null || shown != (Sprite, Colour, Size)) surface = Lay(Sprite);
        list.Add(surface.OnGpu(gpu), 0, 6, WithPicture(), Node.WorldMatrix, WorldBounds.Centre, Overrides);
    }

    private protected override Material? OwnMaterial(int slot)
    {
        if (SharedMaterial is null) SharedMaterial = DefaultMaterials.Picture;
        var material = base.OwnMaterial(slot);
        if (slot == 0 && material is not null) material.MainTexture = Sprite?.Texture;
        return material;
    }

    /// <summary>A shared material gets a copy with this sprite's picture, renewed when either changes.</summary>
    private Material WithPicture()
    {
        var shared = SharedMaterial.OrNull() ?? DefaultMaterials.Picture;
        if (IsOwn(shared)) return shared;
        if (drawn is null || drawnFrom != (shared, shared.Version, Sprite))
        {
            // Collect has already returned if there is no sprite. The new copy inherits WasDrawn
            // from the one it replaces.
            drawn = new Material(shared) { MainTexture = Sprite!.Texture, WasDrawn = drawn is { WasDrawn: true } };
            drawnFrom = (shared, shared.Version, Sprite);
        }
        return drawn;
    }

    private Mesh Lay(Sprite sprite)
    {
        // Noted before the early return below, so that the plain quad also counts as up to date.
        shown = (sprite, Colour, Size);
        var texture = new Vector2(sprite.Texture.Width, sprite.Texture.Height);
        // Pixels become shares of the texture: a 64 by 64 part at (64, 0) of a 256 by 128 texture
        // runs from (0.25, 0) to (0.5, 0.5).
        Vector2 low = sprite.Rectangle.Position / texture, high = low + sprite.Rectangle.Size / texture;
        if ((Size, low, high, Colour) == (Vector2.One, Vector2.Zero, Vector2.One, Colour.White)) return plain ??= Mesh.Quad();

        // The plain quad belongs to other renderers as well, so it is never refilled here.
        var mesh = surface is null || surface == plain ? Mesh.Quad() : surface;
        var half = Size / 2;
        // Corners go from bottom left to top left, top right and bottom right; the texture
        // coordinates must keep that order.
        mesh.Positions = [new(-half, 0), new(-half.X, half.Y, 0), new(half, 0), new(half.X, -half.Y, 0)];
        mesh.Uvs = [low, new(low.X, high.Y), high, new(high.X, low.Y)];
        mesh.Colours = [Colour, Colour, Colour, Colour];
        mesh.Apply();
        return mesh;
    }
}
