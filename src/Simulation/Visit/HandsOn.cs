using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.View;

namespace Lumavo.Simulation.Visit;

/// <summary>Keyboard and mouse move the visitor and the phone.</summary>
internal sealed class HandsOn : IDisposable
{
    private const float DegreesPerPixel = 0.16f;
    private const float OrbitPace = 40;

    private readonly Visitor visitor;
    private readonly Errand errand;
    private readonly SimulationSettings settings;
    private readonly Sight sight;
    private readonly EyeView eyes;
    private Vector3? orbited;

    public HandsOn(Visitor visitor, Errand errand, SimulationSettings settings, Sight sight, EyeView eyes)
    {
        (this.visitor, this.errand, this.settings, this.sight, this.eyes) = (visitor, errand, settings, sight, eyes);
        Desk.Clicked += WalkToClick;
    }

    /// <summary>Wanted velocity in the place's axes.</summary>
    public Vector2 Wish { get; private set; }

    public void Step(float delta)
    {
        if (Keys.IsPressed(Key.C)) settings.Covered = !settings.Covered;
        if (Keys.IsPressed(Key.H)) settings.Hangs = !settings.Hangs;
        if (Keys.IsPressed(Key.R)) TurnDevice();
        if (Keys.IsHeld(Key.Q)) visitor.Rise(-0.6f * delta);
        if (Keys.IsHeld(Key.E)) visitor.Rise(0.6f * delta);
        if (Desk.Turn != Vector2.Zero) visitor.Turn(Desk.Turn.X * DegreesPerPixel, -Desk.Turn.Y * DegreesPerPixel);

        var steps = new Vector2(Axis(Key.A, Key.D), Axis(Key.S, Key.W));
        if (steps != Vector2.Zero || Desk.Turn != Vector2.Zero) errand.Stop();
        Wish = Keys.IsHeld(Key.O) ? Orbit(steps, delta) : Walk(steps);
    }

    public void Dispose() => Desk.Clicked -= WalkToClick;

    private static float Axis(Key less, Key more) => (Keys.IsHeld(more) ? 1 : 0) - (Keys.IsHeld(less) ? 1 : 0);

    private Vector2 Walk(Vector2 steps)
    {
        orbited = null;
        if (steps == Vector2.Zero) return Vector2.Zero;
        steps = Vector2.Normalize(steps) * (Keys.IsHeld(Key.Shift) ? Visitor.RunningPace : Visitor.WalkingPace);
        return Turned(steps, visitor.Yaw);
    }

    /// <summary>Circles round what the phone was aimed at when the key went down, and keeps looking at it.</summary>
    private Vector2 Orbit(Vector2 steps, float delta)
    {
        var device = visitor.Device;
        var ahead = Vector3.Transform(Vector3.UnitZ, device.Rotation);
        orbited ??= sight.Look(new Ray(device.Position, ahead), 8)?.At ?? device.Position + ahead * 3;
        var towards = orbited.Value - visitor.Eye;
        var yaw = MathF.Atan2(towards.X, towards.Z) * 180 / MathF.PI;
        var pitch = -MathF.Atan2(towards.Y, towards.Flat().Length()) * 180 / MathF.PI;
        visitor.Turn(Angles.Difference(visitor.Yaw, yaw), pitch - visitor.Pitch);
        var aside = steps.X == 0 ? 1 : steps.X;
        var pace = Math.Min(Visitor.WalkingPace, towards.Flat().Length() * OrbitPace * MathF.PI / 180);
        return Turned(new Vector2(aside * pace, steps.Y * Visitor.WalkingPace * 0.5f), yaw);
    }

    private static Vector2 Turned(Vector2 steps, float yaw)
    {
        var (sin, cos) = MathF.SinCos(yaw * MathF.PI / 180);
        return new Vector2(steps.X * cos + steps.Y * sin, steps.Y * cos - steps.X * sin);
    }

    private static void TurnDevice() =>
        Screen.Hold(Screen.IsTurned ? ScreenOrientation.Portrait : ScreenOrientation.LandscapeLeft);

    /// <summary>While the phone hangs, a click on the ground walks there.</summary>
    private void WalkToClick(Vector2 point)
    {
        if (!settings.Hangs || eyes.Lens is not { } lens) return;
        var ray = lens.Through(point.X / Desk.Size.X, point.Y / Desk.Size.Y);
        if (sight.Look(ray, 60) is { } glimpse) errand.WalkTo(glimpse.At.Flat());
    }
}
