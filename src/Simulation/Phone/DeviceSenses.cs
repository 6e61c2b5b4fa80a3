using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Phone;

/// <summary>Feeds satellite position, compass and the sense of gravity.</summary>
internal sealed class DeviceSenses(PlaceData place, SimulationSettings settings)
{
    private const float TellEvery = 0.5f;
    private const float SecondsToSettle = 10;
    private const float FirstAccuracy = 25;

    private float sinceTold = TellEvery, seconds;

    /// <summary>Seconds on the way: satellites and compass err differently from step to step, but a receiver that stands still knows it.</summary>
    private float underWay;

    public void Tell(Visitor visitor, Pose device, float delta)
    {
        Sensors.Acceleration = settings.Hangs ? new Vector3(0, 1, -0.3f) : Gravity(device);
        seconds += delta;
        if (visitor.Speed > 0) underWay += delta;
        sinceTold += delta;
        if (sinceTold < TellEvery) return;
        sinceTold = 0;
        var heading = (float)((visitor.Yaw + place.Frame.North + Wave(0.05f, 3) * 2 + 720) % 360);
        Location.Feed(settings.NoSignal ? null : Fix(visitor), heading, settings.MomentAt(place.Frame.Longitude));
    }

    private LocationFix Fix(Visitor visitor)
    {
        var best = settings.BestAccuracy ?? place.Reception.Accuracy;
        var settled = Math.Clamp(seconds / SecondsToSettle, 0, 1);
        var accuracy = best + Math.Max(0, FirstAccuracy - best) * (1 - settled) * (1 - settled);
        var astray = accuracy * 0.3f;
        var (latitude, longitude) = place.Frame.ToGeo(visitor.At.X + Wave(0.021f, 1) * astray, visitor.At.Y + Wave(0.017f, 2) * astray);
        return new LocationFix(latitude, longitude, place.Frame.Altitude + visitor.Eye.Y, accuracy, accuracy * 1.6f, Clock.UtcNow);
    }

    /// <summary>In g along the device's own axes: to the right, to the top, out of the screen.</summary>
    private static Vector3 Gravity(Pose device)
    {
        var down = Vector3.Transform(-Vector3.UnitY, Quaternion.Inverse(device.Rotation));
        var (right, up, out_) = (down.X, down.Y, -down.Z);
        return Screen.Shown switch
        {
            ScreenOrientation.LandscapeLeft => new Vector3(up, -right, out_),
            ScreenOrientation.LandscapeRight => new Vector3(-up, right, out_),
            _ => new Vector3(right, up, out_),
        };
    }

    private float Wave(float pace, int seed) => MathF.Sin(underWay * pace * MathF.Tau + seed * 2.1f);
}
