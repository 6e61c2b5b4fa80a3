using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Visit;

/// <summary>The person who walks through the place with a phone in the hand.</summary>
public sealed class Visitor(Footing footing, Terrain terrain)
{
    public const float EyeHeight = 1.4f;
    public const float WalkingPace = 1.4f;
    public const float RunningPace = 3.6f;

    private readonly Hand hand = new();
    private Vector2 velocity;
    private float ground;
    private float paced;

    /// <summary>Where the feet stand.</summary>
    public Vector2 At { get; private set; }

    /// <summary>Degrees to the right of the place's z axis.</summary>
    public float Yaw { get; private set; }

    /// <summary>Degrees downwards.</summary>
    public float Pitch { get; private set; }

    /// <summary>Eye above the ground.</summary>
    public float Height { get; private set; } = EyeHeight;

    public float Speed => velocity.Length();

    public Vector3 Eye => At.Up(ground + Height);

    /// <summary>The phone in the hand: never quite still.</summary>
    public Pose Device { get; private set; } = Pose.Identity;

    /// <summary>Stands at once somewhere else, as near to it as there is room.</summary>
    public void Stand(Vector2 at, float yaw)
    {
        (At, Yaw, Pitch, velocity) = (NearestRoom(at), yaw, 0, Vector2.Zero);
        ground = terrain.Height(At);
        Device = hand.Hold(Eye, Yaw, Pitch, 0, 0);
    }

    public void Turn(float right, float down)
    {
        Yaw = (Yaw + right + 360) % 360;
        Pitch = Math.Clamp(Pitch + down, -85, 85);
    }

    public void Rise(float metres) => Height = Math.Clamp(Height + metres, 0.4f, 2.4f);

    /// <summary>Walks with this velocity in the place's axes, as far as there is room.</summary>
    public void Go(Vector2 wanted, float delta)
    {
        if (delta <= 0) return;
        velocity = Vector2.Lerp(velocity, wanted, 1 - MathF.Exp(-9 * delta));
        if (wanted == Vector2.Zero && velocity.Length() < 0.02f) velocity = Vector2.Zero;
        var before = At;
        if (velocity != Vector2.Zero) At = footing.Move(At, velocity * delta);
        var gone = (At - before).Length();
        paced += gone;
        var here = terrain.Height(At);
        ground += (here - ground) * (1 - MathF.Exp(-14 * delta));
        Device = hand.Hold(Eye, Yaw, Pitch, paced, delta);
    }

    private Vector2 NearestRoom(Vector2 at)
    {
        if (footing.IsFree(at)) return at;
        for (var reach = 0.3f; reach < 30; reach += 0.3f)
        {
            var spots = (int)(reach * 8);
            for (var i = 0; i < spots; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / spots);
                var spot = at + new Vector2(sin, cos) * reach;
                if (footing.IsFree(spot)) return spot;
            }
        }
        return at;
    }
}

/// <summary>A hand that holds a phone: it trembles a little, and sways with the steps.</summary>
internal sealed class Hand
{
    private const float LeastTurn = 0.24f;

    private double time;

    public Pose Hold(Vector3 eye, float yaw, float pitch, float paced, float delta)
    {
        time += delta;
        var t = (float)(time % 10000);
        var stride = paced * MathF.PI / 0.72f;
        var bob = new Vector3(0, MathF.Abs(MathF.Sin(stride)) * 0.016f - 0.008f, 0);
        var drift = new Vector3(Wave(t, 0.31f, 1), Wave(t, 0.43f, 2), Wave(t, 0.37f, 3)) * 0.0032f;
        var sway = MathF.Sin(stride) * 0.012f;

        // The turn keeps a least size: whoever waits for two different poses must never wait for ever.
        var towards = t * 0.7f + Wave(t, 0.23f, 4) * 2;
        var size = LeastTurn + 0.09f * (1 + Wave(t, 0.52f, 5));
        var (sin, cos) = MathF.SinCos(towards);
        var rotation = Angles.ToRotation(pitch + sin * size, yaw + cos * size, Wave(t, 0.29f, 6) * 0.25f + MathF.Sin(stride) * 0.35f);
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        return new Pose(eye + bob + drift + right * sway, rotation);
    }

    private static float Wave(float t, float pace, int seed) =>
        (MathF.Sin(t * pace * 6.283f + seed * 1.7f) + MathF.Sin(t * pace * 10.61f + seed * 2.9f) * 0.5f) / 1.5f;
}
