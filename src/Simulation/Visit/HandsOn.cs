/*
 * Reads keys and mouse once per Step, changes the phone's settings, height and the view at once,
 * and leaves the walking velocity in Wish for the caller to apply. Moving or turning by hand stops
 * a running errand, while a click on the scene starts one.
 */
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

    private readonly Visitor visitor;
    private readonly Errand errand;
    private readonly SimulationSettings settings;
    private readonly Sight sight;
    private readonly EyeView eyes;
    private readonly Orbit orbit;

    public HandsOn(Visitor visitor, Errand errand, SimulationSettings settings, Sight sight, EyeView eyes)
    {
        (this.visitor, this.errand, this.settings, this.sight, this.eyes) = (visitor, errand, settings, sight, eyes);
        orbit = new Orbit(visitor, sight);
        Desk.Clicked += WalkToClick;
    }

    /// <summary>Wanted velocity in the place's axes.</summary>
    public Vector2 Wish { get; private set; }

    /// <summary>
    /// The mouse turn comes before the walking, so Wish already follows the new heading.
    /// </summary>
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
        // Holding O alone circles to the right; A and D choose the side, W and S go nearer or
        // away.
        Wish = Keys.IsHeld(Key.O) ? orbit.Step(steps.X == 0 ? 1 : steps.X, steps.Y) : Walk(steps);
    }

    /// <summary>
    /// The event is static and would otherwise keep this object alive and walking to clicks.
    /// </summary>
    public void Dispose() => Desk.Clicked -= WalkToClick;

    private static float Axis(Key less, Key more) => (Keys.IsHeld(more) ? 1 : 0) - (Keys.IsHeld(less) ? 1 : 0);

    private Vector2 Walk(Vector2 steps)
    {
        // Forgets the middle, so the next press of O picks what the phone is aimed at then.
        orbit.End();
        // Normalizing zero would give NaN. Normalizing the rest keeps diagonals at the same pace
        // as straight steps.
        if (steps == Vector2.Zero) return Vector2.Zero;
        steps = Vector2.Normalize(steps) * (Keys.IsHeld(Key.Shift) ? Visitor.RunningPace : Visitor.WalkingPace);
        return steps.Turned(visitor.Yaw);
    }

    private static void TurnDevice() =>
        Screen.Hold(Screen.IsTurned ? ScreenOrientation.Portrait : ScreenOrientation.LandscapeLeft);

    /// <summary>While the phone hangs, a click on the ground walks there.</summary>
    private void WalkToClick(Vector2 point)
    {
        if (!settings.Hangs || eyes.Lens is not { } lens) return;
        var ray = lens.Through(point.X / Desk.Size.X, point.Y / Desk.Size.Y);
        // A wall or table that is hit counts too: the goal is the spot below or above it on the
        // plan.
        if (sight.Look(ray, 60) is { } glimpse) errand.WalkTo(glimpse.At.Flat());
    }
}
