/*
 * Maps flat wall coordinates to points in space and adds the faces built from them to a shared
 * shape. Every method goes through At, so walls of any direction are described with the same
 * numbers. The order of a quad's corners tells which side it shows, which is why Back lists them
 * the other way round from Panel. Callers therefore have to keep left below right and bottom below
 * top.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

/// <summary>One wall seen from outside: things are put on it by metres along, metres up and metres out.</summary>
public readonly struct Facade(Shape shape, Vector2 from, Vector2 to, float ground)
{
    /// <summary>
    /// The two ends must differ: a wall without length has no direction, and normalizing it gives
    /// NaN.
    /// </summary>
    private readonly Vector2 along = Vector2.Normalize(to - from);

    public float Length { get; } = (to - from).Length();

    /// <summary>
    /// Depends on the order of the ends: swapping them turns the wall to face the other way.
    /// </summary>
    public Vector2 Outward => Planar.Right(along);

    /// <summary>
    /// Negative outwards leads into the wall, as Reveal uses it.
    /// </summary>
    public Vector3 At(float s, float y, float outwards = 0) => (from + along * s + Outward * outwards).Up(ground + y);

    public void Panel(float left, float bottom, float right, float top, Rgb colour, Stuff stuff = Stuff.Matte, float outwards = 0)
    {
        // Drops strips thinner than a millimetre or turned inside out, such as the middle pieces
        // of a Ring whose width takes up half the opening or more.
        if (right - left < 0.001f || top - bottom < 0.001f) return;
        shape.Quad(At(left, bottom, outwards), At(left, top, outwards), At(right, top, outwards), At(right, bottom, outwards), colour, stuff);
    }

    /// <summary>The same, seen from behind the wall.</summary>
    public void Back(float left, float bottom, float right, float top, Rgb colour, float outwards) =>
        shape.Quad(At(right, bottom, outwards), At(right, top, outwards), At(left, top, outwards), At(left, bottom, outwards), colour);

    /// <summary>A block that stands out of the wall: front, top, underside and ends.</summary>
    public void Block(float left, float bottom, float right, float top, float depth, Rgb colour, float behind = 0)
    {
        // The ends, top and underside run from behind to depth. No face closes the rear.
        Panel(left, bottom, right, top, colour, outwards: depth);
        shape.Quad(At(left, top, depth), At(left, top, behind), At(right, top, behind), At(right, top, depth), colour);
        shape.Quad(At(left, bottom, behind), At(left, bottom, depth), At(right, bottom, depth), At(right, bottom, behind), colour * 0.85f);
        shape.Quad(At(left, bottom, behind), At(left, top, behind), At(left, top, depth), At(left, bottom, depth), colour);
        shape.Quad(At(right, bottom, depth), At(right, top, depth), At(right, top, behind), At(right, bottom, behind), colour);
    }

    /// <summary>The four sides of an opening that goes into the wall.</summary>
    public void Reveal(float left, float bottom, float right, float top, float depth, Rgb colour)
    {
        // The corners run opposite to those of Block, because these sides are seen from within the
        // opening. What closes it at the far end is left to the caller.
        shape.Quad(At(left, top, -depth), At(left, bottom, -depth), At(left, bottom), At(left, top), colour);
        shape.Quad(At(right, top), At(right, bottom), At(right, bottom, -depth), At(right, top, -depth), colour);
        shape.Quad(At(left, top), At(right, top), At(right, top, -depth), At(left, top, -depth), colour * 0.82f);
        shape.Quad(At(left, bottom, -depth), At(right, bottom, -depth), At(right, bottom), At(left, bottom), colour);
    }

    /// <summary>A flat ring between two rectangles.</summary>
    public void Ring(float left, float bottom, float right, float top, float width, Rgb colour, float outwards = 0)
    {
        Panel(left, bottom, left + width, top, colour, outwards: outwards);
        Panel(right - width, bottom, right, top, colour, outwards: outwards);
        // Fits between the two sides, so no pieces overlap in one plane: from 0 to 1 with width
        // 0.1, it runs from 0.1 to 0.9.
        Panel(left + width, top - width, right - width, top, colour, outwards: outwards);
        Panel(left + width, bottom, right - width, bottom + width, colour, outwards: outwards);
    }
}
