using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Creates, finds and steps tweens. Those on one target coexist; the one made later writes last.</summary>
public static class Tweens
{
    private static readonly List<Tween> Playing = [];
    private static bool hasNew;

    static Tweens() => Host.OnReset(Playing.Clear);

    public static Tween To(object? target, Func<float> read, Action<float> write, float to, float seconds) =>
        Add(new ValueTween<float>(read, write, 0, to, static (a, b, t) => a + (b - a) * t, MathF.Round) { Target = target, Duration = seconds });

    public static Tween To(object? target, Func<Vector2> read, Action<Vector2> write, Vector2 to, float seconds) =>
        Add(new ValueTween<Vector2>(read, write, default, to, Vector2.Lerp, static v => new(MathF.Round(v.X), MathF.Round(v.Y))) { Target = target, Duration = seconds });

    public static Tween To(object? target, Func<Vector3> read, Action<Vector3> write, Vector3 to, float seconds) =>
        Add(new ValueTween<Vector3>(read, write, default, to, Vector3.Lerp, static v => new(MathF.Round(v.X), MathF.Round(v.Y), MathF.Round(v.Z)))
        {
            Target = target, Duration = seconds,
        });

    public static Tween To(object? target, Func<Vector4> read, Action<Vector4> write, Vector4 to, float seconds) =>
        Add(new ValueTween<Vector4>(read, write, default, to, Vector4.Lerp, null) { Target = target, Duration = seconds });

    public static Tween To(object? target, Func<Colour> read, Action<Colour> write, Colour to, float seconds) =>
        Add(new ValueTween<Colour>(read, write, default, to, Colour.Mix, null) { Target = target, Duration = seconds });

    /// <summary>Turns the short way.</summary>
    public static Tween To(object? target, Func<Quaternion> read, Action<Quaternion> write, Quaternion to, float seconds) =>
        Add(new ValueTween<Quaternion>(read, write, Quaternion.Identity, to, Quaternion.Slerp, null) { Target = target, Duration = seconds });

    /// <summary>Calls back with values from one to the other.</summary>
    public static Tween Between(float from, float to, float seconds, Action<float> step, object? target = null) =>
        Add(new ValueTween<float>(null, step, from, to, static (a, b, t) => a + (b - a) * t, MathF.Round) { Target = target, Duration = seconds });

    public static Sequence Sequence(object? target = null)
    {
        var sequence = new Sequence { Target = target };
        Add(sequence);
        return sequence;
    }

    /// <summary>Kills a tween, or all with that id or target.</summary>
    public static void Kill(object? what)
    {
        if (what is null) return;
        for (int i = 0; i < Playing.Count; i++)
            if (IsMeant(Playing[i], what)) Playing[i].Kill();
    }

    public static bool IsPlaying(object? what)
    {
        foreach (var tween in Playing)
            if (tween.IsPlaying && what is not null && IsMeant(tween, what)) return true;
        return false;
    }

    /// <summary>Step 6: time goes on for all that were begun before this frame.</summary>
    internal static void Step()
    {
        int known = Playing.Count;
        for (int i = 0; i < known; i++)
            if (Playing[i] is { IsPlaying: true, IsBegun: true } tween) tween.Advance(Clock.Delta);
        Playing.RemoveAll(static tween => !tween.IsPlaying);
        Begin();
    }

    /// <summary>Applies the start values of new tweens, so that no frame shows the state before.</summary>
    internal static void Begin()
    {
        if (!hasNew) return;
        hasNew = false;
        for (int i = 0; i < Playing.Count; i++) Playing[i].Begin();
    }

    /// <summary>A sequence takes over the stepping of this tween.</summary>
    internal static void Release(Tween tween)
    {
        Playing.Remove(tween);
    }

    private static bool IsMeant(Tween tween, object what) =>
        ReferenceEquals(tween, what) || Equals(tween.Id, what) || ReferenceEquals(tween.Target, what);

    private static Tween Add(Tween tween)
    {
        Playing.Add(tween);
        hasNew = true;
        return tween;
    }
}
