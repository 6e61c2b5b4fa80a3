using System.Numerics;

namespace Lumavo.Map;

/// <summary>How far a marker stands beside its place so that it can be seen, in units of the map's world; it gets there gliding.</summary>
internal struct StepAside
{
    private const float GlideTime = 0.07f, Nearly = 0.004f;

    public Vector2 Wanted;

    public Vector2 Shown { get; private set; }

    public readonly bool IsMoving => Wanted != Shown;

    public void Glide()
    {
        var left = Wanted - Shown;
        Shown = left.Length() < Nearly ? Wanted : Shown + left * (1 - MathF.Exp(-Clock.Delta / GlideTime));
    }

    /// <summary>What lies below another marker comes out at its nearer side; straight below it, at the upper right.</summary>
    public static Vector2 From(Vector3 other, Vector3 place, float room)
    {
        var way = new Vector2(place.X - other.X, place.Z - other.Z);
        float length = way.Length();
        if (length >= room) return Vector2.Zero;
        var direction = length > Nearly ? way / length : Vector2.Normalize(Vector2.One);
        return direction * (room - length);
    }
}
