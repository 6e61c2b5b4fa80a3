using System.Numerics;
using System.Runtime.InteropServices;

namespace Lumavo.Engine;

/// <summary>
/// One unbroken pass through a sound. The main thread starts, tunes and releases it, the sound thread moves it on;
/// seeking and going on after a pause begin a new one.
/// </summary>
internal sealed class Take(ISamples sound, double position)
{
    private const float Ramp = 1f / 240;
    private const float SameVoice = 0.005f;

    [ThreadStatic] private static float[]? shared;

    private readonly Resampler resampler = new();
    private Stretcher? stretcher;
    private float left, right;
    private float targetLeft = 1, targetRight = 1;
    private double position = position;
    private volatile bool released;
    private volatile bool ended;

    public ISamples Sound => sound;

    /// <summary>Source frame that is heard now.</summary>
    public double Position => Volatile.Read(ref position);

    /// <summary>The sound is over, or the take was released.</summary>
    public bool Ended => ended;

    public volatile float Rate = 1;

    /// <summary>Factor on the pitch, apart from what the rate does to it.</summary>
    public volatile float Pitch = 1;

    public volatile bool Loop;

    /// <summary>Loudness on either side; changes are smoothed.</summary>
    public void SetVolume(float left, float right)
    {
        Volatile.Write(ref targetLeft, left);
        Volatile.Write(ref targetRight, right);
    }

    /// <summary>Fades out at once and ends.</summary>
    public void Release() => released = true;

    /// <summary>Falls silent where it is.</summary>
    public void End() => ended = true;

    /// <summary>Adds the next frames to what is already in the span.</summary>
    public void Mix(Span<float> stereo, int frequency)
    {
        if (ended) return;
        var advance = (double)Rate * sound.Frequency / frequency;
        var frames = stereo.Length / 2;
        if (Lags(frames * advance))
        {
            ended = released;
            return;
        }
        if (shared == null || shared.Length < stereo.Length) shared = new float[stereo.Length];
        var heard = shared.AsSpan(0, stereo.Length);

        if (stretcher == null && MathF.Abs(Pitch - 1) > SameVoice) stretcher = new Stretcher(resampler);
        if (stretcher == null) resampler.Read(sound, position, advance, heard, Loop);
        else stretcher.Read(sound, position, advance, advance * Pitch, heard, Loop);

        Add(heard, stereo);
        Move(frames * advance);
        if (released && left == 0 && right == 0) ended = true;
    }

    /// <summary>Lets time pass without making a sound.</summary>
    public void Skip(double seconds)
    {
        if (ended) return;
        var distance = seconds * Rate * sound.Frequency;
        if (!Lags(distance)) Move(distance);
        if (released) ended = true;
    }

    private bool Lags(double distance) => position + distance > sound.Ready && sound.Ready < sound.Length;

    private void Add(ReadOnlySpan<float> heard, Span<float> stereo)
    {
        var (wantedLeft, wantedRight) = released ? (0, 0) : (Volatile.Read(ref targetLeft), Volatile.Read(ref targetRight));
        var steady = 0;
        if (left == wantedLeft && right == wantedRight && left == right)
        {
            var sum = MemoryMarshal.Cast<float, Vector<float>>(stereo);
            var more = MemoryMarshal.Cast<float, Vector<float>>(heard);
            var gain = new Vector<float>(left);
            for (var i = 0; i < sum.Length && i < more.Length; i++) sum[i] += more[i] * gain;
            steady = sum.Length * Vector<float>.Count;
        }
        for (var i = steady; i < heard.Length; i += 2)
        {
            left += Math.Clamp(wantedLeft - left, -Ramp, Ramp);
            right += Math.Clamp(wantedRight - right, -Ramp, Ramp);
            stereo[i] += heard[i] * left;
            stereo[i + 1] += heard[i + 1] * right;
        }
    }

    private void Move(double distance)
    {
        var next = position + distance;
        if (Loop && sound.Length > 0) next %= sound.Length;
        else if (next >= sound.Length) ended = true;
        Volatile.Write(ref position, next);
    }
}
