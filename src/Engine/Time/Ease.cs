/*
 * Turns the share of a tween's time into the share of its way. At settles the ends and the special
 * cases, then reads a family and a direction out of the enum's number; In holds one starting shape
 * per family, from which the other directions are mirrored. A tween that was given a KeyedCurve
 * asks that instead.
 */
namespace Lumavo.Engine;

/// <summary>How a tween's value follows its time. The numbers are stored in content.</summary>
public enum Ease
{
    /// <summary>
    /// Default acts as OutQuad in At, but a Sequence turns it into Linear when it opens.
    /// </summary>
    Default = 0, Linear = 1,
    InSine = 2, OutSine, InOutSine,
    InQuad = 5, OutQuad, InOutQuad,
    InCubic = 8, OutCubic, InOutCubic,
    InQuart = 11, OutQuart, InOutQuart,
    InQuint = 14, OutQuint, InOutQuint,
    InExpo = 17, OutExpo, InOutExpo,
    InCirc = 20, OutCirc, InOutCirc,
    InElastic = 23, OutElastic, InOutElastic,
    InBack = 26, OutBack, InOutBack,
    InBounce = 29, OutBounce, InOutBounce,
    Flash = 32, InFlash, OutFlash, InOutFlash,
}

public static class EaseExtensions
{
    public const float DefaultOvershoot = 1.70158f;

    /// <summary>The share of the way at the share <paramref name="t"/> of the time.</summary>
    public static float At(this Ease ease, float t, float overshoot = DefaultOvershoot)
    {
        // The ends are set exactly because some shapes miss them: the exponential one would give
        // 2^-10, about 0.001, at 0.
        if (t <= 0) return 0;
        if (t >= 1) return 1;
        if (ease == Ease.Default) ease = Ease.OutQuad;
        if (ease == Ease.Linear) return t;
        if (ease >= Ease.Flash) return Flicker(ease, t);
        // Relies on triples of in, out, in-out from 2 up to Flash: OutCubic is 9, so the family is
        // 7 / 3 = 2 and the remainder 1 picks the mirrored form.
        int family = ((int)ease - 2) / 3;
        return (((int)ease - 2) % 3) switch
        {
            0 => In(family, t, overshoot),
            1 => 1 - In(family, 1 - t, overshoot),
            _ => t < 0.5f ? In(family, 2 * t, overshoot * 1.525f) / 2 : 1 - In(family, 2 - 2 * t, overshoot * 1.525f) / 2,
        };
    }

    /// <summary>There and back again and again, at last there: evenly, ever stronger, ever weaker, or strongest in between.</summary>
    private static float Flicker(Ease ease, float t)
    {
        // Odd, so that the last way leads to 1. At t = 0.3 the product is 1.5: halfway back on way
        // 1, so 0.5.
        const int ways = 5;
        int way = (int)(t * ways);
        float flash = way % 2 == 0 ? t * ways - way : 1 - (t * ways - way);
        return ease switch
        {
            Ease.InFlash => flash * t,
            Ease.OutFlash => 1 - (1 - flash) * (1 - t),
            Ease.InOutFlash => float.Lerp(t, flash, 4 * t * (1 - t)),
            _ => flash,
        };
    }

    private static float In(int family, float t, float overshoot) => family switch
    {
        0 => 1 - MathF.Cos(t * MathF.PI / 2),
        1 => t * t,
        2 => t * t * t,
        3 => t * t * t * t,
        4 => t * t * t * t * t,
        5 => MathF.Pow(2, 10 * (t - 1)),
        6 => 1 - MathF.Sqrt(1 - t * t),
        7 => -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1.075f) * (2 * MathF.PI) / 0.3f),
        8 => t * t * ((overshoot + 1) * t - overshoot),
        _ => 1 - Bounce(1 - t),
    };

    /// <summary>
    /// This is the outgoing shape, so In has to mirror it.
    /// </summary>
    private static float Bounce(float t) => t switch
    {
        < 1 / 2.75f => 7.5625f * t * t,
        < 2 / 2.75f => 7.5625f * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f,
        < 2.5f / 2.75f => 7.5625f * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f,
        _ => 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f,
    };
}

/// <summary>A curve through points; its last key gives the duration.</summary>
public sealed record KeyedCurve(params (float Time, float Value)[] Keys)
{
    /// <summary>
    /// Keys must be in ascending time: the last one counts as the end, and At stops at the first
    /// key that is not before the time.
    /// </summary>
    public float Duration => Keys.Length == 0 ? 0 : Keys[^1].Time;

    public float At(float time)
    {
        if (Keys.Length == 0) return 0;
        if (time <= Keys[0].Time) return Keys[0].Value;
        for (int i = 1; i < Keys.Length; i++)
        {
            var (end, value) = Keys[i];
            if (time > end) continue;
            var (start, before) = Keys[i - 1];
            float share = end > start ? (time - start) / (end - start) : 1;
            // Levels out at both keys: a share of 0.25 covers 0.0625 * 2.5, about 0.156 of the
            // step.
            return before + (value - before) * share * share * (3 - 2 * share);
        }
        return Keys[^1].Value;
    }
}
