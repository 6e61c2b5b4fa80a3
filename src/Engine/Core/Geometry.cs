using System.Numerics;

namespace Lumavo.Engine;

public readonly record struct Pose(Vector3 Position, Quaternion Rotation)
{
    public static readonly Pose Identity = new(Vector3.Zero, Quaternion.Identity);

    /// <summary>This pose, given in the space of <paramref name="outer"/>, seen from outside.</summary>
    public Pose Within(Pose outer) =>
        new(outer.Position + Vector3.Transform(Position, outer.Rotation), outer.Rotation * Rotation);

    public Pose Inverse()
    {
        var back = Quaternion.Inverse(Rotation);
        return new(Vector3.Transform(-Position, back), back);
    }

    public Vector3 Apply(Vector3 point) => Position + Vector3.Transform(point, Rotation);
}

public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>An upright box given by its centre and half sizes.</summary>
public readonly record struct Bounds(Vector3 Centre, Vector3 Extents)
{
    public Vector3 Min => Centre - Extents;
    public Vector3 Max => Centre + Extents;
    public Vector3 Size => Extents * 2;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    public Bounds Union(Bounds other) => FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    public bool Contains(Vector3 point)
    {
        var apart = Vector3.Abs(Centre - point);
        return apart.X <= Extents.X && apart.Y <= Extents.Y && apart.Z <= Extents.Z;
    }

    public bool Touches(Bounds other)
    {
        var apart = Vector3.Abs(Centre - other.Centre);
        var reach = Extents + other.Extents;
        return apart.X <= reach.X && apart.Y <= reach.Y && apart.Z <= reach.Z;
    }

    /// <summary>The part of this box that lies in the other one.</summary>
    public Bounds Within(Bounds other) => FromMinMax(Vector3.Max(Min, other.Min), Vector3.Max(Vector3.Max(Min, other.Min), Vector3.Min(Max, other.Max)));

    /// <summary>The upright box around this box after a transformation.</summary>
    public Bounds Transform(in Matrix4x4 matrix)
    {
        var centre = Vector3.Transform(Centre, matrix);
        var x = Vector3.Abs(new Vector3(matrix.M11, matrix.M12, matrix.M13)) * Extents.X;
        var y = Vector3.Abs(new Vector3(matrix.M21, matrix.M22, matrix.M23)) * Extents.Y;
        var z = Vector3.Abs(new Vector3(matrix.M31, matrix.M32, matrix.M33)) * Extents.Z;
        return new(centre, x + y + z);
    }
}

/// <summary>A flat rectangle with its origin at the bottom left.</summary>
public readonly record struct Rectangle(float X, float Y, float Width, float Height)
{
    public float Right => X + Width;
    public float Top => Y + Height;
    public Vector2 Position => new(X, Y);
    public Vector2 Size => new(Width, Height);
    public Vector2 Centre => new(X + Width / 2, Y + Height / 2);

    public bool Contains(Vector2 point) => point.X >= X && point.X <= Right && point.Y >= Y && point.Y <= Top;

    public bool Overlaps(Rectangle other) => X < other.Right && other.X < Right && Y < other.Top && other.Y < Top;

    /// <summary>The size of the part that lies in both.</summary>
    public float SharedWith(Rectangle other) =>
        MathF.Max(0, MathF.Min(Right, other.Right) - MathF.Max(X, other.X)) * MathF.Max(0, MathF.Min(Top, other.Top) - MathF.Max(Y, other.Y));

    /// <summary>The smallest one that holds both.</summary>
    public Rectangle Union(Rectangle other)
    {
        float x = MathF.Min(X, other.X), y = MathF.Min(Y, other.Y);
        return new(x, y, MathF.Max(Right, other.Right) - x, MathF.Max(Top, other.Top) - y);
    }
}

/// <summary>Space inside the edges of a layout group; may be negative.</summary>
public readonly record struct Padding(int Left, int Right, int Top, int Bottom)
{
    public Padding(int all) : this(all, all, all, all) { }
    public Padding(int sideways, int upright) : this(sideways, sideways, upright, upright) { }
}

/// <summary>Rotations as Euler degrees: z is applied first, then x, then y; yaw turns right, pitch looks down.</summary>
public static class Angles
{
    private const float ToRadians = MathF.PI / 180;

    public static Quaternion ToRotation(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * ToRadians, degrees.X * ToRadians, degrees.Z * ToRadians);

    public static Quaternion ToRotation(float x, float y, float z) => ToRotation(new Vector3(x, y, z));

    /// <summary>Each angle from 0 up to, not including, 360.</summary>
    public static Vector3 From(Quaternion q)
    {
        q = Quaternion.Normalize(q);
        float sine = 2 * (q.W * q.X - q.Y * q.Z);
        float x, y, z;
        if (MathF.Abs(sine) > 0.99999f)
        {
            x = MathF.CopySign(MathF.PI / 2, sine);
            y = 2 * MathF.Atan2(q.Y, q.W);
            z = 0;
        }
        else
        {
            x = MathF.Asin(sine);
            y = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            z = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new(Wrap(x / ToRadians), Wrap(y / ToRadians), Wrap(z / ToRadians));
    }

    /// <summary>The rotation whose forward is the direction and whose up is as near as possible to the given one.</summary>
    public static Quaternion Look(Vector3 direction, Vector3 up)
    {
        var forward = Vector3.Normalize(direction);
        var right = Vector3.Cross(up, forward);
        if (right.LengthSquared() < 1e-8f) right = Vector3.Cross(MathF.Abs(forward.Y) > 0.9f ? Vector3.UnitZ * -MathF.Sign(forward.Y) : Vector3.UnitY, forward);
        right = Vector3.Normalize(right);
        var above = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            right.X, right.Y, right.Z, 0, above.X, above.Y, above.Z, 0, forward.X, forward.Y, forward.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>The shortest rotation that takes one direction to another.</summary>
    public static Quaternion Turn(Vector3 from, Vector3 to)
    {
        var axis = Vector3.Cross(from, to);
        float along = Vector3.Dot(from, to), lengths = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        if (lengths < 1e-12f) return Quaternion.Identity;
        if (along > -0.99999f * lengths) return Quaternion.Normalize(new Quaternion(axis, lengths + along));
        var aside = Vector3.Cross(MathF.Abs(from.Y) < 0.9f * from.Length() ? Vector3.UnitY : Vector3.UnitX, from);
        return Quaternion.CreateFromAxisAngle(Vector3.Normalize(aside), MathF.PI);
    }

    /// <summary>The angle between two rotations in degrees, 0 to 180.</summary>
    public static float Between(Quaternion a, Quaternion b) =>
        2 * MathF.Acos(Math.Min(1, MathF.Abs(Quaternion.Dot(Quaternion.Normalize(a), Quaternion.Normalize(b))))) / ToRadians;

    /// <summary>The shortest way from one angle to another, -180 to 180.</summary>
    public static float Difference(float from, float to)
    {
        float difference = (to - from) % 360;
        return difference > 180 ? difference - 360 : difference < -180 ? difference + 360 : difference;
    }

    private static float Wrap(float degrees)
    {
        degrees %= 360;
        if (degrees < 0) degrees += 360;
        return degrees >= 360 ? 0 : degrees;
    }
}
