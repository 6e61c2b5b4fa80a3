using System.Numerics;

namespace Lumavo.Map;

/// <summary>Lets the map go on as the finger left it, ever more slowly.</summary>
internal sealed class MapFling
{
    /// <summary>Seconds of the drag that decide its speed, and in which it falls to a third afterwards.</summary>
    private const float Memory = 0.05f, Friction = 0.33f;

    /// <summary>World units a second.</summary>
    private const float Slowest = 0.25f, LeastSpeed = 1.5f, MostSpeed = 90;

    private Vector3 speed;
    private bool isFree;

    public void Begin()
    {
        speed = Vector3.Zero;
        isFree = false;
    }

    /// <summary>The way of the finger in this frame.</summary>
    public void Follow(Vector3 offset)
    {
        if (Clock.RealDelta <= 0) return;
        speed = Vector3.Lerp(speed, offset / Clock.RealDelta, 1 - MathF.Exp(-Clock.RealDelta / Memory));
    }

    public void Start()
    {
        float length = speed.Length();
        isFree = length > LeastSpeed;
        if (length > MostSpeed) speed *= MostSpeed / length;
    }

    public void Stop() => isFree = false;

    /// <summary>The map's way in this frame; none once it rests.</summary>
    public Vector3? Step()
    {
        if (!isFree) return null;
        float kept = MathF.Exp(-Clock.RealDelta / Friction);
        var way = speed * (Friction * (1 - kept));
        speed *= kept;
        isFree = speed.Length() > Slowest;
        return way;
    }
}
