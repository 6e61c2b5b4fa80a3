using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Visit;

/// <summary>Leads the visitor round what the phone is aimed at when that begins, and keeps it in view.</summary>
internal sealed class Orbit(Visitor visitor, Sight sight)
{
    private const float DegreesPerSecond = 40;

    private Vector3? middle;

    /// <summary>Degrees on the way round since it began, positive to the right.</summary>
    public float Gone { get; private set; }

    public void End() => (middle, Gone) = (null, 0);

    /// <summary>The velocity for this frame, in the place's axes.</summary>
    /// <param name="aside">1 to the right, -1 to the left.</param>
    /// <param name="ahead">1 nearer, -1 away.</param>
    public Vector2 Step(float aside, float ahead)
    {
        var device = visitor.Device;
        var forward = Vector3.Transform(Vector3.UnitZ, device.Rotation);
        middle ??= sight.Look(new Ray(device.Position, forward), 8)?.At ?? device.Position + forward * 3;
        var towards = middle.Value - visitor.Eye;
        var yaw = MathF.Atan2(towards.X, towards.Z) * 180 / MathF.PI;
        var pitch = -MathF.Atan2(towards.Y, towards.Flat().Length()) * 180 / MathF.PI;
        var turn = Angles.Difference(visitor.Yaw, yaw);
        Gone -= turn;
        visitor.Turn(turn, pitch - visitor.Pitch);
        var pace = Math.Min(Visitor.WalkingPace, towards.Flat().Length() * DegreesPerSecond * MathF.PI / 180);
        return new Vector2(aside * pace, ahead * Visitor.WalkingPace * 0.5f).Turned(yaw);
    }
}
