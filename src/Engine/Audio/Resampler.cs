using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Lumavo.Engine;

/// <summary>Reads a sound at any speed through a windowed sinc, so that neither echoes of the sampling nor aliases are heard.</summary>
internal sealed class Resampler
{
    private const double MostStep = 16;

    /// <summary>Shared by all sounds of a thread, so that it stays in the processor's nearest memory.</summary>
    [ThreadStatic] private static float[]? shared;

    /// <summary>None before it is needed: the first one takes long to make, too long for whoever only lets a sound begin.</summary>
    private ResamplingFilter? filter;

    /// <summary>Fills the span with frames taken every <paramref name="step"/> source frames, beginning at a position.</summary>
    public void Read(ISamples sound, double position, double step, Span<float> stereo, bool loop)
    {
        if (step == 1 && position == Math.Floor(position))
        {
            sound.Read((long)position, stereo, loop);
            return;
        }
        step = Math.Clamp(step, 1 / MostStep, MostStep);
        if (filter is null || !filter.Fits(step)) filter = ResamplingFilter.For(step);

        var frames = stereo.Length / 2;
        var first = (long)Math.Floor(position) - filter.Taps / 2 + 1;
        var needed = 2 * ((int)Math.Ceiling(frames * step) + filter.Taps + 2);
        if (shared == null || shared.Length < needed) shared = new float[needed];
        var source = shared.AsSpan(0, needed);
        sound.Read(first, source, loop);

        var start = position - Math.Floor(position);
        for (var i = 0; i < frames; i++)
        {
            var at = start + i * step;
            var whole = (int)at;
            (stereo[2 * i], stereo[2 * i + 1]) = filter.Apply(source.Slice(2 * whole, 2 * filter.Taps), (float)(at - whole));
        }
    }
}

/// <summary>The weights of neighbouring frames for places between two frames; each stands twice, for left and right.</summary>
internal sealed class ResamplingFilter
{
    private const int Wings = 8;
    private const int Phases = 128;

    private static readonly Vector<float> OnlyLeft = new([.. Enumerable.Range(0, Vector<float>.Count).Select(i => i % 2 == 0 ? 1f : 0)]);
    private static readonly Vector<float> OnlyRight = Vector<float>.One - OnlyLeft;

    private readonly float[] weights;
    private readonly double stretch;

    /// <summary>For everything that isn't played faster than it was recorded.</summary>
    public static readonly ResamplingFilter Plain = new(1);

    private ResamplingFilter(double stretch)
    {
        this.stretch = stretch;
        Taps = 2 * Wings * (int)Math.Ceiling(stretch);
        weights = new float[(Phases + 1) * 2 * Taps];
        for (var phase = 0; phase <= Phases; phase++)
        {
            for (var tap = 0; tap < Taps; tap++)
            {
                var distance = tap - Taps / 2 + 1 - (double)phase / Phases;
                var at = 2 * (phase * Taps + tap);
                weights[at] = weights[at + 1] = (float)(Kernel(distance / stretch) / stretch);
            }
        }
    }

    public int Taps { get; }

    /// <summary>Faster sounds need a lower limit, in steps of an eighth.</summary>
    public static ResamplingFilter For(double step) => step <= 1 ? Plain : new ResamplingFilter(Limit(step));

    public bool Fits(double step) => stretch == Limit(step);

    /// <summary>The left and right values at a share of the way from the middle frame to the next.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public (float Left, float Right) Apply(ReadOnlySpan<float> frames, float share)
    {
        var phase = Math.Min((int)(share * Phases), Phases - 1);
        var between = new Vector<float>(share * Phases - phase);
        var heard = MemoryMarshal.Cast<float, Vector<float>>(frames);
        var near = MemoryMarshal.Cast<float, Vector<float>>(weights.AsSpan(phase * frames.Length, frames.Length));
        var next = MemoryMarshal.Cast<float, Vector<float>>(weights.AsSpan((phase + 1) * frames.Length, frames.Length));
        var sum = Vector<float>.Zero;
        for (var i = 0; i < heard.Length && i < near.Length && i < next.Length; i++)
            sum += heard[i] * (near[i] + (next[i] - near[i]) * between);
        return (Vector.Dot(sum, OnlyLeft), Vector.Dot(sum, OnlyRight));
    }

    private static double Limit(double step) => Math.Max(1, Math.Ceiling(step * 8 - 0.01) / 8);

    private static double Kernel(double x)
    {
        if (x == 0) return 1;
        if (Math.Abs(x) >= Wings) return 0;
        var window = 0.42 + 0.5 * Math.Cos(Math.PI * x / Wings) + 0.08 * Math.Cos(2 * Math.PI * x / Wings);
        return Math.Sin(Math.PI * x) / (Math.PI * x) * window;
    }
}
