using System.Numerics;

namespace Lumavo.Engine;

public enum LoopKind { Restart = 0, Yoyo = 1, Incremental = 2 }

/// <summary>A value on its way to another in game time. Settings may be chained after creation.</summary>
public abstract class Tween
{
    /// <summary>Sums of lengths in a sequence miss each other by less than this.</summary>
    private const float Rounding = 1e-4f;

    private float elapsed;
    private int loop;
    private bool isOpen;
    private bool restsAtEnd;
    private bool isKilled;
    private float delay;

    /// <summary>The target it is found by: a node for pose, scale, rectangle and group alpha; a material; else what the caller names.</summary>
    public object? Target { get; internal init; }

    public object? Id { get; private set; }
    public float Duration { get; internal set; }
    public bool IsPlaying { get; private set; } = true;

    public event Action? Completed;
    public event Action? Killed;
    public event Action? Stepped;

    private protected Ease ease = Ease.Default;
    private protected float overshoot = EaseExtensions.DefaultOvershoot;
    private protected KeyedCurve? curve;
    private protected LoopKind loopKind;
    private protected int loops = 1;
    private protected bool snaps;

    public Tween Eased(Ease by, float overshootBy = EaseExtensions.DefaultOvershoot)
    {
        ease = by;
        overshoot = overshootBy;
        return this;
    }

    /// <summary>Follows the curve from 0 to its last key, which also fixes the duration.</summary>
    public Tween Eased(KeyedCurve by)
    {
        curve = by;
        Duration = by.Duration;
        return this;
    }

    /// <summary>Start value is read and applied only after the delay.</summary>
    public Tween After(float seconds)
    {
        delay = seconds;
        return this;
    }

    /// <summary>-1 loops without end.</summary>
    public Tween Looped(int count, LoopKind kind = LoopKind.Restart)
    {
        loops = count == 0 ? 1 : count;
        loopKind = kind;
        return this;
    }

    /// <summary>Rounds to whole units.</summary>
    public Tween Snapped()
    {
        snaps = true;
        return this;
    }

    public Tween Named(object id)
    {
        Id = id;
        return this;
    }

    public Tween WhenDone(Action action)
    {
        Completed += action;
        return this;
    }

    public Tween WhenKilled(Action action)
    {
        Killed += action;
        return this;
    }

    public Tween OnStep(Action action)
    {
        Stepped += action;
        return this;
    }

