using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Visit;

/// <summary>Walks the visitor along a way and lets them look about, as a script or a click asks for.</summary>
public sealed class Errand
{
    private const float TurnPace = 130;

    private readonly Visitor visitor;
    private readonly Lazy<Ways> ways;
    private readonly Orbit orbit;
    private readonly Queue<Vector2> corners = [];
    private TaskCompletionSource<bool>? walking;
    private TaskCompletionSource<bool>? looking;
    private Vector2 goal;
    private float stopAt;
    private float pace;
    private float stuck;
    private (float Yaw, float Pitch)? gaze;
    private float roundTo;

    internal Errand(Visitor visitor, Lazy<Ways> ways, Sight sight) => (this.visitor, this.ways, orbit) = (visitor, ways, new Orbit(visitor, sight));

    public bool IsWalking => walking != null;

    public bool IsBusy => walking != null || looking != null;

    /// <summary>Walks there; the answer is false when there is no way or the visitor was stopped.</summary>
    /// <param name="stopAt">Ends this many metres before the goal.</param>
    public Task<bool> WalkTo(Vector2 at, float stopAt = 0, float pace = Visitor.WalkingPace)
    {
        Stop();
        (goal, this.stopAt, this.pace, stuck) = (at, stopAt, pace, 0);
        foreach (var corner in ways.Value.Find(visitor.At, at)) corners.Enqueue(corner);
        if (HasArrived()) return Task.FromResult(true);
        if (corners.Count == 0) return Task.FromResult(false);
        walking = new TaskCompletionSource<bool>();
        return walking.Task;
    }

    /// <summary>Turns to a heading and a tilt, both in degrees.</summary>
    public Task<bool> Look(float yaw, float pitch)
    {
        EndLooking(false);
        gaze = (yaw, Math.Clamp(pitch, -85, 85));
        looking = new TaskCompletionSource<bool>();
        return looking.Task;
    }

    /// <param name="deepest">Looks no further down than so many degrees.</param>
    public Task<bool> LookAt(Vector3 point, float deepest = 90)
    {
        var way = point - visitor.Eye;
        var yaw = MathF.Atan2(way.X, way.Z) * 180 / MathF.PI;
        var pitch = -MathF.Atan2(way.Y, way.Flat().Length()) * 180 / MathF.PI;
        return Look(yaw, Math.Min(pitch, deepest));
    }

    /// <summary>Walks round what the phone is aimed at, to the right for positive degrees.</summary>
    public Task<bool> GoRound(float degrees)
    {
        Stop();
        orbit.End();
        if (degrees == 0) return Task.FromResult(true);
        (roundTo, stuck) = (degrees, 0);
        walking = new TaskCompletionSource<bool>();
        return walking.Task;
    }

    public void Stop()
    {
        corners.Clear();
        EndWalking(false);
        EndLooking(false);
    }

    public void Step(float delta)
    {
        if (gaze is { } wanted) TurnTo(wanted.Yaw, wanted.Pitch, delta);
        // Who only looks about still holds the phone, and may have a last step to end.
        if (walking != null) Walk(delta);
        else visitor.Go(Vector2.Zero, delta);
    }

    private void Walk(float delta)
    {
        if (roundTo != 0)
        {
            GoRound(delta, MathF.Sign(roundTo));
            return;
        }
        while (corners.Count > 1 && (corners.Peek() - visitor.At).Length() < 0.45f) corners.Dequeue();
        var way = corners.Peek() - visitor.At;
        var left = way.Length();
        if (HasArrived() || corners.Count == 1 && left < 0.06f)
        {
            visitor.Go(Vector2.Zero, delta);
            EndWalking(true);
            return;
        }
        var before = visitor.At;
        var speed = corners.Count == 1 ? Math.Min(pace, 0.15f + left * 2.5f) : pace;
        if (looking == null) TurnTo(MathF.Atan2(way.X, way.Y) * 180 / MathF.PI, 4, delta);
        visitor.Go(way / left * speed, delta);

        stuck = (visitor.At - before).Length() < delta * 0.05f ? stuck + delta : 0;
        if (stuck > 2) EndWalking((goal - visitor.At).Length() < 1.5f);
    }

    private void GoRound(float delta, int side)
    {
        var before = orbit.Gone;
        visitor.Go(orbit.Step(side, 0), delta);
        // The first step only turns to the middle.
        if (before == 0 && MathF.Abs(orbit.Gone) < 1) return;
        stuck = (orbit.Gone - before) * side < delta ? stuck + delta : 0;
        if (orbit.Gone * side >= MathF.Abs(roundTo)) EndWalking(true);
        else if (stuck > 2) EndWalking(false);
    }

    private bool HasArrived() => (goal - visitor.At).Length() <= Math.Max(stopAt, 0.02f);

    private void TurnTo(float yaw, float pitch, float delta)
    {
        float right = Angles.Difference(visitor.Yaw, yaw), down = pitch - visitor.Pitch;
        var most = TurnPace * delta;
        var ease = 1 - MathF.Exp(-7 * delta);
        visitor.Turn(Math.Clamp(right * ease, -most, most), Math.Clamp(down * ease, -most, most));
        if (looking == null || MathF.Abs(right) > 0.15f || MathF.Abs(down) > 0.15f) return;
        visitor.Turn(Angles.Difference(visitor.Yaw, yaw), pitch - visitor.Pitch);
        EndLooking(true);
    }

    private void EndWalking(bool arrived)
    {
        var done = walking;
        (walking, roundTo) = (null, 0);
        corners.Clear();
        done?.TrySetResult(arrived);
    }

    private void EndLooking(bool finished)
    {
        var done = looking;
        (looking, gaze) = (null, null);
        done?.TrySetResult(finished);
    }
}
