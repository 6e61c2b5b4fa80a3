using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Simulation.Phone;

/// <summary>The one transform between the place and the session of the AR framework. Drift changes only this.</summary>
public sealed class SessionSpace
{
    private Pose toSession = Pose.Identity;

    /// <summary>The session's zero point in the place.</summary>
    public Pose InPlace { get; private set; } = Pose.Identity;

    /// <summary>The session begins where the device stands, facing the way it faces; up stays up.</summary>
    public void Begin(Pose device)
    {
        var ahead = Vector3.Transform(Vector3.UnitZ, device.Rotation);
        var yaw = MathF.Atan2(ahead.X, ahead.Z);
        Set(new Pose(device.Position, Quaternion.CreateFromYawPitchRoll(yaw, 0, 0)));
    }

    public Pose ToSession(Pose place) => place.Within(toSession);

    public Pose ToPlace(Pose session) => session.Within(InPlace);

    public Vector3 ToSession(Vector3 place) => toSession.Apply(place);

    public Vector3 ToPlace(Vector3 session) => InPlace.Apply(session);

    /// <summary>Shifts and turns the session against the place.</summary>
    public void Slip(Vector3 metres, float degrees) =>
        Set(new Pose(InPlace.Position + metres, Quaternion.CreateFromAxisAngle(Vector3.UnitY, degrees * MathF.PI / 180) * InPlace.Rotation));

    private void Set(Pose pose) => (InPlace, toSession) = (pose, pose.Inverse());
}
