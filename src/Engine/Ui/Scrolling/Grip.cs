using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// A finger's hold on something that moves with it, counted from the press. The way that made the touch a drag
/// is caught up with softly instead of with a jump.
/// </summary>
internal readonly struct Grip
{
    private const double CatchUp = 0.1;

    private readonly Vector2 press, lead;
    private readonly double since;

    /// <summary>At a drag's begin.</summary>
    public Grip(Node space, PointerEvent drag)
    {
        press = HitTest.ToLocal(space, drag.PressPosition);
        lead = HitTest.ToLocal(space, drag.Position) - press;
        since = Clock.RealTime;
    }

    /// <summary>In the middle of a drag.</summary>
    public Grip(Vector2 place) => (press, since) = (place, double.NegativeInfinity);

    /// <summary>Whether the content still moves while the finger rests.</summary>
    public bool IsCatchingUp => Clock.RealTime - since <= CatchUp + Clock.RealDelta;

    /// <summary>How far the content has to go when the finger is at this place.</summary>
    public Vector2 WayTo(Vector2 place)
    {
        float late = 1 - (float)Math.Clamp((Clock.RealTime - since) / CatchUp, 0, 1);
        return place - press - lead * late * late;
    }
}
