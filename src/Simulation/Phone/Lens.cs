using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Simulation.Phone;

/// <summary>The phone's camera: what lies in its picture, and where.</summary>
public readonly record struct Lens(Pose Device, float FieldOfView, float Aspect)
{
    private float Rise => MathF.Tan(FieldOfView * MathF.PI / 360);

    /// <summary>The angle fits the way the device is held.</summary>
    public static Lens Of(Pose device, Vector2 screen)
    {
        var aspect = screen.Y > 0 ? screen.X / screen.Y : 1;
        return new Lens(device, aspect > 1 ? 56 : 68, aspect);
    }

    /// <summary>A line of sight through a point of the picture, 0 to 1 from the bottom left.</summary>
    public Ray Through(float x, float y)
    {
        var way = new Vector3((x * 2 - 1) * Rise * Aspect, (y * 2 - 1) * Rise, 1);
        return new Ray(Device.Position, Vector3.Normalize(Vector3.Transform(way, Device.Rotation)));
    }

    /// <summary>x and y from 0 to 1 within the picture; z is the distance ahead.</summary>
    public Vector3 Project(Vector3 point)
    {
        var seen = Vector3.Transform(point - Device.Position, Quaternion.Inverse(Device.Rotation));
        var depth = MathF.Abs(seen.Z) < 1e-5f ? 1e-5f : seen.Z;
        return new Vector3(seen.X / depth / (Rise * Aspect) / 2 + 0.5f, seen.Y / depth / Rise / 2 + 0.5f, seen.Z);
    }

    public bool Sees(Vector3 point, float margin = 0)
    {
        var at = Project(point);
        return at.Z > 0.05f && at.X >= margin && at.X <= 1 - margin && at.Y >= margin && at.Y <= 1 - margin;
    }

    public Matrix4x4 Projection(float near, float far) =>
        Matrix4x4.CreatePerspectiveFieldOfViewLeftHanded(FieldOfView * MathF.PI / 180, Aspect, near, far);

    public Matrix4x4 View => Matrix4x4.CreateLookToLeftHanded(Device.Position,
        Vector3.Transform(Vector3.UnitZ, Device.Rotation), Vector3.Transform(Vector3.UnitY, Device.Rotation));
}
