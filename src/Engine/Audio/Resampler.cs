namespace Lumavo.Engine;

/// <summary>Reads a sound at any speed through a windowed sinc, so that neither echoes of the sampling nor aliases are heard.</summary>
internal sealed class Resampler
{
    private const int Wings = 8;
    private const int StepsPerCrossing = 256;
    private const float MostStep = 16;

    /// <summary>One wing of the kernel, with the difference to the next value beside each.</summary>
    private static readonly (float Value, float Slope)[] Kernel = MakeKernel();

    private float[] source = [];

    /// <summary>Fills the span with frames taken every <paramref name="step"/> source frames, beginning at a position.</summary>
    public void Read(ISamples sound, double position, double step, Span<float> stereo, bool loop)
    {
        if (step == 1 && position == Math.Floor(position))
        {
            sound.Read((long)position, stereo, loop);
            return;
        }
        step = Math.Clamp(step, 1 / MostStep, MostStep);
        var frames = stereo.Length / 2;
        var stretch = Math.Max(1, step);
        var reach = (int)Math.Ceiling(Wings * stretch);
        var first = (long)Math.Floor(position) - reach;
        var needed = (int)Math.Ceiling(frames * step) + 2 * reach + 2;
        if (source.Length < needed * 2) source = new float[needed * 2];
        sound.Read(first, source.AsSpan(0, needed * 2), loop);

        var at = position - first;
        for (var i = 0; i < frames; i++, at += step) (stereo[2 * i], stereo[2 * i + 1]) = ReadOne(at, reach, (float)(1 / stretch));
    }

    private (float Left, float Right) ReadOne(double at, int reach, float density)
    {
        var centre = (int)at;
        var begin = Math.Max(0, centre - reach + 1);
        var taps = source.AsSpan(begin * 2, 2 * Math.Min(2 * reach, source.Length / 2 - begin));
        var distance = (float)(begin - at) * density * StepsPerCrossing;
        var advance = density * StepsPerCrossing;
        float left = 0, right = 0;
        for (var i = 0; i + 1 < taps.Length; i += 2, distance += advance)
        {
            var where = Math.Abs(distance);
            var index = (int)where;
            if (index >= Kernel.Length) continue;
            var (value, slope) = Kernel[index];
            var weight = value + slope * (where - index);
            left += taps[i] * weight;
            right += taps[i + 1] * weight;
        }
        return (left * density, right * density);
    }

    private static (float, float)[] MakeKernel()
    {
        var values = new double[Wings * StepsPerCrossing + 1];
        for (var i = 0; i < values.Length; i++)
        {
            var x = (double)i / StepsPerCrossing;
            var sinc = i == 0 ? 1 : Math.Sin(Math.PI * x) / (Math.PI * x);
            var window = 0.42 + 0.5 * Math.Cos(Math.PI * x / Wings) + 0.08 * Math.Cos(2 * Math.PI * x / Wings);
            values[i] = sinc * window;
        }
        return Enumerable.Range(0, values.Length - 1).Select(i => ((float)values[i], (float)(values[i + 1] - values[i]))).ToArray();
    }
}