    /// <summary>Ends it where it is; <see cref="Completed"/> is skipped.</summary>
    public void Kill()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        isKilled = true;
        End();
        Killed.Raise();
    }

    /// <summary>Jumps to the end value and completes.</summary>
    public void Complete()
    {
        if (!IsPlaying) return;
        OpenOnce();
        ApplyGuarded(loops < 0 ? 0 : loops - 1, 1);
        Finish();
    }

    public Task Done
    {
        get
        {
            if (!IsPlaying) return Task.CompletedTask;
            var done = new TaskCompletionSource();
            Completed += () => done.TrySetResult();
            Killed += () => done.TrySetResult();
            return done.Task;
        }
    }

    internal bool IsBegun { get; private set; }

    internal float TotalDuration => delay + Duration * Math.Max(1, loops);

    private protected abstract void Open();

    private protected abstract void Apply(int loopsDone, float share);

    private protected bool TargetIsGone => Target is EngineObject { IsDestroyed: true };

    /// <summary>Applies the start value; time counts from the next frame.</summary>
    internal void Begin()
    {
        IsBegun = true;
        if (IsPlaying && delay <= 0) OpenOnce();
    }

    internal void Advance(float delta)
    {
        if (!isOpen && delay > 0)
        {
            delay -= delta;
            if (delay > 0) return;
            delta = -delay;
            delay = 0;
            OpenOnce();
        }
        elapsed += delta;
        if (loops < 0 && Duration > 0 && elapsed > Duration * 1000) elapsed %= Duration;
        while (Duration <= 0 || elapsed >= Duration)
        {
            if (loops >= 0 && loop + 1 >= loops || Duration <= 0)
            {
                ApplyGuarded(loop, 1);
                Finish();
                return;
            }
            elapsed -= Duration;
            loop++;
        }
        ApplyGuarded(loop, elapsed / Duration);
    }

    /// <summary>For sequences: shows the state at this time. It is done when it first reaches its end, also if the sequence repeats it.</summary>
    internal void Seek(float time)
    {
        time -= delay;
        if (time < 0 || isKilled) return;
        OpenOnce();
        bool wasAtEnd = restsAtEnd;
        restsAtEnd = Duration <= 0 || loops >= 0 && time >= Duration * loops - Rounding;
        if (restsAtEnd && wasAtEnd) return;
        if (!restsAtEnd)
        {
            int at = (int)(time / Duration);
            ApplyGuarded(at, time / Duration - at);
            return;
        }
        ApplyGuarded(Math.Max(0, loops - 1), 1);
        if (IsPlaying) Finish();
    }

    /// <summary>The share of the way, with easing and kind of loop.</summary>
    private protected float Way(int loopsDone, float share)
    {
        bool backwards = loopKind == LoopKind.Yoyo && loopsDone % 2 == 1;
        if (backwards) share = 1 - share;
        float way = curve is null ? ease.At(share, overshoot) : curve.At(share * curve.Duration);
        return loopKind == LoopKind.Incremental ? way + loopsDone : way;
    }

    private void OpenOnce()
    {
        if (isOpen) return;
        isOpen = true;
        if (TargetIsGone) return;
        Guarded(Open);
        ApplyGuarded(0, 0);
    }

    private void ApplyGuarded(int loopsDone, float share)
    {
        if (TargetIsGone) return;
        try
        {
            Apply(loopsDone, share);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
        Stepped.Raise();
    }

    private static void Guarded(Action action)
    {
        try
        {
            action();
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }

    /// <summary>It stops, done or killed.</summary>
    private protected virtual void End() { }

    private void Finish()
    {
        IsPlaying = false;
        End();
        Completed.Raise();
    }
}

/// <summary>A tween on one value of a known kind.</summary>
internal sealed class ValueTween<T>(Func<T>? read, Action<T> write, T from, T to, Func<T, T, float, T> mix, Func<T, T>? round) : Tween
{
    private T start = from;

    private protected override void Open()
    {
        if (read is not null) start = read();
    }

    private protected override void Apply(int loopsDone, float share)
    {
        var value = mix(start, to, Way(loopsDone, share));
        write(snaps && round is not null ? round(value) : value);
    }
}

/// <summary>Tweens and calls one after another or side by side.</summary>
public sealed class Sequence : Tween
{
    private readonly List<(float At, Tween? Tween, Action? Call)> items = [];
    private readonly HashSet<int> called = [];
    private float lastStart;
    private int calledInLoop;

    public Sequence Append(Tween tween) => Insert(Duration, tween);

    /// <summary>Starts together with what was added last.</summary>
    public Sequence Join(Tween tween) => Insert(lastStart, tween);

    public Sequence Insert(float at, Tween tween)
    {
        Tweens.Release(tween);
        items.Add((at, tween, null));
        lastStart = at;
        Duration = Math.Max(Duration, at + tween.TotalDuration);
        return this;
    }

    public Sequence Pause(float seconds)
    {
        Duration += seconds;
        lastStart = Duration;
        return this;
    }

    public Sequence Call(Action action)
    {
        items.Add((Duration, null, action));
        return this;
    }

    private protected override void Open() => ease = ease == Ease.Default ? Ease.Linear : ease;

    private protected override void Apply(int loopsDone, float share)
    {
        if (loopsDone != calledInLoop)
        {
            called.Clear();
            calledInLoop = loopsDone;
        }
        float time = Way(loopsDone, share) * Duration;
        for (int i = 0; i < items.Count; i++)
        {
            var (at, tween, call) = items[i];
            if (time < at) continue;
            tween?.Seek(time - at);
            if (call is not null && called.Add(i)) call();
        }
    }

    /// <summary>What is still on its way in it, or would go on for ever, ends with it.</summary>
    private protected override void End()
    {
        foreach (var (_, tween, _) in items) tween?.Kill();
    }
}
