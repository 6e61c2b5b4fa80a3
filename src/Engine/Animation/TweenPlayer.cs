using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Moves, turns, sizes and fades a node, one step after the other.</summary>
[Content("TweenPlayer")]
public sealed class TweenPlayer : MotionPlayer
{
    private Stance start;

    [Setting] public List<TweenStep> Steps { get; set; } = [];

    /// <summary>Tells the number of each step that is through, the first one being 0.</summary>
    [Setting] public Wired<int> StepCompleted { get; } = new();

    protected override double Length
    {
        get
        {
            double begin = 0, end = 0;
            foreach (var step in Steps) step.Place(ref begin, ref end);
            return end;
        }
    }

    private UiRect? Rect => Moved.HasRect ? Moved.Rect : null;

    protected override void Note() =>
        start = new(Rect is { } rect ? new(rect.Anchored, 0) : Moved.LocalPosition, Moved.LocalRotation, Moved.LocalScale, Moved.Get<CanvasGroup>()?.Alpha ?? 1);

    protected override void Show(double time)
    {
        var stance = start;
        double begin = 0, end = 0;
        foreach (var step in Steps)
        {
            step.Place(ref begin, ref end);
            if (time >= begin) step.Move(ref stance, time - begin);
        }
        if (Rect is { } rect) rect.Anchored = new(stance.Position.X, stance.Position.Y);
        else Moved.LocalPosition = stance.Position;
        (Moved.LocalRotation, Moved.LocalScale) = (stance.Rotation, stance.Scale);
        if (stance.Alpha != start.Alpha || Moved.Get<CanvasGroup>() != null) Moved.GetOrAdd<CanvasGroup>().Alpha = stance.Alpha;
    }

    protected override void Passed(double from, double to)
    {
        double begin = 0, end = 0;
        for (int i = 0; i < Steps.Count; i++)
        {
            Steps[i].Place(ref begin, ref end);
            double through = begin + Steps[i].Length;
            if (from < through && to >= through) StepCompleted.Raise(i);
        }
    }
}

public enum TweenedValue { Position, Rotation, Scale, Alpha }

/// <summary>One step of a <see cref="TweenPlayer"/>.</summary>
public sealed class TweenStep
{
    [Setting] public TweenedValue Value { get; set; }

    /// <summary>In the parent's space, degrees for turns; alpha is the first number.</summary>
    [Setting] public Vector3 To { get; set; }

    /// <summary>Counts from where the steps before have led to. Turns may then go round several times.</summary>
    [Setting] public bool Relative { get; set; }

    [Setting] public float Seconds { get; set; } = 1;
    [Setting] public float Delay { get; set; }
    [Setting] public Ease Ease { get; set; }

    /// <summary>Begins with the step before, not after it.</summary>
    [Setting] public bool Together { get; set; }

    internal double Length => Math.Max(0, Seconds);

    /// <summary>Sets when it begins, and when all so far have ended.</summary>
    internal void Place(ref double begin, ref double end)
    {
        begin = (Together ? begin : end) + Math.Max(0, Delay);
        end = Math.Max(end, begin + Length);
    }

    internal void Move(ref Stance stance, double time)
    {
        float way = Length > 0 ? Ease.At((float)(time / Length)) : 1;
        switch (Value)
        {
            case TweenedValue.Position:
                stance.Position = Vector3.Lerp(stance.Position, Relative ? stance.Position + To : To, way);
                break;
            case TweenedValue.Rotation:
                stance.Rotation = Relative ? stance.Rotation * Angles.ToRotation(To * way) : Quaternion.Slerp(stance.Rotation, Angles.ToRotation(To), way);
                break;
            case TweenedValue.Scale:
                stance.Scale = Vector3.Lerp(stance.Scale, Relative ? stance.Scale * To : To, way);
                break;
            case TweenedValue.Alpha:
                stance.Alpha = float.Lerp(stance.Alpha, To.X, way);
                break;
        }
    }
}

/// <summary>How a moved node stands.</summary>
internal record struct Stance(Vector3 Position, Quaternion Rotation, Vector3 Scale, float Alpha);
